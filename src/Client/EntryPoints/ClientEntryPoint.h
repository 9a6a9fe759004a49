#pragma once

#include "Client/Scenes/GameRestarter.h"
#include "Engine/Scene/Component.h"

namespace Game
{
/// The root of the scene "Boot": prepares what lasts for the whole run and starts the client's scenes.
class ClientEntryPoint final : public Component
{
    OBJECT_TYPE(ClientEntryPoint)

    /// Exists from the component's start on.
    GameRestarter& Restarter() { return _gameRestarter.value(); }

private:
    void OnStarted() override;
    void InitBase();
    void CheckInternetAvailability();

    Ref<LoadingScreen> _loadingScreen;
    Ref<AuthStatusWindow> _authStatusWindow;

    std::optional<GameRestarter> _gameRestarter;
    DisposableGroup _disposables;
};
}

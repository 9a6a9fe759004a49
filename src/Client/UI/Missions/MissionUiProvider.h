#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Game
{
class CurrentMissionMonitor;
class CurrentMissionTimer;
class DeliveryRun;
class MechanismView;

struct MissionUiProviderParams
{
    /// Null between deliveries.
    Observable<std::shared_ptr<DeliveryRun>> CurrentRun;
    std::function<std::string(std::string_view hint)> FillHintWithData;
};

/// The display of the delivery that is being ridden, "templates/hud/Delivery". Its views begin anew with each.
class MissionUiProvider final : public ClientInitializableComponent<MissionUiProviderParams>
{
    GAME_COMPONENT(MissionUiProvider, MissionUiProviderParams)

    Game::MechanismView& MechanismView() const { return *_mechanismView; }

private:
    void Init() override;
    void Show(const std::shared_ptr<DeliveryRun>& run);

    Ref<SceneObject> _card;
    Ref<CurrentMissionMonitor> _currentMissionMonitor;
    Ref<CurrentMissionTimer> _currentMissionTimer;
    Ref<Game::MechanismView> _mechanismView;

    DisposableGroup _shownRun;
};
}

#pragma once

#include "Client/LocalStorage/ControlSettingsData.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class LocalDataStorage;

/// Keeps its control where, and as large as, the player has chosen. The stored position counts from where the template
/// has the control. Without a storage it does nothing.
class SettingsControlView final : public InitializableComponent<Ref<LocalDataStorage>>
{
    GAME_COMPONENT(SettingsControlView, Ref<LocalDataStorage>)

private:
    void Init() override;
    void Apply(const ControlSettingsData& layout) const;

    ControlUIElementType _controllerType = ControlUIElementType::None;

    std::optional<Vector2> _home;
};
}

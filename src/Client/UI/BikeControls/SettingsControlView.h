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

    ControlUIElementType ControllerType() const { return _controllerType; }
    /// Puts the control where the layout says, also while this is not initialised, as in the layout editor.
    void Apply(const ControlSettingsData& layout);

private:
    void Init() override;

    ControlUIElementType _controllerType = ControlUIElementType::None;

    std::optional<Vector2> _home;
};
}

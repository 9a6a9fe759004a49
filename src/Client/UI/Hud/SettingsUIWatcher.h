#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Game
{
/// Takes the menu away while a window is on top that needs the whole screen, or must not be left.
class SettingsUIWatcher final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(SettingsUIWatcher, Unit)

private:
    void Init() override;
    void Refresh() const;
    const ReadOnlyProperty<bool>& IsMenuShown() const;

    Ref<SceneObject> _settingsPanel;
};
}

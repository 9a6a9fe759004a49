#pragma once

#include "Client/UI/Hud/SettingsUIProvider.h"

namespace Game
{
class SettingsUIWatcher;

/// The display while the player is in the garage, "templates/hud/Garage": only the menu.
class GarageUiProvider final : public InitializableComponent<SettingsUIProviderParams>
{
    GAME_COMPONENT(GarageUiProvider, SettingsUIProviderParams)

    SettingsUIProvider& SettingsUiProvider() const { return *_settingsUiProvider; }

private:
    void Init() override;

    Ref<SettingsUIProvider> _settingsUiProvider;
    Ref<SettingsUIWatcher> _settingsUIWatcher;
};
}

/*
 * Starts the tween for showing or hiding, then publishes the new state.
 */
#include "Client/UI/Hud/SettingsUIMenu.h"

namespace Game
{
DESCRIBE_TYPE(SettingsUIMenu, Component, FIELD(_show), FIELD(_hide));

void SettingsUIMenu::SetVisibility(bool isActive)
{
    RestartEither(isActive, _show, _hide);
    _isShown.SetValue(isActive);
}
}

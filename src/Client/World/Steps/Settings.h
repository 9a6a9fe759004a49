#pragma once

#include "Client/UI/Hud/SettingsUIProvider.h"
#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
/// What the menu's entries for settings, profile and rooms open.
std::map<MenuEntry, SettingsUIProviderParams::Opener> SettingsOpeners(WorldServices& world);
}

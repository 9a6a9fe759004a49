#pragma once

#include "Client/LocalStorage/SettingsShowingPlace.h"
#include "Client/World/Steps/WorldStep.h"

namespace Game
{
class Window;
template <class T>
class WindowLease;
}

namespace Game::Steps
{
void InitCampaign(WorldServices& world);

/// Opens in the city only while the player is free for a mission; else it says why not, and gives none.
WindowLease<Window> OpenCampaignWindow(WorldServices& world, SettingsShowingPlace place);
}

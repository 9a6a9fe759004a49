#pragma once

#include "Client/World/Steps/WorldStep.h"

namespace Game
{
class Window;
template <class T>
class WindowLease;
}

namespace Game::Steps
{
void CreateWatchers(WorldServices& world);
void InitTournaments(WorldServices& world);
void InitEventUi(WorldServices& world);

/// Opens the board of events in the garage.
WindowLease<Window> OpenEventBoard(WorldServices& world);
}

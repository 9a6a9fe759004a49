#pragma once

// The room that the world is ridden in.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
Observable<> RoomJoined(WorldServices& world);
void SetRoomClock(WorldServices& world);
}

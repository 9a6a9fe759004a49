#pragma once

// The own player, and the others of the room.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void SetUpCamera(WorldServices& world);
/// All four: of bikes, of riders and of their skins.
void InitPlayerFactories(WorldServices& world);
void InitStuntClips(WorldServices& world);
void InitLocalPlayer(WorldServices& world);
void InitNetwork(WorldServices& world);
void InitCamera(WorldServices& world);
}

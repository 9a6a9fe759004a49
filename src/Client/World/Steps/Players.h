#pragma once

// The own player, and the others of the room.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void SetUpCamera(WorldServices& world);
/// Makes the four factories: of bikes, of riders and of the skins of both.
void InitPlayerFactories(WorldServices& world);
/// Makes that from which riders get the clips of their stunts.
void CreateStuntClips(WorldServices& world);
/// Loads the presets behind the loading screen, or the first rider on each bike would stop the picture.
void LoadBikePresets(WorldServices& world);
/// Loads the clips behind the loading screen, or the first rider on each bike would stop the picture.
void LoadStuntClips(WorldServices& world);
void InitLocalPlayer(WorldServices& world);
void InitNetwork(WorldServices& world);
void InitCamera(WorldServices& world);
}

#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Runtime/Game.h"

namespace Game::CityGenerator
{
/// Brings a world's city, its places and its sun to life, without the game's systems and with no sector loaded. Gives
/// the city's root. Throws `AssetError` if the world cannot be loaded or has no city.
SceneObject& OpenWorld(const std::string& world);

/// Loads all that the game would load only near the rider.
void ShowAllSectors(SceneObject& root);
}

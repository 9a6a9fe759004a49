#pragma once

#include "Runtime/Game.h"

#include <string>
#include <vector>

namespace Engine
{
class SceneObject;
}

namespace Game
{
class Content;
class DistrictsConfig;
}

namespace Game::CityGenerator
{
/// Offers that a rider would get at the same time, as sentences.
std::vector<std::string> PlacesInEachOthersZones(const SceneObject& root);

/// What the game data and the activities need of the game's own city and do not find below its root, as sentences.
std::vector<std::string> MissingPlaces(const SceneObject& root, const Content& content,
                                       const DistrictsConfig& districts);
}

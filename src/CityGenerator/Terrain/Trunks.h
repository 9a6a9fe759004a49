#pragma once

#include "CityGenerator/Terrain/TerrainBlending.h"

namespace Engine
{
class Terrain;
}

namespace Game::CityGenerator
{
/// Gives a collider below `parent` to each tree of the terrain that is within about `reach` metres of a road.
void AddTrunks(const Terrain& terrain, const PavedCity& city, float reach, SceneObject& parent);
}

#pragma once

#include "CityGenerator/Terrain/GroundPlan.h"
#include "CityGenerator/Terrain/TerrainBlending.h"
#include "Engine/Base/Rect.h"
#include "Engine/Rendering/Texture.h"

namespace Game::CityGenerator
{
/// Hills, water, blocks, houses and three classes of roads in flat colours, as the chunks of a `CityMapPicture`.
std::vector<std::unique_ptr<Texture>> DrawMapChunks(const GroundPlan& ground, const PavedCity& city, Rect area);
}

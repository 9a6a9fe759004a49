#pragma once

#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Terrain/GroundPlan.h"
#include "CityGenerator/Terrain/TerrainBlending.h"

namespace Testing
{
constexpr float MadeUpRoadWidth = 10;

/// Straight roads from corner to corner, cut back and joined by curves as at intersections.
Game::CityGenerator::CellCycle CycleThrough(Game::CityGenerator::PointSpan corners);

/// A grid of dressed blocks and their roads on the given ground, without a road graph. Nothing is blended yet.
Game::CityGenerator::PavedCity MakeGridCity(const Game::CityGenerator::GroundPlan& ground, int columns, int rows,
                                            Engine::SceneObject& root);
}

#pragma once

#include "Engine/Navigation/NavigationMesh.h"
#include "Runtime/Game.h"

namespace Game::CityGenerator
{
class RoadGraph;

/// Where routes lead a rider: along the roads, and onto a paved square by its corners. Never along a sidewalk, which is
/// full of lamps and trees, and across a square only to get to a place on it. `obstacles` are the
/// corners of more triangles that they lead round.
std::unique_ptr<NavigationMesh> BuildWays(const RoadGraph& graph, std::span<const Vector3> obstacles);
}

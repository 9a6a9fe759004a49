#pragma once

#include "Engine/Navigation/NavigationMesh.h"
#include "Runtime/Game.h"

namespace Game::CityGenerator
{
class RoadGraph;

/// Where routes lead a rider: along the roads and across paved squares, from corner to corner; never along a sidewalk,
/// which is full of lamps and trees. `obstacles` are the corners of more triangles that they lead round.
std::unique_ptr<NavigationMesh> BuildWays(const RoadGraph& graph, std::span<const Vector3> obstacles);
}

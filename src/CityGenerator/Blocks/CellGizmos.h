#pragma once

#include "CityGenerator/Geometry/Primitives.h"

namespace Game
{
struct TrafficCity;
}

// Lines that show what a block has worked out, for whoever looks for a fault. They stay for 20 seconds.
namespace Game::CityGenerator
{
struct CellLots;
class ZeltCell;

/// Lots in red, with a pole on each point of their road sides; those of hand-placed buildings in blue.
void LotsDrawGizmo(const CellLots& lots);

// These two draw only while the block's graph shows waypoints.

/// The loop on the block's sidewalk in green: balls that grow along it, each on a line as wide as the sidewalk.
void OnDrawPedestrianWalk(const ZeltCell& cell, const TrafficCity& traffic);
/// A grey cube on each point of the block's entry. `roadSides` has one for each cycle of the graph.
void OnDrawRoadSide(const ZeltCell& cell, std::span<const Points> roadSides);
}

#pragma once

#include "CityGenerator/Blocks/CellSettings.h"
#include "CityGenerator/Geometry/Primitives.h"

namespace Game::CityGenerator
{
/// Where a street light or a piece of clutter goes.
struct SideWalkPlace
{
    bool IsLight = false;
    Vector3 Position;
    /// Level, away from the road.
    Vector3 Inwards;
};

/// Spaces lights and clutter along one edge of a road, on the sidewalk to its left, and keeps the corner at its end
/// and the view of the `signs` free. Offsets of 0 in the settings are replaced by their defaults.
std::vector<SideWalkPlace> FindSideWalkPlaces(PointSpan edge, CellSettings& settings, PointSpan signs = {});
}

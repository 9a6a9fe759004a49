#pragma once

#include "CityGenerator/Blocks/LotBuildings.h"

namespace Game::CityGenerator
{
/// The gap from the wall of one house to that of the next.
struct Gap
{
    Vector3 Start;
    Vector3 End;
};

/// Two houses that follow each other along a street.
struct NeighborBuildings
{
    /// The gap begins where the line between their centres leaves the first, and leads straight out of that wall to the
    /// second. Without a wall in the way, an end is the centre of its house. Both ends stand on the ground.
    Gap FindPointsBetweenHouses(const GroundHeight& groundAt) const;
    /// Equal in either order.
    bool operator==(const NeighborBuildings& other) const;

    Ref<SceneObject> FirstBuilding;
    Ref<SceneObject> SecondBuilding;
};

/// The gap itself if it lies inside a ring. Where a road reaches into the block between its ends, the pieces of a
/// string that is pulled taut round it.
std::vector<Gap> KeptInside(const Gap& gap, PointSpan ring, const GroundHeight& groundAt);

/// The buildings of the lots in the order in which someone sees them who walks along a contour and looks to his left.
Objects GetSortedBuildings(PointSpan contour, std::span<const ZeltLot> lots);
/// Each building that `GetSortedBuildings` gives with the next, and the last with the first.
std::vector<NeighborBuildings> GetSortedNeighborBuildings(PointSpan contour, std::span<const ZeltLot> lots);
}

#pragma once

#include "CityGenerator/Blocks/CellCycle.h"
#include "CityGenerator/Geometry/PolygonInset.h"

namespace Game::CityGenerator
{
/// One side of a block, with the corner at its end. What a side lacks is empty.
struct OutlineSide
{
    /// Runs along the road, and on round the intersection.
    Points Edge;
    Points Curve;
    /// Where the edge would meet the next one if the corner were sharp; none at a dead end.
    std::optional<Vector3> CornerPoint;
    bool IsDeadEnd = false;
    /// The edge at the back of the sidewalk.
    Points InsetLine;
    /// The curve at the back of the sidewalk.
    Points InsetCurve;
};

/// The shape of a block at the height of its roads, in the world, anticlockwise from above.
struct CellOutline
{
    /// Logs and gives none if a road has no edges.
    static std::optional<CellOutline> Of(const CellCycle& cycle, float sideWalkWidth);

    /// The ring along the roads.
    Points OuterRing() const;
    /// The ring along the back of the sidewalk.
    Points InnerRing() const;
    /// What is cut into lots: all that is a sidewalk's width from the roads. Throws `GeometryError`.
    std::vector<MarkedRing> LotAreasInsideSideWalk(float sideWalkWidth) const;
    /// What is cut into lots in a block without a sidewalk: all that lies between its roads, with sharp corners.
    std::vector<MarkedRing> LotAreasToTheEdge() const;

    std::vector<OutlineSide> Sides;
};

/// An edge line that leaves the road at its start for a parking bay and comes back, without that detour.
Points WithoutParkingPoints(Points line);
/// An edge line without the end of every segment that crosses its corner's curve.
Points CutAtCorner(PointSpan line, PointSpan curve);

/// Drops the points of a ring at which it goes straight on, but for those that `keeps` holds on to.
template <class Point, class Keeps>
void RemoveStraightPoints(std::vector<Point>& ring, Keeps keeps)
{
    for (size_t i = 0; i < ring.size() && ring.size() > 3;)
    {
        const Point &before = ring[(i + ring.size() - 1) % ring.size()], &after = ring[(i + 1) % ring.size()];
        const Vector3 in = (ring[i].Position - before.Position).Normalized();
        const Vector3 out = (after.Position - ring[i].Position).Normalized();
        if (ZeltUtils::AngleDir(in, out) == 0 && !keeps(before, ring[i]))
            ring.erase(ring.begin() + i);
        else
            ++i;
    }
}
}

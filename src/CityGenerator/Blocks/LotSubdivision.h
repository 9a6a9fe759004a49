#pragma once

#include "CityGenerator/Geometry/PolygonInset.h"

namespace Game::CityGenerator
{
struct LotVertex
{
    Vector3 Position;
    /// The edge from here to the next vertex faces a road.
    bool HasRoadAccess = false;
    /// A corner of the block.
    bool IsCorner = false;
};
/// A closed ring, in order.
using LotRegion = std::vector<LotVertex>;

struct LotSize
{
    /// Metres along the road, and away from it.
    float Width = 50;
    float Depth = 50;
    /// Where in the middle lot of an edge the cut falls; used within 0.1..0.9.
    float Deviance = 0.5f;
};

struct Subdivision
{
    /// In the order they were finished.
    std::vector<LotRegion> Lots;
    /// The pieces that were cut off from every road.
    std::vector<LotRegion> GreenSpace;
};

/// An edge, or a run of edges, that a region may be cut across.
struct LotEdge
{
    Vector3 Start;
    Vector3 End;
    /// Along the run, in hundredths of a metre.
    float Length = 0;
};

/// Cuts an area with roads all round it into lots, again and again across its longest edge. It is cut at least once.
Subdivision SubdivideLots2(std::span<const MarkedPoint> area, LotSize size);
/// Cuts an area into lots like `SubdivideLots2`, but measures the runs of edges from corner to corner, and leaves a
/// small area whole.
Subdivision SubdivideLots(std::span<const MarkedPoint> area, LotSize size);

/// A point of the edge near its middle that leaves a whole number of lots, and the deviance, before it.
Vector3 CalcSplitPoint(const LotEdge& edge, float splitSize, float deviance);
/// The pieces on both sides of the line through two points. Their new edges face no road.
std::vector<LotRegion> SplitRegion(const LotRegion& region, Vector3 a, Vector3 b, bool cutsAreCorners = false);
std::vector<Vector3> PositionsOf(const LotRegion& region);
}

#pragma once

#include "CityGenerator/Geometry/Strips.h"

// The shapes that fill the gap between the roads of a node.
namespace Game::CityGenerator
{
/// Where a road stops short of a node: left and right as seen from the node, at its height.
struct RoadCut
{
    Vector3 Middle() const { return (Left + Right) / 2; }

    Vector3 Left;
    Vector3 Right;
    /// How many points of the road's centre line lie on the node's side of it.
    size_t PointsBefore = 0;
};

/// The edges of a road as a node sees them: outwards from the node.
struct ZeltRdLine
{
    /// `center` may run either way.
    ZeltRdLine(Vector3 node, PointSpan center, float width);

    /// Where the edges leave a circle around the node; none if the road ends inside it. Node and road both ask here,
    /// which is why no seam opens between them.
    std::optional<RoadCut> CutAt(float radius) const;

    Vector3 Node;
    float RoadWidth;
    Points LeftLine;
    Points RightLine;
};

/// Lists have an entry for each road, in the order given.
struct IntersectionShape
{
    /// The distance from the node at which the road stops.
    std::vector<float> Radii;
    /// The curve from the road's right edge to the left edge of the next.
    std::vector<Points> CornerPoints;
};

/// A flat polygon with round corners, for two or more roads in clockwise order.
IntersectionShape ShapeIntersection(std::span<const ZeltRdLine> lines, float roundingFactor);
MeshData CreateIntersectionMesh(const IntersectionShape& shape, Vector3 node);

/// A piece of road that leads from the first of two equally wide roads into the second.
struct ConnectorShape : IntersectionShape
{
    Points Spline;
    EndDirections Ends;
};

/// None if a road ends before its cut. `spacing` is that of the spline's points.
std::optional<ConnectorShape> ShapeConnector(const ZeltRdLine& first, const ZeltRdLine& second, float spacing,
                                             float roundingFactor);
}

#include "CityGenerator/Graph/IntersectionGeometry.h"

#include "CityGenerator/Geometry/ZeltTriangulator.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// Degrees. The edges of roads that go on straighter than this form no corner: they would meet anywhere, or nowhere.
constexpr float NearlyStraight = 160;
/// Metres that edges are drawn out to find a corner behind their ends.
constexpr float EdgeReach = 100;
/// Metres of road between a corner and a cut that it has pushed out.
constexpr float CornerMargin = 1;
constexpr float CornerSpacing = 1;
constexpr float TextureRepeatsInMetre = 0.1f;

struct Exit
{
    Vector3 Point;
    size_t PointsBefore = 0;
};

/// Against the true circle: an edge of a common road passes exactly through a corner of one made of 360 segments, and
/// rounding can let it slip between two of them.
std::optional<Exit> ExitOfCircle(PointSpan line, Vector3 center, float radius)
{
    for (size_t i = 1; i < line.size(); ++i)
    {
        if (GroundDistance(line[i], center) < radius)
            continue;
        const Vector3 from = (line[i - 1] - center).WithY(0);
        const Vector3 direction = (line[i] - line[i - 1]).WithY(0).Normalized();
        const float nearest = -Dot(from, direction);
        const float halfChord = std::sqrt(std::max(0.0f, radius * radius - from.LengthSquared() + nearest * nearest));
        return Exit{center + from + direction * (nearest + halfChord), i};
    }
    return std::nullopt;
}

Vector3 OutwardsOf(PointSpan line)
{
    return StepAt(line, 0).WithY(0).Normalized();
}

/// Where the right edge of a road meets the left edge of the next.
std::optional<Vector3> FindCorner(const ZeltRdLine& road, const ZeltRdLine& next)
{
    const Points& right = road.RightLine;
    const Points& left = next.LeftLine;
    if (Angle(OutwardsOf(right), OutwardsOf(left)) > NearlyStraight)
        return std::nullopt;

    if (ClockwiseTurn(OutwardsOf(right), OutwardsOf(left)) < 180)
        for (size_t i = 1; i < right.size(); ++i)
            if (const std::optional<Vector3> corner = IntersectsList(right[i - 1], right[i], left, false))
                return corner;

    const Vector3 alongRight = OutwardsOf(right) * EdgeReach;
    const Vector3 alongLeft = OutwardsOf(left) * EdgeReach;
    return LineIntersection(right[0] - alongRight, right[0] + alongRight, left[0] - alongLeft, left[0] + alongLeft);
}

/// As wide as the road, unless the bend is so sharp that the connector's inner edge would fold over.
float ConnectorRadius(const ZeltRdLine& first, const ZeltRdLine& second)
{
    constexpr float Reserve = 1.1f;
    constexpr float SharpestDegrees = 20;
    const float degrees = std::max(SharpestDegrees, Angle(OutwardsOf(first.LeftLine), OutwardsOf(second.LeftLine)));
    const float half = Math::Radians(degrees) / 2;
    const float side = first.RoadWidth / 2;
    // At its apex a quadratic curve with equal legs has the radius leg * sin² / cos of half the angle between them.
    const float leg = Reserve * side * std::cos(half) / (std::sin(half) * std::sin(half));
    return std::max(first.RoadWidth, std::hypot(leg, side));
}
}

ZeltRdLine::ZeltRdLine(Vector3 node, PointSpan center, float width) : Node(node), RoadWidth(width)
{
    const bool endsHere = Distance(center.back(), node) < Distance(center.front(), node);
    const Points outwards = endsHere ? Reversed(center) : Points(center.begin(), center.end());
    LeftLine = OffsetPath(outwards, -width / 2);
    RightLine = OffsetPath(outwards, width / 2);
}

std::optional<RoadCut> ZeltRdLine::CutAt(float radius) const
{
    const std::optional<Exit> left = ExitOfCircle(LeftLine, Node, radius);
    const std::optional<Exit> right = ExitOfCircle(RightLine, Node, radius);
    if (!left || !right)
        return std::nullopt;
    return RoadCut{left->Point, right->Point, std::max(left->PointsBefore, right->PointsBefore)};
}

IntersectionShape ShapeIntersection(std::span<const ZeltRdLine> lines, float roundingFactor)
{
    const size_t count = lines.size();
    const Vector3 node = lines[0].Node;
    std::vector<std::optional<Vector3>> corners;
    for (size_t i = 0; i < count; ++i)
        corners.push_back(FindCorner(lines[i], lines[(i + 1) % count]));
    const auto reachOf = [&](size_t corner) { return corners[corner] ? GroundDistance(node, *corners[corner]) : 0; };

    IntersectionShape shape;
    std::vector<RoadCut> cuts;
    for (size_t i = 0; i < count; ++i)
    {
        const ZeltRdLine& line = lines[i];
        const float reach = std::max(reachOf(i), reachOf((i + count - 1) % count));
        shape.Radii.push_back(reach > line.RoadWidth ? reach + CornerMargin : line.RoadWidth);
        // A road that is too short says so itself.
        cuts.push_back(line.CutAt(shape.Radii[i])
                           .value_or(RoadCut{line.LeftLine.back().WithY(node.Y), line.RightLine.back().WithY(node.Y)}));
    }

    for (size_t i = 0; i < count; ++i)
    {
        const size_t next = (i + 1) % count;
        const Vector3 corner = corners[i].value_or((lines[i].RightLine[0] + lines[next].LeftLine[0]) / 2);
        const Points bend{cuts[i].Right, corner.WithY(node.Y), cuts[next].Left};
        const bool isRound = Math::Round(Distance(bend.front(), bend.back())) >= 2;
        shape.CornerPoints.push_back(
            GetOptimizedPoints(isRound ? CreateBezier(bend, CornerSpacing) : bend, roundingFactor));
    }
    return shape;
}

MeshData CreateIntersectionMesh(const IntersectionShape& shape, Vector3 node)
{
    MeshData mesh;
    std::vector<Vector2> outline;
    for (const Points& curve : shape.CornerPoints)
        for (const Vector3 point : curve)
        {
            mesh.Positions.push_back(point.WithY(node.Y));
            outline.push_back((point - node).XZ());
            mesh.Uvs.push_back(outline.back() * TextureRepeatsInMetre);
        }
    mesh.Indices = ZeltTriangulator(outline).Triangulate();
    mesh.Normals.assign(outline.size(), Vector3::Up);
    return mesh;
}

std::optional<ConnectorShape> ShapeConnector(const ZeltRdLine& first, const ZeltRdLine& second, float spacing,
                                             float roundingFactor)
{
    const float radius = ConnectorRadius(first, second);
    const std::optional<RoadCut> from = first.CutAt(radius);
    const std::optional<RoadCut> to = second.CutAt(radius);
    if (!from || !to)
        return std::nullopt;

    ConnectorShape shape;
    shape.Radii = {radius, radius};
    shape.Spline =
        GetOptimizedPoints(CreateBezier(Points{from->Middle(), first.Node, to->Middle()}, spacing), roundingFactor);
    shape.Ends = {(from->Left - from->Right).Normalized(), (to->Left - to->Right).Normalized()};

    Points left = OffsetPath(shape.Spline, -first.RoadWidth / 2);
    Points right = OffsetPath(shape.Spline, first.RoadWidth / 2);
    left.front() = from->Right;
    left.back() = to->Left;
    right.front() = from->Left;
    right.back() = to->Right;
    shape.CornerPoints = {left, Reversed(right)};
    return shape;
}
}

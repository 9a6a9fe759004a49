#include "CityGenerator/Blocks/CellOutline.h"

#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Geometry/Curves.h"
#include "Engine/Base/LogSink.h"
#include "Runtime/Log.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// How far a line is drawn on in search of the next one, in metres.
constexpr float CornerReach = 500;
constexpr float InsetReach = 1000;
/// Degrees within which two sides lie beside each other, as at a dead end, or go on in one line.
constexpr float ParallelAngle = 10;
constexpr float InLineAngle = 5;
/// Metres. A corner's curve takes up to two steps of a line, so an edge that was thinned gets its points back.
constexpr float LongestStep = 6.5f;
/// Degrees. Only at a parking bay does an edge turn further in one step.
constexpr float BayCornerAngle = 60;
constexpr int TurningCircleSegments = 90;
constexpr float CurveSpacing = 0.5f;
/// Points nearer to each other than this are where two lines are joined, in metres.
constexpr float JointDistance = 0.02f;

bool CheckCorrectPointsRoads(const CellCycle& cycle)
{
    for (const CycleSide& side : cycle.Sides)
        for (const auto& [edge, name] : {std::pair(&side.LeftEdge, "leftEdge"), {&side.RightEdge, "rightEdge"}})
            if (edge->size() < 2)
            {
                Log::Error(std::string("Not correct ") + name + " points in road: " + side.RoadName);
                return false;
            }
    return true;
}

/// The way a line would go on beyond its last point, and before its first.
Vector3 BeyondEnd(PointSpan line)
{
    return (line.back() - line[line.size() - 2]).Normalized();
}
Vector3 BeyondStart(PointSpan line)
{
    return (line[0] - line[1]).Normalized();
}

Vector3 FindCornerPoint(PointSpan line, PointSpan next)
{
    const std::optional<Vector3> crossing = LineIntersection(line.back(), line.back() + BeyondEnd(line) * CornerReach,
                                                             next[0], next[0] + BeyondStart(next) * CornerReach);
    return crossing ? crossing->WithY(line.back().Y) : (line.back() + next[0]) / 2;
}

/// Each point but the last, moved to the left.
Points MovedInwards(PointSpan edge, float distance)
{
    Points line = InSteps(edge, Math::Clamp(FindTotalDistOfPoints(edge) / 2, JointDistance, LongestStep), false);
    for (size_t i = 0; i + 1 < line.size(); ++i)
        line[i] += Cross((line[i + 1] - line[i]).Normalized(), Vector3::Up) * distance;
    line.pop_back();
    return line;
}

struct Meeting
{
    /// The index at which the line's segment begins.
    size_t Segment;
    Vector3 Point;
};

std::optional<Meeting> FirstMeeting(Vector3 from, Vector3 to, PointSpan line)
{
    for (size_t i = 0; i + 1 < line.size(); ++i)
        if (const std::optional<Vector3> point = LineIntersection(from, to, line[i], line[i + 1]))
        {
            const float share = GroundDistance(line[i], *point) / GroundDistance(line[i], line[i + 1]);
            return Meeting{i, point->WithY(Math::Lerp(line[i].Y, line[i + 1].Y, share))};
        }
    return std::nullopt;
}

void DropUpTo(Points& line, size_t index)
{
    line.erase(line.begin(), line.begin() + index + 1);
}

/// Round the end of a road that has no turning place.
Points SquareEnd(const OutlineSide& side, const Points& next, float width)
{
    const Vector3 onwards = BeyondEnd(side.InsetLine) * width;
    return {side.Edge.back() + Cross(onwards, Vector3::Up) + onwards, next[0] + onwards};
}

/// Round a turning place, from where its circle meets one line to where it meets the next. Both end there.
Points RoundEnd(OutlineSide& side, Points& next, float width)
{
    const int third = static_cast<int>(side.Curve.size()) / 3 - 1;
    const std::optional<Circle> circle =
        third > 0 ? FindCircumCircle(side.Curve[third], side.Curve[2 * third], side.Curve[3 * third]) : std::nullopt;
    if (!circle)
        return SquareEnd(side, next, width);

    Points line = side.InsetLine;
    const Points ring = PlotCircle(circle->Center.WithY(line.back().Y), circle->Radius + width, TurningCircleSegments);
    line.push_back(line.back() + BeyondEnd(line) * GroundDistance(line.back(), circle->Center));
    Points curve;
    std::optional<Meeting> entry;
    for (size_t i = 0; i < 2 * ring.size(); ++i)
    {
        const Vector3 from = ring[i % ring.size()], to = ring[(i + 1) % ring.size()];
        if (!entry)
        {
            if ((entry = FirstMeeting(from, to, line)))
                curve.push_back(entry->Point);
            continue;
        }
        curve.push_back(from);
        if (const std::optional<Meeting> exit = FirstMeeting(from, to, next))
        {
            side.InsetLine.resize(entry->Segment + 1);
            DropUpTo(next, exit->Segment);
            curve.push_back(exit->Point);
            return curve;
        }
    }
    return SquareEnd(side, next, width);
}

/// The control points of the curve that joins two lines. What reaches beyond their crossing is cut off.
Points JoinAtCorner(Points& line, Points& next)
{
    const Vector3 end = line.back(), start = next[0];
    const Vector3 ahead = end + BeyondEnd(line) * InsetReach, behind = start + BeyondStart(next) * InsetReach;
    if (Angle(ahead - end, start - behind) < InLineAngle)
        return {};
    if (const std::optional<Vector3> crossing = LineIntersection(end, ahead, start, behind))
        return {end, crossing->WithY(end.Y), start};

    if (const std::optional<Meeting> onNext = FirstMeeting(end, ahead, next))
    {
        DropUpTo(next, onNext->Segment);
        next.insert(next.begin(), onNext->Point);
        return {};
    }
    if (const std::optional<Meeting> onLine = FirstMeeting(start, behind, line))
    {
        const Vector3 last = line[onLine->Segment];
        line.resize(onLine->Segment);
        return {last, onLine->Point.WithY(start.Y), start};
    }
    for (size_t i = 0; i + 1 < next.size(); ++i)
        if (const std::optional<Meeting> onLine = FirstMeeting(next[i], next[i + 1], line))
        {
            const Points controls{line[onLine->Segment], onLine->Point, next[i + 1]};
            line.resize(onLine->Segment);
            DropUpTo(next, i);
            return controls;
        }
    LogSink::Warning("No crossing of the road sections found");
    return {end, (end + start) / 2, start};
}

Points InnerCurve(OutlineSide& side, Points& next, float width)
{
    if (side.InsetLine.size() < 2 || next.size() < 2)
    {
        LogSink::Warning(side.InsetLine.size() == 1 ? "Max Current == 0, This Shouldn't happen."
                                                    : "Corner curve stopped");
        return {};
    }
    if (Angle(BeyondEnd(side.InsetLine), BeyondStart(next)) <= ParallelAngle && (side.IsDeadEnd || !side.Curve.empty()))
        return RoundEnd(side, next, width);
    return CreateBezier(JoinAtCorner(side.InsetLine, next), CurveSpacing);
}

/// A point that ends one line and begins the next is taken once.
Points RingOf(const std::vector<OutlineSide>& sides, Points OutlineSide::* line, Points OutlineSide::* curve)
{
    Points ring;
    for (const OutlineSide& side : sides)
        for (const Points& part : {GetOptimizedPoints(side.*line), side.*curve})
            for (const Vector3 point : part)
                if (ring.empty() || GroundDistance(ring.back(), point) > JointDistance)
                    ring.push_back(point);
    if (ring.size() > 1 && GroundDistance(ring.back(), ring[0]) <= JointDistance)
        ring.pop_back();
    return ring;
}

void Append(MarkedRing& ring, PointSpan points, bool isCurve)
{
    for (const Vector3 point : points)
        ring.push_back({point.WithY(0), isCurve, isCurve});
}

MarkedRing Thinned(MarkedRing ring)
{
    RemoveStraightPoints(ring, [](const MarkedPoint&, const MarkedPoint& point) { return point.IsCorner; });
    return ring;
}
}

std::optional<CellOutline> CellOutline::Of(const CellCycle& cycle, float sideWalkWidth)
{
    if (!CheckCorrectPointsRoads(cycle))
        return std::nullopt;

    CellOutline outline;
    std::vector<OutlineSide>& sides = outline.Sides;
    std::vector<Points> roadLines;
    for (const CycleSide& side : cycle.Sides)
    {
        roadLines.push_back(side.RunsForward ? WithoutParkingPoints(side.LeftEdge)
                                             : Reversed(WithoutParkingPoints(side.RightEdge)));
        sides.push_back({.Edge = side.RunsForward ? side.LeftEdge : Reversed(side.RightEdge),
                         .Curve = side.Corner,
                         .IsDeadEnd = side.IsDeadEnd,
                         .InsetLine = MovedInwards(roadLines.back(), sideWalkWidth)});
    }
    for (size_t k = 0; k < sides.size(); ++k)
    {
        const size_t next = (k + 1) % sides.size();
        if (!sides[k].IsDeadEnd)
            sides[k].CornerPoint = FindCornerPoint(roadLines[k], roadLines[next]);
        sides[k].InsetCurve = InnerCurve(sides[k], sides[next].InsetLine, sideWalkWidth);
    }
    for (OutlineSide& side : sides)
        side.Edge = CutAtCorner(side.Edge, side.Curve);
    return outline;
}

Points CellOutline::OuterRing() const
{
    return RingOf(Sides, &OutlineSide::Edge, &OutlineSide::Curve);
}

Points CellOutline::InnerRing() const
{
    return RingOf(Sides, &OutlineSide::InsetLine, &OutlineSide::InsetCurve);
}

std::vector<MarkedRing> CellOutline::LotAreasInsideSideWalk(float sideWalkWidth) const
{
    MarkedRing polygon;
    for (const OutlineSide& side : Sides)
    {
        Append(polygon, side.Edge, false);
        Append(polygon, side.Curve, true);
    }
    std::vector<MarkedRing> areas = CreateSkeletonInset(Thinned(polygon), sideWalkWidth);
    // Lots are measured along single edges, and a road that goes straight past a junction is one edge to them.
    for (MarkedRing& area : areas)
        RemoveStraightPoints(area, [](const MarkedPoint&, const MarkedPoint&) { return false; });
    return areas;
}

std::vector<MarkedRing> CellOutline::LotAreasToTheEdge() const
{
    MarkedRing polygon;
    for (const OutlineSide& side : Sides)
    {
        Append(polygon, side.Edge, false);
        if (!side.CornerPoint)
            Append(polygon, side.Curve, true);
        else if (side.Edge.empty() || Math::Round(Distance(side.Edge.back(), *side.CornerPoint)) > 1)
            polygon.push_back({side.CornerPoint->WithY(0), true});
        else
            polygon.back().IsCorner = true;
    }
    return InsetPolygon(Thinned(polygon), 0);
}

Points WithoutParkingPoints(Points line)
{
    const auto isBayCorner = [&](size_t k) {
        return Angle((line[k] - line[k - 1]).WithY(0), (line[k + 1] - line[k]).WithY(0)) > BayCornerAngle;
    };
    if (line.size() < 4 || !isBayCorner(1))
        return line;
    for (size_t last = 2; last + 1 < line.size(); ++last)
        if (isBayCorner(last))
        {
            // The points between are moved back and not dropped, since the road may bend and climb beside its bay.
            const PointSpan bay = PointSpan(line).subspan(1, last);
            const Points road = OffsetPath(bay, Dot(line[0] - line[1], RightAt(bay, 0)));
            line.erase(line.begin() + 1, line.begin() + last + 1);
            line.insert(line.begin() + 1, road.begin() + 1, road.end() - 1);
            break;
        }
    return line;
}

Points CutAtCorner(PointSpan line, PointSpan curve)
{
    const auto crossesCurve = [&](Vector3 from, Vector3 to) {
        for (size_t i = 0; i < curve.size(); ++i)
            if (LineIntersection(from, to, curve[i], curve[(i + 1) % curve.size()]))
                return true;
        return false;
    };
    // A curve that begins where the line ends merely touches it.
    if (!curve.empty() && GroundDistance(line.back(), curve[0]) <= JointDistance)
        return {line.begin(), line.end()};
    Points kept;
    for (size_t j = 0; j < line.size(); ++j)
        if (!crossesCurve(line[(j + line.size() - 1) % line.size()], line[j]))
            kept.push_back(line[j]);
    return kept;
}
}

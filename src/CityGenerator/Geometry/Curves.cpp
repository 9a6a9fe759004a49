/*
 * Makes and reworks paths, which are plain lists of points: it samples Bezier curves, sets stops
 * along a path by distance, and shifts, cuts or thins a path. Both `CreateBezier` overloads end in
 * `SampleBezier`, while `CalculatePointsAlongPath` and `CreateTrafficWaypoints` collect the stops
 * of `WalkPath`. `OffsetPath` gets its sideways direction from `RightAt`, which falls back on
 * `StepAt`, and can then set the points on ground or road by casting rays. The functions share no
 * state and return new lists.
 */
#include "CityGenerator/Geometry/Curves.h"

#include "CityGenerator/Geometry/GroundRays.h"
#include "Engine/Base/LogSink.h"

#include <utility>

namespace Game::CityGenerator::ZeltUtils
{
namespace
{
constexpr float WalkingStep = 0.1f;
constexpr float WaypointHeight = 0.5f;

/// A road's curve has a control point every few metres, so this loop is where the generator spends its time: it
/// works in place and calls nothing.
void Interpolate(Vector3* points, size_t segments, float t)
{
    const float rest = 1 - t;
    // Reads `segments + 1` points. Going forward is what allows working in place: `point[1]` still
    // holds its old value when it is read, and is overwritten only in the next round.
    for (Vector3 *point = points, *end = points + segments; point != end; ++point)
    {
        point->X = rest * point->X + t * point[1].X;
        point->Y = rest * point->Y + t * point[1].Y;
        point->Z = rest * point->Z + t * point[1].Z;
    }
}

Points SampleBezier(PointSpan controlPoints, int intervals)
{
    if (controlPoints.size() < 3)
        return {controlPoints.begin(), controlPoints.end()};

    // From the first point, so that rounding does not grow with the distance from the origin: level stays level.
    const Vector3 origin = controlPoints.front();
    const Points relative = Moved(controlPoints, -origin);
    Points curve;
    Points working;
    for (int sample = 0; sample < intervals; ++sample)
    {
        // Each sample needs the control points afresh, because the passes below overwrite them
        // until only `working[0]` counts.
        working = relative;
        for (size_t segments = working.size() - 1; segments > 0; --segments)
            Interpolate(working.data(), segments, static_cast<float>(sample) / static_cast<float>(intervals));
        curve.push_back(origin + working[0]);
    }
    // The end is added as given instead of being computed at t = 1, so it is exact. Four intervals
    // thus give samples at 0, 0.25, 0.5 and 0.75 and this fifth point.
    curve.push_back(controlPoints.back());
    return curve;
}

bool IsGiven(Vector3 direction)
{
    return !Approximately(direction, Vector3::Zero);
}
}

float FindTotalDistOfPoints(PointSpan points)
{
    float total = 0;
    for (size_t i = 1; i < points.size(); ++i)
        total += Distance(points[i - 1], points[i]);
    return total;
}

Points FindP(PointSpan points, float t)
{
    // Without this, `size() - 1` would wrap around. A single point passes and gives an empty
    // result, as it has no segment.
    if (points.empty())
        return {};
    Points next(points.begin(), points.end());
    Interpolate(next.data(), next.size() - 1, t);
    next.pop_back();
    return next;
}

Points CreateBezier(PointSpan controlPoints, float spacing)
{
    // Written as a negation so that NaN is refused too.
    if (!(spacing > 0))
        throw std::invalid_argument("The points of a curve need a spacing above 0");
    // A control polygon 10 long with a spacing of 3 gives 3.33, rounded to 3 intervals and so 4
    // points. At least one interval remains, however wide the spacing.
    return SampleBezier(controlPoints, std::max(1, Math::RoundToInt(FindTotalDistOfPoints(controlPoints) / spacing)));
}

Points CreateBezier(PointSpan controlPoints)
{
    return SampleBezier(controlPoints, 4);
}

void WalkPath(PointSpan path, float spacing, float endShare, const std::function<void(Vector3, Vector3)>& stop)
{
    if (path.size() < 2)
        return;
    Vector3 walker = path[0];
    Vector3 lastStop = walker;
    Vector3 direction = (path[1] - path[0]).Normalized();
    float walked = 0;
    stop(walker, direction);
    for (size_t i = 0; i + 1 < path.size(); ++i)
    {
        direction = (path[i + 1] - path[i]).Normalized();
        // Whole steps seldom end just on a corner, so the walker is put back on it and the gap
        // counts as walked. After a segment of 1.04, ten steps reach 1.0 and 0.04 is added here.
        // `walked` carries over from segment to segment, so the spacing runs on round corners.
        walked += Distance(walker, path[i]);
        walker = path[i];
        const Vector3 step = direction * WalkingStep;
        for (int steps = Math::RoundToInt(Distance(path[i], path[i + 1]) / WalkingStep); steps > 0; --steps)
        {
            walked += WalkingStep;
            walker += step;
            // A stop falls on the first step that reaches the spacing, and the excess is dropped:
            // a spacing of 0.25 stops after three steps, at 0.3.
            if (walked >= spacing)
            {
                stop(lastStop = walker, direction);
                walked = 0;
            }
        }
    }
    // Measured in a straight line from the last stop, not along the path. With a spacing of 10 and
    // a share of 0.75, an end 7 away gets no stop and one 8 away does.
    if (Distance(path.back(), lastStop) >= endShare * spacing)
        stop(path.back(), direction);
}

Points CalculatePointsAlongPath(PointSpan path, float spacing)
{
    if (path.empty())
        throw std::invalid_argument("Parameter cannot be null: path");
    Points points;
    WalkPath(path, spacing, 0.75f, [&](Vector3 point, Vector3) { points.push_back(point); });
    return points;
}

Points CreateTrafficWaypoints(PointSpan path, float waypointDist, bool skipFirstPoint, bool skipLastPoint)
{
    if (path.empty())
    {
        LogSink::Warning("CreateTrafficWaypoints---Path is Empty?");
        return {};
    }
    Points waypoints;
    WalkPath(path, waypointDist, 0.5f, [&](Vector3 point, Vector3) {
        // The flag is cleared by the first call, so only the stop at the start can be left out.
        if (!std::exchange(skipFirstPoint, false))
            waypoints.push_back(point);
    });
    // `WalkPath` has no stop for a single point, so for such a path this is the only waypoint.
    if (!skipLastPoint)
        waypoints.push_back(path.back());
    return waypoints;
}

Vector3 StepAt(PointSpan path, size_t index)
{
    if (path.size() == 1)
        return path[0];
    return index + 1 < path.size() ? path[index + 1] - path[index] : path[index] - path[index - 1];
}

Vector3 RightAt(PointSpan path, size_t index, const EndDirections& ends)
{
    // A given direction is used at its own length, so `OffsetPath` moves that end by the offset
    // times this length. Only a unit vector gives just the offset.
    if (index == 0 && IsGiven(ends.Start))
        return ends.Start;
    if (index + 1 == path.size() && IsGiven(ends.End))
        return -ends.End;
    return RightOf(StepAt(path, index));
}

Points OffsetPath(PointSpan path, float offset, const EndDirections& ends, PlaceOn place)
{
    Points moved;
    for (size_t i = 0; i < path.size(); ++i)
        moved.push_back(path[i] + RightAt(path, i, ends) * offset);
    if (place == PlaceOn::Nothing)
        return moved;

    const LayerMask layers = place == PlaceOn::Road ? RoadLayers() : GroundLayers();
    // The ray starts `HeadHeight` above the point, so a surface up to that much higher is still
    // found. A hit at height 12 puts the point at 12.5 for a road and at 11.9 for the ground.
    for (Vector3& point : moved)
        if (const std::optional<float> height = HeightBelow(point + Vector3::Up * HeadHeight, layers))
            point.Y = *height + (place == PlaceOn::Road ? WaypointHeight : -GroundClearance);
    return moved;
}

Points Moved(PointSpan path, Vector3 by)
{
    Points moved(path.begin(), path.end());
    for (Vector3& point : moved)
        point += by;
    return moved;
}

Points StretchOf(PointSpan path, float from, float to)
{
    Points stretch;
    float start = 0;
    for (size_t i = 0; i + 1 < path.size() && start < to; ++i)
    {
        const float end = start + Distance(path[i], path[i + 1]);
        // The empty check makes the cut at `from` happen once. For points at 0, 10 and 20 along a
        // line, the stretch from 5 to 12 starts at 5 here, takes 10 whole and is cut at 12 in the
        // second segment. A `from` beyond the end gives an empty stretch.
        if (end > from && stretch.empty())
            stretch.push_back(Lerp(path[i], path[i + 1], Math::InverseLerp(start, end, from)));
        if (end > from)
            stretch.push_back(end <= to ? path[i + 1] : Lerp(path[i], path[i + 1], Math::InverseLerp(start, end, to)));
        start = end;
    }
    return stretch;
}

Points GetOptimizedPoints(PointSpan points, float roundingFactor)
{
    if (points.size() < 2)
        return {points.begin(), points.end()};

    Points kept{points[0]};
    const auto isKept = [&kept](Vector3 point) { return std::ranges::find(kept, point) != kept.end(); };
    // Changes only when a point is kept, so slight bends add up. With a factor of 0.99, a first
    // turn of 5 degrees (cosine 0.996) is dropped, but a second one makes 10 degrees (0.985) and
    // its point is kept.
    Vector3 reference = (points[1] - points[0]).Normalized();
    for (size_t k = 1; k + 1 < points.size(); ++k)
    {
        const Vector3 outgoing = (points[k + 1] - points[k]).Normalized();
        // The square of a unit vector can fall short of 1 by rounding, which is no turn.
        if (outgoing == reference || Dot(reference, outgoing) >= roundingFactor || isKept(points[k]))
            continue;
        kept.push_back(points[k]);
        reference = outgoing;
    }
    // A closed path that repeats its first point at the end comes out without the repeat.
    if (!isKept(points.back()))
        kept.push_back(points.back());
    return kept;
}
}

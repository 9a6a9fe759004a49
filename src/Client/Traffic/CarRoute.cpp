#include "Client/Traffic/CarRoute.h"

#include "Client/City/TrafficCity.h"

namespace Game
{
namespace
{
/// Metres. Nearer waypoints are passed over, such as the start of a turn, which lies on the end of its lane.
constexpr float ShortestSegment = 1;
/// More than a path can have: a route that is still near after so many goes round in a circle.
constexpr int MostPassedOver = 300;
/// Metres before the end of its lane from which a car heeds the light or the sign.
constexpr float BrakingDistance = 4;
/// The share of a segment's length at which its control points lie from its ends.
constexpr float ControlPointShare = 0.4f;

Vector3 RightOf(const TrafficWaypoint& from, const TrafficWaypoint& to)
{
    return Cross(Vector3::Up, (to.Position - from.Position).Normalized()).Normalized();
}
}

CarRoute::CarRoute(const TrafficCity& city, const TrafficWaypoint& start, float laneShiftRatio)
    : _city(city), _laneShiftRatio(laneShiftRatio), _waypoints(WaypointsFrom(start, GetNextWaypoint(start)))
{
    LayCurve(Vector3::Zero);
}

CarWaypoints CarRoute::WaypointsFrom(const TrafficWaypoint& current, const TrafficWaypoint& next) const
{
    return {current, next, GetNextWaypoint(next)};
}

const TrafficWaypoint& CarRoute::GetNextWaypoint(const TrafficWaypoint& from) const
{
    const TrafficWaypoint* candidate = &_city.GetNextWaypoint(from);
    for (int passed = 0; passed < MostPassedOver && Distance(candidate->Position, from.Position) < ShortestSegment;
         ++passed)
        candidate = &_city.GetNextWaypoint(*candidate);
    return *candidate;
}

void CarRoute::LayCurve(Vector3 arrival)
{
    const TrafficWaypoint& current = *_waypoints.Current;
    const TrafficWaypoint& next = *_waypoints.Next;
    const TrafficWaypoint& afterNext = *_waypoints.AfterNext;
    const float length = Distance(current.Position, next.Position);
    const Vector3 departure = (afterNext.Position - current.Position).Normalized();
    _curve.CurrentWaypoint = current.Position;
    _curve.NextWaypoint = next.Position;
    _curve.FirstBezierPoint = current.Position + arrival * (length * ControlPointShare);
    _curve.SecondBezierPoint = next.Position - departure * (length * ControlPointShare);
    _curve.DistanceBetweenWaypoints = length;

    Vector3 before = current.Position;
    float sum = 0;
    for (int index = 0; index < LengthSamples; ++index)
    {
        const float time = static_cast<float>(index + 1) / LengthSamples;
        const Vector3 point = TrafficSplineUtils::CubicBezier(current.Position, _curve.FirstBezierPoint,
                                                              _curve.SecondBezierPoint, next.Position, time);
        sum += Distance(point, std::exchange(before, point));
        _splineLengthSamples[index] = {time, sum};
    }

    _direction = Quaternion::LookRotation(next.Position - current.Position);
    _startRight = RightOf(current, next) * (_laneShiftRatio * next.LaneWidth);
    _endRight = RightOf(next, afterNext) * (_laneShiftRatio * next.LaneWidth);
}

bool CarRoute::Advance(float metres)
{
    float& passed = _curve.PassedDistanceBetweenWaypoints;
    const float& length = _curve.DistanceBetweenWaypoints;
    if (length < ShortestSegment)
        return false; // the route leads nowhere

    passed += metres;
    const bool passesWaypoint = passed > length;
    while (passed > length && length >= ShortestSegment)
    {
        passed = std::fmod(passed, length);
        // The turn that was drawn ahead is the one taken: the curve so far has leant towards it.
        _waypoints = WaypointsFrom(*_waypoints.Next, *_waypoints.AfterNext);
        LayCurve((_curve.NextWaypoint - _curve.SecondBezierPoint).Normalized());
    }
    return passesWaypoint;
}

const TrafficWaypoint* CarRoute::StopLineAhead() const
{
    // A car may start on the stop line, and a lane's last segment is too short to brake on.
    const float toNext = _curve.DistanceBetweenWaypoints - _curve.PassedDistanceBetweenWaypoints;
    const float beyondNext = Distance(_waypoints.Next->Position, _waypoints.AfterNext->Position);
    for (const auto& [waypoint, metresAhead] : {std::pair{_waypoints.Current, -_curve.PassedDistanceBetweenWaypoints},
                                                {_waypoints.Next, toNext},
                                                {_waypoints.AfterNext, toNext + beyondNext}})
    {
        if (metresAhead < 0 || metresAhead > BrakingDistance || waypoint->IsIntersectionPath())
            continue;
        const TrafficLane& lane = _city.LaneOf(*waypoint);
        if (!lane.IntersectionPaths.empty() && waypoint->WaypointIndex + 1 == std::ssize(lane.LanePath.Waypoints))
            return waypoint;
    }
    return nullptr;
}

float CarRoute::PassedShare() const
{
    return _curve.PassedDistanceBetweenWaypoints / std::max(_curve.DistanceBetweenWaypoints, ShortestSegment);
}

Vector3 CarRoute::Position() const
{
    if (_curve.DistanceBetweenWaypoints < ShortestSegment)
        return _curve.CurrentWaypoint;
    const Vector3 right = Lerp(_startRight, _endRight, PassedShare());
    const Vector3 shift = right - right.Normalized() * (_waypoints.Next->LaneWidth / 2);
    return TrafficSplineUtils::CubicBezierByLength(_splineLengthSamples, _curve) + shift;
}
}

#pragma once

#include "Client/City/TrafficSplineUtils.h"
#include "Client/City/Waypoints.h"
#include "Engine/Base/Quaternion.h"

namespace Game
{
struct TrafficCity;

/// The three waypoints that a car keeps new cars away from, for as long as this lives.
class CarWaypoints
{
public:
    CarWaypoints(const TrafficWaypoint& current, const TrafficWaypoint& next, const TrafficWaypoint& afterNext)
        : Current(&current), Next(&next), AfterNext(&afterNext),
          _holds{current.CounterLock.Lock(), next.CounterLock.Lock(), afterNext.CounterLock.Lock()}
    {
    }

    const TrafficWaypoint* Current;
    const TrafficWaypoint* Next;
    const TrafficWaypoint* AfterNext;

private:
    std::array<CounterLock::Handle, 3> _holds;
};

/// A car's way along the lanes: a curve from each waypoint to the next, and a turn drawn at each intersection.
class CarRoute
{
public:
    /// The car runs `laneShiftRatio - 0.5` lane widths to the right of the waypoints, but on them for a ratio of 0.
    CarRoute(const TrafficCity& city, const TrafficWaypoint& start, float laneShiftRatio);

    /// True if that has taken it past a waypoint.
    bool Advance(float metres);

    const CarWaypoints& Waypoints() const { return _waypoints; }
    /// The last waypoint of the lane, if that is within four metres and an intersection follows.
    const TrafficWaypoint* StopLineAhead() const;
    Vector3 Position() const;
    /// Points from the current waypoint to the next.
    Quaternion Direction() const { return _direction; }
    /// The nearer the next waypoint, the more of `heading` has turned to `Direction`.
    Quaternion Steer(Quaternion heading) const { return Lerp(heading, _direction, PassedShare()); }

private:
    static constexpr int LengthSamples = 10;

    CarWaypoints WaypointsFrom(const TrafficWaypoint& current, const TrafficWaypoint& next) const;
    const TrafficWaypoint& GetNextWaypoint(const TrafficWaypoint& from) const;
    void LayCurve(Vector3 arrival);
    float PassedShare() const;

    const TrafficCity& _city;
    float _laneShiftRatio;
    CarWaypoints _waypoints;
    TrafficSplineParams _curve;
    std::array<SplineSegment, LengthSamples> _splineLengthSamples;
    Quaternion _direction;
    /// Sideways, at both ends of the curve.
    Vector3 _startRight;
    Vector3 _endRight;
};
}

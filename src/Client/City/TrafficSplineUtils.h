#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <span>

namespace Game
{
/// How long a curve is up to one value of its parameter.
struct SplineSegment
{
    float Time = 0;
    float LengthFromStart = 0;
};

/// A car's curve between two waypoints, and how far along it the car is.
struct TrafficSplineParams
{
    Vector3 CurrentWaypoint;
    Vector3 NextWaypoint;
    Vector3 FirstBezierPoint;
    Vector3 SecondBezierPoint;
    float PassedDistanceBetweenWaypoints = 0;
    float DistanceBetweenWaypoints = 0;
};

namespace TrafficSplineUtils
{
/// `t` is not clamped.
Vector3 CubicBezier(Vector3 start, Vector3 p1, Vector3 p2, Vector3 finish, float t);
/// The point after the passed distance, by samples in rising order. Beyond the last of them the parameter is the
/// passed share of the whole distance.
Vector3 CubicBezierByLength(std::span<const SplineSegment> splineLengthSamples,
                            const TrafficSplineParams& splineParams);
}
}

/*
 * Places a car on a cubic curve by distance driven, turning length into the curve's parameter
 * through the samples.
 */
#include "Client/City/TrafficSplineUtils.h"

namespace Game::TrafficSplineUtils
{
namespace
{
float TimeAt(std::span<const SplineSegment> samples, float passed, float whole)
{
    SplineSegment previous;
    for (const SplineSegment& sample : samples)
    {
        // With samples (0.5, 4) and (1, 10), a passed length of 7 gives 0.5 + 0.5 * 3 / 6 = 0.75.
        // The second condition keeps the divisor above zero.
        if (passed < sample.LengthFromStart && previous.LengthFromStart < sample.LengthFromStart)
            return previous.Time + (sample.Time - previous.Time) * (passed - previous.LengthFromStart) /
                                       (sample.LengthFromStart - previous.LengthFromStart);
        previous = sample;
    }
    return whole > 0 ? passed / whole : 1;
}
}

Vector3 CubicBezier(Vector3 start, Vector3 p1, Vector3 p2, Vector3 finish, float t)
{
    const float rest = 1 - t;
    return start * (rest * rest * rest) + p1 * (3 * rest * rest * t) + p2 * (3 * rest * t * t) + finish * (t * t * t);
}

Vector3 CubicBezierByLength(std::span<const SplineSegment> splineLengthSamples, const TrafficSplineParams& splineParams)
{
    // Bound in the order of declaration: both ends come before the control points.
    const auto& [start, finish, p1, p2, passed, whole] = splineParams;
    return CubicBezier(start, p1, p2, finish, TimeAt(splineLengthSamples, passed, whole));
}
}

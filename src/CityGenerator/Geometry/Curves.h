#pragma once

#include "CityGenerator/Geometry/Primitives.h"

#include <functional>

namespace Game::CityGenerator
{
/// How the ends of a path are cut; an end without a direction is cut square.
struct EndDirections
{
    /// Points to the right at the first point.
    Vector3 Start;
    /// Points to the left at the last point, which is to the right for who goes the other way.
    Vector3 End;

    /// The directions of the same path reversed.
    EndDirections Swapped() const { return {End, Start}; }
};

enum class PlaceOn
{
    Nothing,
    Ground, ///< a little into the ground
    Road,   ///< half a metre above the ground or the road, where waypoints are
};

namespace ZeltUtils
{
float FindTotalDistOfPoints(PointSpan points);

/// One step of de Casteljau: a point at `t` on each segment.
Points FindP(PointSpan points, float t);
/// The curve of these control points, from the first to the last, with about one point for each `spacing` of the
/// control polygon. Fewer than three control points are given back as they are.
Points CreateBezier(PointSpan controlPoints, float spacing);
/// A curve of five points.
Points CreateBezier(PointSpan controlPoints);

/// Walks a path in steps of 0.1 and stops at its start, after every `spacing`, and at its end if that is `endShare` of
/// a spacing or more from the last stop. A single point is no path and has no stop.
void WalkPath(PointSpan path, float spacing, float endShare,
              const std::function<void(Vector3 point, Vector3 direction)>& stop);
/// Throws `std::invalid_argument` for an empty path.
Points CalculatePointsAlongPath(PointSpan path, float spacing);
/// Without `skipLastPoint` the end may come twice.
Points CreateTrafficWaypoints(PointSpan path, float waypointDist, bool skipFirstPoint, bool skipLastPoint);

/// The step to the next point; at the last point, the one from the point before.
Vector3 StepAt(PointSpan path, size_t index);
/// The direction to the right of the path at one of its points.
Vector3 RightAt(PointSpan path, size_t index, const EndDirections& ends = {});
/// The path moved to the right, or to the left by a negative offset. A point with nothing to be placed on keeps its
/// height.
Points OffsetPath(PointSpan path, float offset, const EndDirections& ends = {}, PlaceOn place = PlaceOn::Nothing);
Points Moved(PointSpan path, Vector3 by);
/// The stretch of a path between two distances from its start.
Points StretchOf(PointSpan path, float from, float to);

/// Keeps the ends and each point at which the cosine of the turn since the last kept one is below `roundingFactor`.
/// No point is kept twice.
Points GetOptimizedPoints(PointSpan points, float roundingFactor = 1);
}
}

#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <array>
#include <optional>
#include <span>
#include <vector>

namespace Game::CityGenerator
{
using Points = std::vector<Vector3>;
using PointSpan = std::span<const Vector3>;
/// The corners of a rectangle on the ground, in order.
using Footprint = std::array<Vector3, 4>;

/// Geometry on the ground plane: unless a comment says otherwise, heights are not looked at.
namespace ZeltUtils
{
/// Half to even.
float RoundToTenths(float value);
float RoundToHundredths(float value);
float GroundDistance(Vector3 a, Vector3 b);
/// Level and of unit length; zero for a step that is too short or upright.
Vector3 RightOf(Vector3 step);
Points Reversed(PointSpan points);

// Segments meet also where only their ends touch, and never when they are parallel. The point given has height 0.

std::optional<Vector3> LineIntersectionUnRounded(Vector3 p1, Vector3 p2, Vector3 p3, Vector3 p4);
/// The ends are first moved onto a grid of hundredths.
std::optional<Vector3> LineIntersection(Vector3 p1, Vector3 p2, Vector3 p3, Vector3 p4);
/// The crossing with the first edge that is met; the one from the last point to the first counts only with `loopEnd`.
std::optional<Vector3> IntersectsList(Vector3 p0, Vector3 p1, PointSpan polygon, bool loopEnd);
/// Where a segment first meets a closed polygon, at the height that the polygon's edge has there.
std::optional<Vector3> FindInterpolatedPointInList(Vector3 p0, Vector3 p1, PointSpan polygon);

/// Begins at +z of the centre and goes on towards +x.
Points PlotCircle(Vector3 center, float radius, int segments);
std::optional<Vector3> CircleIntersectsLine(Vector3 center, float radius, int segments, Vector3 p0, Vector3 p1);

/// Points to the left of the segment, and is as long as it.
Vector3 GetNormal(Vector3 start, Vector3 end);
float DotProduct(Vector3 first, Vector3 second);
/// Whether the shadows that two rectangles cast on an axis overlap or touch.
bool IsOverlapping(Vector3 normal, const Footprint& r1, const Footprint& r2);
bool SATRectangleRectangle(const Footprint& r1, const Footprint& r2);
/// Whether any point lies to the right of any edge: outside, for an outline that is convex and anticlockwise.
bool BoundsIntersect(PointSpan extBoundary, PointSpan interiorBound);

enum class CentroidHeight
{
    Zero,
    Mean,
    Lowest,  ///< of all corners but the last
    Highest, ///< of all corners but the last, and at least 0
};
/// The centre of the area; the mean of the corners for a polygon that has none.
Vector3 FindCentroid(PointSpan vertices, CentroidHeight height = CentroidHeight::Zero);

/// 1 if `targetDir` lies clockwise of `fwd` as seen from `up`, -1 if anticlockwise, and 0 if their cross product
/// rounds to no hundredths.
int AngleDir(Vector3 fwd, Vector3 targetDir, Vector3 up = Vector3::Up);
/// Degrees from 0 to below 360, seen from above. Heights count.
float ClockwiseTurn(Vector3 from, Vector3 to);
/// A vector of length 1, or zero at a straight angle. Heights count.
Vector3 AngleBisector(Vector3 predPos, Vector3 curPos, Vector3 succPos);
Vector3 AngleBisector(Vector3 predPos, Vector3 curPos1, Vector3 curPos2, Vector3 succPos);

/// Where a point lies against the line through two ends. If the ends are one place, `R` and `S` are 0.
struct LineOffset
{
    /// The distance to the whole line.
    float Distance = 0;
    /// The place along the line: 0 at the first end and 1 at the second.
    float R = 0;
    /// The place across the line, positive to the right.
    float S = 0;
    /// The nearest point between the ends, at the point's own height.
    Vector3 SegPoint;
};
LineOffset DistanceToLineR(Vector3 p, Vector3 endA, Vector3 endB);
/// Rounded to tenths.
float DistanceToLine(Vector3 p, Vector3 endA, Vector3 endB);
/// All rounded to hundredths. Here `S` is the signed root of the distance times the line's length.
LineOffset DistanceToLineRounded(Vector3 p, Vector3 endA, Vector3 endB);

struct DoublePoint
{
    double X = 0;
    /// Stands for z.
    double Y = 0;
};
/// Goes by the even-odd rule. Of the outline, the sides towards low x and z belong to the polygon.
bool PointInsidePolygon(PointSpan poly, Vector3 point);
bool PointInsidePolygon(std::span<const DoublePoint> poly, Vector3 point);
/// Of the outline, the sides towards high x and z belong to the polygon.
bool PointInsideOrOnLinePolygon(PointSpan poly, Vector3 point);

struct Circle
{
    Vector3 Center;
    float Radius = 0;
};
/// None for points in line, and for a radius above about 2,000.
std::optional<Circle> FindCircumCircle(Vector3 a, Vector3 b, Vector3 c);
}
}

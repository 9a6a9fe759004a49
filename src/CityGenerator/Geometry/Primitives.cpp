/*
 * Answers questions about points, segments, polygons and rectangles on the x-z plane with
 * functions that keep no state. One segment test carries the searches along polygons and circles
 * and also finds the centre of a circle through three points. One signed area gives the side of a
 * line and, divided by the line's length, the distance from it. Some functions round their input
 * and others their result, so two that look alike can disagree close to an edge.
 */
#include "CityGenerator/Geometry/Primitives.h"

#include <functional>

namespace Game::CityGenerator::ZeltUtils
{
namespace
{
// The height is rounded too, which `AngleDir` needs for its cross product.
Vector3 OnGrid(Vector3 point)
{
    return {RoundToHundredths(point.X), RoundToHundredths(point.Y), RoundToHundredths(point.Z)};
}

// Whether there is a gap between two ranges, whose ends may come in either order. The comparisons
// are strict, so 0 to 2 and 5 to 2 share the 2 and are not apart.
bool AreApart(float a1, float a2, float b1, float b2)
{
    return (a1 < b1 && a1 < b2 && a2 < b1 && a2 < b2) || (a1 > b1 && a1 > b2 && a2 > b1 && a2 > b2);
}

/// The distance of `p` to the right of a line, times the line's length.
float AreaToRight(Vector3 p, Vector3 endA, Vector3 endB)
{
    // For a line from the origin to z = 2 and a point at x = 3, z = 1 this is 1 * 0 - 3 * -2 = 6,
    // distance 3 times length 2.
    return (p.Z - endA.Z) * (endA.X - endB.X) - (p.X - endA.X) * (endA.Z - endB.Z);
}

// Counts the edges that a ray from the point towards +x crosses; an odd number means inside.
// `Number` is the type the crossing is worked out in, and `isBefore` decides which sides of the
// outline belong to the polygon.
template <class Number, class Point, class Read, class Before>
bool CrossesOddly(std::span<const Point> poly, Vector3 point, Read read, Before isBefore)
{
    bool isInside = false;
    // `j` trails `i` by one, so the closing edge comes first. With no points `j` wraps round, but
    // the body does not run.
    for (size_t i = 0, j = poly.size() - 1; i < poly.size(); j = i++)
    {
        const auto [xi, zi] = read(poly[i]);
        const auto [xj, zj] = read(poly[j]);
        const Number x = point.X;
        const Number z = point.Z;
        // A level edge fails the first test, so the division by `zj - zi` is not reached with
        // zero. For a square from 0 to 4, a point at x = 4 is outside with `less` (4 < 4 fails)
        // and inside with `less_equal`.
        if (isBefore(z, zj) != isBefore(z, zi) && isBefore(x, (xj - xi) * (z - zi) / (zj - zi) + xi))
            isInside = !isInside;
    }
    return isInside;
}
}

float RoundToTenths(float value)
{
    return Math::Round(value * 10) / 10;
}

float RoundToHundredths(float value)
{
    return Math::Round(value * 100) / 100;
}

float GroundDistance(Vector3 a, Vector3 b)
{
    return Distance(a.XZ(), b.XZ());
}

Vector3 RightOf(Vector3 step)
{
    const Vector3 direction = step.Normalized();
    // The second normalisation makes up for a slope: a step of (0, 3, 4) gives 0.8 for x before it
    // and 1 after.
    return Vector3{direction.Z, 0, -direction.X}.Normalized();
}

Points Reversed(PointSpan points)
{
    return {points.rbegin(), points.rend()};
}

std::optional<Vector3> LineIntersectionUnRounded(Vector3 p1, Vector3 p2, Vector3 p3, Vector3 p4)
{
    if (AreApart(p1.X, p2.X, p3.X, p4.X) || AreApart(p1.Z, p2.Z, p3.Z, p4.Z))
        return std::nullopt;

    const Vector3 a = p2 - p1;
    const Vector3 b = p3 - p4;
    const Vector3 c = p1 - p3;
    // `alongFirst / whole` and `alongSecond / whole` are the shares of the way along each segment.
    // For (0, 0) to (4, 0) against (1, -1) to (1, 3), `whole` is 16 and both others are 4, so they
    // meet a quarter along, at (1, 0).
    const float whole = a.Z * b.X - a.X * b.Z;
    const float alongFirst = c.X * b.Z - c.Z * b.X;
    const float alongSecond = a.X * c.Z - a.Z * c.X;
    const auto isOnSegment = [whole](float along) {
        // Compares before dividing, so the range turns round with the sign of `whole`.
        return whole > 0 ? along >= 0 && along <= whole : along <= 0 && along >= whole;
    };
    if (whole == 0 || !isOnSegment(alongFirst) || !isOnSegment(alongSecond))
        return std::nullopt;
    return Vector3{p1.X + a.X * alongFirst / whole, 0, p1.Z + a.Z * alongFirst / whole};
}

std::optional<Vector3> LineIntersection(Vector3 p1, Vector3 p2, Vector3 p3, Vector3 p4)
{
    return LineIntersectionUnRounded(OnGrid(p1), OnGrid(p2), OnGrid(p3), OnGrid(p4));
}

std::optional<Vector3> IntersectsList(Vector3 p0, Vector3 p1, PointSpan polygon, bool loopEnd)
{
    // Adding on the left avoids `size() - 1`, which would wrap for an empty polygon. Edges are
    // tried in list order, so the hit need not be the one nearest to `p0`.
    for (size_t i = 0; i + (loopEnd ? 0 : 1) < polygon.size(); ++i)
        if (const auto met = LineIntersectionUnRounded(p0, p1, polygon[i], polygon[(i + 1) % polygon.size()]))
            return met;
    return std::nullopt;
}

std::optional<Vector3> FindInterpolatedPointInList(Vector3 p0, Vector3 p1, PointSpan polygon)
{
    for (size_t i = 0; i < polygon.size(); ++i)
    {
        const Vector3 from = polygon[i];
        const Vector3 to = polygon[(i + 1) % polygon.size()];
        if (const auto met = LineIntersection(p0, p1, from, to))
            return Lerp(from, to, GroundDistance(from, *met) / Distance(from, to));
    }
    return std::nullopt;
}

Points PlotCircle(Vector3 center, float radius, int segments)
{
    Points circle;
    for (int k = 0; k < segments; ++k)
    {
        const float angle = static_cast<float>(k) * Math::Pi * 2 / static_cast<float>(segments);
        circle.push_back(center + Vector3{std::sin(angle), 0, std::cos(angle)} * radius);
    }
    return circle;
}

std::optional<Vector3> CircleIntersectsLine(Vector3 center, float radius, int segments, Vector3 p0, Vector3 p1)
{
    // The test is against the chords, not the true circle, and a segment wholly inside them meets
    // nothing. With 4 segments the chords come as near as 0.71 of the radius.
    const Points circle = PlotCircle(center, radius, segments);
    for (size_t k = 0; k < circle.size(); ++k)
        if (const auto met = LineIntersectionUnRounded(circle[k], circle[(k + 1) % circle.size()], p0, p1))
            return met;
    return std::nullopt;
}

Vector3 GetNormal(Vector3 start, Vector3 end)
{
    return {-(end.Z - start.Z), end.Y - start.Y, end.X - start.X};
}

float DotProduct(Vector3 first, Vector3 second)
{
    return first.X * second.X + first.Z * second.Z;
}

// The axis need not have unit length, since it stretches both shadows alike.
bool IsOverlapping(Vector3 normal, const Footprint& r1, const Footprint& r2)
{
    const auto shadowOf = [normal](const Footprint& r) -> std::pair<float, float> {
        return std::minmax(
            {DotProduct(r[0], normal), DotProduct(r[1], normal), DotProduct(r[2], normal), DotProduct(r[3], normal)});
    };
    const auto [min1, max1] = shadowOf(r1);
    const auto [min2, max2] = shadowOf(r2);
    return min1 <= max2 && min2 <= max1;
}

bool SATRectangleRectangle(const Footprint& r1, const Footprint& r2)
{
    // Two neighbouring edges of each rectangle are enough, as the opposite ones are parallel. One
    // axis with a gap proves them apart. An edge without length gives a zero axis, on which
    // everything overlaps.
    return IsOverlapping(GetNormal(r1[1], r1[2]), r1, r2) && IsOverlapping(GetNormal(r1[0], r1[1]), r1, r2) &&
           IsOverlapping(GetNormal(r2[1], r2[2]), r1, r2) && IsOverlapping(GetNormal(r2[0], r2[1]), r1, r2);
}

bool BoundsIntersect(PointSpan extBoundary, PointSpan interiorBound)
{
    for (size_t i = 0; i < extBoundary.size(); ++i)
        for (const Vector3 point : interiorBound)
            if (AreaToRight(point, extBoundary[i], extBoundary[(i + 1) % extBoundary.size()]) > 0)
                return true;
    return false;
}

Vector3 FindCentroid(PointSpan vertices, CentroidHeight height)
{
    if (vertices.empty())
        return {};

    // Measured from the first corner, since a small polygon far from the origin would drown in its products.
    const Vector3 origin = vertices[0].WithY(0);
    float doubleArea = 0;
    Vector3 weighted;
    Vector3 sum;
    float lowest = vertices[0].Y;
    float highest = 0;
    for (size_t i = 0; i < vertices.size(); ++i)
    {
        const Vector3 from = vertices[i] - origin;
        const Vector3 to = vertices[(i + 1) % vertices.size()] - origin;
        const float cross = from.X * to.Z - from.Z * to.X;
        doubleArea += cross;
        // Weighs each triangle from the origin by its doubled area. Corners (10, 10), (13, 10) and
        // (10, 13) give one cross of 9 and a sum of (27, 27); divided by 9 * 3 and moved back that
        // is (11, 11). The direction of the outline cancels out.
        weighted += (from + to) * cross;
        sum += from;
        if (i + 1 < vertices.size())
        {
            lowest = std::min(lowest, from.Y);
            highest = std::max(highest, from.Y);
        }
    }

    const Vector3 mean = sum / static_cast<float>(vertices.size());
    const Vector3 center = origin + (doubleArea == 0 ? mean : weighted / (doubleArea * 3));
    switch (height)
    {
    case CentroidHeight::Mean: return center.WithY(mean.Y);
    case CentroidHeight::Lowest: return center.WithY(lowest);
    case CentroidHeight::Highest: return center.WithY(highest);
    default: return center.WithY(0);
    }
}

int AngleDir(Vector3 fwd, Vector3 targetDir, Vector3 up)
{
    // The rounding depends on the lengths passed in: for level unit vectors, turns below about
    // 0.29 degrees count as straight.
    const float side = Dot(OnGrid(Cross(fwd, targetDir)), up);
    return (side > 0) - (side < 0);
}

float ClockwiseTurn(Vector3 from, Vector3 to)
{
    const float angle = Angle(from, to);
    // `Angle` does not tell the sides apart, so the vector to the right of `from` does: from +z to
    // -x it is 90 degrees, on the left, hence 270.
    return Dot(to, Cross(Vector3::Up, from)) >= 0 ? angle : 360 - angle;
}

Vector3 AngleBisector(Vector3 predPos, Vector3 curPos, Vector3 succPos)
{
    return AngleBisector(predPos, curPos, curPos, succPos);
}

Vector3 AngleBisector(Vector3 predPos, Vector3 curPos1, Vector3 curPos2, Vector3 succPos)
{
    // Both arms are brought to length 1 first, so that the longer one does not pull the result
    // towards itself.
    return ((predPos - curPos1).Normalized() + (succPos - curPos2).Normalized()).Normalized();
}

LineOffset DistanceToLineR(Vector3 p, Vector3 endA, Vector3 endB)
{
    const Vector3 line = endB - endA;
    const float lengthSquared = DotProduct(line, line);
    // Ends that differ in height alone land here too, which avoids dividing by zero below.
    if (lengthSquared == 0)
        return {.Distance = GroundDistance(p, endA), .SegPoint = endA.WithY(p.Y)};
    const float r = DotProduct(p - endA, line) / lengthSquared;
    const float s = AreaToRight(p, endA, endB) / std::sqrt(lengthSquared);
    return {std::abs(s), r, s, Lerp(endA, endB, r).WithY(p.Y)};
}

float DistanceToLine(Vector3 p, Vector3 endA, Vector3 endB)
{
    return RoundToTenths(DistanceToLineR(p, endA, endB).Distance);
}

LineOffset DistanceToLineRounded(Vector3 p, Vector3 endA, Vector3 endB)
{
    const LineOffset exact = DistanceToLineR(p, endA, endB);
    const float r = RoundToHundredths(exact.R);
    const float area = AreaToRight(p, endA, endB);
    // `R` is rounded before the point is placed, so on a line of 200 metres `SegPoint` moves in
    // steps of 2. An area of 12 gives an `S` of 3.46 whatever the line's length.
    return {RoundToHundredths(exact.Distance), r, RoundToHundredths(Math::Sign(area) * std::sqrt(std::abs(area))),
            Lerp(endA, endB, r).WithY(p.Y)};
}

bool PointInsidePolygon(PointSpan poly, Vector3 point)
{
    return CrossesOddly<float>(poly, point, std::mem_fn(&Vector3::XZ), std::less());
}

bool PointInsidePolygon(std::span<const DoublePoint> poly, Vector3 point)
{
    return CrossesOddly<double>(poly, point, std::identity(), std::less());
}

bool PointInsideOrOnLinePolygon(PointSpan poly, Vector3 point)
{
    return CrossesOddly<float>(poly, point, std::mem_fn(&Vector3::XZ), std::less_equal());
}

std::optional<Circle> FindCircumCircle(Vector3 a, Vector3 b, Vector3 c)
{
    constexpr float Reach = 2000;
    const Vector3 middle1 = Lerp(a, b, 0.5f);
    const Vector3 middle2 = Lerp(b, c, 0.5f);
    // Both perpendicular bisectors are drawn as segments reaching this far each way, and the
    // centre is where they cross. Two equal neighbours give a segment without length, and thus no
    // circle.
    const Vector3 across1 = -RightOf(b - a) * Reach;
    const Vector3 across2 = -RightOf(c - b) * Reach;
    const auto center = LineIntersection(middle1 + across1, middle1 - across1, middle2 + across2, middle2 - across2);
    if (!center)
        return std::nullopt;
    return Circle{*center, GroundDistance(a, *center)};
}
}

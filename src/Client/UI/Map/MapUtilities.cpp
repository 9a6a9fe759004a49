/*
 * Searches lists of marks and does plane geometry on polygons, without keeping state between
 * calls. Edges are walked by index, and After supplies the end of each, which closes the outline.
 * The overlap of two polygons is built from the inside test, the segment crossing and a sort by
 * angle. The choice among polygons by outline length rests on that overlap.
 */
#include "Client/UI/Map/MapUtilities.h"

#include "Shared/User/IMapActivity.h"

namespace Game::MapUtilities
{
namespace
{
Vector2 After(const Polygon& polygon, size_t corner)
{
    // The remainder closes the outline: with 4 corners, corner 3 is followed by (3 + 1) % 4 = 0.
    // The polygon must not be empty, as the remainder by zero is undefined.
    return polygon[(corner + 1) % polygon.size()];
}

double Cross(Vector2 a, Vector2 b)
{
    // Doubles keep the digits that a difference of two nearly equal float products would lose.
    return static_cast<double>(a.X) * b.Y - static_cast<double>(a.Y) * b.X;
}

void OrderAroundMiddle(Polygon& points)
{
    // The average of the corners of a convex shape lies within it, so sorting by the angle seen
    // from there gives an outline that does not cross itself.
    Vector2 middle;
    for (const Vector2 point : points)
        middle += point / static_cast<float>(points.size());
    std::ranges::stable_sort(points, {},
                             [middle](Vector2 point) { return std::atan2(point.Y - middle.Y, point.X - middle.X); });
}

float LengthOfOutline(const Polygon& polygon)
{
    float length = 0;
    for (size_t i = 0; i < polygon.size(); ++i)
        length += Distance(polygon[i], After(polygon, i));
    return length;
}
}

MapMarkHandle GetCodeInitialMark(const std::string& code, const MapMarks& marks)
{
    const auto found =
        std::ranges::find_if(marks, [&](const MapMarkHandle& mark) { return mark && mark->Code() == code; });
    return found == marks.end() ? MapMarkHandle() : *found;
}

const IMapActivity* GetActivityInMarks(const std::string& code, const MapMarks& marks)
{
    for (const MapMarkHandle& mark : marks)
        if (mark && mark->Activity() && mark->Activity()->ID() == code)
            return mark->Activity();
    return nullptr;
}

Rect GetOptimalRect(std::span<const Vector3> points)
{
    // Reads the first point unconditionally, so an empty span is not allowed.
    Vector2 min = points.front().XZ();
    Vector2 max = min;
    for (const Vector3 point : points)
    {
        min = Min(min, point.XZ());
        max = Max(max, point.XZ());
    }
    return Rect::FromMinMax(min, max);
}

bool IsPointInsidePolygon(Vector2 point, const Polygon& polygon)
{
    bool isInside = false;
    for (size_t i = 0; i < polygon.size(); ++i)
    {
        const Vector2 from = polygon[i];
        const Vector2 step = After(polygon, i) - from;
        // One end must be above the point and the other not, so a horizontal edge never reaches
        // the division by step.Y, and a corner shared by two edges is not counted twice. In the
        // square from (0,0) to (4,4), the point (1,2) has only the edge at x = 4 on its right: one
        // flip, so it is inside.
        if ((from.Y > point.Y) != (After(polygon, i).Y > point.Y) &&
            point.X < step.X * (point.Y - from.Y) / step.Y + from.X)
            isInside = !isInside;
    }
    return isInside;
}

Vector2 GetClosestPointInSegment(Vector2 point, Vector2 from, Vector2 to)
{
    const float along = Dot(point - from, to - from);
    // A segment of zero length gives along = 0 and returns here before the division by its length.
    return along <= 0 ? from : Lerp(from, to, along / (to - from).LengthSquared());
}

Vector2 GetClosestBorderPointTo(Vector2 point, const Polygon& polygon)
{
    Vector2 closest;
    for (size_t i = 0; i < polygon.size(); ++i)
    {
        const Vector2 candidate = GetClosestPointInSegment(point, polygon[i], After(polygon, i));
        // The first candidate is taken unseen, because closest does not yet hold a point of the
        // border.
        if (i == 0 || (candidate - point).LengthSquared() < (closest - point).LengthSquared())
            closest = candidate;
    }
    return closest;
}

std::optional<Vector2> GetIntersectionPoint(Vector2 from, Vector2 to, Vector2 otherFrom, Vector2 otherTo)
{
    constexpr double Tolerance = 1e-9;
    // Zero for parallel segments and for one without length. For (0,0)-(4,0) and (1,-1)-(1,3) it
    // is 16, and both shares are 4 / 16 = 0.25, which gives the point (1,0).
    const double determinant = Cross(to - from, otherTo - otherFrom);
    if (std::abs(determinant) <= Tolerance)
        return std::nullopt;
    const double along = Cross(otherFrom - from, otherTo - otherFrom) / determinant;
    const double alongOther = Cross(otherFrom - from, to - from) / determinant;
    if (std::min(along, alongOther) < -Tolerance || std::max(along, alongOther) > 1 + Tolerance)
        return std::nullopt;
    return Lerp(from, to, static_cast<float>(along));
}

Polygon GetIntersectionOfPolygons(const Polygon& first, const Polygon& second)
{
    Polygon overlap;
    const auto add = [&overlap](Vector2 point) {
        // A corner that lies on the other outline can be found by more than one of the steps
        // below, and is kept once.
        if (std::ranges::none_of(overlap, [point](Vector2 known) { return Approximately(known, point); }))
            overlap.push_back(point);
    };
    for (const Vector2 corner : first)
        if (IsPointInsidePolygon(corner, second))
            add(corner);
    for (const Vector2 corner : second)
        if (IsPointInsidePolygon(corner, first))
            add(corner);
    for (size_t i = 0; i < first.size(); ++i)
        for (size_t k = 0; k < second.size(); ++k)
            if (const auto crossing = GetIntersectionPoint(first[i], After(first, i), second[k], After(second, k)))
                add(*crossing);
    // The points were gathered by kind, not along the outline, and the length measured later
    // depends on their order.
    OrderAroundMiddle(overlap);
    return overlap;
}

std::string GetIdPolyWithLargeLengthContour(const Polygon& area, const OrderedMap<std::string, Polygon>& polygons)
{
    std::string best;
    // Below any length, so that the first polygon wins even with an overlap of 0. The strict
    // comparison keeps the earlier one on a tie.
    float longest = -1;
    for (const auto& [id, polygon] : polygons)
        if (const float length = LengthOfOutline(GetIntersectionOfPolygons(area, polygon)); length > longest)
        {
            best = id;
            longest = length;
        }
    return best;
}
}

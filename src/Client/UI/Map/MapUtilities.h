#pragma once

#include "Client/UI/Map/MapMarkBase.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Base/Rect.h"

#include <span>

/// Searches among marks, and flat polygons, whose last point joins the first.
namespace Game::MapUtilities
{
using Polygon = std::vector<Vector2>;

/// The first with that code, or none.
MapMarkHandle GetCodeInitialMark(const std::string& code, const MapMarks& marks);
/// The first activity of a mark with that `ID`, or null.
const IMapActivity* GetActivityInMarks(const std::string& code, const MapMarks& marks);

/// The rectangle around at least one place of the world, in x and z.
Rect GetOptimalRect(std::span<const Vector3> points);
/// Goes by the even-odd rule.
bool IsPointInsidePolygon(Vector2 point, const Polygon& polygon);
Vector2 GetClosestPointInSegment(Vector2 point, Vector2 from, Vector2 to);
/// Zero for an empty polygon.
Vector2 GetClosestBorderPointTo(Vector2 point, const Polygon& polygon);
/// Where two segments cross, ends included. Parallel ones have no such point.
std::optional<Vector2> GetIntersectionPoint(Vector2 from, Vector2 to, Vector2 otherFrom, Vector2 otherTo);
/// The overlap of two convex polygons.
Polygon GetIntersectionOfPolygons(const Polygon& first, const Polygon& second);
/// The polygon whose overlap with `area` has the longest outline; the first if none overlaps, and "" if there is none.
std::string GetIdPolyWithLargeLengthContour(const Polygon& area, const OrderedMap<std::string, Polygon>& polygons);
}

#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <span>

/// Polygons on the ground: the last point joins the first, and only x and z count unless heights are named.
namespace Game::ZeltGeometryUtils
{
/// Goes by the even-odd rule. Of a square, the edges at the lower x and z are inside and the other two are not.
bool ContainsPointByHorizontal(std::span<const Vector3> polyPoints, Vector3 p);
/// Whether the polygon holds the point, and this lies strictly between `minY + deltaHeightMin` and
/// `maxY + deltaHeightMax`.
bool ContainsPoint(std::span<const Vector3> polyPoints, Vector3 point, float minY, float maxY, float deltaHeightMin,
                   float deltaHeightMax);
/// Throws `std::invalid_argument` without points.
void CalculateMinMaxYForPoints(std::span<const Vector3> points, float& minY, float& maxY);
/// Measured in space; the earlier of two that are as near, and zero without points.
Vector3 GetNearestPointToPoint(std::span<const Vector3> points, Vector3 keyPoint);
/// Level, of length 1, halving the corner, to the left of the outline's direction.
Vector3 DirectionInsidePoint(std::span<const Vector3> outsideLine, int indexPrev, int indexCurrent, int indexNext);
}

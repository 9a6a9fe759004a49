/*
 * Works out containment, heights, nearest corner and inward direction from a list of corners,
 * keeping no state between calls. The test with heights goes on to the level test only if the
 * height fits.
 */
#include "Client/Zones/ZeltGeometryUtils.h"

#include <stdexcept>

namespace Game::ZeltGeometryUtils
{
bool ContainsPointByHorizontal(std::span<const Vector3> polyPoints, Vector3 p)
{
    bool isInside = false;
    // The closing edge, from the last corner to the first, is tested first. Without points `j`
    // wraps around, but the body does not run.
    for (size_t i = 0, j = polyPoints.size() - 1; i < polyPoints.size(); j = i++)
    {
        const Vector3 a = polyPoints[i];
        const Vector3 b = polyPoints[j];
        // One end of the edge counts and the other does not, so a line through a shared corner is
        // not counted twice. A level edge is skipped, which keeps the division below from a zero.
        const bool isBeside = (a.Z <= p.Z && p.Z < b.Z) || (b.Z <= p.Z && p.Z < a.Z);
        if (isBeside && p.X < a.X + (p.Z - a.Z) * (b.X - a.X) / (b.Z - a.Z))
            isInside = !isInside;
    }
    return isInside;
}

bool ContainsPoint(std::span<const Vector3> polyPoints, Vector3 point, float minY, float maxY, float deltaHeightMin,
                   float deltaHeightMax)
{
    return point.Y > minY + deltaHeightMin && point.Y < maxY + deltaHeightMax &&
           ContainsPointByHorizontal(polyPoints, point);
}

void CalculateMinMaxYForPoints(std::span<const Vector3> points, float& minY, float& maxY)
{
    if (points.empty())
        throw std::invalid_argument("Expected at least one point to take heights from");
    const auto [lowest, highest] = std::ranges::minmax(points, {}, &Vector3::Y);
    minY = lowest.Y;
    maxY = highest.Y;
}

Vector3 GetNearestPointToPoint(std::span<const Vector3> points, Vector3 keyPoint)
{
    if (points.empty())
        return Vector3::Zero;
    return std::ranges::min(points, {}, [keyPoint](Vector3 point) { return Distance(point, keyPoint); });
}

Vector3 DirectionInsidePoint(std::span<const Vector3> outsideLine, int indexPrev, int indexCurrent, int indexNext)
{
    // Both normals get length 1 before they are added, so the longer edge does not pull the
    // direction to its side.
    const Vector3 before = Cross(outsideLine[indexPrev] - outsideLine[indexCurrent], Vector3::Up).Normalized();
    const Vector3 after = Cross(outsideLine[indexCurrent] - outsideLine[indexNext], Vector3::Up).Normalized();
    return -(before + after).Normalized();
}
}

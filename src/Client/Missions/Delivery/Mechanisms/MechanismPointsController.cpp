/*
 * Picks the city points that lie in a band around the route's line and within its walls, and shows
 * them for a side task. The selection works on plain positions and gives indexes, by which the
 * matching views are started and their signals merged into one stream.
 */
#include "Client/Missions/Delivery/Mechanisms/MechanismPointsController.h"

#include "Client/Zones/ZeltGeometryUtils.h"
#include "Engine/Reactive/Streams.h"

namespace Game::MechanismPointsController
{
namespace
{
constexpr int ExpandTryCount = 10;
/// Metres.
constexpr int ExpandDistanceDelta = 10;

bool IsWithinWalls(const MechanismRoute& route, Vector3 position)
{
    return route.Walls.empty() || ZeltGeometryUtils::ContainsPointByHorizontal(route.Walls, position);
}
}

float GetDistanceToLine(Vector3 start, Vector3 end, Vector3 target)
{
    const Vector2 along = (end - start).XZ();
    const Vector2 off = (start - target).XZ();
    // If both ends meet on the ground there is no line, and dividing by its length would fail, so
    // the distance to the start counts.
    if (along.Length() <= Math::ShortestDirection)
        return off.Length();
    // The cross product divided by the line's length is the height above it. From (0, 0) to (10,
    // 0), a target at (5, 3) gives 30 / 10 = 3.
    return std::abs(along.X * off.Y - along.Y * off.X) / along.Length();
}

std::vector<size_t> SelectPoints(std::span<const Vector3> positions, const MechanismPointsBand& band)
{
    std::vector<size_t> selected;
    for (int attempt = 0; attempt < ExpandTryCount; ++attempt)
    {
        const auto nearest = static_cast<float>(band.MinPointDistance);
        // Only the outer limit grows: a maximum of 50 is tried as 50, 60 and so on up to 140. If
        // that still holds too few points, those found are returned.
        const auto farthest = static_cast<float>(band.MaxPointDistance + attempt * ExpandDistanceDelta);
        selected.clear();
        for (size_t index = 0; index < positions.size(); ++index)
        {
            const float distance = GetDistanceToLine(band.Route.Start, band.Route.End, positions[index]);
            if (distance >= nearest && distance <= farthest && IsWithinWalls(band.Route, positions[index]))
                selected.push_back(index);
        }
        if (std::ssize(selected) >= band.MinPointsCount)
            break;
    }
    return selected;
}

Observable<> ShowPoints(std::span<const Ref<MechanismPointView>> points, MechanismPointType type,
                        const MechanismPointsBand& band, DisposableGroup& owner)
{
    std::vector<Vector3> positions;
    for (const Ref<MechanismPointView>& point : points)
        positions.push_back(point->GetTransform().Position());

    std::vector<Observable<>> taken;
    for (const size_t index : SelectPoints(positions, band))
    {
        points[index]->Init({.Type = type}).AddTo(owner);
        taken.push_back(points[index]->Activated());
    }
    return Streams::Merge(taken);
}
}

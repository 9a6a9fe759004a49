#include "Client/Navigation/CornerClearanceModifier.h"

#include "Client/Navigation/NavigationPath.h"
#include "Engine/Navigation/NavigationArea.h"

#include <utility>

namespace Game
{
DESCRIBE_TYPE(CornerClearanceModifier, PathModifier);

namespace
{
/// Metres.
constexpr float CornerClearance = 2.5f;
}

Vector3 AwayFromCorner(const NavigationMesh& mesh, Vector3 before, Vector3 corner, Vector3 after)
{
    const Vector3 course = ((corner - before).Normalized() + (after - corner).Normalized()).WithY(0).Normalized();
    const Vector3 right{course.Z, 0, -course.X};
    const bool turnsRight = Cross(corner - before, after - corner).Y > 0;
    // Half way to the other side of a gap that is too narrow for the whole clearance.
    const std::optional<Vector3> far =
        mesh.NearestPoint(corner + (turnsRight ? -right : right) * (2 * CornerClearance), 2 * CornerClearance);
    return far ? Lerp(corner, *far, 0.5f) : corner;
}

void CornerClearanceModifier::Process(NavigationPath& path)
{
    const NavigationMesh* mesh = NavigationArea::CurrentMesh();
    if (!mesh || path.Count() < 3)
        return;
    const std::span<Vector3> points = path.Storage();
    Vector3 before = points[0];
    for (int index = 1; index + 1 < path.Count(); ++index)
        before = std::exchange(points[index], AwayFromCorner(*mesh, before, points[index], points[index + 1]));
}
}

/*
 * Box geometry on a center and a full size. Contains asks whether ClosestPoint leaves a point
 * where it is, and Intersects asks Contains about an enlarged box, so both come down to Min() and
 * Max().
 */
#include "Engine/Base/Bounds.h"

#include "Engine/Base/Matrix4.h"

namespace Engine
{
DESCRIBE(Bounds, FIELD(Center), FIELD(Size));

void Bounds::Encapsulate(Vector3 point)
{
    Encapsulate(Bounds{point, Vector3::Zero});
}

void Bounds::Encapsulate(const Bounds& other)
{
    *this = FromMinMax(Engine::Min(Min(), other.Min()), Engine::Max(Max(), other.Max()));
}

Bounds Bounds::Transformed(const Matrix4& matrix) const
{
    Vector3 size;
    // Absolute columns keep a turn from shrinking the box: size (2, 4, 0) turned 90 degrees about
    // Z gives (4, 2, 0).
    for (int axis = 0; axis < 3; ++axis)
        size += Abs(matrix.Columns[axis].XYZ()) * Size[axis];
    return {matrix.TransformPoint(Center), size};
}

bool Bounds::Contains(Vector3 point) const
{
    return ClosestPoint(point) == point;
}
bool Bounds::Intersects(const Bounds& other) const
{
    // Sizes 2 and 4 meet while the centers are at most 3 apart on each axis.
    return Bounds{Center, Size + other.Size}.Contains(other.Center);
}
Vector3 Bounds::ClosestPoint(Vector3 point) const
{
    return Engine::Max(Min(), Engine::Min(point, Max()));
}

std::optional<float> Bounds::Cast(const Ray& ray) const
{
    // Starting at 0 ignores what lies behind the origin.
    float enter = 0;
    float leave = Math::Infinity;
    for (int axis = 0; axis < 3; ++axis)
    {
        const float low = Min()[axis] - ray.Origin[axis];
        const float high = Max()[axis] - ray.Origin[axis];
        const float speed = ray.Direction[axis];
        if (speed != 0)
        {
            enter = std::max(enter, std::min(low / speed, high / speed));
            leave = std::min(leave, std::max(low / speed, high / speed));
        }
        else if (low > 0 || high < 0)
            return std::nullopt;
    }
    return enter <= leave ? std::optional(enter) : std::nullopt;
}
}

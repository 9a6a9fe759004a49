#pragma once

#include "Engine/Base/Vector3.h"

namespace Engine
{
struct Ray
{
    Vector3 Origin;
    /// A vector of length 1, or zero.
    Vector3 Direction = Vector3::Forward;

    Ray() = default;
    /// `direction` may have any length.
    Ray(Vector3 origin, Vector3 direction) : Origin(origin), Direction(direction.Normalized()) {}

    Vector3 PointAt(float distance) const { return Origin + Direction * distance; }
};
}

#pragma once

#include "Engine/Physics/Simulation/Bullet.h"

namespace Engine
{
class Transform;
}

namespace Engine::Simulation
{

struct Pose
{
    Vector3 Position;
    Quaternion Rotation;

    static Pose InWorld(const Transform& transform);
    /// The pose along the axes of `ancestor`, in metres. It is worked out from the local values, so it keeps its bits
    /// while the ancestor moves.
    static Pose Below(const Transform& ancestor, const Transform& transform, Vector3 localPoint);

    bool IsFinite() const { return Position.IsFinite() && std::isfinite(Dot(Rotation, Rotation)); }
    btTransform ToPlacement() const { return btTransform(ToBullet(Rotation), ToBullet(Position)); }

    bool operator==(const Pose&) const = default;
};
}

/*
 * Turns scene transforms into unscaled poses, straight from world values or by climbing the
 * parents up to an ancestor.
 */
#include "Engine/Physics/Simulation/Pose.h"

#include "Engine/Scene/Transform.h"

namespace Engine::Simulation
{
Pose Pose::InWorld(const Transform& transform)
{
    return {transform.Position(), transform.Rotation()};
}

Pose Pose::Below(const Transform& ancestor, const Transform& transform, Vector3 localPoint)
{
    Pose pose{localPoint};
    // `ancestor` must be `transform` itself or one of its parents, or the climb runs past the
    // root.
    for (const Transform* level = &transform; level != &ancestor; level = level->Parent())
    {
        pose.Position = level->LocalPosition() + level->LocalRotation() * Scale(pose.Position, level->LocalScale());
        pose.Rotation = level->LocalRotation() * pose.Rotation;
    }
    pose.Position = Scale(pose.Position, ancestor.Scale());
    return pose;
}
}

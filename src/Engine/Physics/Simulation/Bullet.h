#pragma once

// The headers of this folder are for the .cpp files of the physics module only.

#include "Engine/Base/Quaternion.h"

#include <btBulletDynamicsCommon.h>

namespace Engine::Simulation
{
inline btVector3 ToBullet(Vector3 vector)
{
    return {vector.X, vector.Y, vector.Z};
}
inline btQuaternion ToBullet(Quaternion rotation)
{
    return {rotation.X, rotation.Y, rotation.Z, rotation.W};
}
inline Vector3 FromBullet(const btVector3& vector)
{
    return {vector.x(), vector.y(), vector.z()};
}
inline Quaternion FromBullet(const btQuaternion& rotation)
{
    return {rotation.x(), rotation.y(), rotation.z(), rotation.w()};
}

/// A box along the axes of the world.
struct Extent
{
    btVector3 Min;
    btVector3 Max;

    static Extent Of(const btCollisionShape& shape, const btTransform& placement)
    {
        Extent extent;
        shape.getAabb(placement, extent.Min, extent.Max);
        return extent;
    }

    Extent Grown(float margin) const
    {
        const btVector3 growth(margin, margin, margin);
        return {Min - growth, Max + growth};
    }
    /// All the room it passes through.
    Extent Swept(const btVector3& motion) const
    {
        Extent swept = *this;
        swept.Min.setMin(Min + motion);
        swept.Max.setMax(Max + motion);
        return swept;
    }
    bool Overlaps(const Extent& other) const { return TestAabbAgainstAabb2(Min, Max, other.Min, other.Max); }
};
}

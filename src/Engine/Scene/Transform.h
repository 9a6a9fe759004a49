#pragma once

#include "Engine/Base/Matrix4.h"
#include "Engine/Base/Quaternion.h"
#include "Engine/Scene/Component.h"

namespace Engine
{
/// Works out the local position of a transform from something else, as a layout does.
class ITransformDriver
{
public:
    /// Called before the position is read: the moment to call `Transform::SetDrivenPosition`.
    virtual void BeforePositionRead() = 0;
    /// Someone other than the driver wrote the local or world position.
    virtual void AfterPositionWritten(Vector3 localPosition) = 0;

protected:
    ~ITransformDriver() = default;
};

/// Where a scene object is. Every object has one; it is a component so that references can name it.
/// World values are worked out when they are read.
class Transform final : public Component
{
public:
    Vector3 LocalPosition() const;
    Quaternion LocalRotation() const { return _localRotation; }
    Vector3 LocalScale() const { return _localScale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);
    void SetLocalPose(Vector3 position, Quaternion rotation);

    Vector3 Position() const { return World().Position; }
    Quaternion Rotation() const { return World().Rotation; }
    /// The product of the scales above; exact unless a rotation lies below an uneven scale.
    Vector3 Scale() const { return World().Scale; }
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetPose(Vector3 position, Quaternion rotation);

    Vector3 Right() const { return Rotation() * Vector3::Right; }
    Vector3 Up() const { return Rotation() * Vector3::Up; }
    Vector3 Forward() const { return Rotation() * Vector3::Forward; }

    const Matrix4& LocalToWorld() const { return World().Matrix; }
    Vector3 PointToWorld(Vector3 local) const { return LocalToWorld().TransformPoint(local); }
    /// Gives 0 on an axis that is scaled to 0.
    Vector3 PointToLocal(Vector3 world) const;
    /// Directions only turn; they keep their length.
    Vector3 DirectionToWorld(Vector3 local) const { return Rotation() * local; }
    Vector3 DirectionToLocal(Vector3 world) const { return Rotation().Inverse() * world; }

    /// Null at a root.
    Transform* Parent() const { return _parent; }

    /// The driver must take itself off again before it ends.
    void SetDriver(ITransformDriver* driver) { _driver = driver; }
    void SetDrivenPosition(Vector3 localPosition);
    /// Has the world pose worked out again at the next read, here and below; a driver says so when it will move the
    /// object. Below a stale transform all are stale, so a second change stops at once.
    void MarkStale();

private:
    friend class Component;
    friend class SceneObject;

    struct WorldPose
    {
        Matrix4 Matrix;
        Vector3 Position;
        Quaternion Rotation;
        Vector3 Scale;
    };

    const WorldPose& World() const
    {
        if (_driver || _isWorldStale)
            UpdateWorld();
        return _world;
    }
    void UpdateWorld() const;
    static void MarkStale(SceneObject& object);

    Vector3 _localPosition = Vector3::Zero;
    Quaternion _localRotation;
    Vector3 _localScale = Vector3::One;
    Transform* _parent = nullptr;
    ITransformDriver* _driver = nullptr;
    mutable WorldPose _world;
    mutable bool _isWorldStale = true;
    /// Whether a child may have a world pose that holds. What drives about unseen is moved without a look at its parts.
    mutable bool _isReadBelow = false;
    bool _isWatched = false;
};
}

/*
 * Stores local poses and derives world poses from them on demand. A write marks the transform and
 * what was read below it as stale; a read climbs to the parent first and then combines its pose
 * with the local one. A driver gets its say before each read of the position.
 */
#include "Engine/Scene/Transform.h"

#include "Engine/Scene/SceneObject.h"

#include <utility>

namespace Engine
{
namespace
{
float DivideOrZero(float value, float scale)
{
    return scale == 0 ? 0 : value / scale;
}
}

Vector3 Transform::LocalPosition() const
{
    if (_driver)
        _driver->BeforePositionRead();
    return _localPosition;
}

void Transform::SetLocalPosition(Vector3 position)
{
    _localPosition = position;
    MarkStale();
    if (_driver)
        _driver->AfterPositionWritten(position);
}

// Does not report back to the driver, which would otherwise hear its own writes. An unchanged
// position keeps the world pose valid, though the driver may set it at each read.
void Transform::SetDrivenPosition(Vector3 position)
{
    if (position == _localPosition)
        return;
    _localPosition = position;
    MarkStale();
}

void Transform::SetLocalRotation(Quaternion rotation)
{
    _localRotation = rotation.Normalized();
    MarkStale();
}

void Transform::SetLocalScale(Vector3 scale)
{
    _localScale = scale;
    MarkStale();
}

void Transform::SetLocalPose(Vector3 position, Quaternion rotation)
{
    SetLocalPosition(position);
    SetLocalRotation(rotation);
}

void Transform::SetPosition(Vector3 position)
{
    SetLocalPosition(_parent ? _parent->PointToLocal(position) : position);
}

void Transform::SetRotation(Quaternion rotation)
{
    SetLocalRotation(_parent ? _parent->Rotation().Inverse() * rotation : rotation);
}

void Transform::SetPose(Vector3 position, Quaternion rotation)
{
    SetPosition(position);
    SetRotation(rotation);
}

Vector3 Transform::PointToLocal(Vector3 world) const
{
    // Level by level, because the world matrix has no inverse once one scale is 0.
    const Vector3 inParent = _parent ? _parent->PointToLocal(world) : world;
    // Undoes position, rotation and scale in that order. At position 1 with scale 2 and no
    // rotation, 5 becomes 4 and then 2.
    const Vector3 scaled = _localRotation.Inverse() * (inParent - LocalPosition());
    return {DivideOrZero(scaled.X, _localScale.X), DivideOrZero(scaled.Y, _localScale.Y),
            DivideOrZero(scaled.Z, _localScale.Z)};
}

void Transform::UpdateWorld() const
{
    // Comes before the stale test, because the driver may move the object here and so make it
    // stale.
    if (_driver)
        _driver->BeforePositionRead();
    if (!_isWorldStale)
        return;

    // The parent is updated before its flag is set: its driver may mark it stale on the way, which
    // clears the flag. Without the flag, later changes would not reach this transform.
    const WorldPose* parent = _parent ? &_parent->World() : nullptr;
    if (_parent)
        _parent->_isReadBelow = true;
    _world = {Matrix4::FromPose(_localPosition, _localRotation, _localScale), _localPosition, _localRotation,
              _localScale};
    if (parent)
    {
        _world.Matrix = parent->Matrix * _world.Matrix;
        _world.Position = _world.Matrix.Position();
        _world.Rotation = parent->Rotation * _localRotation;
        _world.Scale = Engine::Scale(parent->Scale, _localScale);
    }
    _isWorldStale = false;
}

void Transform::MarkStale()
{
    if (!_isWorldStale)
        MarkStale(GetSceneObject());
}

void Transform::MarkStale(SceneObject& object)
{
    Transform& transform = object._transform;
    transform._isWorldStale = true;
    // If nothing below was read since the last change, all of it is still stale and the walk is
    // spared.
    if (std::exchange(transform._isReadBelow, false))
    {
        // The time goes into fetching the children, so all are asked for before the first is walked.
        for (const SceneObject* child : object._children)
            __builtin_prefetch(&child->_transform._isWorldStale);
        for (SceneObject* child : object._children)
            if (!child->_transform._isWorldStale)
                MarkStale(*child);
    }
    // Comes after the walk, so a callback that reads poses below gets new ones.
    if (transform._isWatched)
        object.Tell(&Component::OnTransformChanged);
}
}

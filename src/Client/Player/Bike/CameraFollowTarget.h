#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Runtime/Game.h"

namespace Game
{
/// The point on a bike that cameras follow.
class CameraFollowTarget final : public Component
{
    OBJECT_TYPE(CameraFollowTarget)

    Transform& Target() const { return GetTransform(); }
    /// While locked it keeps its rotation in the world, so that a flip does not take the camera along.
    void LockRotation(bool isLocked);

private:
    void OnCreated() override { _initialRotation = Target().LocalRotation(); }
    void OnDisabled() override { LockRotation(false); }

    Quaternion _initialRotation;
    DisposableSlot _hold;
};
}

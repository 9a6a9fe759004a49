/*
 * Declares a group step that turns its target to given Euler angles, either through the transform
 * or through a rigid body.
 */
#pragma once

#include "Client/UI/TweenKit/ConfigurableTweenGroupElement.h"
#include "Engine/Tween/Tweens.h"

namespace Game
{
class TweenRotate final : public ConfigurableTweenGroupElement
{
    OBJECT_TYPE(TweenRotate)

    enum class TargetComponent
    {
        SceneObject,
        Body3D, ///< always turns in the world
    };

    void SetEndValue(Vector3 degrees) { _endValueV3 = degrees; }

private:
    Tween InstantiateTween(SceneObject& target) override;
    TweenProperty<Quaternion> RotationOf(SceneObject& target) const;

    TargetComponent _targetComponent = TargetComponent::SceneObject;
    /// Euler angles in degrees.
    Vector3 _endValueV3;
    RotateMode _rotationMode = RotateMode::Fast;
    // Read only when the target component is `SceneObject`; for `Body3D` it has no effect.
    bool _local = true;
};
DESCRIBE_ENUM(TweenRotate::TargetComponent, SceneObject, Body3D)
}

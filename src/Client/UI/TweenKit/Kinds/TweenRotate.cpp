/*
 * Builds the tween that turns an object to fixed Euler angles, working on the rotation of either
 * its transform or its rigid body.
 */
#include "Client/UI/TweenKit/Kinds/TweenRotate.h"

#include "Engine/Physics/RigidBody.h"

namespace Game
{
DESCRIBE_TYPE(TweenRotate, ConfigurableTweenGroupElement, FIELD(_targetComponent), FIELD(_endValueV3),
              FIELD(_rotationMode), FIELD(_local));

Tween TweenRotate::InstantiateTween(SceneObject& target)
{
    return Tweens::To(RotationOf(target), _endValueV3, _duration, _rotationMode);
}

TweenProperty<Quaternion> TweenRotate::RotationOf(SceneObject& target) const
{
    switch (_targetComponent)
    {
    case TargetComponent::SceneObject:
        return _local ? Tweens::LocalRotationOf(target.GetTransform()) : Tweens::RotationOf(target.GetTransform());
    case TargetComponent::Body3D: return Tweens::BodyRotationOf(Needed<RigidBody>(target));
    }
    // Reached only if the stored value matches no enumerator, since both named cases return.
    RefuseChoice(EnumText(_targetComponent));
}
}

/*
 * Makes the punch and shake tweens by pairing a property of the target with the settings of the
 * shared base. Position kinds choose between anchored and local position, while rotation and scale
 * kinds work on the transform directly. The tweens returned here still get their easing, delay and
 * loops from `CreateTween`.
 */
#include "Client/UI/TweenKit/Kinds/TweenJolts.h"

#include "Engine/Canvas/UiRect.h"

namespace Game
{
// The bases describe the shared fields, so the kinds below add only their own.
DESCRIBE_DERIVED(TweenPunchBase, ConfigurableTweenGroupElement, FIELD(_punchParams), FIELD(_endValueV3));
DESCRIBE_TYPE(TweenPunchPosition, TweenPunchBase, FIELD(_targetComponent));
DESCRIBE_TYPE(TweenPunchRotation, TweenPunchBase);
DESCRIBE_TYPE(TweenPunchScale, TweenPunchBase);
DESCRIBE_DERIVED(TweenShakeBase, ConfigurableTweenGroupElement, FIELD(_shakeParams));
DESCRIBE_TYPE(TweenShakePosition, TweenShakeBase, FIELD(_targetComponent));
DESCRIBE_TYPE(TweenShakeRotation, TweenShakeBase);
DESCRIBE_TYPE(TweenShakeScale, TweenShakeBase);

Tween TweenPunchPosition::InstantiateTween(SceneObject& target)
{
    switch (_targetComponent)
    {
    case TargetComponent::InterfaceElement:
        // The anchored position is flat, so the z of the end value is dropped.
        return Tweens::Punch(Tweens::AnchoredPositionOf(UiRect::Of(target)), _endValueV3.XY(), _duration, _punchParams);
    case TargetComponent::SceneObject:
        return Tweens::Punch(Tweens::LocalPositionOf(target.GetTransform()), _endValueV3, _duration, _punchParams);
    }
    // Reached by a value that no case lists; the throw ends up in the log through `InitIfNeeded`.
    RefuseChoice(EnumText(_targetComponent));
}

Tween TweenPunchRotation::InstantiateTween(SceneObject& target)
{
    return Tweens::Punch(Tweens::LocalRotationOf(target.GetTransform()), _endValueV3, _duration, _punchParams);
}

Tween TweenPunchScale::InstantiateTween(SceneObject& target)
{
    return Tweens::Punch(Tweens::ScaleOf(target.GetTransform()), _endValueV3, _duration, _punchParams);
}

ShakeParams TweenShakeBase::FadingOut() const
{
    // A copy, so the configured parameters stay as they were set.
    ShakeParams params = _shakeParams;
    params.FadeOut = true;
    return params;
}

Tween TweenShakePosition::InstantiateTween(SceneObject& target)
{
    switch (_targetComponent)
    {
    case TargetComponent::InterfaceElement:
        // Position shakes take the parameters as set, including `FadeOut`.
        return Tweens::Shake(Tweens::AnchoredPositionOf(UiRect::Of(target)), _duration, _shakeParams);
    case TargetComponent::SceneObject:
        return Tweens::Shake(Tweens::LocalPositionOf(target.GetTransform()), _duration, _shakeParams);
    }
    RefuseChoice(EnumText(_targetComponent));
}

Tween TweenShakeRotation::InstantiateTween(SceneObject& target)
{
    // Fades out whatever `_shakeParams` says, as the scale shake does.
    return Tweens::Shake(Tweens::LocalRotationOf(target.GetTransform()), _duration, FadingOut());
}

Tween TweenShakeScale::InstantiateTween(SceneObject& target)
{
    return Tweens::Shake(Tweens::ScaleOf(target.GetTransform()), _duration, FadingOut());
}
}

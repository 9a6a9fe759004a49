/*
 * Declares punches, which swing along a given vector, and shakes, which take no end value, for
 * position, rotation and scale. Each family keeps its settings in a base class, and the final
 * classes only choose the property to move.
 */
#pragma once

#include "Client/UI/TweenKit/ConfigurableTweenGroupElement.h"
#include "Engine/Tween/Tweens.h"

// Steps that end where they began.
namespace Game
{
/// Which position a punch or shake moves.
enum class JoltedPosition
{
    InterfaceElement, ///< the anchored position
    SceneObject,      ///< the local position
};
DESCRIBE_ENUM(JoltedPosition, InterfaceElement, SceneObject)

/// Out by the end value, then swinging back to rest.
class TweenPunchBase : public ConfigurableTweenGroupElement
{
    RECORD(TweenPunchBase)

protected:
    // Makes `CreateTween` skip `From`, so the "IsFrom" setting does not change the tween, though
    // `IsFrom()` still reports it.
    bool CanRunFrom() const override { return false; }

    PunchParams _punchParams;
    // The direction and size of the swing; a punch on an interface element uses only x and y.
    Vector3 _endValueV3;
};

class TweenPunchPosition final : public TweenPunchBase
{
    OBJECT_TYPE(TweenPunchPosition)
    using TargetComponent = JoltedPosition;

private:
    Tween InstantiateTween(SceneObject& target) override;

    // Decides which property `InstantiateTween` reads and writes, so it must suit the target: an
    // interface element goes through its `UiRect`, a scene object through its transform.
    TargetComponent _targetComponent = TargetComponent::InterfaceElement;
};

class TweenPunchRotation final : public TweenPunchBase
{
    OBJECT_TYPE(TweenPunchRotation)

private:
    Tween InstantiateTween(SceneObject& target) override;
};

class TweenPunchScale final : public TweenPunchBase
{
    OBJECT_TYPE(TweenPunchScale)

private:
    Tween InstantiateTween(SceneObject& target) override;
};

class TweenShakeBase : public ConfigurableTweenGroupElement
{
    RECORD(TweenShakeBase)

protected:
    // As for punches, there is no end value to start from.
    bool CanRunFrom() const override { return false; }
    /// Rotation and scale always fade out.
    ShakeParams FadingOut() const;

    // `FadeOut` set here counts only for the position shake, since the other two replace it
    // through `FadingOut`.
    ShakeParams _shakeParams;
};

class TweenShakePosition final : public TweenShakeBase
{
    OBJECT_TYPE(TweenShakePosition)
    using TargetComponent = JoltedPosition;

private:
    Tween InstantiateTween(SceneObject& target) override;

    // Read when the tween is made, like the choice in `TweenPunchPosition`.
    TargetComponent _targetComponent = TargetComponent::InterfaceElement;
};

class TweenShakeRotation final : public TweenShakeBase
{
    OBJECT_TYPE(TweenShakeRotation)

private:
    Tween InstantiateTween(SceneObject& target) override;
};

class TweenShakeScale final : public TweenShakeBase
{
    OBJECT_TYPE(TweenShakeScale)

private:
    Tween InstantiateTween(SceneObject& target) override;
};
}

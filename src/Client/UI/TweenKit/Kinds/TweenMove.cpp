/*
 * Moves a transform, an interface element or a rigid body to an end point. The shared `EndPoint`
 * gives the fixed value or asks `PlaceOf` where another object is, and each kind applies it to its
 * own position property.
 */
#include "Client/UI/TweenKit/Kinds/TweenMove.h"

#include "Engine/Base/Format.h"
#include "Engine/Canvas/UiRect.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Tween/Tweens.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_DERIVED(TweenMove, ConfigurableTweenGroupElement, FIELD(_endValueV3), FIELD(_takeEndPosFromTransform),
                 FIELD(_endValueTransform));
DESCRIBE_TYPE(TweenTransformMove, TweenMove, FIELD(_isRelative), FIELD(_localMove));
DESCRIBE_TYPE(TweenUiMove, TweenMove);
DESCRIBE_TYPE(TweenRigidbodyMove, TweenMove);

Vector3 TweenMove::EndPoint() const
{
    if (!_takeEndPosFromTransform)
        return _endValueV3;
    if (_endValueTransform)
        return PlaceOf(*_endValueTransform);
    // Logs without throwing, so the tween is still made, with zero as its end.
    Log::Error(Format("{0}'s {1} has null _endValueTransform", GetSceneObject().Name(), GetType()->Desc.Name), this);
    return Vector3::Zero;
}

Tween TweenTransformMove::InstantiateTween(SceneObject& target)
{
    // `CreateTween` applies `IsRelative` afterwards, which is false when the end comes from
    // another object.
    const auto move = _localMove ? Tweens::MoveLocal : Tweens::Move;
    return move(target.GetTransform(), EndPoint(), _duration);
}

Tween TweenUiMove::InstantiateTween(SceneObject& target)
{
    return Tweens::To(Tweens::AnchoredPositionOf(UiRect::Of(target)), EndPoint().XY(), _duration);
}

Vector3 TweenUiMove::PlaceOf(SceneObject& other) const
{
    // The anchored position, to match the property that this kind moves.
    return Vector3::FromXY(UiRect::Of(other).AnchoredPosition());
}

Tween TweenRigidbodyMove::InstantiateTween(SceneObject& target)
{
    // Throws if the target has no rigid body.
    return Tweens::To(Tweens::BodyPositionOf(Needed<RigidBody>(target)), EndPoint(), _duration);
}
}

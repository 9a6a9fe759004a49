/*
 * Builds the tween that scales an object, either as a whole or with a separate curve for each
 * axis.
 */
#include "Client/UI/TweenKit/Kinds/TweenScale.h"

#include "Engine/Tween/Tweens.h"

namespace Game
{
DESCRIBE_TYPE(TweenScale, ConfigurableTweenGroupElement, FIELD(_uniform), FIELD(_endValueFloat), FIELD(_endValueV3),
              FIELD(_curvePerComponent), FIELD(_easeCurveY), FIELD(_easeCurveZ));

Tween TweenScale::InstantiateTween(SceneObject& target)
{
    // The curves take precedence: `_uniform` and `_endValueFloat` are not read on that path.
    if (_curvePerComponent)
        return ScalePerAxis(target.GetTransform());
    return Tweens::Scale(target.GetTransform(), _uniform ? Vector3::One * _endValueFloat : _endValueV3, _duration);
}

Tween TweenScale::ScalePerAxis(Transform& transform) const
{
    return Tweens::Between(0, 1, _duration, [this, scaled = Ref(&transform), start = transform.LocalScale()](float t) {
        const Vector3 way{_easeCurve.Evaluate(t), _easeCurveY.Evaluate(t), _easeCurveZ.Evaluate(t)};
        // From 1 to 3 with a curve value of 0.5, an axis gets 1 + (3 - 1) * 0.5 = 2.
        scaled->SetLocalScale(start + Scale(_endValueV3 - start, way));
    });
}
}

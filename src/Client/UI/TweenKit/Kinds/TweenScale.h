#pragma once

#include "Client/UI/TweenKit/ConfigurableTweenGroupElement.h"

namespace Game
{
class TweenScale final : public ConfigurableTweenGroupElement
{
    OBJECT_TYPE(TweenScale)

private:
    Tween InstantiateTween(SceneObject& target) override;
    Tween ScalePerAxis(Transform& transform) const;

    /// Whether the goal is `_endValueFloat` on all axes, or `_endValueV3`.
    bool _uniform = true;
    float _endValueFloat = 0;
    Vector3 _endValueV3;
    /// Each axis follows its own curve to `_endValueV3`.
    bool _curvePerComponent = false;
    Curve _easeCurveY = StraightCurve();
    Curve _easeCurveZ = StraightCurve();
};
}

#pragma once

#include "Client/UI/TweenKit/ConfigurableTweenGroupElement.h"
#include "Engine/Tween/Tweens.h"

namespace Game
{
class TweenColor final : public ConfigurableTweenGroupElement
{
    OBJECT_TYPE(TweenColor)

    enum class TargetComponent
    {
        InterfaceGraphic, ///< an image or a label, on the screen or in the world
        Light = 4,
    };

    void SetEndValue(Color color) { _endValueColor = color; }

private:
    Tween InstantiateTween(SceneObject& target) override;
    void ApplyEasing(const Tween& tween) const override;
    TweenProperty<Color> ColorOf(SceneObject& target) const;
    Tween ColorPerChannel(TweenProperty<Color> color) const;

    TargetComponent _targetComponent = TargetComponent::InterfaceGraphic;
    Color _endValueColor = Color::Black;
    /// Each channel follows its own curve instead of the ease.
    bool _curvePerComponent = false;
    Curve _easeCurveGreen = StraightCurve();
    Curve _easeCurveBlue = StraightCurve();
    Curve _easeCurveAlpha = StraightCurve();
};
DESCRIBE_ENUM(TweenColor::TargetComponent, InterfaceGraphic, Light)

/// Fades all below the target, which gets a canvas group if it has none.
class TweenCanvasAlpha final : public ConfigurableTweenGroupElement
{
    OBJECT_TYPE(TweenCanvasAlpha)

private:
    Tween InstantiateTween(SceneObject& target) override;

    float _endValue = 0;
};
}

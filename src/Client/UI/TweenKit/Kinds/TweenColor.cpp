/*
 * Tweens the colour of a graphic or light, or the alpha of a canvas group. A colour either moves
 * as a whole under the common ease or has each channel driven by its own curve, and
 * `InstantiateTween` and `ApplyEasing` must agree on which.
 */
#include "Client/UI/TweenKit/Kinds/TweenColor.h"

#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Graphic.h"
#include "Engine/Rendering/Light.h"
#include "Runtime/Extensions/SceneObjectExtensions.h"

namespace Game
{
DESCRIBE_TYPE(TweenColor, ConfigurableTweenGroupElement, FIELD(_targetComponent), FIELD(_endValueColor),
              FIELD(_curvePerComponent), FIELD(_easeCurveGreen), FIELD(_easeCurveBlue), FIELD(_easeCurveAlpha));
DESCRIBE_TYPE(TweenCanvasAlpha, ConfigurableTweenGroupElement, FIELD(_endValue));

Tween TweenColor::InstantiateTween(SceneObject& target)
{
    if (!_curvePerComponent)
        return Tweens::To(ColorOf(target), _endValueColor, _duration);
    // Refused before a tween is made, so the step logs this and does nothing.
    if (IsFrom())
        RefuseChoice("IsFrom with CurvePerComponent");
    return ColorPerChannel(ColorOf(target));
}

void TweenColor::ApplyEasing(const Tween& tween) const
{
    // The curves already shape the motion and need plain time as input; another ease would bend it
    // twice.
    if (_curvePerComponent)
        tween.SetEase(Ease::Linear);
    else
        ConfigurableTweenGroupElement::ApplyEasing(tween);
}

TweenProperty<Color> TweenColor::ColorOf(SceneObject& target) const
{
    switch (_targetComponent)
    {
    case TargetComponent::InterfaceGraphic: return Tweens::ColorOf(Needed<Graphic>(target));
    case TargetComponent::Light: return Tweens::ColorOf(Needed<Light>(target));
    }
    RefuseChoice(EnumText(_targetComponent));
}

Tween TweenColor::ColorPerChannel(TweenProperty<Color> color) const
{
    // The start colour is read once, when the tween is made; the end colour and curves are read at
    // each step. A channel going from 0.2 to 1 with its curve at 0.5 gets 0.6.
    return Tweens::Between(0, 1, _duration, [this, color, start = color.Get()](float t) {
        const Color way{_easeCurve.Evaluate(t), _easeCurveGreen.Evaluate(t), _easeCurveBlue.Evaluate(t),
                        _easeCurveAlpha.Evaluate(t)};
        color.Set(start + (_endValueColor - start) * way);
    });
}

Tween TweenCanvasAlpha::InstantiateTween(SceneObject& target)
{
    return Tweens::Fade(GetOrAddComponent<CanvasGroup>(target), _endValue, _duration);
}
}

/*
 * Keeps a value inside a range, shows it through anchors, and lets a press or drag set it. A
 * pointer position becomes a fraction of the track and then a value; pointer input and changes of
 * the range both end in `SetValue`, which redraws before it tells listeners.
 */
#include "Engine/Canvas/Slider.h"

namespace Engine
{
DESCRIBE_TYPE(Slider, Control, FIELD(_value), FIELD(_minValue), FIELD(_maxValue), FIELD(_wholeNumbers),
              FIELD(_vertical), FIELD(_fill), FIELD(_handle));

void Slider::SetValue(float value, Notify notify)
{
    // NaN differs even from itself, so a stored NaN would count as a change at each call.
    value =
        std::isnan(value) ? _minValue : Math::Clamp(_wholeNumbers ? Math::Round(value) : value, _minValue, _maxValue);
    const bool isNew = std::exchange(_value, value) != value;
    // Needed for an unchanged value too, since `SetRange` may have moved the limits: 5 stands at
    // 0.5 in 0 to 10, but at 0.25 in 0 to 20.
    ShowValue();
    if (isNew && notify == Notify::Yes)
        _changed.Execute(value);
}

void Slider::SetRange(float min, float max)
{
    _minValue = min;
    _maxValue = max;
    SetValue(_value);
}

void Slider::OnPointerDown(const PointerEvent& event)
{
    Control::OnPointerDown(event);
    OnDragged(event);
}

void Slider::OnDragged(const PointerEvent& event)
{
    if (!IsInteractable())
        return;
    const Ref<UiRect> moving = _handle ? _handle : _fill;
    // Anchors are fractions of the parent, so the pointer is measured there too.
    const UiRect& track = moving && moving->ParentRect() ? *moving->ParentRect() : GetRect();
    const Rect area = track.LocalRect();
    SetNormalizedValue(
        Math::InverseLerp(area.Min()[Axis()], area.Max()[Axis()], track.ScreenToLocal(event.Position)[Axis()]));
}

void Slider::OnEnabled()
{
    Control::OnEnabled();
    ShowValue();
}

void Slider::ShowValue()
{
    const auto anchor = [this](UiRect& rect, float from) {
        Anchors anchors = rect.GetAnchors();
        anchors.Min[Axis()] = from;
        anchors.Max[Axis()] = NormalizedValue();
        rect.SetAnchors(anchors);
    };
    if (_fill)
        anchor(*_fill, 0);
    if (_handle)
        anchor(*_handle, NormalizedValue());
}
}

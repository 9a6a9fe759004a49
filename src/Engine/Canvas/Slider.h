#pragma once

#include "Engine/Canvas/Control.h"

namespace Engine
{
/// A value in a range. Without a touch target it is a progress bar.
class Slider : public Control, public IDragHandler
{
    OBJECT_TYPE(Slider)

    float Value() const { return _value; }
    /// Clamps to the range.
    void SetValue(float value, Notify notify = Notify::Yes);
    /// 0 at the minimum, 1 at the maximum.
    float NormalizedValue() const { return Math::InverseLerp(_minValue, _maxValue, _value); }
    void SetNormalizedValue(float fraction) { SetValue(Math::Lerp(_minValue, _maxValue, fraction)); }
    float MinValue() const { return _minValue; }
    float MaxValue() const { return _maxValue; }
    void SetRange(float min, float max);
    const Observable<float>& Changed() const { return _changed; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnDragged(const PointerEvent& event) override;

protected:
    void OnEnabled() override;

private:
    int Axis() const { return _vertical ? 1 : 0; }
    void ShowValue();

    float _value = 0;
    float _minValue = 0;
    float _maxValue = 1;
    bool _wholeNumbers = false;
    bool _vertical = false;
    /// Anchored from the start of its parent to the value; may be none.
    Ref<UiRect> _fill;
    /// Anchored at the value in its parent; may be none.
    Ref<UiRect> _handle;
    ReactiveCommand<float> _changed;
};
}

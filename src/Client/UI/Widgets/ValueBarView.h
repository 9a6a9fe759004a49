#pragma once

#include "Client/UI/Widgets/ProgressBars.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
/// A value out of a maximum, as a number that is rounded up and as a bar. It can glide to a new value, in real time.
class ValueBarView : public Component
{
    OBJECT_TYPE(ValueBarView)

    /// What is shown at this moment.
    float Value() const { return _value; }
    void SetValue(float value, bool smooth = false);
    /// Without a positive one the bar stays as it is.
    void SetMaxValue(float maxValue);
    bool IsCounting() const { return _glide.IsActive(); }

protected:
    virtual void Show(float value);

private:
    void ShowBar();

    /// Units per second of a glide, unless it would take longer than `_maxValueChangeTime` seconds.
    float _minValueChangeSpeed = 1;
    float _maxValueChangeTime = 2;
    // Either may be none.
    Ref<BaseProgressBar> _progressBar;
    Ref<Label> _valueText;

    float _value = 0;
    float _maxValue = 0;
    DisposableSlot _glide;
};
}

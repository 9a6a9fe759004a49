#include "Client/UI/Widgets/ValueBarView.h"

#include "Engine/Tween/Tweens.h"

namespace Game
{
DESCRIBE_TYPE(ValueBarView, Component, FIELD(_minValueChangeSpeed), FIELD(_maxValueChangeTime), FIELD(_progressBar),
              FIELD(_valueText));

void ValueBarView::SetValue(float value, bool smooth)
{
    _glide.Clear();
    if (!smooth)
        return Show(value);
    const float seconds = std::min(_maxValueChangeTime, std::abs(value - _value) / _minValueChangeSpeed);
    _glide = Tweens::Between(_value, value, seconds, [this](float shown) { Show(shown); })
                 .SetEase(Ease::Linear)
                 .SetUnscaledTime()
                 .SetOwner(this)
                 .OnCompleted([this] { _glide.Clear(); });
}

void ValueBarView::SetMaxValue(float maxValue)
{
    _maxValue = maxValue;
    ShowBar();
}

void ValueBarView::Show(float value)
{
    _value = value;
    if (_valueText)
        _valueText->SetText(std::to_string(Math::CeilToInt(value)));
    ShowBar();
}

void ValueBarView::ShowBar()
{
    if (_progressBar && _maxValue > Math::Epsilon)
        _progressBar->SetPercent(_value / _maxValue);
}
}

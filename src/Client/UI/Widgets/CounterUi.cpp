/*
 * Shows a whole number in a label and can count it from one value to another. Changes go through
 * `SetValue`, which rewrites the label only when the number differs.
 */
#include "Client/UI/Widgets/CounterUi.h"

#include "Client/UI/Localization/AmountText.h"
#include "Engine/Tween/Tweens.h"

#include <utility>

namespace Game
{
DESCRIBE_TYPE(CounterUi, Component, FIELD(_counterLabel));

void CounterUi::OnCreated()
{
    _originalPosition = UiRect::Of(*this).AnchoredPosition();
    // Written directly, as `SetValue` would skip a value that has not changed.
    _counterLabel->SetText(AmountText(_value));
}

void CounterUi::SetValue(int value)
{
    if (std::exchange(_value, value) != value)
        _counterLabel->SetText(AmountText(value));
}

void CounterUi::StartCount(int startValue, int finishValue, float seconds, float delay,
                           std::function<void()> onComplete)
{
    // In double: a float would miss the last digits of a large sum.
    const auto show = [this, startValue, finishValue](float progress) {
        // From 10 to 20 at progress 0.37 this gives 13.7, shown as 13. The cast comes before the
        // subtraction, which could overflow in int.
        SetValue(Math::TruncateToInt(startValue + (static_cast<double>(finishValue) - startValue) * progress));
    };
    _countTween = Tweens::Between(0, 1, seconds, show)
                      .SetEase(Ease::Linear)
                      .SetDelay(delay)
                      .SetOwner(this)
                      .OnCompleted(std::move(onComplete));
}

void CounterUi::RestorePosition()
{
    if (_originalPosition)
        UiRect::Of(*this).SetAnchoredPosition(*_originalPosition);
}

void CounterUi::Dispose()
{
    // Ended first, or a later step of the count could replace the 0.
    _countTween.Clear();
    SetValue(0);
}
}

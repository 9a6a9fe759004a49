#pragma once

#include "Engine/Canvas/Label.h"
#include "Runtime/Game.h"

namespace Game
{
/// A whole number that can count from one value to another.
class CounterUi final : public Component
{
    OBJECT_TYPE(CounterUi)

    int Value() const { return _value; }
    void SetValue(int value);
    /// Replaces a running count.
    void StartCount(int startValue, int finishValue, float seconds, float delay = 0,
                    std::function<void()> onComplete = nullptr);
    /// Leaves the number where it has got to.
    void StopCount() { _countTween.Clear(); }
    /// Back to where it was when it was created.
    void RestorePosition();
    /// Ends the count and shows 0.
    void Dispose();

private:
    void OnCreated() override;

    Ref<Label> _counterLabel;

    DisposableSlot _countTween;
    /// Anchored, so that it still holds when the screen has changed.
    std::optional<Vector2> _originalPosition;
    int _value = 0;
};
}

#pragma once

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"

namespace Game
{
/// A button that plays an animation as it goes down and another as it comes up, and clicks when that has ended. Of
/// buttons that are down together only the one pressed last clicks.
class ButtonAnimation : public Button
{
    OBJECT_TYPE(ButtonAnimation)

    /// True from the pointer's click until the button has come up.
    bool IsAboutToClick() const { return _pendingClick.IsActive(); }
    /// From the finger's touch until the click.
    bool IsAtWork() const { return _isDown || IsAboutToClick(); }
    /// For whatever does the button's work in place of a finger, such as a key: it goes down, is heard and comes up.
    void ShowPress();

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnDisabled() override;

private:
    void SetDown(bool isDown);
    void FireClick();

    Ref<TweenAnimation> _tweenButtonPress;
    Ref<TweenAnimation> _tweenButtonRelease;

    DisposableSlot _pendingClick;
    DisposableSlot _shownPress;
    bool _isDown = false;
};

/// `changed`, but late while a button below `owner` is at work: what is made anew would lose the click.
Observable<> BetweenClicks(const Observable<>& changed, const SceneObject& owner);

/// Clicks for a key, at once.
void ClickByKey(Button& button);
}

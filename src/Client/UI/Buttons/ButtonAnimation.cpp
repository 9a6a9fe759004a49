#include "Client/UI/Buttons/ButtonAnimation.h"

#include "Client/UI/Buttons/ClickSound.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/SceneObject.h"

#include <algorithm>

namespace Game
{
DESCRIBE_TYPE(ButtonAnimation, Button, FIELD(_tweenButtonPress), FIELD(_tweenButtonRelease));

namespace
{
Ref<ButtonAnimation> beingPressedButton;
}

void ButtonAnimation::OnPointerDown(const PointerEvent& event)
{
    if (!_tweenButtonPress)
        Button::OnPointerDown(event);
    // The first click of a quick pair still waits; it may switch the button off.
    if (_pendingClick.IsActive() && _tweenButtonRelease)
        _tweenButtonRelease->Complete();
    if (!IsRunning() || !IsInteractable() || _isDown)
        return;
    SetDown(true);
    beingPressedButton = this;
}

void ButtonAnimation::OnPointerUp(const PointerEvent& event)
{
    Button::OnPointerUp(event);
    SetDown(false);
}

void ButtonAnimation::OnPointerClick(const PointerEvent&)
{
    if (!IsInteractable())
        return;
    if (_tweenButtonRelease && _tweenButtonRelease->IsPlaying())
        _pendingClick = _tweenButtonRelease->WhenStopped().Subscribe([this] { FireClick(); });
    else
        FireClick();
}

void ButtonAnimation::OnDisabled()
{
    _pendingClick.Clear();
    SetDown(false);
    if (beingPressedButton.Get() == this)
        beingPressedButton = nullptr;
    Button::OnDisabled();
}

void ButtonAnimation::ShowPress()
{
    if (!_isDown)
        _shownPress = RestartAsObservable(_tweenButtonPress).Subscribe([this] { RestartSafe(_tweenButtonRelease); });
}

void ButtonAnimation::SetDown(bool isDown)
{
    if (std::exchange(_isDown, isDown) == isDown)
        return;
    _shownPress.Clear();
    RestartEither(isDown, _tweenButtonPress, _tweenButtonRelease);
}

void ButtonAnimation::FireClick()
{
    if (beingPressedButton.Get() != this)
        return;
    beingPressedButton = nullptr;
    Click();
}

Observable<> BetweenClicks(const Observable<>& changed, const SceneObject& owner)
{
    const auto isAtWork = [owner = Ref(&owner)] {
        return owner && std::ranges::any_of(owner->FindAllBelow<ButtonAnimation>(),
                                            [](const auto& button) { return button->IsAtWork(); });
    };
    return changed.SwitchToLatest([isAtWork] { return Streams::Watch(isAtWork).When(false).First(); }).AsUnit();
}

void ClickByKey(Button& button)
{
    // First, as the click may take the button away.
    if (auto* const animated = dynamic_cast<ButtonAnimation*>(&button); animated && button.IsInteractable())
        animated->ShowPress();
    else if (button.IsInteractable() && button.GetSceneObject().Find<ClickSound>())
        ClickSound::Play();
    button.Click();
}
}

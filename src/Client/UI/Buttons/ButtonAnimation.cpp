#include "Client/UI/Buttons/ButtonAnimation.h"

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

void ButtonAnimation::SetDown(bool isDown)
{
    if (std::exchange(_isDown, isDown) != isDown)
        RestartEither(isDown, _tweenButtonPress, _tweenButtonRelease);
}

void ButtonAnimation::FireClick()
{
    if (beingPressedButton.Get() != this)
        return;
    beingPressedButton = nullptr;
    Click();
}
}

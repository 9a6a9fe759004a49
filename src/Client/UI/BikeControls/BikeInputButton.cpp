/*
 * Merges a finger on a button and a held key into one pressed state. Both sources only set their
 * flag and call `Refresh`, which weighs them against the enabled and cooldown flags and publishes
 * a change. Tweens, cooldown and click streams all hang on that change.
 */
#include "Client/UI/BikeControls/BikeInputButton.h"

#include "Client/UI/Buttons/PressableButton.h"
#include "Engine/Input/Input.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
std::string_view GetInputName(BikeControlsTypes type)
{
    // Indexed by the enum's number, so the order here must follow the enum; `at` throws for a
    // number of 12 or more.
    static constexpr std::array<std::string_view, 12> names = {
        "",         "Up",       "Down",       "Left",      "Right", "RearWheelButton", "FrontWheelButton",
        "StuntOne", "StuntTwo", "StuntThree", "ResetBike", "Nitro"};
    return names.at(static_cast<size_t>(type));
}

BikeInputButton::BikeInputButton(std::string_view inputName, Ref<PressableButton> button, float cooldown)
    : _pressableButton(button), _cooldown(cooldown)
{
    const auto follow = [this](const Observable<bool>& source, bool& isHeld) {
        source
            .Subscribe([this, &isHeld](bool isHeldNow) {
                isHeld = isHeldNow;
                Refresh();
            })
            .AddTo(_disposables);
    };
    if (button)
        follow(button->IsPressedReactive(), _isTouched);
    if (!inputName.empty())
        follow(Streams::Watch([name = std::string(inputName)] { return Input::IsHeld(name); }), _isKeyHeld);
}

void BikeInputButton::SetEnabled(bool isEnabled)
{
    _isEnabled = isEnabled;
    Refresh();
    if (_pressableButton)
        _pressableButton->SetAvailable(isEnabled);
}

void BikeInputButton::Refresh()
{
    const bool isPressed = _isEnabled && (_isTouched || _isKeyHeld) && !_isCooldown;
    if (isPressed == IsPressed())
        return;
    if (_pressableButton)
        isPressed ? _pressableButton->PlayButtonPressTween() : _pressableButton->PlayButtonReleasedTween();
    // The cooldown is set before the release is published, so a subscriber that causes another
    // `Refresh` cannot press again at once.
    if (!isPressed && _cooldown > 0)
        StartCooldown();
    _isPressed.SetValue(isPressed);
}

void BikeInputButton::StartCooldown()
{
    _isCooldown = true;
    _cooldownTimer = Streams::Timer(_cooldown).Subscribe([this] {
        _isCooldown = false;
        // A held key presses again by itself, while a finger still down has no effect until
        // something else calls `Refresh`.
        if (_isKeyHeld)
            Refresh();
    });
}
}

#pragma once

#include "Client/Player/Bike/BikeControlsTypes.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
class PressableButton;

/// The named button of "settings/Input" that works a control; empty for none.
std::string_view GetInputName(BikeControlsTypes type);

/// One control that is held: by a finger on its button, or by its key. It listens until it is destroyed.
class BikeInputButton
{
public:
    /// `button` may be none. For `cooldown` seconds after a release, presses are ignored; a key that
    /// is still down after that presses again.
    BikeInputButton(BikeControlsTypes type, Ref<PressableButton> button, float cooldown = 0)
        : BikeInputButton(GetInputName(type), button, cooldown)
    {
    }
    BikeInputButton(std::string_view inputName, Ref<PressableButton> button, float cooldown = 0);

    bool IsPressed() const { return _isPressed.Value(); }
    const ReadOnlyProperty<bool>& IsPressedReactive() const { return _isPressed; }
    Observable<> Clicked() const { return _isPressed.SkipCurrent().When(true).AsUnit(); }
    Observable<> Released() const { return _isPressed.SkipCurrent().When(false).AsUnit(); }
    bool IsHeldByKey() const { return IsPressed() && _isKeyHeld; }
    /// A control that is switched off lets go and cannot be pressed.
    void SetEnabled(bool isEnabled);

private:
    void Refresh();
    void StartCooldown();

    Ref<PressableButton> _pressableButton;
    float _cooldown;
    bool _isEnabled = true;
    bool _isCooldown = false;
    bool _isTouched = false;
    bool _isKeyHeld = false;
    ReactiveProperty<bool> _isPressed;
    DisposableSlot _cooldownTimer;
    DisposableGroup _disposables;
};
}

#pragma once

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Base/Vector2.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"

namespace Engine
{
class Graphic;
}

namespace Game
{
/// A control that is pressed for as long as a finger is on its graphic, also one that slides onto it.
class PressableButton : public Component
{
    OBJECT_TYPE(PressableButton)

    const ReadOnlyProperty<bool>& IsPressedReactive() const { return _isPressedReactive; }
    /// A press began.
    Observable<> Clicked() const { return _clicked; }
    /// A press ended; not when the component is switched off.
    Observable<> Released() const { return _released; }

    /// Whether it looks usable; it takes presses either way. Not the component's switch, `IsEnabled`.
    bool IsAvailable() const { return _isAvailable; }
    /// Taking it away also fires `Released`, pressed or not.
    void SetAvailable(bool isAvailable);

    void PlayButtonPressTween() { RestartEither(true, _tweenButtonPress, _tweenButtonRelease); }
    void PlayButtonReleasedTween() { RestartEither(false, _tweenButtonPress, _tweenButtonRelease); }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool IsHitAt(Vector2 screenPoint) const;
    void FollowTouches();
    void Press();
    void Release();
    /// Ends a press without telling `Released`.
    void Lift();

    /// Without one it takes no input.
    Ref<Graphic> _graphic;
    Ref<TweenAnimation> _tweenButtonPress;
    Ref<TweenAnimation> _tweenButtonRelease;
    Ref<TweenAnimation> _tweenButtonEnabled;
    Ref<TweenAnimation> _tweenButtonDisabled;

    ReactiveProperty<bool> _isPressedReactive;
    ReactiveCommand<> _clicked;
    ReactiveCommand<> _released;
    DisposableSlot _input;
    bool _wasTouched = false;
    bool _isAvailable = true;
};
}

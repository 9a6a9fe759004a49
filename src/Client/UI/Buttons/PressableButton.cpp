#include "Client/UI/Buttons/PressableButton.h"

#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Graphic.h"
#include "Engine/Canvas/Pointer.h"
#include "Engine/Input/Input.h"

namespace Game
{
DESCRIBE_TYPE(PressableButton, Component, FIELD(_graphic), FIELD(_tweenButtonPress), FIELD(_tweenButtonRelease),
              FIELD(_tweenButtonEnabled), FIELD(_tweenButtonDisabled));

void PressableButton::SetAvailable(bool isAvailable)
{
    if (std::exchange(_isAvailable, isAvailable) == isAvailable)
        return;
    if (!isAvailable)
    {
        Lift();
        _released.Execute();
    }
    RestartEither(_isAvailable, _tweenButtonEnabled, _tweenButtonDisabled);
}

void PressableButton::OnEnabled()
{
    // Before the physics steps, so that the bike answers in the frame of the touch.
    if (_graphic)
        _input = Loop::Subscribe(Phase::Input, [this] { FollowTouches(); });
}

void PressableButton::OnDisabled()
{
    _input.Clear();
    _wasTouched = false;
    Lift();
}

bool PressableButton::IsHitAt(Vector2 screenPoint) const
{
    if (!_graphic || !_graphic->GetRect().ContainsScreenPoint(screenPoint))
        return false;
    const Graphic* hit = Pointer::HitTest(screenPoint);
    return hit && hit->GetSceneObject().IsBelow(_graphic->GetSceneObject()) &&
           CanvasGroup::AllowsInteraction(hit->GetSceneObject());
}

void PressableButton::FollowTouches()
{
    bool isTouched = false;
    bool isLifted = false;
    for (const Touch& touch : Input::Touches())
        if (IsHitAt(touch.Position))
            (touch.IsOver() ? isLifted : isTouched) = true;

    const bool wasTouched = std::exchange(_wasTouched, isTouched);
    // A finger that slides off holds it one frame longer, so that there is no gap on the way to a neighbour.
    if (isTouched && !wasTouched)
        Press();
    else if (!isTouched && (isLifted || !wasTouched))
        Release();
}

void PressableButton::Press()
{
    if (_isPressedReactive.Value())
        return;
    _clicked.Execute();
    // A listener may have switched it off, and then no release would follow.
    if (!IsRunning())
        return;
    PlayButtonPressTween();
    _isPressedReactive.SetValue(true);
}

void PressableButton::Release()
{
    if (!_isPressedReactive.Value())
        return;
    _released.Execute();
    Lift();
}

void PressableButton::Lift()
{
    if (_isPressedReactive.Value())
        PlayButtonReleasedTween();
    _isPressedReactive.SetValue(false);
}
}

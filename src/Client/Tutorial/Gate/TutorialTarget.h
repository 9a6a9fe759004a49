#pragma once

#include "Engine/Base/Ref.h"
#include "Runtime/Game.h"

#include <functional>

namespace Engine
{
class Button;
class UiRect;
}

namespace Game
{
/// What a window offers the tutorial to point at: `TutorialTarget TutorialAcceptTarget() const { return _accept; }`.
/// A pointer that blocks the screen takes the click itself, and the tutorial then presses the target.
class TutorialTarget
{
public:
    TutorialTarget() = default;
    TutorialTarget(const Ref<Button>& button);
    /// Names a place that is no button. Without `press` it can only be pointed at.
    explicit TutorialTarget(Ref<UiRect> place, std::function<void()> press = nullptr);

    /// None if nothing is offered, or it has been destroyed.
    Ref<UiRect> Place() const { return _place; }
    /// Acts as if the player had pressed it. Does nothing once the place is gone.
    void Press() const;

private:
    Ref<UiRect> _place;
    std::function<void()> _press;
};
}

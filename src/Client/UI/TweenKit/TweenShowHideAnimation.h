#pragma once

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Tasks/Task.h"

namespace Game
{
/// The pair of animations with which something comes and goes; either may be left out:
/// `{ "ShowAnimation": "./Show", "HideAnimation": "./Hide" }`
class TweenShowHideAnimation
{
    RECORD(TweenShowHideAnimation)

    TweenShowHideAnimation() = default;
    TweenShowHideAnimation(Ref<TweenAnimation> show, Ref<TweenAnimation> hide)
        : _showAnimation(show), _hideAnimation(hide)
    {
    }

    /// Completes the opposite animation if it runs, which ends its task inside this call, and plays the wanted one.
    /// The task ends when that stops. Asking for the same again joins the run.
    Task<> SetVisible(bool isVisible, bool instantAnimation = false);
    /// Halts both animations and cancels the task that waits. The next `SetVisible` plays, whatever it asks for.
    void Dispose();

private:
    Ref<TweenAnimation> _showAnimation;
    Ref<TweenAnimation> _hideAnimation;
    std::optional<bool> _isVisible;
    Task<> _run;
};
}

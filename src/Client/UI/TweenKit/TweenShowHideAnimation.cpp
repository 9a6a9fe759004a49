/*
 * Plays one of two animations for the wanted visibility and gives callers a task for its end.
 * `_isVisible` holds the last request and is empty before the first and after `Dispose`, so that
 * either value then counts as a change. Repeated requests share the task in `_run` while it is
 * unfinished.
 */
#include "Client/UI/TweenKit/TweenShowHideAnimation.h"

#include "Engine/Tasks/Waits.h"

namespace Game
{
DESCRIBE(TweenShowHideAnimation, FIELD(_showAnimation), FIELD(_hideAnimation));

namespace
{
Task<> WaitForStop(TweenAnimation& animation)
{
    co_await FirstValue(animation.WhenStopped());
}
}

Task<> TweenShowHideAnimation::SetVisible(bool isVisible, bool instantAnimation)
{
    const Ref<TweenAnimation> wanted = isVisible ? _showAnimation : _hideAnimation;
    const Ref<TweenAnimation> opposite = isVisible ? _hideAnimation : _showAnimation;
    if (std::exchange(_isVisible, isVisible) != isVisible)
    {
        // Emptied before the opposite is completed: that may lead back into this method and store
        // a new task, which must not be wiped.
        _run = {};
        if (opposite && opposite->IsPlaying())
            opposite->Complete();
        // Whoever waited for the opposite run may have asked for something else by now.
        if (_isVisible != isVisible)
            return {};

        if (wanted && instantAnimation)
            wanted->Complete();
        else if (wanted && !wanted->IsPlaying())
            wanted->Restart();
    }
    if (!wanted)
        return {};
    if (_run.IsDone())
        _run = WaitForStop(*wanted);
    return _run;
}

void TweenShowHideAnimation::Dispose()
{
    _isVisible.reset();
    std::exchange(_run, {}).Cancel();
    for (const Ref<TweenAnimation>& animation : {_showAnimation, _hideAnimation})
        if (animation)
            animation->Halt();
}
}

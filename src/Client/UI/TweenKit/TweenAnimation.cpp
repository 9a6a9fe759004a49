/*
 * Restarts animations that may be absent and tells callers when a run has ended, as a stream or
 * through a handle that halts it.
 */
#include "Client/UI/TweenKit/TweenAnimation.h"

#include "Engine/Reactive/Streams.h"

namespace Game
{
Observable<> TweenAnimation::WhenStopped()
{
    // The check waits until someone subscribes. Made at the call, it could find a run that ends
    // before the subscription, and the subscriber would miss that stop.
    return Streams::Defer(
        [self = Ref(this)] { return self && self->IsPlaying() ? self->OnStopped().First() : Streams::Return(); });
}

Ref<TweenAnimation> RestartSafe(Ref<TweenAnimation> animation)
{
    if (animation)
        animation->Restart();
    return animation;
}

void RestartEither(bool isOn, Ref<TweenAnimation> on, Ref<TweenAnimation> off)
{
    const Ref<TweenAnimation> wanted = isOn ? on : off;
    const Ref<TweenAnimation> other = isOn ? off : on;
    if (wanted && other && other->IsPlaying())
        other->Complete();
    RestartSafe(wanted);
}

Observable<> RestartAsObservable(Ref<TweenAnimation> animation)
{
    return RestartSafe(animation) ? animation->WhenStopped() : Streams::Return();
}

Disposable RestartAsDisposable(Ref<TweenAnimation> animation)
{
    RestartSafe(animation);
    return Disposable::FromAction([animation] {
        // Checked again on disposal, as the animation may be gone by then.
        if (animation)
            animation->Halt();
    });
}
}

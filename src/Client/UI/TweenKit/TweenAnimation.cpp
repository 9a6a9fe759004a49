#include "Client/UI/TweenKit/TweenAnimation.h"

#include "Engine/Reactive/Streams.h"

namespace Game
{
Observable<> TweenAnimation::WhenStopped()
{
    return Streams::Defer(
        [self = Ref(this)] { return self && self->IsPlaying() ? self->OnStopped().First() : Streams::Return(); });
}

Ref<TweenAnimation> RestartSafe(Ref<TweenAnimation> animation)
{
    if (animation)
        animation->Restart();
    return animation;
}

Observable<> RestartAsObservable(Ref<TweenAnimation> animation)
{
    return RestartSafe(animation) ? animation->WhenStopped() : Streams::Return();
}
}

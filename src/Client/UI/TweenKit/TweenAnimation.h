#pragma once

#include "Engine/Reactive/Observable.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
/// An animation that a template sets up and code only plays; docs/widgets.md shows how to write one.
class TweenAnimation : public Component
{
public:
    /// Fires when it is paused or reaches an end. One that takes no time stops inside the call that plays it, so to
    /// wait for a run use `RestartAsObservable` or `WhenStopped`.
    virtual Observable<> OnStopped() = 0;
    virtual bool IsPlaying() const = 0;
    /// Seconds of one run, with the delay.
    virtual float Duration() = 0;

    /// Goes on in its present direction.
    virtual void Play() = 0;
    virtual void PlayBackwards() = 0;
    virtual void PlayForward() = 0;
    virtual void Pause() = 0;
    virtual void TogglePause() = 0;
    /// Back to before the delay, paused.
    virtual void Rewind() = 0;
    virtual void Restart() = 0;
    /// Jumps to the end.
    virtual void Complete() = 0;
    /// Stops where it is and forgets the values it ran between: the next run reads settings and target anew.
    virtual void Kill() = 0;
    /// Stops where it is and keeps the values it ran between, so that the next run looks like the first.
    virtual void Halt() { Kill(); }

    /// Delivers once and completes: when the present run stops, or at once if there is none.
    Observable<> WhenStopped();
};

/// Does nothing for none. Returns `animation`.
Ref<TweenAnimation> RestartSafe(Ref<TweenAnimation> animation);
/// Restarts one of the two looks of a flag; either may be none. The other is completed first if it still runs, or it
/// might have the last word.
void RestartEither(bool isOn, Ref<TweenAnimation> on, Ref<TweenAnimation> off);
/// Restarts and returns `WhenStopped()`; for none, a stream that delivers at once.
Observable<> RestartAsObservable(Ref<TweenAnimation> animation);
/// Restarts, and halts when the handle is disposed. For an endless one, which would run on in a pooled object.
[[nodiscard]] Disposable RestartAsDisposable(Ref<TweenAnimation> animation);
}

#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Tween/Ease.h"

#include <functional>
#include <limits>
#include <memory>

namespace Engine
{
class Curve;
class Timeline;

enum class LoopType
{
    Restart,
    Yoyo,        ///< every second run goes backwards
    Incremental, ///< every run sets off where the one before arrived
};
DESCRIBE_ENUM(LoopType, Restart, Yoyo, Incremental)

/// A handle to a change over time; `Tweens` makes them. A new tween is playing and first moves in the next tween phase.
///
/// Copies share the tween. It lives while it plays or a handle is kept, so one that has ended can be played again. It
/// is killed when its owner is destroyed. Every operation is harmless on an empty handle and on a killed tween.
///
/// The start value is read once, when the tween first gets past its delay.
class Tween
{
public:
    static constexpr int Endless = std::numeric_limits<int>::max();

    Tween() = default;
    explicit Tween(std::shared_ptr<Timeline> timeline) : _timeline(std::move(timeline)) {}

    // Settings; make them before the tween moves or joins a sequence.

    /// `OutQuad` by default; linear for sequences, punches and shakes.
    Tween SetEase(Ease ease) const;
    /// The curve is read over the times 0..1.
    Tween SetEase(const Curve& curve) const;
    /// Waited once, before the first run. To wait before every run, loop a sequence that begins with an interval.
    Tween SetDelay(float seconds) const;
    /// A count below 1 is `Endless`.
    Tween SetLoops(int count, LoopType type = LoopType::Restart) const;
    /// The goal is added to the start value.
    Tween SetRelative(bool isRelative = true) const;
    /// Runs from the goal to the value that the target has now. The target does not move until the tween does.
    Tween From(bool isRelative = false) const;
    Tween SetUnscaledTime(bool isUnscaled = true) const;
    Tween SetOwner(Ref<Object> owner) const;

    // One listener each, called inside the operation that causes it. An empty function removes it.

    /// When it is paused while playing, runs into either end, or is completed. Never on rewind, restart or kill.
    Tween OnStopped(std::function<void()> listener) const;
    /// When it runs into its last moment or is completed; before the stopped listener.
    Tween OnCompleted(std::function<void()> listener) const;
    Tween OnKilled(std::function<void()> listener) const;

    /// Goes on in its present direction, unless it stands at that end.
    void Play() const;
    void PlayForward() const;
    void PlayBackwards() const;
    void Pause() const;
    void TogglePause() const;
    /// Back to before the delay, paused and facing forward.
    void Rewind() const;
    void Restart() const;
    /// `seconds` counts the delay and all loops.
    void GoTo(float seconds, bool andPlay = false) const;
    /// Shows the end and stops there, even if it stood there already. An endless tween stops after its first run.
    void Complete() const;
    /// Ends it for good and leaves the target as it is.
    void Kill() const;

    /// Not empty and not killed.
    bool IsActive() const;
    bool IsPlaying() const;
    bool IsComplete() const;
    /// Seconds of one run, without the delay.
    float Duration() const;
    /// Seconds from the very start, as `GoTo` counts them.
    float Position() const;

    /// Disposing kills the tween.
    operator Disposable() const;
    Tween AddTo(DisposableGroup& group) const;

private:
    friend class TweenSequence;

    /// Null if operations do not apply. A copy, because a listener may drop this very handle.
    std::shared_ptr<Timeline> Controlled() const;

    std::shared_ptr<Timeline> _timeline;
};

/// Tweens laid out in time and driven as one. A member is no longer controlled through its own handle, and its
/// listeners are not called. Unless it is given an owner, a sequence takes that of its first member.
class TweenSequence : public Tween
{
public:
    /// A new, empty sequence. To hold one that may not exist yet, use a `Tween`.
    TweenSequence();

    /// Adds it after everything that is there so far.
    TweenSequence Append(const Tween& member) const;
    TweenSequence AppendInterval(float seconds) const;
    TweenSequence Insert(float atSeconds, const Tween& member) const;
};
}

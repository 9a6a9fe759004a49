/*
 * Implements the handles through which callers set up and control a shared `Timeline`. Settings
 * write straight into its fields and return a copy of the handle for chaining. Most controls first
 * ask `Controlled`, which yields nothing for an empty handle, a killed tween, one whose owner is
 * gone or a member of a sequence. They then change the direction and completion flags before
 * `Play` or `Seek`, which read them.
 */
#include "Engine/Tween/Tween.h"

#include "Engine/Tween/Timeline.h"

#include <algorithm>

namespace Engine
{
Tween Tween::SetEase(Ease ease) const
{
    if (_timeline)
    {
        _timeline->_ease = FunctionOf(ease);
        // A curve takes precedence over `_ease`, so a leftover one would hide the new ease.
        _timeline->_curve.reset();
    }
    return *this;
}

Tween Tween::SetEase(const Curve& curve) const
{
    if (_timeline)
        _timeline->_curve = std::make_unique<Curve>(curve);
    return *this;
}

Tween Tween::SetDelay(float seconds) const
{
    if (_timeline)
        _timeline->_delay = std::max(0.0f, seconds);
    return *this;
}

Tween Tween::SetLoops(int count, LoopType type) const
{
    if (_timeline)
    {
        _timeline->_loops = count < 1 ? Endless : count;
        _timeline->_loopType = type;
    }
    return *this;
}

Tween Tween::SetRelative(bool isRelative) const
{
    if (_timeline)
        _timeline->_isRelative = isRelative;
    return *this;
}

Tween Tween::From(bool isRelative) const
{
    if (const auto timeline = Controlled())
    {
        timeline->_isFrom = true;
        // Keeps an earlier `SetRelative`. One that comes after this call is too late, since
        // `Begin` reads the flag now.
        timeline->_isRelative |= isRelative;
        // Reads the present value, which is where the tween will end. As the track has then begun,
        // a delay is spent showing the goal.
        timeline->Begin();
    }
    return *this;
}

Tween Tween::SetUnscaledTime(bool isUnscaled) const
{
    if (_timeline)
        _timeline->_isUnscaled = isUnscaled;
    return *this;
}

Tween Tween::SetOwner(Ref<Object> owner) const
{
    if (_timeline)
    {
        _timeline->_hasOwner = true;
        _timeline->_owner = owner.GetObjectId();
    }
    return *this;
}

Tween Tween::OnStopped(std::function<void()> listener) const
{
    if (_timeline)
        _timeline->_onStopped = std::move(listener);
    return *this;
}

Tween Tween::OnCompleted(std::function<void()> listener) const
{
    if (_timeline)
        _timeline->_onCompleted = std::move(listener);
    return *this;
}

Tween Tween::OnKilled(std::function<void()> listener) const
{
    if (_timeline)
        _timeline->_onKilled = std::move(listener);
    return *this;
}

void Tween::Play() const
{
    if (const auto timeline = Controlled())
        timeline->Play();
}

void Tween::PlayForward() const
{
    if (const auto timeline = Controlled())
    {
        timeline->_isBackwards = false;
        timeline->Play();
    }
}

void Tween::PlayBackwards() const
{
    if (const auto timeline = Controlled())
    {
        timeline->_isBackwards = true;
        timeline->Play();
    }
}

void Tween::Pause() const
{
    // A member is never playing by itself, so pausing it does nothing.
    if (IsPlaying())
        _timeline->Stop(false);
}

void Tween::TogglePause() const
{
    if (IsPlaying())
        Pause();
    else
        Play();
}

void Tween::Rewind() const
{
    if (const auto timeline = Controlled())
    {
        // Set directly instead of through `Stop`, so no listener is called.
        timeline->_isPlaying = timeline->_isBackwards = timeline->_isComplete = false;
        // Forced, to write the start value even if this moment was the last one shown. The start
        // value is not read again, and a tween that has not begun writes nothing.
        timeline->Seek(-1, true);
    }
}

void Tween::Restart() const
{
    // Setting the property during the rewind may drop this very handle.
    const Tween pinned = *this;
    pinned.Rewind();
    pinned.Play();
}

void Tween::GoTo(float seconds, bool andPlay) const
{
    if (const auto timeline = Controlled())
    {
        timeline->_isPlaying = false;
        // Must be settled before `Play`, which refuses to go forward from the end.
        timeline->_isComplete = seconds >= timeline->EndPosition();
        timeline->Seek(std::min<double>(seconds, timeline->EndPosition()), true);
        if (andPlay)
            timeline->Play();
    }
}

void Tween::Complete() const
{
    const auto timeline = Controlled();
    if (!timeline)
        return;
    const int loops = timeline->_loops;
    // An endless tween gets a single run while its end is sought: with a delay of 1 and a duration
    // of 2 it stops at 3. The real count is put back afterwards, and as it is not marked complete,
    // `Play` goes on into the second run.
    timeline->_loops = loops == Endless ? 1 : loops;
    timeline->_isComplete = loops != Endless;
    timeline->Seek(timeline->EndPosition(), true);
    timeline->_loops = loops;
    timeline->Stop(true);
}

void Tween::Kill() const
{
    // Skips `Controlled`, so it also reaches a member, which its sequence then passes over.
    if (_timeline)
        _timeline->Kill();
}

bool Tween::IsActive() const
{
    // Only looks: unlike `TakesOrders`, it does not kill a tween that has lost its owner, and it
    // counts members as active.
    return _timeline && !_timeline->_isKilled && !_timeline->HasLostOwner();
}
bool Tween::IsPlaying() const
{
    return IsActive() && _timeline->_isPlaying;
}
bool Tween::IsComplete() const
{
    return _timeline && _timeline->_isComplete;
}
float Tween::Duration() const
{
    return _timeline ? _timeline->_duration : 0;
}
float Tween::Position() const
{
    return _timeline ? static_cast<float>(_timeline->_position) : 0;
}

Tween::operator Disposable() const
{
    return Disposable(_timeline);
}

Tween Tween::AddTo(DisposableGroup& group) const
{
    group.Add(*this);
    return *this;
}

std::shared_ptr<Timeline> Tween::Controlled() const
{
    // Copied before `TakesOrders`, which may itself call the killed listener.
    const std::shared_ptr<Timeline> timeline = _timeline;
    return timeline && timeline->TakesOrders() ? timeline : nullptr;
}

// It plays from the start, with no length yet. If it is still empty in the next tween phase, it
// completes there, so it should be filled before.
TweenSequence::TweenSequence() : Tween(Timeline::Start(std::make_shared<Timeline>(), 0)) {}

TweenSequence TweenSequence::Append(const Tween& member) const
{
    // `Duration` includes intervals: after a member of 2 seconds and an interval of 1, the next
    // one starts at 3.
    return Insert(Duration(), member);
}

TweenSequence TweenSequence::AppendInterval(float seconds) const
{
    // Lengthens the run without a member, so an interval at the end also delays the next loop.
    _timeline->_duration += std::max(0.0f, seconds);
    return *this;
}

TweenSequence TweenSequence::Insert(float atSeconds, const Tween& member) const
{
    _timeline->Insert(std::max(0.0f, atSeconds), member._timeline);
    return *this;
}
}

/*
 * Drives the playing timelines once per tween phase and turns a position in seconds into what is
 * seen. `AdvanceAll` moves each listed timeline; `Seek` translates the position into a run and a
 * time inside it, and `Show` passes that to the track or, in a sequence, on to the members' own
 * `Seek`. The list shares ownership, so a playing tween lives on without a handle. Listeners and
 * property setters may start, stop or kill timelines at nearly any step, which is why flags are
 * set before calls and checked again after them.
 */
#include "Engine/Tween/Timeline.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Time.h"

#include <algorithm>
#include <utility>

namespace Engine
{
namespace
{
/// Frame lengths add up to a little less than a round duration; that must not cost another frame.
constexpr float EndTolerance = 1e-5f;

/// All that play, and those that have stopped since the last tween phase.
constinit std::vector<std::shared_ptr<Timeline>> listed;

/// By value, because a listener may replace itself.
void Notify(std::function<void()> listener)
{
    if (listener)
        LogSink::Guard(listener);
}
}

// The hooks are function statics, so they are registered once, by the first tween. The timeline
// must already be held by a shared pointer, because `Play` lists it through `shared_from_this`.
std::shared_ptr<Timeline> Timeline::Start(std::shared_ptr<Timeline> timeline, float seconds)
{
    static const LoopHook advance(Phase::Tweens, AdvanceAll);
    static const LoopHook reset(Phase::EndSystems, KillAll);

    timeline->_ease = FunctionOf(timeline->_track ? Ease::Unset : Ease::Linear);
    timeline->_duration = std::max(0.0f, seconds);
    timeline->Play();
    return timeline;
}

bool Timeline::IsDisposed() const
{
    // One that has stopped and is known to a single handle, the asking one, can never move again.
    return _isKilled || (!_isPlaying && weak_from_this().use_count() == 1);
}

void Timeline::AdvanceAll()
{
    const float scaled = Time::Delta();
    const float unscaled = Time::UnscaledDelta();
    bool hasAnyStopped = false;
    // Listeners may append to the list meanwhile, so it is walked by index and only up to the old
    // count; new tweens first move in the next phase.
    for (size_t index = 0, count = listed.size(); index < count; ++index)
    {
        Timeline& timeline = *listed[index];
        try
        {
            if (timeline._isPlaying)
                timeline.Advance(timeline._isUnscaled ? unscaled : scaled);
        }
        catch (...)
        {
            LogSink::CurrentException();
            timeline.Kill();
        }
        // Also catches those paused or killed through a handle since the last phase.
        hasAnyStopped |= !timeline._isPlaying;
    }
    if (!hasAnyStopped)
        return;

    // What a tween captured may start another as it is freed, so the list must be in order by then.
    for (std::shared_ptr<Timeline>& timeline : std::exchange(listed, {}))
    {
        // Once the flag is cleared, `Play` may list the timeline again; while it is set, pausing
        // and playing within a frame adds no second entry.
        timeline->_isListed = timeline->_isPlaying;
        if (timeline->_isListed)
            listed.push_back(std::move(timeline));
    }
}

void Timeline::KillAll()
{
    // Repeats because a killed listener may start new tweens, which land in the emptied list.
    while (!listed.empty())
        for (const std::shared_ptr<Timeline>& timeline : std::exchange(listed, {}))
            timeline->Kill();
}

bool Timeline::TakesOrders()
{
    if (HasLostOwner())
        Kill();
    return !_isKilled && !_isMember;
}

void Timeline::Play()
{
    // A timeline without any length stands at position 0 at both ends, so backwards `_isComplete`
    // has to tell them apart.
    const bool hasWayToGo = _isBackwards ? _position > 0 || _isComplete : !_isComplete;
    _isPlaying = hasWayToGo && !_isKilled;
    if (_isPlaying && !std::exchange(_isListed, true))
        listed.push_back(shared_from_this());
}

inline void Timeline::Advance(float seconds)
{
    if (HasLostOwner())
        return Kill();

    const double position = _position + (_isBackwards ? -seconds : seconds);

    // Nearly every frame of a tween stays inside the run of the frame before.
    const auto time = static_cast<float>(position - _shownRunStart);
    if (time <= EndTolerance || time >= _duration - EndTolerance || seconds == 0)
        return AdvanceTo(position);
    _position = position;
    _isComplete = false;
    _shown->Time = time;
    // No increments from outside: members are not playing, so only a timeline that stands alone
    // gets here.
    ShowTrack(time / _duration, _shown->Run, 0);
}

void Timeline::AdvanceTo(double position)
{
    const double end = EndPosition();
    const bool arrives = _isBackwards ? position <= EndTolerance : position >= end - EndTolerance;
    _isComplete = arrives && !_isBackwards;
    if (!arrives)
        return Seek(position, false);

    // Backwards it goes to -1 rather than 0, so that a change without duration is undone too.
    Seek(_isBackwards ? -1 : end, false);
    // Setting the property may have paused or killed the timeline, and then its listeners have had
    // their turn.
    if (_isPlaying)
        Stop(_isComplete);
}

void Timeline::Stop(bool isCompleted)
{
    // A listener may drop the last handle. If the completed listener kills the timeline,
    // `_onStopped` is empty by the time it is read.
    const auto pinned = shared_from_this();
    _isPlaying = false;
    if (isCompleted)
        Notify(_onCompleted);
    Notify(_onStopped);
}

void Timeline::Kill()
{
    const auto pinned = shared_from_this();
    _isKilled = true;
    _isPlaying = false;
    // Frees what the listeners captured, which may include handles to this very timeline; hence
    // the pin. The killed listener is taken out before it is called, so a nested `Kill` does not
    // call it again.
    _onStopped = _onCompleted = nullptr;
    Notify(std::exchange(_onKilled, nullptr));
}

void Timeline::Begin()
{
    if (!std::exchange(_hasBegun, true) && _track)
        _track->Begin(_isRelative);
}

void Timeline::Insert(float atSeconds, const std::shared_ptr<Timeline>& member)
{
    if (!member || member.get() == this || !member->TakesOrders())
        return;
    if (member->_loops == Tween::Endless)
    {
        LogSink::Error("A member of a tween sequence cannot be endless; it runs once");
        member->_loops = 1;
    }
    member->_isMember = true;
    member->_isPlaying = false;
    // A member without an owner leaves this open for the next one.
    if (!_hasOwner)
    {
        _hasOwner = member->_hasOwner;
        _owner = member->_owner;
    }
    // A member at 2 with a delay of 0.5 and two runs of 1 second ends at 4.5.
    _duration = std::max(_duration, atSeconds + static_cast<float>(member->EndPosition()));
    // Members with equal start times stay in the order they were inserted, so the later one is
    // shown last and wins.
    _members.insert(std::ranges::upper_bound(_members, atSeconds, {}, &Member::StartTime), {atSeconds, member});
}

Timeline::Moment Timeline::MomentAt(double position) const
{
    const double time = position - _delay;
    if (time < 0)
        return {0, -1};
    if (time < _duration)
        return {0, static_cast<float>(time)};
    // The end belongs to the last run, not to the start of one more. A duration of zero always
    // leaves here at the latest, so the division below is never by zero. With a delay of 1, a
    // duration of 2 and 3 loops, position 5.5 is run 2 at 0.5 and position 7 is run 2 at 2.
    if (position >= EndPosition() - EndTolerance)
        return {_loops - 1, _duration};
    const int run = static_cast<int>(time / _duration);
    return {run, static_cast<float>(time - static_cast<double>(_duration) * run)};
}

void Timeline::Seek(double position, bool isForced, int increments)
{
    _position = std::max(0.0, position);
    // Takes the unclamped position, since a negative one means "before the start".
    const Moment moment = MomentAt(position);
    if (moment == _shown && !isForced)
        return;

    // A sequence finishes a run before it begins the next: its members read their start values as they are reached.
    const int shownRun = _shown ? _shown->Run : 0;
    if (!_track && moment.Run != shownRun)
    {
        Show({0, _duration}, false, increments);
        // A member compares only run and time, so without force it would miss a change in
        // increments alone.
        isForced = true;
    }
    Show(moment, isForced, increments);
}

void Timeline::Show(Moment moment, bool isForced, int increments)
{
    _shown = moment;
    const bool isReached = moment.Time >= 0;
    float t = 0;
    if (isReached)
        t = moment.Time < _duration ? moment.Time / _duration : 1;

    if (isReached)
        Begin();
    // The ease of a sequence bends the time that its members see. -1 puts even a member at 0
    // before its start.
    if (!_track)
        ShowMembers(isReached ? Eased(t, moment.Run) * _duration : -1, isForced, increments + IncrementsOf(moment.Run));
    else if (_hasBegun)
    {
        _shownRunStart = _delay + static_cast<double>(_duration) * moment.Run;
        ShowTrack(t, moment.Run, increments);
    }
}

inline float Timeline::Eased(float t, int run) const
{
    // Mirrored before the ease: an odd run at 0.25 shows what an even one shows at 0.75.
    if (_loopType == LoopType::Yoyo && (run & 1) != 0)
        t = 1 - t;
    return _curve ? _curve->Evaluate(t) : _ease(t);
}

inline void Timeline::ShowTrack(float t, int run, int increments)
{
    // Run 2 of an incremental loop, eased to 0.5, gives 2.5: two whole changes and half of the
    // third.
    const float progress = Eased(t, run) + static_cast<float>(increments + IncrementsOf(run));
    _track->Show(_isFrom ? 1 - progress : progress);
}

void Timeline::ShowMembers(float time, bool isForced, int increments)
{
    const auto seek = [&](const Member& member) {
        // Checked for every member, because showing the one before may have killed this sequence
        // or the next member.
        if (!_isKilled && !member.Content->_isKilled && !member.Content->HasLostOwner())
            member.Content->Seek(static_cast<double>(time) - member.StartTime, isForced, increments);
    };

    // Members still to come are undone last one first, so that the earliest start value stays.
    const size_t reached = std::ranges::upper_bound(_members, time, {}, &Member::StartTime) - _members.begin();
    for (size_t index = _members.size(); index > reached; --index)
        seek(_members[index - 1]);
    for (size_t index = 0; index < reached; ++index)
        seek(_members[index]);
}
}

#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Tween/Tween.h"

#include <optional>
#include <vector>

namespace Engine
{
/// What a tween changes.
class TweenTrack
{
public:
    virtual ~TweenTrack() = default;
    /// Reads the target's present value. Called once, before the first `Show`.
    virtual void Begin(bool isRelative) = 0;
    /// 0 is the value that was read and 1 the goal. Eases and incremental loops go beyond both.
    virtual void Show(float progress) = 0;
};

/// What stands behind a `Tween` handle. All that it shows is a function of its position, which is why it can be
/// played in both directions and sent anywhere.
class Timeline : public Disposable::Target, public std::enable_shared_from_this<Timeline>
{
public:
    /// An empty sequence.
    Timeline() = default;

    /// Plays it, for the first time.
    static std::shared_ptr<Timeline> Start(std::shared_ptr<Timeline> timeline, float seconds);

    void Dispose() override { Kill(); }
    bool IsDisposed() const override;

protected:
    explicit Timeline(TweenTrack& track) : _track(&track) {}

private:
    friend class Tween;
    friend class TweenSequence;

    struct Member
    {
        float StartTime;
        std::shared_ptr<Timeline> Content;
    };

    /// A position, as a run and the time inside it.
    struct Moment
    {
        int Run = 0;
        float Time = 0;

        bool operator==(const Moment&) const = default;
    };

    static void AdvanceAll();
    static void KillAll();

    bool HasLostOwner() const { return _hasOwner && !Object::IsAlive(_owner); }
    /// Whether operations apply; kills a tween that has lost its owner.
    bool TakesOrders();
    double EndPosition() const { return _delay + static_cast<double>(_duration) * _loops; }
    Moment MomentAt(double position) const;
    float Eased(float t, int run) const;
    int IncrementsOf(int run) const { return _loopType == LoopType::Incremental ? run : 0; }

    void Play();
    void Advance(float seconds);
    void AdvanceTo(double position);
    void Stop(bool isCompleted);
    void Kill();
    void Begin();
    void Insert(float atSeconds, const std::shared_ptr<Timeline>& member);

    /// Moves to `position` and shows it; unless forced, only if that differs from what it showed last. A negative one
    /// lies before even a change that takes no time.
    /// `increments` are the runs that incremental sequences around it have finished.
    void Seek(double position, bool isForced, int increments = 0);
    void Show(Moment moment, bool isForced, int increments);
    void ShowTrack(float t, int run, int increments);
    void ShowMembers(float time, bool isForced, int increments);

    /// In the order of their start times.
    std::vector<Member> _members;
    std::function<void()> _onStopped;
    std::function<void()> _onCompleted;
    std::function<void()> _onKilled;
    float _delay = 0;
    int _loops = 1;
    bool _isRelative = false;
    bool _hasBegun = false;
    bool _isListed = false;
    bool _isMember = false;
    bool _isKilled = false;

    // What every frame needs comes last and is followed by the track, so that both are fetched in two pieces. That
    // takes longer than the sums.
    static constexpr size_t FetchedAtOnce = 64;
    alignas(FetchedAtOnce) TweenTrack* const _track = nullptr;
    EaseFunction _ease = nullptr;
    std::unique_ptr<Curve> _curve;
    double _position = 0;
    /// The position at which the run last shown begins; infinite until a track has shown something.
    double _shownRunStart = std::numeric_limits<double>::infinity();
    std::optional<Moment> _shown;
    float _duration = 0;
    ObjectId _owner;
    LoopType _loopType = LoopType::Restart;
    bool _hasOwner = false;
    bool _isFrom = false;
    bool _isUnscaled = false;
    bool _isPlaying = false;
    bool _isBackwards = false;
    bool _isComplete = false;
};

/// A tween, with what it changes.
template <class Track>
class TrackTimeline final : public Timeline
{
public:
    template <class... Arguments>
    explicit TrackTimeline(Arguments&&... arguments)
        : Timeline(_ownTrack), _ownTrack(std::forward<Arguments>(arguments)...)
    {
    }

private:
    Track _ownTrack;
};

/// Starts a tween whose track is made from a property and whatever else its constructor takes.
template <class Track, class Property, class... Arguments>
Tween StartTrack(float seconds, Property property, Arguments... arguments)
{
    const Ref<Object> owner = property.Owner;
    const Tween tween(
        Timeline::Start(std::make_shared<TrackTimeline<Track>>(std::move(property), std::move(arguments)...), seconds));
    return owner.GetObjectId() == ObjectId() ? tween : tween.SetOwner(owner);
}
}

#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class TweenAnimation;

/// What the monitor needs of a fast-track mission that is running.
class IFastTrackRun
{
public:
    virtual const std::string& Code() const = 0;
    virtual const ReadOnlyProperty<int>& PointsReachedCount() const = 0;
    /// Checkpoints that share their place in the order count as one.
    virtual int PointsCount() const = 0;
    virtual float SecondsLeft() const = 0;
    /// The share of the given time that is left, 0..1.
    virtual float NormalizedTimeLeft() const = 0;
    /// Base and bonus for ending the run now, if that beats the player's best.
    virtual int Reward() const = 0;

protected:
    ~IFastTrackRun() = default;
};

struct FastTrackMissionMonitorViewParams
{
    /// None between two runs.
    Observable<Ref<IFastTrackRun>> RunningMission;
    /// The key of a phrase that the progress goes into; may be empty.
    std::string DepthFormatter;
};

/// Time left, checkpoints reached and the reward so far, while a fast-track mission runs.
class FastTrackMissionMonitorView final : public ClientInitializableComponent<FastTrackMissionMonitorViewParams>
{
    GAME_COMPONENT(FastTrackMissionMonitorView, FastTrackMissionMonitorViewParams)

private:
    void Init() override;
    void Follow(Ref<IFastTrackRun> run);
    void ShowTime(const IFastTrackRun& run) const;
    void ShowProgress(const IFastTrackRun& run) const;

    Ref<Label> _timeleftText;
    Ref<Label> _progressText;
    Ref<Label> _rewardText;
    Ref<TweenAnimation> _shownTween;
    Ref<TweenAnimation> _hiddenTween;
    /// May be none.
    Ref<Image> _progressIndicatorImage;

    DisposableGroup _missionSubscriptions;
};
}

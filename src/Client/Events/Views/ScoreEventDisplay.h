#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Localization/PhraseValue.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class BaseProgressBar;
class DataRelatedTimer;
class EventMissionNotificationView;
class EventModel;
class EventPositionsByScoresView;
class TweenAnimation;

/// The seconds that an event has left, as a number and a bar.
class TimerEventView final : public Component
{
    OBJECT_TYPE(TimerEventView)

    void Show(double secondsLeft, double duration) const;

private:
    Ref<Label> _timerLabel;
    Ref<BaseProgressBar> _fillTimerProgressBar;
};

struct EventMinPointsThresholdViewParams
{
    int MaxPoints = 0;
};

/// The player's points against the least score that counts.
class EventMinPointsThresholdView final : public InitializableComponent<EventMinPointsThresholdViewParams>
{
    GAME_COMPONENT(EventMinPointsThresholdView, EventMinPointsThresholdViewParams)

    /// Seconds.
    static constexpr float AddedPointsFadeDuration = 0.2f;

    /// `points` is a total. The one that reaches the limit is the last that is shown.
    void PlayAddPoints(int points, bool isFadeAnimation);
    bool LimitReached() const { return _currentPointsAmount >= InputParams().MaxPoints; }
    bool HasPoints() const { return _currentPointsAmount > 0; }
    void PlayHide() const;

private:
    void Init() override;
    std::string FormattedPoints() const;
    void ShowAtOnce();

    // One lies on the other.
    Ref<Label> _amountValueText;
    Ref<Label> _amountValueForFadeAnimationText;
    Ref<TweenAnimation> _showTween;
    Ref<TweenAnimation> _hideTween;

    int _currentPointsAmount = 0;
    DisposableSlot _fade;
};

struct ScoreEventDisplayParams
{
    std::shared_ptr<const EventModel> Event;
    /// Values for the phrase of its goal.
    PhraseValues GoalValues;
    /// Whether scores change with a fade.
    bool IsFadeAnimation = false;
    /// Whether it begins during a mission.
    bool IsCompact = false;
};

/// What mastery and the tournaments show while they run, "templates/events/Display": goal, time and points, and once
/// the points count, the live list. One use is one event.
class ScoreEventDisplay final : public ClientInitializableComponent<ScoreEventDisplayParams>
{
    GAME_COMPONENT(ScoreEventDisplay, ScoreEventDisplayParams)

    /// Beside a mission, only a small timer is left of it.
    void SetCompact(bool isCompact);
    const TimerEventView& Timer() const { return *_timerEventView; }
    /// Shows the score of any rider.
    void SyncScore(const std::string& username, int totalPoints) const;
    /// Shows the own player's score, with what was just gained.
    void GainScore(const std::string& username, int totalPoints) const;
    /// A run that began anew is told in place of the goal until it beats the best one, as the points stand still.
    void ShowRun(int points, int best);

private:
    void Init() override;
    void ShowGoal();
    void ShowSize();
    void TellOfTheEnd() const;

    Ref<Image> _icon;
    Ref<Label> _goalEventDescription;
    Ref<TimerEventView> _timerEventView;
    Ref<EventMinPointsThresholdView> _eventMinPointsThresholdView;
    Ref<EventPositionsByScoresView> _eventPositionsByScoresView;
    Ref<EventMissionNotificationView> _notificationStartedView;
    Ref<EventMissionNotificationView> _notificationWaitingResultsView;
    Ref<EventMissionNotificationView> _notificationUnrankedView;
    Ref<TweenAnimation> _showAllInfoEventTween;
    Ref<TweenAnimation> _hideAllInfoEventTween;

    Ref<Image> _compactIcon;
    Ref<DataRelatedTimer> _compactTimer;
    Ref<TweenAnimation> _showCompactTween;
    Ref<TweenAnimation> _hideCompactTween;

    bool _isCompact = false;
    /// At the start the small timer waits for the notice's icon.
    DisposableSlot _sizeDue;
    bool _isBehindBest = false;
    DisposableSlot _goal;
};
}

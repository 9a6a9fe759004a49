#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Label;
}

namespace Game
{
class BaseProgressBar;
class EventMissionNotificationView;
class EventModel;
class TimerEventView;
class TweenAnimation;

/// The display of a mass delivery, "templates/events/MassDelivery": time, cargo, the own points and those of all. It
/// shows itself from `OnMissionStarted` to `OnMissionCompleted`.
class EventMassDeliveryMissionUI final : public InitializableComponent<>
{
    GAME_COMPONENT(EventMassDeliveryMissionUI, Unit)

    static constexpr const char* NotificationNotStartedKey = "events_delivery_notstarted";

    void OnMissionStarted(const EventModel& event, int localPlayerScores);
    /// 0..100, shown rounded up: only a cargo that is gone has 0%.
    void UpdateCargoHealth(float health) const;
    void UpdateLocalPlayerProgress(int localPlayerScores) const;
    /// `target`: the next step of the common bonus.
    void UpdateAllPlayersProgress(int allScores, int target) const;
    /// `tick`: seconds since the start.
    void UpdateTimer(float tick, int missionDuration) const;

    // Each shows a short notice in place of the one before.

    /// The last pack of a load was delivered.
    void CompleteDelivery() const;
    /// A new load was taken.
    void ResetDelivery() const;
    void LoseDelivery() const;
    /// Shows that the results are awaited, until `HideWaitingResults`.
    void ShowWaitingResults() const;
    void HideWaitingResults() const;

    /// Stands in place of the whole display: the server has not started the event, or has called it off.
    void ShowNotStarted() const;
    void OnMissionCompleted() const;

private:
    void Init() override;
    void Announce(const Ref<EventMissionNotificationView>& notice) const;

    Ref<TweenAnimation> _missionActive;
    Ref<TweenAnimation> _missionDeactive;
    Ref<TimerEventView> _timer;
    Ref<Label> _cargoHealthLabel;
    Ref<BaseProgressBar> _strengthProgressBar;
    Ref<Label> _localPlayerProgress;
    Ref<TweenAnimation> _pointsGained;
    Ref<Label> _allPlayersProgress;
    Ref<BaseProgressBar> _allPlayersProgressBar;

    Ref<EventMissionNotificationView> _notificationStartedView;
    Ref<EventMissionNotificationView> _deliveryComplete;
    Ref<EventMissionNotificationView> _deliveryReset;
    Ref<EventMissionNotificationView> _deliveryLost;
    Ref<EventMissionNotificationView> _notificationWaitingResultsView;
};
}

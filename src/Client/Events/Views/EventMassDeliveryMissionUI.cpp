/*
 * Drives the display of a running mass delivery from calls made by its owner; it keeps no scores
 * or times itself. `OnMissionStarted` resets the values and shows the display, the update methods
 * overwrite single readings, and `OnMissionCompleted` hides the display with its notices. Short
 * notices about the load replace one another through `Announce`, while the one for awaited results
 * is shown and hidden separately.
 */
#include "Client/Events/Views/EventMassDeliveryMissionUI.h"

#include "Client/Events/Views/EventNotices.h"
#include "Client/Events/Views/ScoreEventDisplay.h"
#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Client/UI/Widgets/ProgressBars.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Label.h"
#include "Shared/Events/EventModel.h"
#include "WebContent/Records/EventRecords.h"

namespace Game
{
DESCRIBE_TYPE(EventMassDeliveryMissionUI, Component, FIELD(_missionActive), FIELD(_missionDeactive), FIELD(_timer),
              FIELD(_cargoHealthLabel), FIELD(_strengthProgressBar), FIELD(_localPlayerProgress), FIELD(_pointsGained),
              FIELD(_allPlayersProgress), FIELD(_allPlayersProgressBar), FIELD(_notificationStartedView),
              FIELD(_deliveryComplete), FIELD(_deliveryReset), FIELD(_deliveryLost),
              FIELD(_notificationWaitingResultsView));

void EventMassDeliveryMissionUI::Init()
{
    // The display starts hidden, and the same clean-up runs if the component is disposed during a
    // mission.
    OnMissionCompleted();
    AtDispose([this] { OnMissionCompleted(); });
}

void EventMassDeliveryMissionUI::OnMissionStarted(const EventModel& event, int localPlayerScores)
{
    UpdateCargoHealth(100);
    // Set directly, because `UpdateLocalPlayerProgress` would also play the animation for gained
    // points.
    _localPlayerProgress->SetText(AmountText(localPlayerScores));
    UpdateAllPlayersProgress(0, 0);
    RestartEither(true, _missionActive, _missionDeactive);
    _notificationStartedView->PlayFor(event);
    GetNotificationWindow()->InfoNotifier(std::string(event.EventDto().GoalDescriptionPhrase));
}

void EventMassDeliveryMissionUI::UpdateCargoHealth(float health) const
{
    // Label and bar use the same rounded number: 0.2 becomes 1, shown as "1%" with the bar at
    // 0.01. At 0 the label is a dash.
    const int shown = Math::CeilToInt(health);
    _cargoHealthLabel->SetText(shown > 0 ? Format("{0}%", shown) : "–");
    _strengthProgressBar->SetPercent(static_cast<float>(shown) / 100);
}

void EventMassDeliveryMissionUI::UpdateLocalPlayerProgress(int localPlayerScores) const
{
    _localPlayerProgress->SetText(AmountText(localPlayerScores));
    RestartSafe(_pointsGained);
}

void EventMassDeliveryMissionUI::UpdateAllPlayersProgress(int allScores, int target) const
{
    _allPlayersProgress->SetText(Format("{0:N0}/{1:N0}", allScores, target));
    // 250 of 1000 gives 0.25, and 1200 of 1000 is capped at 1. A target of 0, as at the start,
    // gives an empty bar instead of a division by zero. Without the casts, integer division would
    // give 0 until the target is reached.
    _allPlayersProgressBar->SetPercent(
        target > 0 ? std::min(1.f, static_cast<float>(allScores) / static_cast<float>(target)) : 0);
}

void EventMassDeliveryMissionUI::UpdateTimer(float tick, int missionDuration) const
{
    _timer->Show(static_cast<float>(missionDuration) - tick, missionDuration);
}

void EventMassDeliveryMissionUI::CompleteDelivery() const
{
    UpdateCargoHealth(0);
    Announce(_deliveryComplete);
}

void EventMassDeliveryMissionUI::ResetDelivery() const
{
    UpdateCargoHealth(100);
    Announce(_deliveryReset);
}

void EventMassDeliveryMissionUI::LoseDelivery() const
{
    // Leaves the cargo reading as it was last reported, unlike the two notices above.
    Announce(_deliveryLost);
}

void EventMassDeliveryMissionUI::Announce(const Ref<EventMissionNotificationView>& notice) const
{
    // The new notice is skipped so that its hiding animation is not started just before it plays.
    // The notice for awaited results is not in this list and stays up.
    for (const auto& other : {_notificationStartedView, _deliveryComplete, _deliveryReset, _deliveryLost})
        if (other != notice)
            other->Hide();
    notice->Play(true);
}

void EventMassDeliveryMissionUI::ShowWaitingResults() const
{
    // Without the timer, since the wait has no known length.
    _notificationWaitingResultsView->Play(false);
}

void EventMassDeliveryMissionUI::HideWaitingResults() const
{
    _notificationWaitingResultsView->Hide();
}

void EventMassDeliveryMissionUI::ShowNotStarted() const
{
    GetNotificationWindow()->ErrorNotifier(NotificationNotStartedKey);
}

void EventMassDeliveryMissionUI::OnMissionCompleted() const
{
    RestartEither(false, _missionActive, _missionDeactive);
    for (const auto& notice :
         {_notificationStartedView, _deliveryComplete, _deliveryReset, _deliveryLost, _notificationWaitingResultsView})
        notice->Hide();
}
}

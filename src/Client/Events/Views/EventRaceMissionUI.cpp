/*
 * Drives the on-screen texts and tweens of a race and opens its windows. The countdown is a small
 * state machine: one step is shown at once, a one-second interval feeds the following ones, and
 * the step after "GO" ends the interval. Lap times pass through a common formatter, and disposal
 * stops the countdown and hides the display again.
 */
#include "Client/Events/Views/EventRaceMissionUI.h"

#include "Client/Events/Views/EventNotices.h"
#include "Client/Events/Views/EventPopups.h"
#include "Client/Events/Views/EventRacePopups.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(EventRaceMissionUI, Component, FIELD(_waitingPlayersTween), FIELD(_raceStartCountdownTween),
              FIELD(_raceStartedTween), FIELD(_countdownTween), FIELD(_countdownGoTween), FIELD(_countdownText),
              FIELD(_localPlayerCountLapsText), FIELD(_localPlayerPlaceText), FIELD(_localPlayerCurrentLapTimeText),
              FIELD(_localPlayerBestLapTimeText), FIELD(_notificationWaitingResultsView));

namespace
{
/// The first number stands for two seconds, as the riders look up from the grid.
constexpr int SecondsToGo = EventRaceMissionUI::Countdown + 1;
/// How long "GO" stays.
constexpr int SecondsOfGo = 1;

/// The hundredths are smaller, as a second would read like a minute otherwise.
std::string LapClock(float seconds)
{
    std::string text = GetTimeLapFormat(seconds);
    // The tag goes in before the last colon, so 125.25 seconds become "02:05<size=70%>:25</size>".
    return text.insert(text.rfind(':'), "<size=70%>") + "</size>";
}
}

std::string GetTimeLapFormat(float seconds)
{
    constexpr int PerSecond = 100;
    constexpr int SecondsPerMinute = 60;
    // The cast cuts off and does not round, so a time is never shown longer than it is. For 125.25
    // seconds this gives 12525, which splits into 2 minutes, 5 seconds and 25 hundredths. Minutes
    // have no upper limit: an hour reads as 60.
    const auto hundredths = static_cast<int64_t>(double{seconds} * PerSecond);
    return Format("{0:00}:{1:00}:{2:00}", hundredths / PerSecond / SecondsPerMinute,
                  hundredths / PerSecond % SecondsPerMinute, hundredths % PerSecond);
}

void EventRaceMissionUI::Init()
{
    GetSceneObject().SetActive(true);
    OnUpdateLocalPlayerCurrentLapTime(0);
    OnUpdateLocalPlayerBestLapTime(0);
    AtDispose([this] {
        // Stopped first, so that no later tick plays tweens or reports a start on a display that
        // is no longer in use.
        _countdown.Clear();
        HideWaitingResults();
        GetSceneObject().SetActive(false);
    });
}

void EventRaceMissionUI::OnMissionWaitingPlayers() const
{
    RestartSafe(_waitingPlayersTween);
}

void EventRaceMissionUI::OnMissionStartCountdown()
{
    RestartSafe(_raceStartCountdownTween);
    ShowCountdownStep(SecondsToGo);
    // The counter lives in the subscription, so each countdown begins with its own. The steps are
    // 4, 3, 2, 1, 0 and -1, one second apart.
    _countdown = Streams::Interval(1).Subscribe([this, left = SecondsToGo]() mutable { ShowCountdownStep(--left); });
}

void EventRaceMissionUI::ShowCountdownStep(int secondsLeft)
{
    // Step 4 shows "3" in silence, steps 3 to 1 show their number with the tween, step 0 shows
    // "GO" and reports the start, and step -1 ends it. Listeners therefore hear of the start one
    // second before the started tween plays.
    if (secondsLeft <= -SecondsOfGo)
    {
        _countdown.Clear();
        RestartSafe(_raceStartedTween);
    }
    else if (secondsLeft <= 0)
    {
        _countdownText->SetText(CountdownGo);
        RestartSafe(_countdownGoTween);
        _onRaceCountdownOver.Execute();
    }
    else
    {
        _countdownText->SetText(std::to_string(std::min(secondsLeft, Countdown)));
        // The long first number beeps in its second half, so that all beeps are a second apart.
        if (secondsLeft <= Countdown)
            RestartSafe(_countdownTween);
    }
}

void EventRaceMissionUI::OnUpdateLocalPlayerCountLaps(int countLaps, int maxLaps) const
{
    _localPlayerCountLapsText->SetText(Format("{0}/{1}", countLaps, maxLaps));
}

void EventRaceMissionUI::OnUpdateLocalPlayerPlace(int localPlayerPlace, int maxPlayers) const
{
    _localPlayerPlaceText->SetText(Format("{0}/{1}", localPlayerPlace, maxPlayers));
}

void EventRaceMissionUI::OnUpdateLocalPlayerCurrentLapTime(float curLapTime) const
{
    _localPlayerCurrentLapTimeText->SetText(LapClock(curLapTime));
}

void EventRaceMissionUI::OnUpdateLocalPlayerBestLapTime(float bestLapTime) const
{
    // The parent is switched, not the label alone, so whatever else lies under it goes and comes
    // with the time.
    _localPlayerBestLapTimeText->GetSceneObject().Parent()->SetActive(bestLapTime > 0);
    _localPlayerBestLapTimeText->SetText(LapClock(bestLapTime));
}

void EventRaceMissionUI::ShowWaitingResults() const
{
    _notificationWaitingResultsView->Play(false);
}

void EventRaceMissionUI::HideWaitingResults() const
{
    _notificationWaitingResultsView->Hide();
}

WindowLease<> EventRaceMissionUI::OnMissionCompletedResult(std::vector<EventResultRow> rows) const
{
    // The lease goes to the caller, and nothing here keeps hold of the window.
    return Client().WindowManager->Show<EventRaceResultPopup>({std::move(rows)});
}

WindowLease<> EventRaceMissionUI::OnEventExpired() const
{
    return Client().WindowManager->Show<EventRaceCompletedPopup>();
}

WindowLease<> EventRaceMissionUI::ShowRaceNotStarted() const
{
    return Client().WindowManager->Show<EventCancelledPopup>();
}

void EventRaceMissionUI::ShowUnsuitableBikePopup(std::vector<std::string> availableBikeTypes)
{
    // While the held lease tests true, a further call is dropped together with its list of types,
    // and the open window keeps the first list.
    if (!_currentUnsuitableMotoForRacePopup)
        _currentUnsuitableMotoForRacePopup =
            Client().WindowManager->Show<UnsuitableMotoForRacePopup>({std::move(availableBikeTypes)});
}
}

/*
 * Shows a mastery event through one `ScoreEventDisplay`, which is initialised when the mission
 * starts and disposed when it ends. Whether that display is initialised serves as the sign that an
 * event is shown, so no separate flag is kept. Scores pass through `AfterWaitTime` before they
 * reach it.
 */
#include "Client/Events/Views/EventMasteryMissionUI.h"

#include "Client/Events/Views/ScoreEventDisplay.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Shared/Events/EventModel.h"

namespace Game
{
DESCRIBE_TYPE(EventMasteryMissionUI, Component, FIELD(_display));

void EventMasteryMissionUI::Init()
{
    AtDispose([this] { OnMissionCompleted(); });
}

void EventMasteryMissionUI::OnMissionStarted(std::shared_ptr<const EventModel> event, bool isActiveMission)
{
    // A start that follows another without a completion between them must drop the old display
    // before `Init`.
    _display->Dispose();
    const bool isCompact = isActiveMission && event->AllowOtherActivities();
    _display->Init({.Event = event, .IsFadeAnimation = true, .IsCompact = isCompact});
}

void EventMasteryMissionUI::RefreshUiOnChangeStateMission(bool isActiveMission) const
{
    if (_display->IsInitialized().Value())
        _display->SetCompact(isActiveMission);
}

void EventMasteryMissionUI::UpdateTimer(float tick, int missionDuration) const
{
    _display->Timer().Show(missionDuration - tick, missionDuration);
}

void EventMasteryMissionUI::OnRespectSync(const std::string& username, int totalPoints)
{
    // The name is captured by copy, as the caller's string may be gone when the timer fires.
    AfterWaitTime([=, this] { _display->SyncScore(username, totalPoints); });
}

void EventMasteryMissionUI::OnRespectGained(const std::string& username, int totalPoints)
{
    AfterWaitTime([=, this] { _display->GainScore(username, totalPoints); });
}

void EventMasteryMissionUI::OnMissionCompleted()
{
    _display->Dispose();
}

void EventMasteryMissionUI::ShowNotStarted() const
{
    GetNotificationWindow()->ErrorNotifier("events_not_started");
}

// Drops the score if nothing is shown. Otherwise the timer belongs to the display's own
// disposables, so a score still waiting when the event ends cannot reach a disposed display or the
// next event's.
void EventMasteryMissionUI::AfterWaitTime(std::function<void()> show)
{
    if (_display->IsInitialized().Value())
        Streams::Timer(WaitTime).Subscribe(std::move(show)).AddTo(_display->Disposables());
}
}

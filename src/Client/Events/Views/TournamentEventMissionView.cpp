/*
 * Puts a tournament event on one display that is used again for each event. OnEventStarted begins
 * a showing and returns the handle that ends it. Scores, runs and size changes are passed on only
 * during a showing and are otherwise dropped.
 */
#include "Client/Events/Views/TournamentEventMissionView.h"

#include "Client/Events/Views/ScoreEventDisplay.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Shared/Events/EventModel.h"
#include "WebContent/Records/EventRecords.h"

namespace Game
{
DESCRIBE_TYPE(TournamentEventMissionView, Component, FIELD(_display));

void TournamentEventMissionView::Init()
{
    AtDispose([this] { _display->Dispose(); });
}

Disposable TournamentEventMissionView::OnEventStarted(std::shared_ptr<const EventModel> event, bool isActiveMission)
{
    // Ends a showing that may still be open, so that its timer and texts are gone before the next
    // Init.
    _display->Dispose();
    // The fade flag keeps its default of false, so scores change at once here.
    _display->Init(
        {.Event = event, .GoalValues = {event->SettingsTournamentEvent().MinSpeed}, .IsCompact = isActiveMission});
    Streams::Watch([event] {
        // The duration is taken once at the start: with 60 seconds then and 15 now, the bar stands
        // at a quarter.
        return event->TimeLeft();
    }).Subscribe([this, duration = event->TimeLeft()](double left) {
          _display->Timer().Show(left, duration);
      }).AddTo(_display->Disposables());
    // The number ties the handle to its own showing. If showing 2 has begun, disposing the handle
    // of showing 1 finds 2 in the counter and leaves the display alone.
    return Disposable::FromAction([self = Ref(this), showing = ++_showing] {
        if (self && self->_showing == showing)
            self->_display->Dispose();
    });
}

bool TournamentEventMissionView::IsShown() const
{
    return _display->IsInitialized().Value();
}

void TournamentEventMissionView::RefreshUiEvent(bool isActiveMission) const
{
    if (IsShown())
        _display->SetCompact(isActiveMission);
}

void TournamentEventMissionView::OnRespectSync(const std::string& username, int totalPoints) const
{
    if (IsShown())
        _display->SyncScore(username, totalPoints);
}

void TournamentEventMissionView::OnRespectGained(const std::string& username, int totalPoints) const
{
    if (IsShown())
        _display->GainScore(username, totalPoints);
}

void TournamentEventMissionView::ShowRun(int points, int best) const
{
    if (IsShown())
        _display->ShowRun(points, best);
}
}

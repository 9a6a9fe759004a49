/*
 * Shows one event with its details on a map, and leads the player to it on request. `Init` marks
 * the event as tracked while the window lasts, and `InitMap` sets out the player, the event and
 * the other events that have a place. `Go` hands the event to the tracker, runs the caller's
 * action and closes the window.
 */
#include "Client/Events/Board/GatheringPlaceWindow.h"

#include "Client/Events/Board/EventInfoView.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Map/MapEventPointMark.h"
#include "Client/UI/Map/MapMarkFactory.h"
#include "Client/UI/Map/MapView.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(GatheringPlaceWindow, Window, FIELD(_mapView), FIELD(_moneyViews), FIELD(_openSettingsButton),
              FIELD(_goButton), FIELD(_gatheringPanel));

void GatheringPlaceWindow::Init()
{
    const std::shared_ptr<EventModel> event = InputParams().Event;
    InitMap();
    _gatheringPanel->Init({event}).AddTo(Disposables());
    _moneyViews->Init({{std::string(Client().Content->UiSettings->SoftMoneyCode)}}).AddTo(Disposables());
    event->SetTracked(true);
    AtDispose([event] { event->SetTracked(false); });
    // The event may end while the window is open, and there is then nothing left to show.
    event->Disposed().Subscribe([this] { Close(); }).AddTo(Disposables());

    OnClick(_openSettingsButton, InputParams().Context.OpenSettings);
    OnClick(_goButton, [this] { Go(); });
}

void GatheringPlaceWindow::InitMap()
{
    const EventModel& shown = *InputParams().Event;
    const MapSurface& surface = InputParams().Context.Surface;
    const MapMarkFactory factory(*Client().TemplatePool, surface);
    MapMarks marks{factory.CreatePlayer(surface.Player)};
    for (const std::shared_ptr<EventModel>& event : Client().User->Events().GetAvailableEvents())
    {
        const bool isOther = event.get() != &shown;
        // No other event may cover the shown one. With the shown event at A and others at A, at B
        // and without a place, the marks are the player, the shown event and the one at B.
        if (!HasPlace(*event) || (isOther && event->Position() == shown.Position()))
            continue;
        marks.emplace_back(factory.CreateEvent(event));
        // Words of neighbours would cover each other.
        if (isOther)
            dynamic_cast<const MapEventPointMark&>(*marks.back().Get()).ShowCaption(false);
    }
    // The marks are tied to the window before the vector is moved into the map, since it can't be
    // read afterwards.
    for (const MapMarkHandle& mark : marks)
        mark->AsDisposable().AddTo(Disposables());

    _mapView->Init({.Marks = std::move(marks)}).AddTo(Disposables());
    if (HasPlace(shown))
        _mapView->ScrollTo(shown.Position(), true);
    // Follows the scroll, so that it goes by the part of the map then in view.
    _mapView->UpdateVisibleMarks();
}

void GatheringPlaceWindow::Go()
{
    const WindowLease<> showing(this);
    // A copy, because `OnGoAction` leaves the garage or closes the map, and this window's own
    // parameters may not last through that.
    const Params params = InputParams();
    params.Event->SetTracked(false);
    // The board's button uses the same call to track and to untrack, so the old track is cleared
    // first; otherwise a press for an event already tracked might end its tracking.
    params.Context.Surface.Tracker->ClearTrack();
    if (HasPlace(*params.Event))
        params.Context.Surface.Tracker->TryTrackActivity(*params.Event);
    params.Context.OnGoAction();
    showing.Close();
}
}

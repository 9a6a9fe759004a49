/*
 * Runs the map screen: the big map, a panel beside it, and a corner where the district's progress,
 * the collectables and the legend take turns. A change of the running id leads to UpdateState,
 * which ends what the panel showed and fills it with a mission, an event or the list of
 * activities. Clicks on the map go to the tracker, and the tracker's answer comes back as a
 * selection on the map and a scroll of the list. Three groups hold the subscriptions:
 * Disposables() for a whole showing, _activeStateDisposables for the panel's state and _district
 * for the views of one district.
 */
#include "Client/UI/MapWindow/MapWindow.h"

#include "Client/Collectables/CollectablesPanels.h"
#include "Client/DailyTask/DailyButtonView.h"
#include "Client/DistrictGoal/DistrictProgressPanel.h"
#include "Client/Events/Board/EventInfoView.h"
#include "Client/Events/Board/GatheringPlaceWindow.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Map/BigMap.h"
#include "Client/UI/Map/MapView.h"
#include "Client/UI/MapWindow/MapLegendView.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "Shared/User/IMapActivity.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/Records/DistrictRecords.h"

namespace Game
{
// _isLeftPanelShown, _shownDistrict and the two disposable groups are left out, as they are state
// of the running window.
DESCRIBE_TYPE(MapWindow, Window, FIELD(_mapSubView), FIELD(_moneyViews), FIELD(_mapMissionsScroller),
              FIELD(_activeMission), FIELD(_gatheringPanel), FIELD(_listMissionsTween), FIELD(_activeMissionTween),
              FIELD(_activeEventMissionTween), FIELD(_showLeftPanelButton), FIELD(_returnToActiveMissionButton),
              FIELD(_hideLeftPanelButton), FIELD(_showLeftPanelTween), FIELD(_hideLeftPanelTween),
              FIELD(_dailyButtonView), FIELD(_dailyTimerView), FIELD(_districtProgressPanel),
              FIELD(_collectablesOverviewView), FIELD(_collectablesDetailedView), FIELD(_infoButton),
              FIELD(_mapLegendView));

void MapWindow::Init()
{
    OnClick(_infoButton, [this] { OnInfoButtonClicked(); });
    OnClick(_showLeftPanelButton, [this] { PlayShowLeftPanelState(); });
    OnClick(_returnToActiveMissionButton, [this] { PlayShowLeftPanelState(); });
    OnClick(_hideLeftPanelButton, [this] { PlayHideLeftPanelState(); });
    _moneyViews->Init({{std::string(Client().Content->UiSettings->SoftMoneyCode)}}).AddTo(Disposables());

    _mapSubView->Init(InputParams().Map).AddTo(Disposables());
    _mapSubView->MapView()
        .MarkClicked()
        .Subscribe([this](const MapMarkHandle& mark) { OnMapMarkClicked(mark); })
        .AddTo(Disposables());
    InitDistrictParts();
    _dailyButtonView->Init({}).AddTo(Disposables());
    const UserDailyTasks& daily = Client().User->DailyTasks();
    // Time that has run out reads as 0, so -2 seconds do not reach the timer. The lambda holds the
    // daily tasks by reference, and they must outlive it.
    _dailyTimerView->Init({[&daily] { return std::max<double>(daily.TimeBeforeNextGeneration(), 0); }})
        .AddTo(Disposables());

    // The group is a member and outlasts a showing, so it has to be emptied by hand when the
    // window is disposed.
    AtDispose([this] { _activeStateDisposables.Clear(); });
    // An id that comes twice in a row does not build the panel again.
    InputParams().RunningMissionId.SkipRepeats().Subscribe([this] { UpdateState(); }).AddTo(Disposables());
    // Puts the tweens, the buttons and the map's size in line with the state kept from the last
    // showing.
    SetLeftPanelShown(_isLeftPanelShown);
    _districtProgressPanel->ToggleVisibility(true);
}

// The panel beside the map

void MapWindow::SetLeftPanelShown(bool isShown)
{
    // Just one of the two buttons can be pressed afterwards, and the map takes the room that a
    // hidden panel leaves.
    _isLeftPanelShown = isShown;
    RestartEither(isShown, _showLeftPanelTween, _hideLeftPanelTween);
    _showLeftPanelButton->SetInteractable(!isShown);
    _hideLeftPanelButton->SetInteractable(isShown);
    if (isShown)
        _mapSubView->SetNormalMapViewSize();
    else
        _mapSubView->SetExpandMapViewSize();
}

void MapWindow::UpdateState()
{
    // The old state must end first: one mission may follow another, and then the same
    // _activeMission is initialised again. A mission goes before an event, and the list is shown
    // when there is neither.
    _activeStateDisposables.Clear();
    if (std::optional<MissionPanelParams> mission = InputParams().RunningMission())
        ShowActiveMission(std::move(*mission));
    else if (const std::shared_ptr<const EventModel> event = InputParams().RunningEvent())
        ShowActiveEvent(event);
    else
        ShowActivities();
}

void MapWindow::ShowActiveMission(MissionPanelParams mission)
{
    _mapSubView->RemoveSelectionFromStartPoints();
    // Wraps the given callback: the mission is rejected first, then this window closes.
    mission.OnRejectCallback = [showing = WindowLease<>(this), reject = std::move(mission.OnRejectCallback)] {
        reject();
        showing.Close();
    };
    _activeMission->Init(std::move(mission)).AddTo(_activeStateDisposables);
    RestartSafe(_activeMissionTween);
}

void MapWindow::ShowActiveEvent(std::shared_ptr<const EventModel> event)
{
    _mapSubView->RemoveSelectionFromStartPoints();
    _gatheringPanel->Init({std::move(event)}).AddTo(_activeStateDisposables);
    RestartSafe(_activeEventMissionTween);
}

void MapWindow::ShowActivities()
{
    const MapSurface& surface = InputParams().Map.Surface;
    _mapMissionsScroller->Init({surface, InputParams().Activities, InputParams().ActivitiesChanged})
        .AddTo(_activeStateDisposables);
    _mapMissionsScroller->EventDetailsClicked()
        .Subscribe([this](const std::shared_ptr<EventModel>& event) { ShowEventDetails(event); })
        .AddTo(_activeStateDisposables);
    // Only changes made while the list is up count; what is tracked already neither selects nor
    // scrolls. The subscription ends with the state, so the list is not scrolled while a mission
    // or event has the panel.
    surface.Tracker->TrackedPointCode()
        .SkipCurrent()
        .Subscribe([this](const std::optional<std::string>& code) { OnTrackedPoint(code); })
        .AddTo(_activeStateDisposables);
    RestartSafe(_listMissionsTween);
}

void MapWindow::OnMapMarkClicked(const MapMarkHandle& mark) const
{
    // Selects nothing itself: while the list is up, OnTrackedPoint does that once the tracked code
    // changes. A mark that cannot be tracked and is no event with an activity ignores the click.
    MarkerPointTracker& tracker = *InputParams().Map.Surface.Tracker;
    if (mark->CanTracked())
        tracker.TryTrackMarker(mark->Code(), mark->Position(), mark->Activity());
    else if (mark->Type() == MapMarkType::Event && mark->Activity())
        tracker.TryTrackActivity(*mark->Activity()); // as the pin of its row does
}

// Without a code the selection goes, and the list stays where it is.
void MapWindow::OnTrackedPoint(const std::optional<std::string>& code) const
{
    if (!code)
        return _mapSubView->RemoveSelectionFromStartPoints();
    _mapSubView->SelectOnStartPoint(*code);
    _mapMissionsScroller->ScrollTo(*code);
}

void MapWindow::ShowEventDetails(const std::shared_ptr<EventModel>& event)
{
    // Lets the window of the event close the map as well.
    const auto close = [showing = WindowLease<>(this)] { showing.Close(); };
    // Held for the whole showing and not by the panel's state, so a change from list to event does
    // not dispose of it.
    Client()
        .WindowManager
        ->Show<GatheringPlaceWindow>({event, {InputParams().Map.Surface, InputParams().OpenSettings, close}})
        .AddTo(Disposables());
}

// The district in the middle of the map

void MapWindow::InitDistrictParts()
{
    std::vector<std::string> codes;
    for (const WebContent::Districts& district : Client().Content->Districts)
        codes.push_back(district.DistrictCode);
    _collectablesDetailedView->Init({codes}).AddTo(Disposables());

    // They, the legend and the district's panel share a corner.
    _collectablesOverviewView->Clicked()
        .Subscribe([this] {
            // The legend goes first. Should its closing bring the district's panel back, the
            // observer below hides that panel again once the collectables are shown.
            _mapLegendView->Dispose();
            _collectablesDetailedView->Show();
        })
        .AddTo(Disposables());
    // The district's panel is the reverse of the detailed collectables: one shows when the other
    // does not.
    _collectablesDetailedView->ObserveVisibility()
        .Subscribe([this](bool isShown) { _districtProgressPanel->ToggleVisibility(!isShown); })
        .AddTo(Disposables());
    _mapLegendView->CloseObserver()
        .Subscribe([this] { _districtProgressPanel->ToggleVisibility(true); })
        .AddTo(Disposables());

    // The id must be reset together with the group. Otherwise the next showing would find the same
    // district in OnDistrictChanged, return early and leave its views without Init.
    AtDispose([this] {
        _district.Clear();
        _shownDistrict = 0;
    });
    _mapSubView->MapView()
        .CurrentDistrictTechTitle()
        .Subscribe([this](const std::string& title) { OnDistrictChanged(title); })
        .AddTo(Disposables());
}

void MapWindow::OnDistrictChanged(const std::string& techTitle)
{
    const auto& districts = Client().Content->Districts;
    // The first district stands in when no title matches. The loop does not stop at a match, so
    // the last of two equal titles would win.
    const WebContent::Districts* shown = districts.First();
    for (const WebContent::Districts& district : districts)
        if (district.TechTitle == techTitle)
            shown = &district;
    // To begin again would close the window that the panel has opened.
    if (std::exchange(_shownDistrict, shown->Id) == shown->Id)
        return;
    // Reached only for a new district: with 0 stored, district 3 passes and is stored, and a
    // second call with 3 has already returned.
    _district.Clear();
    _districtProgressPanel->Init({shown}).AddTo(_district);
    _collectablesOverviewView->Init({shown->DistrictCode}).AddTo(_district);
    // The detailed view was initialised once with all codes, so it is only told which one is in
    // focus.
    _collectablesDetailedView->OnMapFocusPositionChanged(shown->DistrictCode);
}

void MapWindow::OnInfoButtonClicked()
{
    if (_mapLegendView->IsInitialized().Value())
        return; // it leaves the button in reach
    // This order matters: hiding the collectables can turn the district's panel on through the
    // observer in InitDistrictParts, so the panel is turned off after it.
    _collectablesDetailedView->Hide();
    _districtProgressPanel->ToggleVisibility(false);
    _mapLegendView->Init({}).AddTo(Disposables());
}
}

#pragma once

#include "Client/Missions/Offer/MissionPanel.h"
#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Map/MapMarkSource.h"
#include "Client/UI/MapWindow/MapMissionsScroller.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class BigMap;
class DailyButtonView;
class DataRelatedTimer;
class DistrictProgressPanel;
class EventInfoView;
class MapLegendView;
class MapMarkHandle;
class MoneyViews;
class UICollectablesDetailedView;
class UICollectablesOverviewView;

struct MapWindowParams
{
    MapBaseParams Map;
    /// All that can be begun now.
    std::function<std::vector<MapActivityEntry>()> Activities;
    Observable<> ActivitiesChanged;
    /// None between two missions.
    std::function<std::optional<MissionPanelParams>()> RunningMission;
    /// The event that the player takes part in, which no panel can give up; null between two.
    std::function<std::shared_ptr<const EventModel>()> RunningEvent;
    /// The id of the running mission or event, or "".
    Observable<std::string> RunningMissionId;
    std::function<void()> OpenSettings;
};

/// The map of the city with all that there is to do, or with the mission or event that is running.
class MapWindow final : public TypedWindow<MapWindow, MapWindowParams>
{
    OBJECT_TYPE(MapWindow)

    WindowTypes WindowType() const override { return WindowTypes::CityWindow; }

    // They tell of the panel beside the map. Each delivers once: when the panel has moved, or at once if it stands
    // still.
    Observable<> LeftPanelShown() const { return _showLeftPanelTween->WhenStopped(); }
    Observable<> LeftPanelHidden() const { return _hideLeftPanelTween->WhenStopped(); }
    void PlayShowLeftPanelState() { SetLeftPanelShown(true); }
    void PlayHideLeftPanelState() { SetLeftPanelShown(false); }

private:
    void Init() override;
    void SetLeftPanelShown(bool isShown);
    void UpdateState();
    void ShowActivities();
    void ShowActiveMission(MissionPanelParams mission);
    void ShowActiveEvent(std::shared_ptr<const EventModel> event);
    void OnMapMarkClicked(const MapMarkHandle& mark) const;
    void OnTrackedPoint(const std::optional<std::string>& code) const;
    void ShowEventDetails(const std::shared_ptr<EventModel>& event);

    void InitDistrictParts();
    void OnDistrictChanged(const std::string& techTitle);
    void OnInfoButtonClicked();

    Ref<BigMap> _mapSubView;
    Ref<MoneyViews> _moneyViews;
    Ref<MapMissionsScroller> _mapMissionsScroller;
    Ref<MissionPanel> _activeMission;
    Ref<EventInfoView> _gatheringPanel;
    Ref<TweenAnimation> _listMissionsTween;
    Ref<TweenAnimation> _activeMissionTween;
    Ref<TweenAnimation> _activeEventMissionTween;

    Ref<Button> _showLeftPanelButton;
    /// Takes the place of `_showLeftPanelButton` while a mission runs.
    Ref<Button> _returnToActiveMissionButton;
    Ref<Button> _hideLeftPanelButton;
    Ref<TweenAnimation> _showLeftPanelTween;
    Ref<TweenAnimation> _hideLeftPanelTween;

    Ref<DailyButtonView> _dailyButtonView;
    /// Counts down to the next tasks.
    Ref<DataRelatedTimer> _dailyTimerView;
    Ref<DistrictProgressPanel> _districtProgressPanel;
    Ref<UICollectablesOverviewView> _collectablesOverviewView;
    Ref<UICollectablesDetailedView> _collectablesDetailedView;
    Ref<Button> _infoButton;
    Ref<MapLegendView> _mapLegendView;

    /// Kept from one showing to the next.
    bool _isLeftPanelShown = false;
    /// What the panel beside the map shows.
    DisposableGroup _activeStateDisposables;
    DisposableGroup _district;
    /// Its id; 0 for none yet.
    int _shownDistrict = 0;
};
}

#pragma once

#include "Client/StuntMissionSystem/StuntMissionSystem.h"

namespace Game
{
class IWindowManager;
class MarkerPointTracker;
class MoneyViews;
class StuntMissionPointView;
class TutorialGate;

struct StuntMissionPointsControllerParams
{
    std::vector<Ref<StuntMissionPointView>> Points;
    Ref<Game::StuntMissionSystem> StuntMissionSystem;
    Ref<Game::UserStuntMissions> UserStuntMissions;
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
    Ref<MarkerPointTracker> Tracker;
    const Game::Content* Content = nullptr;
    Ref<IWindowManager> Windows;
    Ref<TutorialGate> Tutorial;
    Ref<Game::MoneyViews> MoneyViews;
};

/// Shows the points of the player's stunt missions once the tutorial allows them, offers a mission to who stops in its
/// point, and tells how it has ended.
class StuntMissionPointsController final : public Initializable<StuntMissionPointsControllerParams>
{
    INITIALIZABLE(StuntMissionPointsController, StuntMissionPointsControllerParams)

private:
    void Init() override;
    void Refresh();
    void Show(StuntMissionPointView& point, const std::shared_ptr<StuntMissionWrapper>& mission);
    Observable<bool> OnMissionRequested(const StuntMissionWrapper& mission) const;
    void OnMissionCompleted(CompleteType status);
    void OpenRewardWindow(const StuntMissionModel& mission);

    DisposableGroup _pointDisposables;
    DisposableGroup _rewardWindowDisposable;
};
}

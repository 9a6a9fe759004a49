#pragma once

#include "Client/Missions/PointInCity.h"

namespace Engine
{
class Label;
}

namespace Game
{
class ActiveMissionObserver;
class Content;
class MarkerPointTracker;
class SceneStuntMissionData;
class StuntMissionWrapper;

struct StuntMissionPointViewParams
{
    std::shared_ptr<StuntMissionWrapper> Mission;
    Ref<MarkerPointTracker> Tracker;
    const Game::Content* Content = nullptr;
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
};

/// Where the mission of a zone is offered, with the bike and the stunts that are in demand. It is there only while that
/// mission is available, and grey while another runs.
class StuntMissionPointView final : public PointInCity<StuntMissionPointViewParams>
{
    GAME_COMPONENT(StuntMissionPointView, StuntMissionPointViewParams)

    CityPointKind Kind() const override { return CityPointKind::Stunt; }
    Ref<SceneStuntMissionData> MissionData() const { return _missionData; }

private:
    void Init() override;
    void OnStateChanged();

    Ref<SceneStuntMissionData> _missionData;
    Ref<Label> _bikeType;
    Ref<Image> _stuntType;
    Ref<TweenAnimation> _trackedTween;
    Ref<TweenAnimation> _nottrackedTween;
};
}

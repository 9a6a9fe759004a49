#pragma once

#include "Client/Missions/PointInCity.h"
#include "Shared/Missions/MissionPlaces.h"

namespace Game
{
class ActiveMissionObserver;

struct FollowMissionPointParams
{
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
    Game::FollowMissionPointData FollowMissionPointData;
};

/// Where a pursuit is offered. It is grey while a mission runs.
class FollowMissionPoint final : public PointInCity<FollowMissionPointParams>
{
    GAME_COMPONENT(FollowMissionPoint, FollowMissionPointParams)

    CityPointKind Kind() const override { return CityPointKind::Follow; }

private:
    void Init() override;
};
}

/*
 * A mark whose place, code and activity all come from one mission, and whose two tweens follow
 * whether a mission is running.
 */
#pragma once

#include "Client/UI/Map/MapMarkBase.h"

namespace Game
{
/// Where a pursuit starts. It pales while a mission runs.
class MapFollowMissionPointMark final : public MapMark<MapFollowMissionPointMarkParams>
{
    GAME_COMPONENT(MapFollowMissionPointMark, MapFollowMissionPointMarkParams)

    MapMarkType Type() const override { return MapMarkType::FollowMission; }
    Vector3 Position() const override;
    std::string Code() const override;
    // May be null; `Position` and `Code` check for that before they read it.
    const IMapActivity* Activity() const override { return InputParams().Mission.get(); }
    bool CanTracked() const override { return true; }

private:
    void Init() override;

    // Played while a mission is active; the other one plays when none is.
    Ref<TweenAnimation> _deactiveTween;
    Ref<TweenAnimation> _normalTween;
};
}

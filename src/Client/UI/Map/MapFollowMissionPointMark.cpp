/*
 * Reads place and code from the mission's activity, and falls back to the origin and an empty code
 * without one.
 */
#include "Client/UI/Map/MapFollowMissionPointMark.h"

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Shared/User/IMapActivity.h"

namespace Game
{
DESCRIBE_TYPE(MapFollowMissionPointMark, Component, FIELD(_deactiveTween), FIELD(_normalTween));

void MapFollowMissionPointMark::Init()
{
    MapMarkBase::Init();
    // Follows the base's Init, which empties the mark's state through `Reset` only at disposal,
    // not here.
    FollowActiveMission(_deactiveTween, _normalTween);
}

Vector3 MapFollowMissionPointMark::Position() const
{
    return Activity() ? Activity()->Position() : Vector3::Zero;
}

std::string MapFollowMissionPointMark::Code() const
{
    return Activity() ? Activity()->ID() : std::string();
}
}

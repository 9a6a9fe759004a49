#pragma once

#include "Client/Missions/MissionType.h"

#include <string_view>

namespace Game
{
/// What sets one kind of tournament apart. All count the metres that are ridden upright.
struct TournamentMechanic
{
    /// The name in the game data.
    std::string_view Name;
    MissionType Type = MissionType::EventDistance;
    /// Only metres at the tournament's `MinSpeed` or faster count.
    bool NeedsSpeed = false;
    /// The longest run between two crashes counts.
    bool IsResetByCrash = false;
};

inline constexpr TournamentMechanic TournamentMechanics[] = {
    {.Name = "distanceTime", .Type = MissionType::EventDistance},
    {.Name = "distanceSpeed", .Type = MissionType::EventDistanceAtSpeed, .NeedsSpeed = true},
    {.Name = "distanceNoCrash", .Type = MissionType::EventDistanceNoCrash, .IsResetByCrash = true},
};
}

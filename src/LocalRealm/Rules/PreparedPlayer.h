#pragma once

#include "Engine/Base/RecordDesc.h"

namespace LocalRealm
{
class PlayerState;

/// A head start, for a journey or for trying something out. What is not named stays as every new player has it.
struct PreparedPlayer
{
    RECORD(PreparedPlayer)

    // The balances.
    std::optional<int> Soft;
    std::optional<int> Hard;
    std::optional<int> Likes;
    /// The ids of the bikes that are owned; the player sits on the last.
    std::vector<int> Bikes;
    /// Includes all its hints.
    bool IsTutorialDone = true;
    /// The code of the tutorial's step that the player is to play next. If it is given, the tutorial is done only up to
    /// there.
    std::string TutorialStep;
    /// The code of a mission of the campaigns: all before it are completed.
    std::string CampaignMission;
    /// The given nickname counts as chosen, so that the player may chat.
    bool HasChosenNickname = true;

    /// Call it for a player who was made just now. Throws for a bike or a mission that the game data lacks.
    void ApplyTo(PlayerState& player) const;
};
}

#pragma once

#include <string>
#include <vector>

namespace Game
{
namespace WebContent
{
struct DangerousDrivingRewards;
struct StyleRanks;
}

/// What a jump has earned.
struct StuntsResult
{
    /// Includes the multiplier.
    int Points = 0;
    /// Null below the lowest rank.
    const WebContent::StyleRanks* StuntRank = nullptr;
    std::vector<std::string> CompletedStunts;
    std::vector<std::string> FinishedStunts;
};

/// What a near miss with a car has earned.
struct DangerousResult
{
    /// km/h, as the speedometer shows them.
    float VisualSpeed = 0;
    /// Never null.
    const WebContent::DangerousDrivingRewards* RewardRank = nullptr;
};

/// How level the bike came down after it had turned over in the air.
enum class LandingResult : int32_t
{
    Ideal,
    Good,
};
}

#pragma once

#include "Client/Stunts/StuntResults.h"
#include "Shared/User/RewardMoney.h"

namespace Game
{
class Content;

namespace WebContent
{
struct StuntSettings;
}
}

/// The arithmetic of a jump's score. Angles are degrees, and halves round to even.
namespace Game::StuntScoring
{
int JumpPoints(int points, float multiplier);
/// Rounds to one decimal.
float RoundNumber(float number);

/// The points for a loop, or for the part of one that is left over at the landing.
int RotationPoints(const WebContent::StuntSettings& settings, float pitch);
/// What the part of a loop that is left over at the landing adds to the multiplier of a jump with a stunt.
float IncompleteRotationMultiplier(const WebContent::StuntSettings& settings, float pitch);
float LandingMultiplier(const WebContent::StuntSettings& settings, LandingResult landing);

// The highest that is reached, of equal ones the later; null for none.
const WebContent::StyleRanks* CalculateStuntRank(const Content& content, int points);
const WebContent::DangerousDrivingRewards* CalculateDangerousReward(const Content& content, float speed);

/// The realm draws one of a rank's two rewards; the display shows the likelier.
template <class Rank>
RewardMoney GetShowedStuntMoney(const Rank& rank)
{
    if (rank.MoneyWeight2 < rank.MoneyWeight1)
        return {rank.MoneyCode1, rank.MoneyAmount1};
    return {rank.MoneyCode2, rank.MoneyAmount2};
}
}

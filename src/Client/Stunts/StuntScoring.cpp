/*
 * Calculates points, multipliers and reward tiers from a jump's rotation and landing or a ride's
 * speed. It keeps no state: settings and content come in with each call.
 */
#include "Client/Stunts/StuntScoring.h"

#include "Engine/Base/Math.h"
#include "Runtime/Game.h"
#include "Shared/User/RewardTiers.h"
#include "WebContent/Content.h"

namespace Game::StuntScoring
{
namespace
{
constexpr float FullLoop = 360;
/// Any flight tips the bike by this much.
constexpr float SmallestRotation = 1;

float PenaltySteps(const WebContent::StuntSettings& settings, float pitch)
{
    // May be a fraction: with 30 degrees per step, a pitch of 264 or -264 is 96 short and gives
    // 3.2.
    return (FullLoop - std::abs(pitch)) / settings.StuntCirclePenaltyDegrees;
}
}

int JumpPoints(int points, float multiplier)
{
    return Math::RoundToInt(points * multiplier);
}

float RoundNumber(float number)
{
    return Math::Round(number * 10) / 10;
}

int RotationPoints(const WebContent::StuntSettings& settings, float pitch)
{
    if (std::abs(pitch) <= SmallestRotation)
        return 0;
    // Turning further earns no more: 720 degrees pay the same as 360.
    if (std::abs(pitch) >= FullLoop)
        return settings.RespectForCompletedCircle;
    // Only whole steps cost points: 3.2 steps at 10 points each take 30 from 100, and at least 1
    // point remains.
    const int lost = Math::FloorToInt(PenaltySteps(settings, pitch)) * settings.LostPointsForIncompleteCircle;
    return std::max(1, settings.RespectForCompletedCircle - lost);
}

float IncompleteRotationMultiplier(const WebContent::StuntSettings& settings, float pitch)
{
    // Here fractions count: 3.2 steps at 0.1 lower a multiplier of 2 to 1.68, which is rounded to
    // 1.7.
    const float lost = settings.StuntCirclePenaltyMultiplier * PenaltySteps(settings, pitch);
    return RoundNumber(std::max(settings.StuntCircleMultiplier - lost, 0.0f));
}

float LandingMultiplier(const WebContent::StuntSettings& settings, LandingResult landing)
{
    return landing == LandingResult::Ideal ? settings.IdealLandingMultiplier : settings.GoodLandingMultiplier;
}

const WebContent::StyleRanks* CalculateStuntRank(const Content& content, int points)
{
    return HighestTierReached(content.StyleRanks, points);
}

const WebContent::DangerousDrivingRewards* CalculateDangerousReward(const Content& content, float speed)
{
    return HighestTierReached(content.DangerousDrivingRewards, speed);
}
}

/*
 * Works out a delivery's pay from its terms and the game data, and keeps no state. Base and time
 * rewards each scale the soft money by a coefficient that the settings give for a share.
 */
#include "Shared/Missions/DeliveryRewards.h"

#include "Engine/Base/Math.h"
#include "Shared/Missions/DeliveryTerms.h"
#include "WebContent/Content.h"

#include <limits>

namespace Game::DeliveryRewards
{
using Settings = WebContent::MissionGeneratorSettings;

int GetOfferedReward(int reward, float rate)
{
    return Math::RoundToInt(rate * static_cast<float>(reward));
}

int GetMissionBaseReward(const Settings& settings, const DeliveryTerms& terms, float cargoHealth)
{
    const float integrity =
        terms.IsCargoIntegrityIgnoredForReward
            ? 1
            : settings.GetGenericCoefficientByCode(Settings::CargoIntegrityCategory, cargoHealth / 100);
    // With a coefficient of 1 this equals the offered reward.
    return Math::RoundToInt(integrity * (terms.RewardRate * static_cast<float>(terms.Reward)));
}

int GetMissionTimeReward(const Settings& settings, const DeliveryTerms& terms, double secondsTaken)
{
    if (!terms.HasTimer() || terms.RequiredTime <= 0)
        return 0;
    // 30 of 120 seconds give a share of 0.75. A late arrival gives a negative one. The bonus
    // scales the plain reward, without `RewardRate`.
    const auto shareLeft = static_cast<float>(1 - secondsTaken / terms.RequiredTime);
    const float coefficient = settings.GetGenericCoefficientByCode(Settings::RemainingMissionTimeCategory, shareLeft);
    return Math::TruncateToInt(coefficient * static_cast<float>(terms.Reward));
}

int GetMostBonus(const Content& content, const DeliveryTerms& terms)
{
    const WebContent::Mechanisms* sideTask = content.Mechanisms.Find(terms.MechanismId);
    // No seconds taken and the largest possible progress stand for the best case.
    return GetMissionTimeReward(DeliverySettings(content), terms, /*secondsTaken*/ 0) +
           (sideTask ? sideTask->CalcMechanismReward(std::numeric_limits<int32_t>::max()) : 0);
}
}

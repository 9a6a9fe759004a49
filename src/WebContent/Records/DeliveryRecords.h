#pragma once

#include "WebContent/ContentValues.h"

#include <map>
#include <string>
#include <vector>

namespace Game::WebContent
{
struct CargoMechanisms;
struct MissionDamageModifiers;
struct MissionDifficultyModifiers;
struct MissionGenericSettings;

/// How delivery missions are drawn and paid. The first record counts; a district overrides the fields that it has
/// too.
struct MissionGeneratorSettings : ContentRecord
{
    RECORD(MissionGeneratorSettings)
    int32_t Id = 0;
    int32_t MissionsAmount = 0;
    int32_t MissionStartMinDistance = 0;         ///< metres from the player
    int32_t MissionFinishMinDistance = 0;        ///< metres from the start
    int32_t TimeMissionProbability = 0;          ///< percent
    int32_t FragilePackageProbability = 0;       ///< percent
    int32_t FragileCommonPackageProbability = 0; ///< weight against hard
    int32_t FragileHardPackageProbability = 0;   ///< weight against common
    int32_t RequiredTimeMin = 0;                 ///< seconds that an offer lives
    int32_t RequiredTimeMax = 0;                 ///< exclusive
    float TimeModifierOnePoint = 0;
    float TimeModifierSeveralPoints = 0;
    int32_t NextPointProbability = 0; ///< percent for each further stop
    int32_t MaxPoints = 0;
    int32_t BaseReward = 0;
    int32_t RewardForDistanceSegment = 0;
    int32_t RewardDistanceSegmentLength = 0; ///< metres
    float MissionRewardSpecialPackageRate = 0;

    ChildList<MissionDamageModifiers> DamageModifiers;
    ChildList<MissionDifficultyModifiers> DifficultyModifiers;
    ChildList<MissionGenericSettings> GenericSettingsResolve;

    static constexpr std::string_view OnePointRatesCategory = "RatesOnePoint";
    static constexpr std::string_view SeveralPointRatesCategory = "RatesSeveralPoints";
    static constexpr std::string_view TimedRewardRatesCategory = "RatesTimedReward";
    static constexpr std::string_view FragileRewardRatesCategory = "RatesFragileReward";
    static constexpr std::string_view RemainingMissionTimeCategory = "RemainingMissionTimeReward";
    static constexpr std::string_view CargoIntegrityCategory = "CargoIntegrity";

    /// The speeds that timed missions ask for, one per difficulty.
    std::vector<float> OnePointRates() const;
    std::vector<float> SeveralPointsRates() const;
    /// The extra share of the reward, one per difficulty.
    std::vector<float> TimedRewardRates() const;
    /// The extra share of the reward for normal, then for hard fragile cargo.
    std::vector<float> FragileRewardRates() const;
    /// The coefficients of one category by ascending `Order`.
    std::vector<float> FilterDifficultyParametersForCategory(std::string_view category) const;
    /// Coefficient by kind of cargo; the first of a repeated kind counts.
    std::map<std::string, float, std::less<>> CargoDamageModifiersTable() const;
    /// The value of the first step of curve `code` that covers the input, else 1.
    float GetGenericCoefficientByCode(std::string_view code, float normalizedInput) const;
};

/// One entry of the rate list named by `Category`.
struct MissionDifficultyModifiers : ContentRecord
{
    RECORD(MissionDifficultyModifiers)
    int32_t Id = 0;
    int32_t Order = 0;
    ContentText Category;
    float Coefficient = 0;
    int32_t SettingId = 0;
};

/// One step of the reward curve named by `Category`.
struct MissionGenericSettings : ContentRecord
{
    RECORD(MissionGenericSettings)
    ContentText Code;
    int32_t SettingId = 0;
    int32_t Order = 0;
    float Threshold = 0; ///< the highest input that gives `Value`
    float Value = 0;
    ContentText Category;
};

/// How easily a kind of cargo breaks.
struct MissionDamageModifiers : ContentRecord
{
    RECORD(MissionDamageModifiers)
    ContentText Code;      ///< "Regular", "Fragile", "FragileHard", each also after "LongStay"
    float Coefficient = 0; ///< percent of health per km/h at impact
    int32_t SettingId = 0;
};

/// A kind of package.
struct Cargos : ContentRecord
{
    RECORD(Cargos)
    ContentText Code; ///< "Food", "Box", "Documents" or "Special"

    ChildList<CargoMechanisms> Mechanisms;
};

/// A side task that can come with a kind of package.
struct CargoMechanisms : ContentRecord
{
    RECORD(CargoMechanisms)
    int32_t Id = 0;
    int32_t MechanismId = 0;
    ContentText CargoCode;
};

/// What can be followed.
struct MissionTargets : ContentRecord
{
    RECORD(MissionTargets)
    ContentText Code; ///< "Car", "Pedestrian" or "Bike"
};

/// Limits on mission rewards, for servers.
struct AnticheatSettings : ContentRecord
{
    RECORD(AnticheatSettings)
    int32_t Id = 0;
    int32_t FollowMissionRewardCooldown = 0;
    int32_t DeliveryMissionRewardCooldown = 0;
    int32_t FollowMissionMaxRewardValue = 0;
    int32_t DeliveryMissionMaxRewardValue = 0;
};
}

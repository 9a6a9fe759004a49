/*
 * Lists the stored fields of the delivery settings, cargo, follow targets and reward limits, and
 * turns the child rows of the generator settings into values ready for use. Rate lists and reward
 * curves are picked by their `Category` text and read by ascending `Order`, while damage modifiers
 * become a table by kind of cargo.
 */
#include "WebContent/Records/DeliveryRecords.h"

namespace Game::WebContent
{
DESCRIBE(MissionGeneratorSettings, FIELD(Id), FIELD(MissionsAmount), FIELD(MissionStartMinDistance),
         FIELD(MissionFinishMinDistance), FIELD(TimeMissionProbability), FIELD(FragilePackageProbability),
         FIELD(FragileCommonPackageProbability), FIELD(FragileHardPackageProbability), FIELD(RequiredTimeMin),
         FIELD(RequiredTimeMax), FIELD(TimeModifierOnePoint), FIELD(TimeModifierSeveralPoints),
         FIELD(NextPointProbability), FIELD(MaxPoints), FIELD(BaseReward), FIELD(RewardForDistanceSegment),
         FIELD(RewardDistanceSegmentLength), FIELD(MissionRewardSpecialPackageRate));
DESCRIBE(MissionDifficultyModifiers, FIELD(Id), FIELD(Order), FIELD(Category), FIELD(Coefficient), FIELD(SettingId));
DESCRIBE(MissionGenericSettings, FIELD(Code), FIELD(SettingId), FIELD(Order), FIELD(Threshold), FIELD(Value),
         FIELD(Category));
DESCRIBE(MissionDamageModifiers, FIELD(Code), FIELD(Coefficient), FIELD(SettingId));
DESCRIBE(Cargos, FIELD(Code));
DESCRIBE(CargoMechanisms, FIELD(Id), FIELD(MechanismId), FIELD(CargoCode));
DESCRIBE(MissionTargets, FIELD(Code));
DESCRIBE(AnticheatSettings, FIELD(Id), FIELD(FollowMissionRewardCooldown), FIELD(DeliveryMissionRewardCooldown),
         FIELD(FollowMissionMaxRewardValue), FIELD(DeliveryMissionMaxRewardValue));

std::vector<float> MissionGeneratorSettings::OnePointRates() const
{
    return FilterDifficultyParametersForCategory(OnePointRatesCategory);
}

std::vector<float> MissionGeneratorSettings::SeveralPointsRates() const
{
    return FilterDifficultyParametersForCategory(SeveralPointRatesCategory);
}

std::vector<float> MissionGeneratorSettings::TimedRewardRates() const
{
    return FilterDifficultyParametersForCategory(TimedRewardRatesCategory);
}

std::vector<float> MissionGeneratorSettings::FragileRewardRates() const
{
    return FilterDifficultyParametersForCategory(FragileRewardRatesCategory);
}

std::vector<float> MissionGeneratorSettings::FilterDifficultyParametersForCategory(std::string_view category) const
{
    std::vector<float> rates;
    // Only the rank within the category decides the place in the result, not the number in
    // `Order`: orders 10, 20 and 40 land at 0, 1 and 2. A missing row therefore moves later rates
    // down a place, and an unknown category gives an empty list.
    for (const MissionDifficultyModifiers* modifier : DifficultyModifiers.ByOrder())
        if (modifier->Category == category)
            rates.push_back(modifier->Coefficient);
    return rates;
}

std::map<std::string, float, std::less<>> MissionGeneratorSettings::CargoDamageModifiersTable() const
{
    std::map<std::string, float, std::less<>> table;
    // `emplace` leaves an existing key alone, so of two "Fragile" rows with 2 and 3 the table
    // keeps 2.
    for (const MissionDamageModifiers& modifier : DamageModifiers)
        table.emplace(modifier.Code, modifier.Coefficient);
    return table;
}

float MissionGeneratorSettings::GetGenericCoefficientByCode(std::string_view code, float normalizedInput) const
{
    // `code` is matched against `Category`, not against the step's own `Code`. Thresholds must
    // rise with `Order`, or an early high one hides the steps after it. With thresholds 0.5 and
    // 0.8 giving 2 and 1.5, an input of 0.5 yields 2 and 0.6 yields 1.5.
    for (const MissionGenericSettings* step : GenericSettingsResolve.ByOrder())
        if (step->Category == code && normalizedInput <= step->Threshold)
            return step->Value;
    // Reached when the input lies above the last threshold, such as 0.9 in that curve, or when the
    // category has no steps.
    return 1;
}
}

/*
 * Draws new missions from the web content for zones that have none listed. GenerateMissions
 * chooses the zones in their given order, at most one per district, and GenerateMission fills in
 * the numbers, from the district's own settings where it has them and else from the usual ones.
 * Both the bounds and the demands are drawn from the one shared random source, so the order of the
 * draws affects the results.
 */
#include "Client/StuntMissionSystem/StuntMissionGenerator.h"

#include "Engine/Base/Math.h"
#include "Engine/Base/Random.h"
#include "Shared/User/Sections/Stunts.h"
#include "WebContent/Content.h"

#include <set>

namespace Game
{
namespace
{
/// Empty for an empty list: then no bike and no stunt is in demand.
template <class Chance>
std::string DrawWeighted(ContentList<Chance> chances, ContentText Chance::* name, Random& random)
{
    float sum = 0;
    for (const Chance& chance : chances)
        sum += static_cast<float>(chance.ChanceWeight);
    // Each weight is taken off the draw until it falls below 0. With weights 1 and 3 and a draw of
    // 2.5, the first leaves 1.5 and the second -1.5, so the second is chosen. The last entry also
    // catches a draw that rounding or the upper bound leaves at 0 or more.
    float rest = random.Range(0.0f, sum);
    for (const Chance& chance : chances)
        if (rest -= static_cast<float>(chance.ChanceWeight); rest < 0 || &chance == &chances.back())
            return std::string(chance.*name);
    return {};
}

// A template, because the steps of the settings and those of a district are passed through the
// same code.
template <class Steps>
std::vector<StuntMissionLikePointDTO> ToRecords(const Steps& steps)
{
    std::vector<StuntMissionLikePointDTO> records;
    for (const auto& step : steps)
        records.push_back({step.PointsCount, step.LikesCount});
    return records;
}
}

std::vector<StuntMissionDTO> StuntMissionGenerator::GenerateMissions(int missionsCount,
                                                                     std::span<const std::string> listed) const
{
    std::vector<StuntMissionDTO> missions;
    std::set<std::string> servedDistricts;
    // The insertion must come last, since it marks the district as served. If a district's first
    // zone is listed, that zone is passed over without marking it, and the second one can still
    // get a mission.
    for (const StuntZonePlace& zone : _zones)
        if (std::ssize(missions) < missionsCount && !std::ranges::count(listed, zone.MissionId) &&
            servedDistricts.insert(zone.District).second)
            missions.push_back(GenerateMission(zone));
    return missions;
}

StuntMissionDTO StuntMissionGenerator::GenerateMission(const StuntZonePlace& zone) const
{
    const WebContent::StuntMissionSettings& usual = *_content.StuntMissionSettings;
    // Serves zones whose district is not in the content, so that the pointer is never null.
    static const WebContent::Districts noDistrict;
    const WebContent::Districts* own = &noDistrict;
    for (const WebContent::Districts& district : _content.Districts)
        if (own == &noDistrict && district.DistrictCode == zone.District)
            own = &district;

    // One draw serves all bounds, so that more time comes with more points and more pay. It is in tenths, which make a
    // round goal of round bounds. A district's 0 is no bound.
    const float share = static_cast<float>(_random.Range(0, 11)) / 10;
    // Each bound falls back by itself. With a district minimum of 0, a usual minimum of 60, a
    // district maximum of 120 and a share of 0.5, the result is 90.
    const auto between = [share](auto ownMin, auto usualMin, auto ownMax, auto usualMax) {
        return Math::Lerp(static_cast<float>(ownMin != 0 ? ownMin : usualMin),
                          static_cast<float>(ownMax != 0 ? ownMax : usualMax), share);
    };
    using Settings = WebContent::StuntMissionSettings;
    // A district's list of additional likes replaces the usual one as a whole; the two are not
    // merged.
    return {.missionId = zone.MissionId,
            .state = EnumText(StuntMissionState::STATE_AVAILABLE),
            .timer = between(own->MissionTimerMin, usual.MissionTimerMin, own->MissionTimerMax, usual.MissionTimerMax),
            .basePoints = Math::RoundToInt(between(own->RespectBaseCountMin, usual.RespectBaseCountMin,
                                                   own->RespectBaseCountMax, usual.RespectBaseCountMax)),
            .baseRewardSoft = Math::RoundToInt(
                between(own->RewardSoftMin, usual.RewardSoftMin, own->RewardSoftMax, usual.RewardSoftMax)),
            .baseRewardLike = Math::RoundToInt(
                between(own->RewardLikeMin, usual.RewardLikeMin, own->RewardLikeMax, usual.RewardLikeMax)),
            .bikeType = DrawWeighted(usual.BikeChances, &Settings::BikeChancesStruct::BikeType, _random),
            .stuntCategory = DrawWeighted(usual.StuntChances, &Settings::StuntChancesStruct::StuntCategory, _random),
            .additionalLikes =
                own->AdditionalLikes.empty() ? ToRecords(usual.AdditionalLikes) : ToRecords(own->AdditionalLikes)};
}
}

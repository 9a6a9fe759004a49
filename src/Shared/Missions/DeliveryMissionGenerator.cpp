/*
 * Draws one delivery at a time: a free start far enough from the player, a package that this start
 * can give, a side task, end points, then flags, time limit and pay. `CreateMission` runs these
 * steps in a fixed order, because later ones read what earlier ones wrote into the mission. Apart
 * from the id, chance comes from the shared `_random`, so adding, dropping or moving a draw
 * changes what follows. The last side task is the only state of its own that the generator changes
 * between calls.
 */
#include "Shared/Missions/DeliveryMissionGenerator.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Random.h"
#include "Engine/Net/SecureRandom.h"
#include "Runtime/Log.h"
#include "Shared/Missions/MechanismTypes.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
using Packages = DeliveryMissionPackageTypes;

/// Square metres by which the least distance of a start from the player is lowered, until there is a start.
constexpr int64_t StartRelaxation = 100;

/// 0 for an index that the game data's list does not reach.
float RateAt(const std::vector<float>& rates, int index)
{
    return index >= 0 && index < std::ssize(rates) ? rates[index] : 0;
}

/// A percentage p passes in p + 1 of a hundred draws.
bool Passes(Random& random, int percent)
{
    // The draw is 0 to 99, so 0 still passes on a draw of 0, 99 or more passes on every draw, and
    // only a negative percentage never does.
    return percent >= random.Range(0, 100);
}
}

DeliveryMissionGenerator::DeliveryMissionGenerator(std::vector<DeliveryMissionBuildingData> buildings,
                                                   const Content& content, DistrictTest isInDistrict, Random& random)
    : _buildings(std::move(buildings)), _content(content), _isInDistrict(std::move(isInDistrict)), _random(random)
{
}

const WebContent::MissionGeneratorSettings& DeliveryMissionGenerator::DefaultSettings() const
{
    // Throws `ContentError` when the game data has no settings record. `CreateMission` gets here
    // at the latest when it works out the reward rate.
    return DeliverySettings(_content);
}

std::optional<DeliveryTerms> DeliveryMissionGenerator::CreateMission(Vector3 playerPosition,
                                                                     std::span<const DeliveryTerms> offered,
                                                                     const District& district)
{
    // The id takes no draw from `_random`, so it differs even where the rest of the delivery
    // repeats.
    DeliveryTerms mission{.Id = SecureRandom::Guid(), .Title = "Mission "};
    mission.LifeTime = _random.Range(district.RequiredTimeMin, district.RequiredTimeMax);

    const std::vector<MissionGeneratorPoint> starts = GetAvailableStartMissionPoints(playerPosition, offered, district);
    if (starts.empty())
    {
        Log::Error(Format("There are no available mission start points. {0} are taken by offers", offered.size()));
        return std::nullopt;
    }
    // The start and the package must be set before the ends are sought, since
    // `GetAvailableMissionPoints` measures from the one and filters by the other.
    const MissionGeneratorPoint& start = _random.Pick(starts);
    mission.StartPointData = {MissionPointType::Start, start.Point};
    mission.PackageType = _random.Pick(start.PackageTypes);
    // The side task is remembered at once, so a delivery that then fails for want of an end still
    // counts as the last one.
    mission.MechanismId = _lastMechanismId = GetMechanismId(mission.PackageType, _lastMechanismId);

    // The count is a wish: if fewer ends are available, the delivery goes out with those, and only
    // none at all makes it fail.
    const int endCount = GetEndPointsAmount(mission.MechanismId, district);
    std::vector<Vector3> ends = GetAvailableMissionPoints(offered, mission, district);
    while (std::ssize(mission.EndPointsData) < endCount && !ends.empty())
    {
        const auto end = ends.begin() + _random.Range(0, static_cast<int>(ends.size()));
        mission.EndPointsData.push_back({MissionPointType::Finish, *end});
        // Erasing the drawn entry keeps it from being drawn twice and makes sure that the loop
        // ends.
        ends.erase(end);
    }
    if (mission.EndPointsData.empty())
        return std::nullopt;

    // Flags come before time and pay, as `HasTimer` and the reward rate read them. The ends must
    // be complete too, since both the time limit and the base reward measure the distances to
    // them.
    DrawFlags(mission, district);
    if (mission.HasTimer())
    {
        // The last speed of the list is never asked for.
        mission.RateTimeIndex = _random.Range(0, static_cast<int>(DefaultSettings().OnePointRates().size()) - 1);
        // The speed index must be set by now; the reward rate below reads the same index, so a
        // limit and its bonus belong together.
        mission.RequiredTime = GetMissionRequiredTime(mission, district);
    }
    mission.Reward = GetMissionBaseReward(mission, district);
    mission.RewardRate = GetMissionAdditionalReward(mission);
    return mission;
}

auto DeliveryMissionGenerator::StartPointsOf(const District& district) const -> std::vector<MissionGeneratorPoint>
{
    const std::string techTitle(district.TechTitle);
    std::vector<MissionGeneratorPoint> starts;
    for (const DeliveryMissionBuildingData& building : _buildings)
    {
        // A building that gives none of these four kinds adds no start, which keeps `PackageTypes`
        // from ever being empty. The order of the list is fixed because the package is later
        // picked from it at random.
        std::vector kinds{Packages::Food, Packages::Box, Packages::Documents, Packages::Special};
        std::erase_if(kinds, [&](Packages kind) { return !HasFlag(building.StartPackageTypes, kind); });
        for (const Vector3& point : building.StartPoints)
            if (!kinds.empty() && _isInDistrict(techTitle, point))
                starts.push_back({point, kinds});
    }
    return starts;
}

auto DeliveryMissionGenerator::GetAvailableStartMissionPoints(Vector3 playerPosition,
                                                              std::span<const DeliveryTerms> offered,
                                                              const District& district) const
    -> std::vector<MissionGeneratorPoint>
{
    // Distances are compared as squares, in 64 bits so that the product of two ints cannot
    // overflow. A least distance of 0 yields no starts.
    int64_t leastSquared = int64_t{district.MissionStartMinDistance} * district.MissionStartMinDistance;
    if (leastSquared < 1)
        return {};

    // Taken starts go first, so that the distance is relaxed for the sake of the free ones alone.
    std::vector<MissionGeneratorPoint> starts = StartPointsOf(district);
    for (const DeliveryTerms& other : offered)
        std::erase_if(starts,
                      [&](const auto& start) { return Approximately(start.Point, other.StartPointData.Point); });

    const auto isTooNear = [&](const MissionGeneratorPoint& start) {
        return (start.Point - playerPosition).LengthSquared() < static_cast<float>(leastSquared);
    };
    // With a least distance of 50 the square begins at 2500. If the farthest free start is 45 away
    // (2025), five steps bring it to 2000, and starts at 2000 or more stay. The square never falls
    // below 1. An empty list counts as all too near, so the loop merely runs down and the result
    // is empty.
    while (leastSquared > StartRelaxation && std::ranges::all_of(starts, isTooNear))
        leastSquared -= StartRelaxation;
    std::erase_if(starts, isTooNear);
    return starts;
}

std::vector<Vector3> DeliveryMissionGenerator::GetAvailableMissionPoints(std::span<const DeliveryTerms> offered,
                                                                         const DeliveryTerms& mission,
                                                                         const District& district) const
{
    const std::string techTitle(district.TechTitle);
    // Unlike the distance from the player, this one is never relaxed, so a start with no end far
    // enough away leaves the list empty.
    const auto least = static_cast<float>(district.MissionFinishMinDistance);
    std::vector<Vector3> ends;
    for (const DeliveryMissionBuildingData& building : _buildings)
        if (HasFlag(building.EndPackageTypes, mission.PackageType))
            for (const Vector3& point : building.EndPoints)
                if ((point - mission.StartPointData.Point).LengthSquared() >= least * least &&
                    _isInDistrict(techTitle, point))
                    ends.push_back(point);

    for (const DeliveryTerms& other : offered)
        for (const MissionPointData& taken : other.EndPointsData)
            std::erase_if(ends, [&](Vector3 end) { return Approximately(end, taken.Point); });
    return ends;
}

/// The side tasks that are played on points of the city come only with deliveries that someone has laid out.
bool DeliveryMissionGenerator::CanBeDrawn(int mechanismId) const
{
    const WebContent::Mechanisms* mechanism = _content.Mechanisms.Find(mechanismId);
    if (!mechanism)
        return false;
    const MechanismTypes type = MechanismTypeOf(*mechanism);
    return type != MechanismTypes::Heating && type != MechanismTypes::Collector;
}

int DeliveryMissionGenerator::GetMechanismId(Packages packageType, int exceptId)
{
    std::vector<int> ids;
    // The cargo record is found by the name of the package type.
    if (const WebContent::Cargos* cargo = _content.Cargos.Follow(EnumText(packageType)))
        for (const WebContent::CargoMechanisms& entry : cargo->Mechanisms)
            if (entry.MechanismId != exceptId && CanBeDrawn(entry.MechanismId))
                ids.push_back(entry.MechanismId);
    // Leaving out the last side task can empty the list. A cargo whose only side task is 3 gives
    // 3, then 0, then 3 again, because the 0 is remembered in its turn.
    return ids.empty() ? 0 : _random.Pick(ids);
}

// A side task that cannot be drawn, or that the game data lacks, means one end and takes no draw.
int DeliveryMissionGenerator::GetEndPointsAmount(int mechanismId, const District& district)
{
    int count = 1;
    if (!CanBeDrawn(mechanismId))
        return count;

    // Each further point is at most as likely as the one before.
    for (int threshold = district.NextPointProbability; count < district.MaxPoints; ++count)
    {
        const int draw = _random.Range(0, 100);
        if (draw > threshold)
            break;
        // The draw becomes the new threshold. With a probability of 50, a draw of 30 adds a second
        // point and a following 40 stops at two, as it exceeds 30.
        threshold = draw;
    }
    return count;
}

void DeliveryMissionGenerator::DrawFlags(DeliveryTerms& mission, const District& district)
{
    const auto add = [&mission](MissionFlags flag, std::string_view word) {
        mission.Flags = mission.Flags | flag;
        mission.Title += word;
    };
    if (Passes(_random, district.FragilePackageProbability))
    {
        add(MissionFlags::Fragile, " Fragile");
        const int hard = district.FragileHardPackageProbability;
        // Weighs hard against common. With 30 and 70 the draw is 0 to 99, and 0 to 30 make it
        // hard. The hard flag is added to the plain one and does not replace it.
        if (hard >= _random.Range(0, hard + district.FragileCommonPackageProbability))
            add(MissionFlags::FragileHard, " (Hard)");
    }
    if (Passes(_random, district.TimeMissionProbability))
        add(MissionFlags::Time, " Timed");
}

int DeliveryMissionGenerator::GetMissionRequiredTime(const DeliveryTerms& mission, const District& district) const
{
    // The limit rests on the farthest end only, as the ends may be served in any order.
    float farthest = 0;
    for (const MissionPointData& end : mission.EndPointsData)
        farthest = std::max(farthest, Distance(mission.StartPointData.Point, end.Point));

    const bool hasOneEnd = mission.EndPointsData.size() == 1;
    // The index was drawn for the one-point list. Where the other list is shorter, `RateAt` gives
    // 0 and the delivery has no limit.
    const float speed = RateAt(hasOneEnd ? DefaultSettings().OnePointRates() : DefaultSettings().SeveralPointsRates(),
                               mission.RateTimeIndex);
    // A limit of 0 is none.
    if (speed <= 0)
        return 0;
    // A farthest end at 600, a speed of 10 and a modifier of 1.5 give 90 seconds. With several
    // ends, the same distance and speed and a modifier of 1, the way is about 4370 and the limit
    // 436.
    if (hasOneEnd)
        return Math::TruncateToInt(district.TimeModifierOnePoint * (farthest / speed));
    // Out to the farthest end, and once round the circle that holds them all.
    return Math::TruncateToInt((farthest + 2 * farthest * Math::Pi) / speed * district.TimeModifierSeveralPoints);
}

int DeliveryMissionGenerator::GetMissionBaseReward(const DeliveryTerms& mission, const District& district) const
{
    int reward = district.BaseReward;
    // Each end counts its own full segments from the start. With segments of 200, ends at 450 and
    // 150 add two segments and none. A length of 0 would divide by zero, so it adds nothing.
    if (const auto segment = static_cast<float>(district.RewardDistanceSegmentLength); segment > 0)
        for (const MissionPointData& end : mission.EndPointsData)
            reward += district.RewardForDistanceSegment *
                      Math::FloorToInt(Distance(mission.StartPointData.Point, end.Point) / segment);
    return reward;
}

float DeliveryMissionGenerator::GetMissionAdditionalReward(const DeliveryTerms& mission) const
{
    const WebContent::MissionGeneratorSettings& settings = DefaultSettings();
    // The extras are added, not multiplied: 0.2 for time, 0.1 for fragile and 0.5 for a special
    // package make 1.8.
    float rate = 1;
    if (mission.HasTimer())
        rate += RateAt(settings.TimedRewardRates(), mission.RateTimeIndex);
    if (HasFlag(mission.Flags, MissionFlags::Fragile))
        rate += RateAt(settings.FragileRewardRates(), HasFlag(mission.Flags, MissionFlags::FragileHard) ? 1 : 0);
    if (mission.PackageType == Packages::Special)
        rate += settings.MissionRewardSpecialPackageRate;
    return rate;
}
}

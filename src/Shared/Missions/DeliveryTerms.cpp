/*
 * Answers questions about a delivery's flags and converts a running delivery to and from the
 * record in the player's state. Reading turns names into enums and refuses the whole record if one
 * is unknown; writing turns them back into names and leaves out the ends already served. Time
 * limit and pay are stored as numbers and not worked out again, so they stay the same when ends
 * drop out. `DeliverySettings` is the common way to the generator's settings.
 */
#include "Shared/Missions/DeliveryTerms.h"

#include "Runtime/Extensions/CollectionExtensions.h"
#include "Runtime/Extensions/FlagExtensions.h"
#include "Shared/User/MissionData.h"
#include "WebContent/Content.h"
#include "WebContent/ContentError.h"

namespace Game
{
const WebContent::MissionGeneratorSettings& DeliverySettings(const Content& content)
{
    if (content.MissionGeneratorSettings.empty())
        throw ContentError("Deliveries need a record in missionGeneratorSettings, and it has none");
    // Only the first record counts; any others are ignored.
    return *content.MissionGeneratorSettings.First();
}

bool DeliveryTerms::HasTimer() const
{
    return HasFlag(Flags, MissionFlags::Time);
}

CargoDamageModifiers DeliveryTerms::CargoDamageModifier() const
{
    // The order matters: the generator sets both flags on a hard fragile cargo, and this test then
    // decides. `FragileHard` results only when that flag stands alone.
    if (HasFlag(Flags, MissionFlags::Fragile))
        return CargoDamageModifiers::Fragile;
    return HasFlag(Flags, MissionFlags::FragileHard) ? CargoDamageModifiers::FragileHard
                                                     : CargoDamageModifiers::Regular;
}

CargoDamageModifiers DeliveryTerms::CargoLongStayDamageModifier() const
{
    // Derived from the modifier for hits, so both always agree on how fragile the cargo is.
    switch (CargoDamageModifier())
    {
    case CargoDamageModifiers::Fragile: return CargoDamageModifiers::LongStayFragile;
    case CargoDamageModifiers::FragileHard: return CargoDamageModifiers::LongStayFragileHard;
    default: return CargoDamageModifiers::LongStayRegular;
    }
}

std::optional<StoredDelivery> StoredDelivery::FromRecord(const DeliveryMissionGeneratedData& record)
{
    // One unknown name clears this for good. Parsing goes on with default values, which never get
    // out because the result is then dropped.
    bool isReadable = true;
    const auto known = [&isReadable]<class Enum>(std::optional<Enum> value) {
        isReadable &= value.has_value();
        return value.value_or(Enum());
    };
    const auto pointOf = [&known](const DeliveryMissionPointData& point) {
        return MissionPointData{known(ParseEnum<MissionPointType>(point.StartPointType, true)), point.Position};
    };

    // The wall corners and the mark that ignores cargo damage are not in the record, so they come
    // back with their defaults.
    DeliveryTerms terms{.Id = record.Id,
                        .Title = record.Title,
                        .StartPointData = pointOf(record.StartPoint),
                        .Flags = known(ParseFlags<MissionFlags>(record.Flags)),
                        .PackageType = known(ParseFlags<DeliveryMissionPackageTypes>(record.PackageType)),
                        .MechanismId = record.MechanismId,
                        .LifeTime = record.LifeTime,
                        .RequiredTime = record.RequiredTime,
                        .RateTimeIndex = record.RateTimeIndex,
                        .Reward = record.Reward,
                        .RewardRate = record.RewardRate};
    for (const DeliveryMissionPointData& end : record.EndPointsData)
        terms.EndPointsData.push_back(pointOf(end));
    // Checked only after the end points, since their kinds can be unreadable too.
    if (!isReadable)
        return std::nullopt;
    return StoredDelivery{std::move(terms), {record.StartMissionTime, record.MechanismProgress, record.CargoHealth}};
}

DeliveryMissionGeneratedData StoredDelivery::ToRecord() const
{
    const auto recordOf = [](const MissionPointData& point) {
        return DeliveryMissionPointData{point.Point, EnumText(point.Type)};
    };

    DeliveryMissionGeneratedData record{.Id = Terms.Id,
                                        .StartMissionTime = Progress.StartTime,
                                        .LifeTime = Terms.LifeTime,
                                        .PackageType = FlagsText(Terms.PackageType),
                                        .MechanismId = Terms.MechanismId,
                                        .MechanismProgress = Progress.MechanismProgress,
                                        .StartPoint = recordOf(Terms.StartPointData),
                                        .Flags = FlagsText(Terms.Flags),
                                        .Title = Terms.Title,
                                        .RateTimeIndex = Terms.RateTimeIndex,
                                        .RequiredTime = Terms.RequiredTime,
                                        .Reward = Terms.Reward,
                                        .RewardRate = Terms.RewardRate,
                                        .CargoHealth = Progress.CargoHealth};
    // After a reload the served ends are gone, not marked as delivered. Once all are served, the
    // record has none.
    for (const MissionPointData& end : Terms.EndPointsData)
        if (!end.IsDelivered())
            record.EndPointsData.push_back(recordOf(end));
    return record;
}
}

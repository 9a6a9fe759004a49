/*
 * Works out what a run pays and holds the live state of one run: its clock, its points and its
 * route. The points count is the only part that changes after construction; the gates ahead and
 * the reward are derived from it whenever they are asked for.
 */
#include "Client/FastTrackMissions/FastTrackMission.h"

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/Streams.h"
#include "MetaNetwork/KeptCalls.h"
#include "Shared/User/Calls/Missions.h"
#include "Shared/User/PlayerRules.h"
#include "WebContent/Content.h"
#include "WebContent/Records/SideMissionRecords.h"

namespace Game
{
FastTrackReward FastTrackReward::Of(const WebContent::FastTrackMissions& record, int best, int pointsReached)
{
    // With a best of 3 and 5 points reached, two points are paid and no base; from a best of 0,
    // all five and the base.
    return {.Base = best == 0 ? std::optional(record.BaseRewardAmount) : std::nullopt,
            .Points = (pointsReached - best) * record.PointRewardAmount};
}

std::string FastTrackReward::ThingOf(const std::string& code)
{
    return KeptCalls::ThingOf(Calls::FastTrackMissionFinish, {.missionCode = code});
}

std::string RequiredBikeTypesOf(const WebContent::FastTrackMissions& record)
{
    const ClientServices& client = LocalizationSystem::Client();
    const auto isAdmitted = [&](const WebContent::Bikes& bike) {
        return PlayerRules::IsFastTrackBike(*client.Content, record.Code, bike.Id);
    };
    // Every bike in the content is put to the rule, so the list of types is named only when at
    // least one bike is refused.
    if (std::ranges::all_of(client.Content->Bikes, isAdmitted))
        return {};
    std::string types;
    for (const WebContent::FastTrackMissionsRequiredBikeTypes& required : record.RequiredBikeTypesResolve)
        types += (types.empty() ? "" : ", ") + client.LocalizationSystem->TextOf(required.BikeType);
    return types;
}

FastTrackMission::FastTrackMission(const WebContent::FastTrackMissions& record, int best, std::vector<Vector3> route)
    : _record(record), _code(record.Code), _best(best), _route(std::move(route)), _startedTime(Time::Now())
{
}

std::vector<Vector3> FastTrackMission::NextGates() const
{
    const int first = std::min(_pointsReachedCount.Value(), PointsCount());
    // With five gates and four reached this yields the last gate alone; with all reached, nothing.
    return {_route.begin() + first, _route.begin() + std::min(first + 2, PointsCount())};
}

float FastTrackMission::SecondsLeft() const
{
    return static_cast<float>(_startedTime + _record.DurationSec - Time::Now());
}

float FastTrackMission::NormalizedTimeLeft() const
{
    return SecondsLeft() / static_cast<float>(_record.DurationSec);
}

int FastTrackMission::Reward() const
{
    const FastTrackReward reward = FastTrackReward::Of(_record, _best, _pointsReachedCount.Value());
    // A run that has not passed the best has zero or negative points, and then the base is
    // withheld too.
    return reward.Points > 0 ? reward.Base.value_or(0) + reward.Points : 0;
}

Observable<> FastTrackMission::Expired() const
{
    return Streams::Never();
}

Observable<> FastTrackActivity::Expired() const
{
    return Streams::Never();
}
}

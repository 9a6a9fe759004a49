/*
 * Holds the follow missions on offer and the time of the next generation, both rewritten by
 * `Apply`. Adding a mission takes two calls in a row, the mission and then its cooldown, joined
 * into one result by `StartCooldownAfter`.
 */
#include "Shared/User/Parts/UserFollowMissions.h"

#include "Engine/Base/Math.h"
#include "Engine/Base/Random.h"
#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"
#include "WebContent/Content.h"

namespace Game
{
UserFollowMissions::UserFollowMissions(const UserServices& services) : UserPart(services, &Diff::followMissions) {}

void UserFollowMissions::Apply(const FollowMissionsDiff& section)
{
    _nextGenerateTime.SetValue(section.nextGenerationTime);
    // A section without the list empties the offer.
    Rebuild(_availableMissions, section.generatedMissions, WhenAbsent::Empty, FollowMissionGeneratedData::FromDiff);
}

bool UserFollowMissions::IsGenerationDue() const
{
    // The server often tells its own present, and our reading of its clock may still show the second before.
    constexpr int ClockLag = 1;
    // With a next time of 100, a clock at 99 already counts as due, and one at 98 does not.
    return Now() + ClockLag >= _nextGenerateTime.Value();
}

RpcCall UserFollowMissions::AddAvailableMission(const FollowMissionGeneratedData& missionGeneratedData)
{
    const RpcCall add = Call(Calls::FollowMissionAdd, {FollowMissionGeneratedData::ToDiff(missionGeneratedData)});
    return RpcCall(StartCooldownAfter(add));
}

Task<RpcResult> UserFollowMissions::StartCooldownAfter(RpcCall add)
{
    // The cooldown is sent only once the first call has ended, whatever its outcome.
    const RpcResult added = co_await add;

    const WebContent::FollowMissonsSettings& settings = *_content.FollowMissonsSettings;
    const float cooldown = Random::Shared().Range(settings.MinCooldown, settings.MaxCooldown);
    // The fraction is dropped: a cooldown of 90.7 sets the time to 90 seconds from now.
    const RpcCall setTime = Call(Calls::FollowMissionSetTime, {Now() + Math::TruncateToLong(cooldown)});
    const RpcResult timeSet = co_await setTime;
    // A failed add outranks the second result; otherwise the caller learns how setting the time
    // went.
    co_return added.Succeeded() ? timeSet : added;
}

RpcCall UserFollowMissions::RemoveAvailableMission(const std::string& missionId)
{
    return Call(Calls::FollowMissionRemove, {missionId});
}

void UserFollowMissions::RemoveAvailableMissionTutorial(std::string_view missionId)
{
    // An unknown id leaves the list as it is.
    const auto found = std::ranges::find(_availableMissions, missionId, &FollowMissionGeneratedData::Id);
    if (found != _availableMissions.end())
        _availableMissions.RemoveAt(static_cast<int>(found - _availableMissions.begin()));
}

RpcCall UserFollowMissions::AddReward(int reward, const RpcAnalyticsData& analyticsData)
{
    return Call(Calls::FollowMissionAddReward, {reward}, analyticsData);
}
}

/*
 * Keeps the one active delivery in step with the server and sends the calls that add, remove and
 * reward deliveries.
 */
#include "Shared/User/Parts/UserMissions.h"

#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Diff.h"

namespace Game
{
UserMissions::UserMissions(const UserServices& services) : UserPart(services, &Diff::deliveryMission) {}

void UserMissions::Apply(const DeliveryMissionsDiff& section)
{
    const std::span<const DeliveryMissionsDiff::Mission> missions = EntriesOrNone(section.generatedMissions);
    // If several are listed, the last one wins. A missing or empty list leaves the active delivery
    // alone, so clearing it is up to `RemoveDeliveryActiveMission` or a caller.
    if (!missions.empty())
        _activeMission.SetValue(DeliveryMissionGeneratedData::FromDiff(missions.back()));
}

RpcCall UserMissions::SetDeliveryActiveMission(const DeliveryMissionGeneratedData& missionGeneratedData)
{
    return Call(Calls::DeliveryMissionAdd, {DeliveryMissionGeneratedData::ToDiff(missionGeneratedData)});
}

RpcCall UserMissions::RemoveDeliveryActiveMission(const std::string& missionId)
{
    // Whatever the server says, the player is done with it; left here, it would come back at every garage exit.
    return Then(Call(Calls::DeliveryMissionRemove, {missionId}), [this, missionId](const RpcResult&) {
        // Another delivery may have become active while the call was under way; the id check keeps
        // that one from being cleared.
        if (_activeMission.Value().Id == missionId)
            _activeMission.SetValue({});
    });
}

RpcCall UserMissions::RewardMission(int missionReward, int mechanismId, int mechanismProgress,
                                    const RpcAnalyticsData& analyticsData)
{
    return Call(Calls::MissionComplete, {missionReward, mechanismId, mechanismProgress}, analyticsData);
}
}

#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/MissionData.h"
#include "Shared/User/Sections/Missions.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// The server's copy of the running delivery, by which it survives a restart. It raises no `Updated`.
class UserMissions final : public UserPart<DeliveryMissionsDiff>
{
public:
    explicit UserMissions(const UserServices& services);

    /// Has an empty id while there is none. Callers may set it too.
    ReactiveProperty<DeliveryMissionGeneratedData>& ActiveMission() { return _activeMission; }

    RpcCall SetDeliveryActiveMission(const DeliveryMissionGeneratedData& missionGeneratedData);
    RpcCall RemoveDeliveryActiveMission(const std::string& missionId);
    /// The server adds the reward of the side task.
    RpcCall RewardMission(int missionReward, int mechanismId, int mechanismProgress,
                          const RpcAnalyticsData& analyticsData = {});

private:
    void Apply(const DeliveryMissionsDiff& section) override;

    ReactiveProperty<DeliveryMissionGeneratedData> _activeMission;
};
}

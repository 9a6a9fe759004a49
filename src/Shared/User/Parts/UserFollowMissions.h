#pragma once

#include "Engine/Reactive/ReactiveCollection.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/MissionData.h"
#include "Shared/User/Sections/Missions.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// The server's copy of the follow missions on offer. It raises no `Updated`.
class UserFollowMissions final : public UserPart<FollowMissionsDiff>
{
public:
    explicit UserFollowMissions(const UserServices& services);

    /// Unix seconds of the server's clock.
    const ReadOnlyProperty<int64_t>& NextGenerateTime() const { return _nextGenerateTime; }
    /// Whether `NextGenerateTime` has come.
    bool IsGenerationDue() const;
    const ReactiveCollection<FollowMissionGeneratedData>& AvailableMissions() const { return _availableMissions; }

    /// Puts off the next generation by a random cooldown, also if the mission was refused.
    RpcCall AddAvailableMission(const FollowMissionGeneratedData& missionGeneratedData);
    RpcCall RemoveAvailableMission(const std::string& missionId);
    /// Removes it here only, and sends nothing.
    void RemoveAvailableMissionTutorial(std::string_view missionId);
    RpcCall AddReward(int reward, const RpcAnalyticsData& analyticsData = {});

private:
    void Apply(const FollowMissionsDiff& section) override;
    Task<RpcResult> StartCooldownAfter(RpcCall add);

    ReactiveProperty<int64_t> _nextGenerateTime;
    ReactiveCollection<FollowMissionGeneratedData> _availableMissions;
};
}

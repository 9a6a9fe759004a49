/*
 * Mirrors the server's list of missions and sends the finish and refresh calls only when the local
 * checks pass. `Apply` fills the counts that `CanFinishMission` later compares with a new result.
 */
#include "Shared/User/Parts/UserFastTrackMissions.h"

#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
UserFastTrackMissions::UserFastTrackMissions(const UserServices& services, const IUserBikes& bikes)
    : UserPart(services, &Diff::fastTrackMissions), _bikes(bikes)

{
}

void UserFastTrackMissions::Apply(const FastTrackMissionsDiff& section)
{
    _regenerationTime.SetValue(section.regenerationTime);
    // Entries are matched by code, so a known mission keeps its object and whoever watches its
    // count.
    Synchronise(
        _missions, section.missions, WhenAbsent::Empty,
        [](const auto& mission, const auto& entry) { return mission->_code == entry.code; },
        [](const auto& entry) { return std::make_shared<Mission>(entry.code); },
        [this](const auto& mission, const auto& entry) {
            // Set before the code is announced, so that listeners read the new count.
            mission->_pointsReachedCount.SetValue(entry.pointsReachedCount);
            _updateMissionCode.Execute(entry.code);
        });
    _updated.Execute();
}

RpcCall UserFastTrackMissions::FinishMission(const std::string& missionCode, int pointsReachedCount)
{
    return CallIf(CanFinishMission(missionCode, pointsReachedCount), Calls::FastTrackMissionFinish,
                  {missionCode, pointsReachedCount});
}

bool UserFastTrackMissions::CanFinishMission(std::string_view missionCode, int pointsReachedCount) const
{
    const auto mission = std::ranges::find(_missions, missionCode, &Mission::Code);
    // A result must be strictly better: with a best of 5, 5 is refused and 6 passes. An unknown
    // code stops at the first test.
    return mission != _missions.end() && (*mission)->PointsReachedCount().Value() < pointsReachedCount &&
           PlayerRules::IsFastTrackBike(_content, missionCode, _bikes.EquippedBikeId().Value());
}

RpcCall UserFastTrackMissions::RefreshMissions()
{
    // Strict too: in the very second of the regeneration time the call is still held back.
    return CallIf(_regenerationTime.Value() < Now(), Calls::FastTrackMissionRefresh, {});
}
}

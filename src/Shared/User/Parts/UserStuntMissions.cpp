#include "Shared/User/Parts/UserStuntMissions.h"

#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/User/Calls/Stunts.h"
#include "Shared/User/Diff.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/ListPolicies.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
UserStuntMissions::StuntMission::StuntMission(const IServerTimeSystem& serverTime, StuntMissionDTO missionData,
                                              int64_t expireTime)
    : _serverTime(serverTime), _missionData(std::move(missionData)), _expireTime(expireTime)
{
}

StuntMissionState UserStuntMissions::StuntMission::State()
{
    using enum StuntMissionState;
    const StuntMissionState state =
        TimeLeft() == 0 ? STATE_EXPIRED : ParseEnum<StuntMissionState>(_missionData.state).value_or(STATE_CANCELED);
    if (std::exchange(_prevState, state) != state)
        (state == STATE_EXPIRED ? _expired : _updated).Execute();
    return state;
}

double UserStuntMissions::StuntMission::TimeLeft() const
{
    return static_cast<double>(std::max<int64_t>(_expireTime - _serverTime.GetTimeSec(), 0));
}

Observable<> UserStuntMissions::StuntMission::Expired() const
{
    const Observable<> timer = Streams::Defer([self = Ref(this)] {
        return self ? Streams::Timer(static_cast<float>(self->TimeLeft() + 1), Clock::Real) : Streams::Empty();
    });
    return _expired.Merge(timer);
}

UserStuntMissions::UserStuntMissions(const UserServices& services) : UserPart(services, &Diff::stuntMissions) {}

void UserStuntMissions::Apply(const StuntMissionDiff& section)
{
    // Missions are named after their zones. One that is drawn again must not inherit the old one's expiry.
    if (section.lastGenerationTime > _lastGenerationTime.Value())
        RemoveExpiredMissions();
    _lastGenerationTime.SetValue(section.lastGenerationTime);

    const int64_t expireTime = PlayerRules::StuntMissionExpiry(_content, section.lastGenerationTime);
    Synchronise(
        _allMissions, section.availableMissions, WhenAbsent::Empty, &StuntMissionDTO::missionId,
        [&](const StuntMissionDTO& entry) { return std::make_shared<StuntMission>(_serverTime, entry, expireTime); },
        [](const std::shared_ptr<StuntMission>& mission, const StuntMissionDTO& entry) {
            mission->_missionData = entry;
            mission->_updated.Execute();
        });
    _updated.Execute();
}

void UserStuntMissions::RemoveExpiredMissions()
{
    for (int i = _allMissions.Count() - 1; i >= 0; --i)
    {
        const auto& [missionId, mission] = _allMissions.Entries().EntryAt(i);
        if (mission->TimeLeft() == 0)
            _allMissions.Remove(missionId);
    }
}

RpcCall UserStuntMissions::AddStuntMissions(const std::vector<StuntMissionDTO>& availableMissions)
{
    return Call(Calls::AddStuntMissions, {availableMissions});
}

RpcCall UserStuntMissions::StartStuntMission(const std::string& missionId)
{
    return Call(Calls::StartStuntMission, {missionId});
}

RpcCall UserStuntMissions::CompleteStuntMission(int points)
{
    return Call(Calls::CompleteStuntMission, {points});
}

RpcCall UserStuntMissions::CancelStuntMission()
{
    return Call(Calls::CancelStuntMission);
}
}

/*
 * Mirrors the server's stunt missions and corrects their state for expiry and for starts that were
 * not answered in time. A diff updates known missions in place, so whoever holds one sees the new
 * data. The state is worked out against server time whenever it is read. A start that ends as
 * Failed marks its mission, and the next start settles the matter without another call if the
 * server has counted the first one after all.
 */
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
    StuntMissionState state = ParseEnum<StuntMissionState>(_missionData.state).value_or(STATE_CANCELED);
    // Expiry outranks whatever the server last said. The comparison with 0 works because TimeLeft
    // is whole seconds, cut off at 0.
    if (TimeLeft() == 0)
        state = STATE_EXPIRED;
    else if (_isStartUnanswered && IsRunningOnServer())
        state = STATE_AVAILABLE;
    // The new state is stored before the event fires, so a handler that reads State again does not
    // raise it a second time.
    if (std::exchange(_prevState, state) != state)
        (state == STATE_EXPIRED ? _expired : _updated).Execute();
    return state;
}

bool UserStuntMissions::StuntMission::IsRunningOnServer() const
{
    return _missionData.state == EnumText(StuntMissionState::STATE_INPROGRESS);
}

bool UserStuntMissions::StuntMission::TakeLateStart()
{
    if (!_isStartUnanswered || !IsRunningOnServer())
        return false;
    // Clearing the mark lets State show the mission as running, hence the event; it also makes
    // this return true only once for each late start.
    _isStartUnanswered = false;
    _updated.Execute();
    return true;
}

double UserStuntMissions::StuntMission::TimeLeft() const
{
    return static_cast<double>(std::max<int64_t>(_expireTime - _serverTime.GetTimeSec(), 0));
}

Observable<> UserStuntMissions::StuntMission::Expired() const
{
    // Deferred, so that the time left is measured at the subscription and not when the stream is
    // made.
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
    // Only a mission new to the list gets this expiry; the update replaces the data and leaves the
    // old expiry, which is why expired missions have to go first.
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
    // Backwards, so that a removal does not shift the entries still to be visited.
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
    const std::shared_ptr<StuntMission>* listed = _allMissions.Find(missionId);
    if (!listed)
        return Call(Calls::StartStuntMission, {missionId});
    if ((*listed)->TakeLateStart())
        return RpcCall(Task<RpcResult>::FromResult({.Outcome = RpcOutcome::Succeeded}));
    // The callback holds the mission itself, as a diff may take it off the list before the answer
    // comes.
    return Then(Call(Calls::StartStuntMission, {missionId}), [mission = *listed](RpcResult& result) {
        // Also if this call was refused because an earlier one has counted.
        if (mission->TakeLateStart())
            result.Outcome = RpcOutcome::Succeeded;
        else
            mission->_isStartUnanswered = result.Outcome == RpcOutcome::Failed;
    });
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

#pragma once

#include "Engine/Reactive/ReactiveDictionary.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/IMapActivity.h"
#include "Shared/User/Sections/Stunts.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// The stunt missions that the client has generated and the server has registered.
class UserStuntMissions final : public UserPart<StuntMissionDiff>
{
public:
    class StuntMission final : public Object, public IExpirable
    {
    public:
        StuntMission(const IServerTimeSystem& serverTime, StuntMissionDTO missionData, int64_t expireTime);

        const StuntMissionDTO& MissionData() const { return _missionData; }
        const std::string& MissionId() const { return _missionData.missionId; }
        /// Reading it also raises `Expired` or `Updated` if it has changed since it was last read. A state that this
        /// client does not know counts as cancelled.
        StuntMissionState State();

        double TimeLeft() const override;
        /// Fires when `State` finds the mission expired, and a second after the time left has run out.
        Observable<> Expired() const override;
        Observable<> Updated() const { return _updated; }

    private:
        friend UserStuntMissions;

        bool IsRunningOnServer() const;
        /// True if the server has agreed to a start whose answer came too late.
        bool TakeLateStart();

        const IServerTimeSystem& _serverTime;
        StuntMissionDTO _missionData;
        int64_t _expireTime;
        StuntMissionState _prevState = StuntMissionState::STATE_AVAILABLE;
        /// Without an answer in time nobody rides it, whatever the server says later, so it stays available.
        bool _isStartUnanswered = false;
        ReactiveCommand<> _expired;
        ReactiveCommand<> _updated;
    };

    explicit UserStuntMissions(const UserServices& services);

    /// Keyed by mission id.
    const ReactiveDictionary<std::string, std::shared_ptr<StuntMission>>& AllMissions() const { return _allMissions; }
    /// Unix seconds.
    const ReadOnlyProperty<int64_t>& LastGenerationTime() const { return _lastGenerationTime; }

    RpcCall AddStuntMissions(const std::vector<StuntMissionDTO>& availableMissions);
    /// One that the server has started too late for the last attempt needs no further call.
    RpcCall StartStuntMission(const std::string& missionId);
    // These two mean the mission that was started last.
    RpcCall CompleteStuntMission(int points);
    RpcCall CancelStuntMission();

private:
    void Apply(const StuntMissionDiff& section) override;
    void RemoveExpiredMissions();

    ReactiveDictionary<std::string, std::shared_ptr<StuntMission>> _allMissions;
    ReactiveProperty<int64_t> _lastGenerationTime;
};
}

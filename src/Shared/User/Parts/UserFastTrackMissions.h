#pragma once

#include "Engine/Reactive/ReactiveCollection.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/Sections/Missions.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// Timed rides through control points, and the player's best result in each.
class UserFastTrackMissions final : public UserPart<FastTrackMissionsDiff>
{
public:
    class Mission
    {
    public:
        explicit Mission(std::string code) : _code(std::move(code)) {}

        const std::string& Code() const { return _code; }
        const ReadOnlyProperty<int>& PointsReachedCount() const { return _pointsReachedCount; }

    private:
        friend UserFastTrackMissions;

        std::string _code;
        ReactiveProperty<int> _pointsReachedCount;
    };

    UserFastTrackMissions(const UserServices& services, const IUserBikes& bikes);

    /// Unix seconds after which the missions may be refreshed.
    const ReadOnlyProperty<int64_t>& RegenerationTime() const { return _regenerationTime; }
    const ReactiveCollection<std::shared_ptr<Mission>>& Missions() const { return _missions; }
    /// The code of each mission that a diff names.
    Observable<std::string> UpdateMissionCode() const { return _updateMissionCode; }

    RpcCall FinishMission(const std::string& missionCode, int pointsReachedCount);
    /// The result must beat the best, on a bike of a type that the mission admits.
    bool CanFinishMission(std::string_view missionCode, int pointsReachedCount) const;
    RpcCall RefreshMissions();

private:
    void Apply(const FastTrackMissionsDiff& section) override;

    const IUserBikes& _bikes;
    ReactiveProperty<int64_t> _regenerationTime;
    ReactiveCollection<std::shared_ptr<Mission>> _missions;
    ReactiveCommand<std::string> _updateMissionCode;
};
}

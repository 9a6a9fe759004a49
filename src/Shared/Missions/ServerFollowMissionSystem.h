#pragma once

#include "Shared/Missions/FollowMissionGenerator.h"
#include "Shared/User/RpcCall.h"

namespace Game
{
class IMissionAnalytics;
class UserDiffHandler;
class UserFollowMissions;

/// Keeps the pursuits on offer in the player's state, and has those that are won paid. For all its name it runs in the
/// client: the server only stores what it is told.
class ServerFollowMissionSystem : public Object
{
public:
    /// The id of the mission that `TutorialFollowMissionSystem` places, which may stand anywhere.
    static constexpr const char* TutorialMissionId = "tutorial_mission_id";

    ServerFollowMissionSystem(FollowMissionGenerator generator, UserFollowMissions& missions)
        : _generator(std::move(generator)), _missions(missions)
    {
    }

    const WebContent::FollowMissonsSettings& Settings() const { return _generator.Settings(); }
    const UserFollowMissions& Missions() const { return _missions; }
    /// The player's offers may also lie in another city.
    bool IsInThisCity(const FollowMissionGeneratedData& mission) const;

    /// Makes an offer now, and whenever the server tells a new time for one, if that time has come and there is room.
    /// A time that merely passes makes none.
    [[nodiscard]] Disposable GenerateAutomatically(UserDiffHandler& server, std::function<Vector3()> playerPosition);

    /// Takes it off the offers. None for an id that is not among them.
    std::optional<FollowMissionGeneratedData> StartMission(const std::string& missionId);
    RpcCall SendMissionCompletedCommand(std::shared_ptr<const IMissionAnalytics> mission, int baseReward, int bonus);

protected:
    virtual void RemoveFromOffers(const std::string& missionId);
    bool IsOffered(const std::string& missionId) const;

    FollowMissionGenerator _generator;
    UserFollowMissions& _missions;

private:
    RpcCall Generate(UserDiffHandler& server, Vector3 playerPosition);
    Task<RpcResult> Add(UserDiffHandler& server, FollowMissionGeneratedData mission);
    void WithdrawThoseOfOtherCities();

    DisposableSlot _offering;
};

/// Places a pursuit where and as its caller wants it.
class TutorialFollowMissionSystem final : public ServerFollowMissionSystem
{
public:
    using ServerFollowMissionSystem::ServerFollowMissionSystem;

    /// Withdraws the offer `customMissionId`, if there is one, and gives the id of the new one. Its distances, and
    /// whether its target is careful, are drawn.
    Task<std::string> GenerateNewMission(std::string customMissionId, FollowMissionPointData startPoint, float duration,
                                         int reward, FollowMissionTargetType targetType);

private:
    /// Takes the mission off the offers here; the server keeps it.
    void RemoveFromOffers(const std::string& missionId) override;
};
}

/*
 * Moves pursuits into and out of the player's list of offers. When a generation time arrives,
 * GenerateAutomatically starts a retry loop around Generate, which checks for room, draws a
 * mission and hands it to Add; Add reports success only if the mission ends up on the list.
 * StartMission takes an offer off again and gives its terms to the caller, and the reward is sent
 * separately. The tutorial variant shares the list but fixes most of the terms itself and removes
 * offers through a different call.
 */
#include "Shared/Missions/ServerFollowMissionSystem.h"

#include "Engine/Base/Time.h"
#include "Shared/User/AskUntilAnswered.h"
#include "Shared/User/Parts/UserFollowMissions.h"
#include "Shared/User/Settle.h"
#include "WebContent/Records/CampaignRecords.h"

namespace Game
{
// The subscription holds `this` and a reference to `server`, so the returned Disposable must be
// released before either of them goes away.
Disposable ServerFollowMissionSystem::GenerateAutomatically(UserDiffHandler& server,
                                                            std::function<Vector3()> playerPosition)
{
    // Only now: those that come later are made by a second game, and each would take away what the other has offered.
    WithdrawThoseOfOtherCities();
    // The time is told before the offers that came with it.
    return _missions.NextGenerateTime().SampleAtEndOfFrame().Subscribe(
        [this, &server, playerPosition = std::move(playerPosition)] {
            // While the last offer is unanswered, its place may be taken.
            if (_missions.IsGenerationDue() && !_offering.IsActive())
                _offering = AskUntilAnswered(
                    server, [this, &server, playerPosition] { return Generate(server, playerPosition()); });
        });
}

bool ServerFollowMissionSystem::IsInThisCity(const FollowMissionGeneratedData& mission) const
{
    // The tutorial mission is let through by its id, because its place need not be a start point
    // of the generator.
    return mission.Id == TutorialMissionId || _generator.HasStartPointAt(mission.StartPoint.Position);
}

/// They would take up the room for new ones. A city without pursuits leaves them alone.
void ServerFollowMissionSystem::WithdrawThoseOfOtherCities()
{
    // A copy, because the loop removes entries from the list that it was taken from.
    const std::vector<FollowMissionGeneratedData> offered = _missions.AvailableMissions().Items();
    for (const FollowMissionGeneratedData& mission : offered)
        if (_generator.HasStartPoints() && !IsInThisCity(mission))
            _missions.RemoveAvailableMission(mission.Id);
}

// Runs anew for each attempt of AskUntilAnswered, so a retry sees the current offers and player
// position and draws another mission. NotAllowed ends the attempts; the next chance is the next
// notice of a generation time.
RpcCall ServerFollowMissionSystem::Generate(UserDiffHandler& server, Vector3 playerPosition)
{
    const auto& offered = _missions.AvailableMissions();
    if (offered.Count() >= Settings().MaxMissionsCount)
        return RpcCall::NotAllowed();
    const auto mission = _generator.TryGenerate(playerPosition, static_cast<float>(Time::Now()), offered.Items());
    return mission ? RpcCall(Add(server, *mission)) : RpcCall::NotAllowed();
}

// Takes the mission by value: the coroutine can outlive the local in Generate from which it is
// passed.
Task<RpcResult> ServerFollowMissionSystem::Add(UserDiffHandler& server, FollowMissionGeneratedData mission)
{
    const Task<bool> settled =
        Settle(server, _missions.AddAvailableMission(mission), [this, id = mission.Id] { return IsOffered(id); });
    const bool isOffered = co_await settled;
    // Refused, unlike NotAllowed, keeps AskUntilAnswered going after a pause, which is 3 seconds
    // at first.
    co_return RpcResult{.Outcome = isOffered ? RpcOutcome::Succeeded : RpcOutcome::Refused};
}

bool ServerFollowMissionSystem::IsOffered(const std::string& missionId) const
{
    return std::ranges::count(_missions.AvailableMissions(), missionId, &FollowMissionGeneratedData::Id) > 0;
}

std::optional<FollowMissionGeneratedData> ServerFollowMissionSystem::StartMission(const std::string& missionId)
{
    // Also guards the dereference below, which needs the search to find something.
    if (!IsOffered(missionId))
        return std::nullopt;
    // Copied before the removal, which would otherwise take away the entry that is to be returned.
    const FollowMissionGeneratedData mission =
        *std::ranges::find(_missions.AvailableMissions(), missionId, &FollowMissionGeneratedData::Id);
    // Passes the id of the copy, as `missionId` might refer to a string inside the removed entry.
    // The call is virtual, so a tutorial system removes the offer in its own way.
    RemoveFromOffers(mission.Id);
    return mission;
}

void ServerFollowMissionSystem::RemoveFromOffers(const std::string& missionId)
{
    _missions.RemoveAvailableMission(missionId);
}

RpcCall ServerFollowMissionSystem::SendMissionCompletedCommand(std::shared_ptr<const IMissionAnalytics> mission,
                                                               int baseReward, int bonus)
{
    // The sum is what gets paid, and this list splits it by source: a base of 150 and a bonus of
    // 40 are sent as 190 with both parts named. The two must stay in step.
    std::vector<MoneyChange> changes{{"base_reward", baseReward}, {"driving_reward", bonus}};
    return _missions.AddReward(baseReward + bonus, {"quest_reward", std::move(mission), std::move(changes)});
}

Task<std::string> TutorialFollowMissionSystem::GenerateNewMission(std::string customMissionId,
                                                                  FollowMissionPointData startPoint, float duration,
                                                                  int reward, FollowMissionTargetType targetType)
{
    // Used for the drawn distances and carefulness; the id, duration, reward and target type are
    // overwritten below.
    FollowMissionGeneratedData mission = _generator.GenerateMissionOnPoint(startPoint, static_cast<float>(Time::Now()));
    mission.Id = TutorialMissionId;
    mission.Duration = duration;
    mission.BaseReward = reward;
    mission.TargetType = targetType;

    if (IsOffered(customMissionId))
    {
        // Awaited before the addition: if `customMissionId` is the tutorial id itself, removing
        // afterwards could take away the new offer.
        const RpcCall removal = _missions.RemoveAvailableMission(customMissionId);
        co_await removal;
    }
    const RpcCall addition = _missions.AddAvailableMission(mission);
    co_await addition;
    // The fixed tutorial id, which may differ from `customMissionId`.
    co_return mission.Id;
}

void TutorialFollowMissionSystem::RemoveFromOffers(const std::string& missionId)
{
    _missions.RemoveAvailableMissionTutorial(missionId);
}
}

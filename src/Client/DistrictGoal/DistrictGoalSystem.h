#pragma once

#include "Client/DailyTask/PlayerDeeds.h"
#include "Engine/Base/EnumDesc.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Initializable.h"

#include <map>

namespace Game
{
class Content;
class DistrictsConfig;
class UserDistrictGoals;
namespace WebContent
{
struct Districts;
struct Goals;
}

/// The kinds of goal, by the names that the game data's `Kind` holds.
enum class DistrictGoalType
{
    earnMoney,
    completeMissionDelivery,
    completeMissionFollow,
    completeMissionStunts,
    completeMissionTime,
    earnScore,
    collectibles,
    specifiedCollectible,
    speedCheckRewards,
    jumpCheckRewards,
    stuntCheckRewards,
    raceParticipate,
    racePosition,
    eventParticipate,
    doStunts,
    buyBike,
};
DESCRIBE_ENUM(DistrictGoalType, earnMoney, completeMissionDelivery, completeMissionFollow, completeMissionStunts,
              completeMissionTime, earnScore, collectibles, specifiedCollectible, speedCheckRewards, jumpCheckRewards,
              stuntCheckRewards, raceParticipate, racePosition, eventParticipate, doStunts, buyBike)

struct DistrictGoalSystemParams
{
    const Game::Content* Content = nullptr;
    Ref<UserDistrictGoals> Goals;
    Ref<const Game::DistrictsConfig> DistrictsConfig;
    /// None while the player has no bike.
    std::function<std::optional<Vector3>()> BikePosition;
    PlayerDeeds Deeds;
};

/// Counts the player's deeds for the goals of the district that they happen in. The server owns the progress; this
/// proposes new totals.
class DistrictGoalSystem final : public Initializable<DistrictGoalSystemParams>
{
    INITIALIZABLE(DistrictGoalSystem, DistrictGoalSystemParams)

    struct Progress
    {
        bool operator==(const Progress&) const = default;

        /// Null before the first change.
        const WebContent::Goals* Goal = nullptr;
        int Total = 0;
    };

    /// The one that the bike is in. Null outside all districts, and without a bike.
    const WebContent::Districts* CurrentDistrict() const;
    const WebContent::Districts* GetDistrictForPoint(Vector3 point) const;
    /// The latest change, before the server has heard of it.
    const ReadOnlyProperty<Progress>& ChangeGoalProgress() const { return _changeGoalProgress; }

    /// Does nothing once the goal is reached. `progressY` is the result that the deed had, if the goal asks for one.
    void SetGoalProgress(const WebContent::Goals& goal, int addCountProgress, int progressY);

private:
    /// What a deed adds to the goals of one kind.
    struct Deed
    {
        DistrictGoalType Type;
        int Increment = 1;
        int Y = 0;
        /// Whether a goal of the kind asks for this very deed; empty if they all do.
        std::function<bool(const WebContent::Goals&)> IsMeant;
    };

    /// Sums that the server has not answered yet.
    struct Pending
    {
        int Total = 0;
        int Calls = 0;
    };

    void Init() override;
    void WatchMissions();
    void WatchEvents();
    void WatchRide();
    void Count(const WebContent::Districts* district, const Deed& deed);
    void CountHere(const Deed& deed) { Count(CurrentDistrict(), deed); }
    void CompleteGoalsOfBike(int bikeId);
    void Send(const WebContent::Goals& goal, int total, int progressY);

    ReactiveProperty<Progress> _changeGoalProgress;
    /// Keyed by the goal's id.
    std::map<int, Pending> _pending;
};
}

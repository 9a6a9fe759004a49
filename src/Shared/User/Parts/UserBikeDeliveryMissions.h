#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/Sections/Missions.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// The one bike delivery on offer: a ride on a bike that the player does not own.
class UserBikeDeliveryMissions final : public UserPart<BikeDeliveryMissionsDiff>
{
public:
    UserBikeDeliveryMissions(const UserServices& services, const IUserBikes& bikes);

    /// Empty when none is on offer.
    const ReadOnlyProperty<std::string>& MissionCode() const { return _missionCode; }
    const ReadOnlyProperty<bool>& IsPlayed() const { return _isPlayed; }

    bool CanStartMission() const { return !_missionCode.Value().empty() && !_isPlayed.Value(); }
    RpcCall TryStartMission();
    RpcCall TryFinishMission(bool isVictory, int checkpointsCount);

    /// Unix seconds after which another mission may be offered.
    int64_t GetFullRegenerationTime() const;
    int64_t GetRegenerationTimeLeft() const { return GetFullRegenerationTime() - Now(); }
    /// Seconds for which the mission stays on offer, unless the player rides it; negative if no other will take its
    /// place, as for a player who owns every bike.
    int64_t GetOfferTimeLeft() const;
    RpcCall TryRegenerateMission();
    /// Skips the local check.
    RpcCall ForceRegenerateMission();

    // The tutorial shows a mission of its own: it takes the state, applies its own diff, and blocks with what it took.

    Diff GetState() const;
    /// From now on sections are only kept, beginning with that of `initialDiff`.
    void BlockServerSend(const Diff& initialDiff);
    /// Applies the section kept last.
    void UnblockServerSend();

private:
    void Apply(const BikeDeliveryMissionsDiff& section) override;
    BikeDeliveryMissionsDiff Offer() const;
    bool HasOfferableMission() const;
    bool CanRegenerateMission() const;

    const IUserBikes& _bikes;
    ReactiveProperty<std::string> _missionCode;
    ReactiveProperty<bool> _isPlayed;
    int64_t _nextRegenerationTime = 0;
    int64_t _nextExpirationTime = 0;
    bool _blockServer = false;
    std::optional<BikeDeliveryMissionsDiff> _heldBack;
};
}

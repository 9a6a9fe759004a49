#include "Shared/User/Parts/UserBikeDeliveryMissions.h"

#include "Engine/Base/Format.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"
#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Diff.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
namespace
{
/// Lets a caller that tries again at once go round only once a frame.
Task<RpcResult> NotAllowedNextFrame()
{
    co_await NextFrame();
    co_return RpcCall::NotAllowed().Result();
}
}

UserBikeDeliveryMissions::UserBikeDeliveryMissions(const UserServices& services, const IUserBikes& bikes)
    : UserPart(services, &Diff::bikeDeliveryMissions), _bikes(bikes)

{
}

void UserBikeDeliveryMissions::Apply(const BikeDeliveryMissionsDiff& section)
{
    if (_blockServer)
    {
        _heldBack = section;
        return;
    }
    _missionCode.SetValue(section.missionCode);
    _isPlayed.SetValue(section.isPlayed);
    _nextRegenerationTime = section.nextRegenerationTime;
    _nextExpirationTime = section.nextExpirationTime;
    _updated.Execute();
}

BikeDeliveryMissionsDiff UserBikeDeliveryMissions::Offer() const
{
    return {_missionCode.Value(), _isPlayed.Value(), _nextRegenerationTime, _nextExpirationTime};
}

RpcCall UserBikeDeliveryMissions::TryStartMission()
{
    return Call(Calls::BikeDeliveryMissionStart);
}

RpcCall UserBikeDeliveryMissions::TryFinishMission(bool isVictory, int checkpointsCount)
{
    if (!CanStartMission())
    {
        Log::Error(Format("[UserBikeDeliveryMissions]Unable to finish mission {0}: it is not on offer any more",
                          MissionCode().Value()));
        return RpcCall::NotAllowed();
    }
    return Call(Calls::BikeDeliveryMissionFinish, {isVictory, checkpointsCount}, {"bike_delivery", "victory"});
}

int64_t UserBikeDeliveryMissions::GetFullRegenerationTime() const
{
    return PlayerRules::BikeDeliveryRegenerationTime(Offer(), Now());
}

int64_t UserBikeDeliveryMissions::GetOfferTimeLeft() const
{
    if (!HasOfferableMission())
        return -1;
    return std::max<int64_t>(std::max(_nextRegenerationTime, _nextExpirationTime) - Now(), 0);
}

bool UserBikeDeliveryMissions::HasOfferableMission() const
{
    const auto ownsBike = [this](int bikeId) { return _bikes.IsBikeAlreadyBought(bikeId); };
    return !PlayerRules::OfferableBikeDeliveries(_content, ownsBike).empty();
}

bool UserBikeDeliveryMissions::CanRegenerateMission() const
{
    return GetRegenerationTimeLeft() < 0 && HasOfferableMission();
}

RpcCall UserBikeDeliveryMissions::TryRegenerateMission()
{
    if (_blockServer)
        return RpcCall(NotAllowedNextFrame());
    return CallIf(CanRegenerateMission(), Calls::BikeDeliveryMissionRegenerate, {});
}

RpcCall UserBikeDeliveryMissions::ForceRegenerateMission()
{
    return Call(Calls::BikeDeliveryMissionRegenerate);
}

Diff UserBikeDeliveryMissions::GetState() const
{
    return MapDiff(Offer());
}

void UserBikeDeliveryMissions::BlockServerSend(const Diff& initialDiff)
{
    _blockServer = true;
    ApplyDiff(initialDiff);
}

void UserBikeDeliveryMissions::UnblockServerSend()
{
    _blockServer = false;
    if (const std::optional<BikeDeliveryMissionsDiff> section = std::exchange(_heldBack, std::nullopt))
        Apply(*section);
}
}

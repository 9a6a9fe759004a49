#include "MetaNetwork/KeptCalls.h"

#include "Engine/Base/Records.h"
#include "Engine/Device/Preferences.h"
#include "MetaNetwork/DeviceIdProvider.h"
#include "Runtime/Log.h"
#include "Shared/Link/KeptCallIds.h"
#include "Shared/User/Calls/Goals.h"
#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Calls/Stunts.h"

#include <algorithm>

namespace Game
{
using namespace Engine;

DESCRIBE(KeptCall, FIELD(UserId), FIELD(Api), FIELD(Data), FIELD(RpcId), FIELD(FailureCount));

namespace KeptCalls
{
namespace
{
constexpr const char* StorageKey = "Quenlore.KeptCalls";
constexpr const char* CountKey = "Quenlore.KeptCallCount";
constexpr int IdCount = 1'000'000'000;

struct PayingCall
{
    std::string_view Name;
    /// Those of its parameters that tell what it pays for, if that could be claimed again before it is answered.
    std::vector<std::string_view> Things = {};
};

const PayingCall Paying[] = {{Calls::MissionComplete.Name},
                             {Calls::FollowMissionAddReward.Name},
                             {Calls::FastTrackMissionFinish.Name, {"missionCode"}},
                             {Calls::BikeDeliveryMissionFinish.Name},
                             {Calls::CampaignMissionComplete.Name, {"mission_code"}},
                             {Calls::CompleteStuntMission.Name},
                             {Calls::StuntCheckSequenceComplete.Name, {"stuntCheckCode"}},
                             {Calls::SpeedCheckTake.Name, {"speedCheckCode"}},
                             {Calls::JumpCheckAreaComplete.Name, {"jumpCheckCode", "jumpAreaOrder"}},
                             {Calls::CollectableTake.Name, {"collectableCode"}},
                             {Calls::CollectableRepeatableTake.Name, {"id"}},
                             {Calls::DailyTakeReward.Name},
                             {Calls::DistrictGetGoalReward.Name, {"districtId", "rewardId"}}};

/// The server pays only for a ride that it knows of.
constexpr std::string_view Leading[] = {Calls::DeliveryMissionAdd.Name, Calls::BikeDeliveryMissionStart.Name};

/// Each row changes the one ride or offer that the server knows of its kind.
const std::vector<std::string_view> InOrder[] = {
    {Calls::DeliveryMissionAdd.Name, Calls::DeliveryMissionRemove.Name, Calls::MissionComplete.Name},
    {Calls::BikeDeliveryMissionStart.Name, Calls::BikeDeliveryMissionFinish.Name,
     Calls::BikeDeliveryMissionRegenerate.Name},
    {Calls::FastTrackMissionFinish.Name, Calls::FastTrackMissionRefresh.Name},
    {Calls::AddStuntMissions.Name, Calls::StartStuntMission.Name, Calls::CancelStuntMission.Name,
     Calls::CompleteStuntMission.Name}};

struct KeptList
{
    RECORD(KeptList)
    std::vector<KeptCall> Calls;
};
DESCRIBE(KeptList, FIELD(Calls));

KeptList Load()
{
    const std::string text = Preferences::GetString(StorageKey);
    try
    {
        return text.empty() ? KeptList() : Records::FromText<KeptList>(text);
    }
    catch (const JsonError& error)
    {
        Log::Error(std::string("The kept calls cannot be read: ") + error.what());
        return {};
    }
}

void Save(const KeptList& stored)
{
    Preferences::SetString(StorageKey, Records::ToText(stored));
}
}

bool Pays(std::string_view api)
{
    return std::ranges::count(Paying, api, &PayingCall::Name) > 0;
}

std::string ThingOf(std::string_view api, std::string_view data)
{
    std::string thing(api);
    const auto call = std::ranges::find(Paying, api, &PayingCall::Name);
    if (call == std::end(Paying))
        return thing;
    try
    {
        const Json parameters = Json::Parse(data);
        for (const std::string_view name : call->Things)
            thing += " " + parameters[name].ToText();
    }
    catch (const JsonError&)
    {
        // The server will refuse it.
    }
    return thing;
}

bool Includes(std::string_view api)
{
    return Pays(api) || std::ranges::count(Leading, api) > 0;
}

bool MustFollow(std::string_view api, std::string_view earlier)
{
    return api == earlier || std::ranges::any_of(InOrder, [&](const std::vector<std::string_view>& kind) {
               return std::ranges::count(kind, api) > 0 && std::ranges::count(kind, earlier) > 0;
           });
}

Addition Add(std::string userId, std::string api, std::string data)
{
    const int count = Preferences::GetInt(CountKey) + 1;
    Preferences::SetInt(CountKey, count);
    // Two devices of one player must not give equal calls the same id, which would make one a repeat of the other.
    const size_t ofDevice = std::hash<std::string>()(Preferences::GetString(DeviceIdProvider::PrefsKey));
    const auto id = FirstKeptRpcId + static_cast<int>((ofDevice + static_cast<size_t>(count)) % IdCount);
    // Without being stored, the pay would be lost with the game, and the id given to another call. Only a delivery is
    // saved too often for that, and its data tell it from all others.
    const bool mustBeStored = api != Calls::DeliveryMissionAdd.Name;
    KeptList stored = Load();
    stored.Calls.push_back({std::move(userId), std::move(api), std::move(data), id});
    Save(stored);
    return {id, mustBeStored ? Preferences::SaveInBackground() : TaskHandle()};
}

void SetFailureCount(int rpcId, int count)
{
    KeptList stored = Load();
    const auto call = std::ranges::find(stored.Calls, rpcId, &KeptCall::RpcId);
    if (call == stored.Calls.end())
        return;
    call->FailureCount = count;
    Save(stored);
    Preferences::SaveInBackground();
}

void Remove(int rpcId)
{
    KeptList stored = Load();
    std::erase_if(stored.Calls, [rpcId](const KeptCall& call) { return call.RpcId == rpcId; });
    Save(stored);
}

std::vector<KeptCall> Of(std::string_view userId)
{
    std::vector<KeptCall> calls = Load().Calls;
    std::erase_if(calls, [userId](const KeptCall& call) { return call.UserId != userId; });
    return calls;
}
}
}

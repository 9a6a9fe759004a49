#include "MetaNetwork/KeptCalls.h"

#include "Engine/Base/Preferences.h"
#include "Engine/Base/Records.h"
#include "MetaNetwork/DeviceIdProvider.h"
#include "Runtime/Log.h"
#include "Shared/User/Calls/Goals.h"
#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Calls/Stunts.h"

#include <algorithm>

namespace Game
{
using namespace Engine;

DESCRIBE(KeptCall, FIELD(UserId), FIELD(Api), FIELD(Data), FIELD(RpcId));

namespace KeptCalls
{
namespace
{
constexpr const char* StorageKey = "Quenlore.KeptCalls";
constexpr const char* CountKey = "Quenlore.KeptCallCount";
/// Above those of all other calls.
constexpr int FirstId = 200'000'000;
constexpr int IdCount = 1'000'000'000;

constexpr std::string_view Paying[] = {Calls::MissionComplete.Name,
                                       Calls::FollowMissionAddReward.Name,
                                       Calls::FastTrackMissionFinish.Name,
                                       Calls::BikeDeliveryMissionFinish.Name,
                                       Calls::CampaignMissionComplete.Name,
                                       Calls::CompleteStuntMission.Name,
                                       Calls::StuntCheckSequenceComplete.Name,
                                       Calls::SpeedCheckTake.Name,
                                       Calls::JumpCheckAreaComplete.Name,
                                       Calls::CollectableTake.Name,
                                       Calls::CollectableRepeatableTake.Name,
                                       Calls::DailyTakeReward.Name,
                                       Calls::DistrictGetGoalReward.Name};
/// The server pays only for a ride that it knows of.
constexpr std::string_view Leading[] = {Calls::DeliveryMissionAdd.Name, Calls::BikeDeliveryMissionStart.Name};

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
    return std::ranges::count(Paying, api) > 0;
}

bool Includes(std::string_view api)
{
    return Pays(api) || std::ranges::count(Leading, api) > 0;
}

KeptCall Add(std::string userId, std::string api, std::string data)
{
    const int count = Preferences::GetInt(CountKey) + 1;
    Preferences::SetInt(CountKey, count);
    // Two devices of one player must not give equal calls the same id, which would make one a repeat of the other.
    const size_t ofDevice = std::hash<std::string>()(Preferences::GetString(DeviceIdProvider::PrefsKey));
    const auto id = FirstId + static_cast<int>((ofDevice + static_cast<size_t>(count)) % IdCount);
    KeptList stored = Load();
    stored.Calls.push_back({std::move(userId), std::move(api), std::move(data), id});
    Save(stored);
    // At once: a game that is killed before the next save would lose the pay, and give the id to another call.
    if (Pays(stored.Calls.back().Api))
        Preferences::Save();
    return stored.Calls.back();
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

#include "MetaNetwork/KeptCalls.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Records.h"
#include "Engine/Base/Text.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Net/SecureRandom.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"
#include "Shared/Link/KeptCallIds.h"
#include "Shared/User/Calls/Goals.h"
#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Calls/Money.h"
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
struct PayingCall
{
    std::string_view Name;
    /// Those of its parameters that tell what it pays for, if that could be claimed again before it is answered.
    std::vector<std::string_view> Things = {};
};

const PayingCall Paying[] = {{Calls::MissionComplete.Name},
                             {Calls::FollowMissionAddReward.Name},
                             {Calls::FastTrackMissionFinish.Name, {"missionCode"}},
                             {Calls::BikeDeliveryMissionFinish.Name, {"isVictory"}},
                             {Calls::CampaignMissionComplete.Name, {"mission_code"}},
                             {Calls::CompleteStuntMission.Name},
                             {Calls::StuntCheckSequenceComplete.Name, {"stuntCheckCode"}},
                             {Calls::SpeedCheckTake.Name, {"speedCheckCode"}},
                             {Calls::JumpCheckAreaComplete.Name, {"jumpCheckCode", "jumpAreaOrder"}},
                             {Calls::CollectableTake.Name, {"collectableCode"}},
                             {Calls::CollectableRepeatableTake.Name, {"id"}},
                             {Calls::VideoAdReward.Name},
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

/// Each call has a file of its own, so that two games on one folder leave each other's alone, and what is answered can
/// go though the disk is full. For the same reason the name tells what changes.
struct FileName
{
    /// In the order in which the calls were made.
    int Number = 0;
    int RpcId = 0;
    int FailureCount = 0;

    auto operator<=>(const FileName&) const = default;
    std::string Path() const { return Format("{0}/{1}-{2}-{3}", Folder(), Number, RpcId, FailureCount); }

    static std::string Folder() { return Paths::UserData() + "/kept-calls"; }
    static std::vector<FileName> All();
};

std::vector<FileName> FileName::All()
{
    std::vector<FileName> names;
    for (const std::string& text : Files::List(Folder()))
    {
        const std::vector<std::string> parts = Text::Split(text, '-');
        // A file that was being written as the game was killed has a longer name.
        const std::optional<int> failures = Text::ParseInt(parts.back());
        if (parts.size() == 3 && failures)
            names.push_back({Text::ParseInt(parts[0]).value_or(0), Text::ParseInt(parts[1]).value_or(0), *failures});
    }
    std::ranges::sort(names);
    return names;
}

FileName NextName(int rpcId)
{
    // That of the last one may yet have to be written.
    static int last = 0;
    const std::vector<FileName> names = FileName::All();
    last = std::max(last, names.empty() ? 0 : names.back().Number) + 1;
    return {.Number = last, .RpcId = rpcId};
}

/// Given up when the disk is full, so that what the player has just earned can still be noted.
std::string RoomPath()
{
    return FileName::Folder() + ".room";
}

void HoldRoom(const std::string& room)
{
    constexpr size_t Bytes = 64 << 10;
    try
    {
        if (!Files::Exists(room))
            Files::Write(room, std::string(Bytes, '-'));
    }
    catch (const std::system_error&)
    {
        // The player is told once there is something to save.
    }
}

void Store(const std::string& path, const std::string& call, const std::string& room)
{
    try
    {
        Files::Write(path, call);
    }
    catch (const std::system_error&)
    {
        Files::Remove(room);
        Files::Write(path, call);
    }
}

void Drop(const FileName& name)
{
    LogSink::Guard([&] { Files::Remove(name.Path()); });
}

/// Preferences from before each call had a file of its own hold them all in one list.
void TakeOverFormerList()
{
    constexpr const char* ListKey = "Quenlore.KeptCalls";
    if (!Preferences::Has(ListKey))
        return;
    try
    {
        const Json list = Json::Parse(Preferences::GetString(ListKey));
        for (const KeptCall& call : Records::FromJson<std::vector<KeptCall>>(list["Calls"]))
            Files::Write(NextName(call.RpcId).Path(), Records::ToText(call));
    }
    catch (const JsonError& error)
    {
        Log::Error(std::string("The kept calls cannot be read: ") + error.what());
    }
    catch (const std::system_error& error)
    {
        // The next game finds the list again.
        return Log::Error(error.what());
    }
    Preferences::Remove(ListKey);
    Preferences::Remove("Quenlore.KeptCallCount");
    Preferences::Save();
}

/// Whatever this device has lost, and whichever other one the player has: no two calls share an id. So it is neither
/// counted nor drawn from a seed.
int DrawId()
{
    uint64_t drawn = 0;
    SecureRandom::Fill({reinterpret_cast<char*>(&drawn), sizeof drawn});
    return FirstKeptRpcId + static_cast<int>(drawn % (std::numeric_limits<int>::max() - FirstKeptRpcId));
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
        return thing;
    }
    catch (const JsonError&)
    {
        return std::string(api); // The server will refuse it.
    }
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

std::optional<std::string> RefusalIn(std::string_view reply)
{
    try
    {
        const Json json = Json::Parse(reply);
        return json.IsObject() ? std::optional(Records::FromJson<std::string>(json["error"])) : std::nullopt;
    }
    catch (const JsonError&)
    {
        return std::nullopt;
    }
}

Addition Add(std::string userId, std::string api, std::string data)
{
    const int id = DrawId();
    const auto store = [path = NextName(id).Path(), room = RoomPath(),
                        text = Records::ToText(KeptCall{std::move(userId), std::move(api), std::move(data), id})] {
        LogSink::Guard([&] { Store(path, text, room); });
    };
    return {id, RunInBackground(store)};
}

void SetFailureCount(int rpcId, int count)
{
    for (const FileName& name : FileName::All())
        if (name.RpcId == rpcId)
            std::rename(name.Path().c_str(), FileName{name.Number, rpcId, count}.Path().c_str());
}

void Remove(int rpcId)
{
    for (const FileName& name : FileName::All())
        if (name.RpcId == rpcId)
            Drop(name);
}

std::vector<KeptCall> Of(std::string_view userId)
{
    TakeOverFormerList();
    RunInBackground([room = RoomPath()] { HoldRoom(room); });
    std::vector<KeptCall> calls;
    for (const FileName& name : FileName::All())
    {
        const std::optional<std::string> text = Files::Read(name.Path());
        // Another game on this folder has just been answered, or the disk gives the file only to the next start.
        if (!text)
            continue;
        try
        {
            auto call = Records::FromText<KeptCall>(*text);
            call.FailureCount = name.FailureCount;
            if (call.UserId == userId)
                calls.push_back(std::move(call));
        }
        catch (const JsonError& error)
        {
            Log::Error(Format("{0} cannot be read: {1}", name.Path(), error.what()));
            Drop(name);
        }
    }
    return calls;
}
}
}

/*
 * Turns the custom data of the server's replies into plain records, whatever kind of event they
 * belong to. TextOf, IntegerOf and ItemsOf give an empty or zero value for a shape they cannot
 * use, and the larger readers are built from them. The three public functions therefore report no
 * failure: whether a reply holds data at all is for their callers to find out first.
 */
#include "Shared/Events/EventReplies.h"

#include "Engine/Base/Json.h"

#include <utility>

namespace Game
{
using Engine::Json;

// ReadRun does not use this description, so a new field has to be named in both.
DESCRIBE(GeneratedMissionInfoData, FIELD_AS(EventID, "eventId"), FIELD_AS(EventUUID, "eventUUID"),
         FIELD_AS(State, "state"), FIELD_AS(BikeType, "bikeType"), FIELD_AS(StuntCategory, "stuntCategory"),
         FIELD_AS(StuntCategory2, "stuntCategory2"), FIELD_AS(BikeTypes, "bikeTypes"), FIELD_AS(Nitro, "nitro"),
         FIELD_AS(Area, "area"), FIELD_AS(Cargo, "cargo"),
         FIELD_AS(DeliveryEventMechanismId, "deliveryEventMechanismId"));

// The replies differ in shape from kind to kind, and a text may come as a number. So they are read by hand, and
// leniently, where other records are read by their description.
namespace
{
std::string TextOf(const Json& value)
{
    if (value.IsNull())
        return {};
    return value.IsText() ? value.AsText() : value.ToText();
}

int IntegerOf(const Json& value)
{
    // The range is checked before the cast, so 3000000000 gives 0 and not a wrapped negative
    // number. A number sent as text gives 0 too.
    const bool fits = value.GetKind() == Json::Kind::Integer && std::in_range<int>(value.AsInteger());
    return fits ? static_cast<int>(value.AsInteger()) : 0;
}

std::span<const Json> ItemsOf(const Json& value)
{
    // The span points into the value, which has to outlive it.
    return value.IsList() ? value.Items() : std::span<const Json>();
}

// Nitro is set only by a true boolean; a 1 or a text leaves it off.
GeneratedMissionInfoData ReadRun(const Json& entry)
{
    GeneratedMissionInfoData run{.EventID = IntegerOf(entry["eventId"]),
                                 .EventUUID = TextOf(entry["eventUUID"]),
                                 .State = TextOf(entry["state"]),
                                 .BikeType = TextOf(entry["bikeType"]),
                                 .StuntCategory = TextOf(entry["stuntCategory"]),
                                 .StuntCategory2 = TextOf(entry["stuntCategory2"]),
                                 .Nitro = entry["nitro"].GetKind() == Json::Kind::Bool && entry["nitro"].AsBool(),
                                 .Area = TextOf(entry["area"]),
                                 .Cargo = TextOf(entry["cargo"]),
                                 .DeliveryEventMechanismId = IntegerOf(entry["deliveryEventMechanismId"])};
    for (const Json& type : ItemsOf(entry["bikeTypes"]))
        run.BikeTypes.push_back(TextOf(type));
    return run;
}

/// Takes over what `part` names.
void AddToReward(const Json& part, EventRewardData& reward)
{
    // An absent key leaves its field alone, so the parts of a list complete one another. A key
    // that comes twice is not added up: 100 and then 50 leaves 50.
    for (const auto& [key, field] : {std::pair{"moneyAmount", &reward.MoneyAmount},
                                     {"playerAmount", &reward.PlayerAmount},
                                     {"coopAmount", &reward.CoopAmount}})
        if (const Json* value = part.Find(key))
            *field = IntegerOf(*value);
    for (const auto& [key, field] : {std::pair{"moneyCode", &reward.MoneyCode}, {"rewardType", &reward.RewardType}})
        if (const Json* value = part.Find(key))
            *field = TextOf(*value);
}

/// A number for tournaments and mastery, an object for races, a list of objects for a mass delivery.
EventRewardData ReadReward(const Json& json)
{
    // The shapes need no branch, since a step that does not fit adds nothing. A bare 250 sets
    // MoneyAmount; a list with moneyAmount 300 in one part and playerAmount 200 in another gives
    // both.
    EventRewardData reward{.MoneyAmount = IntegerOf(json)};
    AddToReward(json, reward);
    for (const Json& part : ItemsOf(json))
        AddToReward(part, reward);
    return reward;
}
}

EventGeneratedData ReadGeneratedData(const Json& customData)
{
    EventGeneratedData runs;
    // The member names are not looked at: two runs under one and one under another give a list of
    // three. An empty list makes EventModel drop the run it knew.
    if (customData.IsObject())
        for (const Json& list : customData.Members())
            for (const Json& entry : ItemsOf(list))
                runs.push_back(ReadRun(entry));
    return runs;
}

EventStartInfoData ReadStartInfo(const Json& customData)
{
    EventStartInfoData start{
        .IsAnswered = true, .RoomId = TextOf(customData["roomId"]), .State = TextOf(customData["state"])};
    // An entry is either an object or the bare user id, which then has place 0.
    for (const Json& entry : ItemsOf(customData["queue"]))
        start.Queue.push_back({TextOf(entry.IsObject() ? entry["userId"] : entry), IntegerOf(entry["place"])});

    // A race on the track has a room of its own, perhaps on another server.
    if (const Json* matching = customData.Find("matching"))
    {
        const Json& server = (*matching)["server"];
        // This replaces the room read above, while the players below are added to the queue.
        start.RoomId = TextOf((*matching)["room"]["RoomInfo"]["RoomId"]);
        start.OrleansServerInfoData = {TextOf(server["orleansServerIP"]), TextOf(server["orleansServerPort"]),
                                       TextOf(server["orleansServerPortRealtime"])};
        for (const Json& player : ItemsOf((*matching)["players"]))
            start.Queue.push_back({TextOf(player["userId"]), IntegerOf(player["position"])});
    }
    return start;
}

EventResultData ReadResult(const Json& customData)
{
    EventResultData result{IntegerOf(customData["place"]), IntegerOf(customData["score"]),
                           ReadReward(customData["reward"])};
    // Filled by position: the order must match EventLeaderboardRow, as two swapped numbers or
    // texts would still compile.
    for (const Json& row : ItemsOf(customData["leaderboard"]))
        result.Leaderboard.push_back({IntegerOf(row["place"]), IntegerOf(row["score"]), ReadReward(row["reward"]),
                                      TextOf(row["userId"]), TextOf(row["userNick"]), IntegerOf(row["bikeId"])});
    return result;
}
}

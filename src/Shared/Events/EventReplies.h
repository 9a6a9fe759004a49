#pragma once

// What the server answers to the calls of the timed events. One record serves all five kinds; a field that a kind does
// not send keeps its default. The records are values and belong to whoever got them.

#include "Engine/Base/RecordDesc.h"

#include <optional>
#include <string>
#include <vector>

namespace Engine
{
class Json;
}

namespace Game
{
// The states of a run, as the server writes them.
inline constexpr std::string_view EventStateScheduled = "SCHEDULED";
inline constexpr std::string_view EventStateStarted = "STARTED";
inline constexpr std::string_view EventStateCompleted = "COMPLETED";
inline constexpr std::string_view EventStateCanceled = "CANCELED";

/// What the server has drawn for one run of an event.
struct GeneratedMissionInfoData
{
    RECORD(GeneratedMissionInfoData)

    bool IsOver() const { return State == EventStateCanceled || State == EventStateCompleted; }

    /// The `Id` of the row in `EventEntries`.
    int EventID = 0;
    std::string EventUUID;
    std::string State;

    /// Mastery and mass delivery: the type that earns a bonus.
    std::string BikeType;
    // Mastery: the categories that earn a bonus; the second may be empty.
    std::string StuntCategory;
    std::string StuntCategory2;

    // Races.
    std::vector<std::string> BikeTypes; ///< those admitted
    bool Nitro = false;

    // Mass delivery.
    std::string Area; ///< the zone of its points
    std::string Cargo;
    int DeliveryEventMechanismId = 0;
};
using IGeneratedMissionInfoData = GeneratedMissionInfoData;

/// All runs of one kind in this cycle.
using EventGeneratedData = std::vector<GeneratedMissionInfoData>;

struct EventStartInfoData
{
    struct Participant
    {
        std::string UserId;
        /// Races: on the grid, from 1.
        int Place = 0;
    };

    /// The room server of a race on the track. The ports are decimal texts.
    struct ServerInfo
    {
        std::string orleansServerIP;
        std::string orleansServerPort;
        std::string orleansServerPortRealtime;
    };

    /// The server has answered, and has not called the run off.
    bool IsConfirmed() const { return IsAnswered && State != EventStateCanceled; }

    /// False if the call failed or its reply was empty.
    bool IsAnswered = false;
    /// The server's text, if it refused: see `RefusalReason`.
    std::string ErrorMessage;
    std::string RoomId;
    std::string State;
    std::vector<Participant> Queue;
    ServerInfo OrleansServerInfoData;
};

/// Tournaments and mastery send only `MoneyAmount`: their currency stands in the game data.
struct EventRewardData
{
    int MoneyAmount = 0;
    std::string MoneyCode;
    /// Given for races only.
    std::string RewardType;
    // Mass delivery: the shares of `MoneyAmount` for the own score and for that of all.
    int PlayerAmount = 0;
    int CoopAmount = 0;
};

struct EventLeaderboardRow
{
    int Place = 0;
    /// In a race, the time.
    int Score = 0;
    EventRewardData Reward;
    std::string UserId;
    /// Given for tournaments and mastery. A stranger's word: show it plain.
    std::string UserNick;
    /// Given for tournaments only.
    int BikeID = 0;
};

struct EventResultData
{
    int Place = 0;
    int Score = 0;
    EventRewardData Reward;
    /// In the server's order.
    std::vector<EventLeaderboardRow> Leaderboard;
};

struct EventRewardsReply
{
    /// The server's text, if it refused.
    std::string ErrorMessage;
    /// None if the call failed, and while the run is not decided: ask again.
    std::optional<EventResultData> Result;
};

// Read from the custom data of a reply. A value of the wrong shape counts as absent.
EventGeneratedData ReadGeneratedData(const Engine::Json& customData);
EventStartInfoData ReadStartInfo(const Engine::Json& customData);
EventResultData ReadResult(const Engine::Json& customData);
}

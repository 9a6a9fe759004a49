#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Engine/Base/RecordDesc.h"

// The answers of the sign-in service. They stand here because the room client and the realm share them.
namespace Game
{
/// Where everything is.
struct AuthResponse
{
    RECORD(AuthResponse)

    bool IsValid() const;
    /// A text for the log: the key is masked.
    std::string ToString() const;

    static constexpr std::string_view KeyMask = "***";

    std::string ContentUrl;
    /// An absolute address with scheme, host and port.
    std::string MetaServerIP;
    std::string ServerKey;
    std::string ContentHash;
    bool CheckUpdate = false;
};

struct RealtimeConfigResponse
{
    RECORD(RealtimeConfigResponse)

    struct Region
    {
        RECORD(Region)

        /// The room server's host, without a scheme; also what is pinged.
        std::string OrleansServerIP;
        /// Takes room requests over HTTP.
        int32_t OrleansServerPort = 0;
        int32_t OrleansServerPortRealtime = 0;
        /// The room to join in this region.
        std::string OrleansServerRoomId;
    };

    bool IsValid() const { return Regions.Count() > 0; }

    Engine::OrderedMap<std::string, Region> Regions;
};

struct RealtimeRoomInfoConfig
{
    RECORD(RealtimeRoomInfoConfig)

    std::string RoomId;
    std::string RoomName;
    std::string LanguageCode;
    int32_t MaxPlayers = 0;
    int32_t PlayerInRoomCount = 0;
    std::string OrleansServerIP;
    int32_t OrleansServerPort = 0;
    int32_t OrleansServerPortRealtime = 0;
};

/// The rooms a player can choose from.
struct RealtimeRoomsConfigResponse
{
    RECORD(RealtimeRoomsConfigResponse)

    bool IsValid() const { return !RealmList.empty(); }

    std::vector<RealtimeRoomInfoConfig> RealmList;
};
}

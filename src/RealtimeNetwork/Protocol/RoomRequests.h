#pragma once

#include "Engine/Base/OrderedMap.h"
#include "RealtimeNetwork/Protocol/ControlMessages.h"

namespace Game
{
enum class RoomStatus : int32_t
{
    Close = 0,
    Open = 1,
};

enum class RoomType : int32_t
{
    City = 0,
    Race = 1,
};

struct RoomInfo
{
    RECORD(RoomInfo)

    /// What stands for a room while none is joined: closed, with the id of all zeros, made just now.
    static RoomInfo Default();

    std::string RoomId;
    int32_t UdpPort = 0;
    /// The world scene that the room plays in.
    std::string SceneName;
    std::string RoomName;
    std::string LanguageCode;
    Game::RoomStatus RoomStatus = Game::RoomStatus::Close;
    Game::RoomType RoomType = Game::RoomType::City;
    /// The zero of the room's clock.
    IsoTime CreateTime;
    int32_t MaxPlayers = 0;
    /// The length of the chat's history; servers spell it so.
    int32_t MaxCatMessage = 0;
};
}

// A request is sent as GET /grains/<the name of its type>?data=<its JSON>, and answered with its `Response`.
namespace Game::Realtime
{
constexpr std::string_view RequestPath = "/grains/";
constexpr std::string_view RequestParameter = "data";

/// Where a room server for development listens on this machine.
constexpr int LocalRealtimePort = 8033;
constexpr int LocalWWWPort = 8022;

constexpr int32_t StandardMaxPlayers = 20;
constexpr int32_t StandardMaxChatMessages = 100;

struct ConnectToRoomResponse
{
    RECORD(ConnectToRoomResponse)
    /// None is a refusal.
    std::optional<Game::RoomInfo> RoomInfo;
};

using CreateRoomResponse = ConnectToRoomResponse;

struct RoomListResponse
{
    RECORD(RoomListResponse)
    std::optional<std::vector<RoomInfo>> GameRooms;
};

struct PlayerInRoomResponse
{
    RECORD(PlayerInRoomResponse)
    std::vector<std::optional<PlayerInfo>> Players;
};

struct PlayerInRoomsCountResponse
{
    RECORD(PlayerInRoomsCountResponse)
    /// Keyed by room id.
    OrderedMap<std::string, int32_t> PlayerInRoomCount;
};

struct RoomObjectsResponse
{
    RECORD(RoomObjectsResponse)
    std::vector<CreateObject> CreatedObjects;
};

struct ConnectToRoom
{
    RECORD(ConnectToRoom)
    using Response = ConnectToRoomResponse;

    int64_t PlayerId = 0;
    std::string RoomId;
};

struct CreateRoom
{
    RECORD(CreateRoom)
    using Response = CreateRoomResponse;

    std::string SceneName;
    int32_t UdpPort = 0;
    std::string RoomName;
    std::string LanguageCode;
    Game::RoomStatus RoomStatus = Game::RoomStatus::Close;
    Game::RoomType RoomType = Game::RoomType::City;
    int32_t MaxPlayers = 0;
    int32_t MaxChatMessages = 0;
};

struct RoomList
{
    RECORD(RoomList)
    using Response = RoomListResponse;
};

struct RoomPlayerList
{
    RECORD(RoomPlayerList)
    using Response = PlayerInRoomResponse;

    std::string RoomId;
};

struct PlayerInRoomsCount
{
    RECORD(PlayerInRoomsCount)
    using Response = PlayerInRoomsCountResponse;
};

struct GetRoomObjects
{
    RECORD(GetRoomObjects)
    using Response = RoomObjectsResponse;

    std::string RoomId;
};

/// Its answer is not read.
struct SetPlayerInfo
{
    RECORD(SetPlayerInfo)
    Game::PlayerInfo PlayerInfo;
};

/// Servers know it; the game's own chat travels in the message stream.
struct SendChatMessage
{
    RECORD(SendChatMessage)

    std::string RoomId;
    std::string Nickname;
    std::string Message;
    ChatMessageType MessageType = ChatMessageType::Player;
};
}

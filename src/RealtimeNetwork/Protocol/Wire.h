#pragma once

#include "Engine/Base/Quaternion.h"
#include "Engine/Net/WebSocketCodec.h"
#include "Runtime/Game.h"

#include <bit>

// The numbers that all clients and the room server agree on. docs/rooms.md shows the bytes.
namespace Game::Realtime
{
static_assert(std::endian::native == std::endian::little, "Numbers go onto the wire as they lie in memory");

enum class MessageType : uint8_t
{
    Message = 0, ///< for a component of a player, or of an object that a player owns
    Id = 1,
    PlayerConnected = 2,
    PlayerDisconnected = 3,
    RoomMessage = 4, ///< for a component of the room
    CreateObject = 5,
    DestroyObject = 6,
    ObjectList = 7,
};

enum class Protocol : uint8_t
{
    Tcp = 6,
    Udp = 17,
};

/// A message begins with its whole length as an int64, and its type.
constexpr size_t MessageTypeOffset = sizeof(int64_t);
constexpr size_t HeaderSize = MessageTypeOffset + sizeof(MessageType);
constexpr size_t MaxMessageSize = 16384;
/// The largest buffer that a component can have.
constexpr int MaxComponentMessageSize = 2048;

/// The frames of the message stream, which are alike in both directions: unlike a standard WebSocket server, a room
/// server masks too.
constexpr FrameFormat StreamFrames{
    .IsMasked = true, .HasConnectionId = true, .IsBinaryOnly = true, .MaxMessageSize = MaxMessageSize};
constexpr FrameFormat ReceivedDatagrams{
    .HasConnectionId = true, .IsBinaryOnly = true, .MaxMessageSize = MaxMessageSize};

constexpr int32_t PlayerRootObjectType = 0;
constexpr int32_t RoomRootObjectType = 1;
constexpr int32_t CarObjectType = 2;
/// The most that one player can own.
constexpr int MaxOwnedObjects = 30;

/// The ids of a player's components. The objects that the player owns share the range, and lie above `Last`.
enum class PlayerComponentId : int64_t
{
    Position = 1,
    BikePhysics,
    Stunt,
    Customization,
    Emoticon,
    ActiveState,
    NitroActivity,
    NitroCustomization,
    Cargo,
    Gender,
    EventParams,
    EventRegister,
    EventUnregister,
    EventScores,
    EventReadyToStart,
    Last = EventReadyToStart,
};

enum class CarComponentId : int64_t
{
    Params = 1,
    Position,
    Waypoints,
};

enum class RoomComponentId : int64_t
{
    Chat = 1,
};
constexpr int64_t RoomRootId = 0;

/// A received message that is cut short or makes no sense. It is dropped; the connection goes on.
class MessageError : public std::runtime_error
{
public:
    using runtime_error::runtime_error;
};

/// A value whose bytes in memory are its bytes in a message.
template <class T>
concept PlainValue =
    std::is_arithmetic_v<T> || std::is_enum_v<T> || std::same_as<T, Vector3> || std::same_as<T, Quaternion>;

/// A record that lists its fields in the order they are written; see Payloads.h.
template <class T>
concept Payload = requires(T& payload) { T::Fields(payload); };
}

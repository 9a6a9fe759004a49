#pragma once

#include "LocalRealm/Rooms/Allowance.h"
#include "RealtimeNetwork/Protocol/RoomRequests.h"

#include <deque>

namespace Game
{
class NetworkBinaryReader;
}

namespace LocalRealm
{
/// A line a second, and ten at once.
constexpr Allowance ChatAllowance{1, 10};

/// A player in a room, or about to join one.
class RoomMember
{
public:
    virtual ~RoomMember() = default;

    /// Takes whole frames, which are made once for all who get them.
    virtual void Deliver(std::string_view frames) = 0;
    /// Somebody has joined, who knows the players and their objects but nothing of their components.
    virtual void OnNewcomer() {}

    Game::PlayerInfo Info;
    std::vector<Game::Realtime::CreateObject> Objects;
    Allowance ChatLines = ChatAllowance;
    /// The run of the timed event that the member says to be in; empty outside of one.
    std::string EventUuid;
    /// Where the member says to be; none for one who is not on the street.
    std::optional<Engine::Vector3> Position;
};

/// What players of that language call a scene: "Harbour Circuit" for "Worlds/HarbourCircuit".
std::string PlaceOf(std::string_view scene, std::string_view languageCode);

/// The rules of one room: who hears what, and what is kept for newcomers. It knows no socket and no thread.
class Room
{
public:
    explicit Room(Game::RoomInfo info) : _info(std::move(info)) {}

    const Game::RoomInfo& Info() const { return _info; }
    const std::vector<RoomMember*>& Members() const { return _members; }
    bool HasPlace() const;

    /// The member must leave before it ends.
    void Join(RoomMember& newcomer);
    void Leave(RoomMember& member);

    /// Passes a member's message on. Whatever is malformed, or is not this member's to say, throws
    /// `Game::Realtime::MessageError` or `Engine::JsonError`, and nobody hears of it.
    void Receive(RoomMember& sender, std::string_view bytes);
    /// Sends it to all members, and adds it to the history.
    void Say(Game::ChatMessage line);

    /// A message as it goes to a client. Valid until the thread's next call.
    static std::string_view Framed(std::string_view message);

    /// Shared by all who chat by request instead of over a link.
    Allowance RequestedChatLines = ChatAllowance;

private:
    void RelayComponent(RoomMember& sender, Game::NetworkBinaryReader& reader);
    static void Note(RoomMember& sender, int64_t component, Game::NetworkBinaryReader& reader);
    void RelayChat(RoomMember& sender, Game::NetworkBinaryReader& reader);
    void CreateObject(RoomMember& sender, const Game::Realtime::CreateObject& record);
    void DestroyObject(RoomMember& sender, const Game::Realtime::DestroyObject& record);
    void RelayObjectList(RoomMember& sender, const std::vector<Game::Realtime::CreateObject>& records);
    void Broadcast(std::string_view message, const RoomMember* except = nullptr) const;
    std::string HistoryMessage() const;

    Game::RoomInfo _info;
    std::vector<RoomMember*> _members;
    /// The JSON of each line, the oldest first.
    std::deque<std::string> _chat;
};
}

/*
 * Runs one room: who is in it, what they own and say, and who hears of it. Receive picks a method
 * by the type of a member's message; that method checks whether the sender may send it, and throws
 * a MessageError through Require if not. What passes is noted in the room's state or the member's
 * where needed, and goes out through Broadcast. Join and Leave keep the list of members, and Say
 * keeps the latest chat lines, from which HistoryMessage makes the chat that a newcomer gets
 * first.
 */
#include "LocalRealm/Rooms/Room.h"

#include "Engine/Base/Text.h"
#include "RealtimeNetwork/Protocol/NetworkBinaryReader.h"
#include "RealtimeNetwork/Protocol/Payloads.h"

namespace LocalRealm
{
using namespace Game;
using Realtime::ControlMessage;
using Realtime::MessageType;

namespace
{
constexpr int64_t ChatId = static_cast<int64_t>(Realtime::RoomComponentId::Chat);
constexpr int64_t LastComponentId = static_cast<int64_t>(Realtime::PlayerComponentId::Last);

// Throws if the rule is broken, so the lines after a call can rely on it. The text says what
// should hold, not what went wrong.
void Require(bool holds, const char* rule)
{
    if (!holds)
        throw Realtime::MessageError(rule);
}

constexpr std::string_view Korean = "ko-KR";

/// In the language of the room. It names the place, as the room's own name is a short code.
std::string Greeting(const RoomInfo& room)
{
    const std::string place = PlaceOf(room.SceneName, room.LanguageCode);
    return room.LanguageCode == Korean ? place + "에 오신 것을 환영합니다" : "Welcome to " + place;
}

bool Owns(const RoomMember& member, int64_t objectId)
{
    return std::ranges::count(member.Objects, objectId, &Realtime::CreateObject::ObjectId) > 0;
}

void RequireOwnCar(const RoomMember& sender, const Realtime::CreateObject& record)
{
    Require(record.OwnerId == sender.Info.RealtimeId, "An object is made by its owner");
    Require(record.ObjectType == Realtime::CarObjectType, "Only cars can be made");
    // RelayComponent tells components from objects by the number alone, so the two ranges must not
    // overlap.
    Require(record.ObjectId > LastComponentId, "The id of an object lies above those of the components");
}

/// False if the member has it already, or has no room for it.
bool Keep(RoomMember& owner, const Realtime::CreateObject& record)
{
    if (Owns(owner, record.ObjectId) || owner.Objects.size() >= Realtime::MaxOwnedObjects)
        return false;
    owner.Objects.push_back(record);
    return true;
}

std::string ChatBatch(std::span<const std::string> lines)
{
    // Each line is JSON already, so they are only joined: a and b become [a,b]. Serialising them
    // again would turn them into quoted strings.
    return Realtime::TextMessage(MessageType::RoomMessage, "[" + Text::Join(lines, ",") + "]",
                                 {ChatId, Realtime::RoomRootId});
}
}

std::string PlaceOf(std::string_view scene, std::string_view languageCode)
{
    // Without a slash, npos + 1 wraps round to 0 and the whole name is kept.
    const std::string_view world = scene.substr(scene.find_last_of('/') + 1);
    if (languageCode == Korean && world == "HarbourCircuit")
        return "항구 서킷";
    std::string place;
    for (const char letter : world)
    {
        // Each capital after the first letter begins a word: "OldTown" becomes "Old Town", and
        // "ABC" would become "A B C".
        if (!place.empty() && letter >= 'A' && letter <= 'Z')
            place += ' ';
        place += letter;
    }
    return place;
}

std::string_view Room::Framed(std::string_view message)
{
    // The view that is returned points into this buffer, which the next call on the same thread
    // overwrites. Deliver a frame before making another, and do not keep the view.
    thread_local std::string frame;
    frame.clear();
    AppendFrame(frame, Realtime::StreamFrames, Opcode::Binary, message);
    return frame;
}

bool Room::HasPlace() const
{
    return _info.RoomStatus == RoomStatus::Open && std::ssize(_members) < _info.MaxPlayers;
}

void Room::Join(RoomMember& newcomer)
{
    // Added before the broadcast, so the newcomer also gets the notice about himself, ahead of
    // those about the others.
    _members.push_back(&newcomer);
    Broadcast(ControlMessage(MessageType::PlayerConnected, Realtime::PlayerConnected{newcomer.Info}));
    newcomer.Deliver(Framed(HistoryMessage()));

    // Over the stream, so that the newcomer has each player before that player's first message.
    for (RoomMember* member : _members)
    {
        if (member == &newcomer)
            continue;
        newcomer.Deliver(Framed(ControlMessage(MessageType::PlayerConnected, Realtime::PlayerConnected{member->Info})));
        if (!member->Objects.empty())
            newcomer.Deliver(Framed(ControlMessage(MessageType::ObjectList, member->Objects)));
        // Comes after the member and his objects were announced, so that whatever he sends in
        // response refers to things the newcomer knows.
        member->OnNewcomer();
    }
}

void Room::Leave(RoomMember& member)
{
    // The room holds bare pointers, so a member must leave before it is destroyed. Removing it
    // first also keeps the notice from going to the one who left.
    std::erase(_members, &member);
    Broadcast(ControlMessage(MessageType::PlayerDisconnected, Realtime::PlayerDisconnected{member.Info}));
}

void Room::Receive(RoomMember& sender, std::string_view bytes)
{
    NetworkBinaryReader reader(bytes);
    switch (reader.GetMessageType())
    {
    case MessageType::Message: return RelayComponent(sender, reader);
    case MessageType::RoomMessage: return RelayChat(sender, reader);
    case MessageType::CreateObject:
        return CreateObject(sender, Realtime::FromJson<Realtime::CreateObject>(reader.ReadString()));
    case MessageType::DestroyObject:
        return DestroyObject(sender, Realtime::FromJson<Realtime::DestroyObject>(reader.ReadString()));
    case MessageType::ObjectList:
        return RelayObjectList(sender, Realtime::FromJson<std::vector<Realtime::CreateObject>>(reader.ReadString()));
    // Types such as PlayerConnected go only from the server to its clients, so one that comes from
    // a member is an error.
    default: throw Realtime::MessageError("Only the server says who is here");
    }
}

void Room::RelayComponent(RoomMember& sender, NetworkBinaryReader& reader)
{
    Require(reader.Message().size() <= Realtime::MaxComponentMessageSize, "No component has so much to say");
    // The reads follow the layout of the message: the sender's id, then the component's, then the
    // payload that is left for Note.
    Require(reader.Read<int64_t>() == sender.Info.RealtimeId, "A player speaks for no other");
    const int64_t child = reader.Read<int64_t>();
    // Ids from 1 to LastComponentId are components that every player has; a higher one must be an
    // object the sender has made. 0 and negative ids are neither.
    Require((child > 0 && child <= LastComponentId) || Owns(sender, child), "The player has no such component");
    Note(sender, child, reader);
    Broadcast(reader.Message(), &sender);
}

// Picks out what the server itself has to know of a player, his event and his position. Other
// components are relayed without a look at their payload.
void Room::Note(RoomMember& sender, int64_t component, NetworkBinaryReader& reader)
{
    switch (static_cast<Realtime::PlayerComponentId>(component))
    {
    // Those of events are repeated for newcomers, and then may be empty or name an earlier event.
    case Realtime::PlayerComponentId::EventRegister:
        // An empty id leaves the event as it was; only EventUnregister clears it.
        if (const std::string event = reader.Read<Realtime::EventRegisterPayload>().EventId; !event.empty())
            sender.EventUuid = event;
        break;
    case Realtime::PlayerComponentId::EventUnregister:
        // A repeated message about event A must not take a player out of event B, which he has
        // joined since.
        if (reader.Read<Realtime::EventUnregisterPayload>().EventId == sender.EventUuid)
            sender.EventUuid.clear();
        break;
    case Realtime::PlayerComponentId::Position:
        sender.Position = reader.Read<Realtime::PositionPayload>().Position;
        break;
    case Realtime::PlayerComponentId::ActiveState:
        // Outside the city the last position no longer tells where the player is, so there is none
        // until the next Position message.
        if (reader.Read<Realtime::ActiveStatePayload>().State != UserActiveState::InCity)
            sender.Position.reset();
        break;
    default: break;
    }
}

void Room::RelayChat(RoomMember& sender, NetworkBinaryReader& reader)
{
    Require(reader.Read<int64_t>() == Realtime::RoomRootId, "A room has one root");
    Require(reader.Read<int64_t>() == ChatId, "A room has only its chat");
    const auto lines = Realtime::FromJson<std::vector<ChatMessage>>(reader.ReadString());
    Require(lines.size() == 1 && !lines[0].Message.empty(), "A player says one line at a time");
    // Tested last, so that only a well-formed line draws on the allowance.
    Require(sender.ChatLines.Spend(), "The player talks too fast");
    // Who said it and when is the server's to tell.
    Say({.PlayerId = sender.Info.RealtimeId, .Nickname = lines[0].Nickname, .Message = lines[0].Message});
}

void Room::Say(ChatMessage line)
{
    line.Date = IsoTime::Now();
    line.Limit();
    // Made once, after the date and the limits are set, so the history and the broadcast hold the
    // same text.
    const std::string json = Realtime::ToJson(line);
    _chat.push_back(json);
    // Each call adds one line, so dropping one is enough: with a maximum of 50, the 51st pushes
    // out the first.
    if (std::ssize(_chat) > _info.MaxCatMessage)
        _chat.pop_front();
    Broadcast(ChatBatch({&json, 1}));
}

/// Never empty: a client takes the first lines it gets for the history, and would not announce a real one.
std::string Room::HistoryMessage() const
{
    // Bytes set aside for what surrounds the lines in the message.
    constexpr size_t Envelope = 64;
    std::vector<std::string> lines{Realtime::ToJson(
        ChatMessage{.Message = Greeting(_info), .Date = IsoTime::Now(), .MessageType = ChatMessageType::Server})};
    size_t size = Envelope + lines[0].size();
    // Goes from the newest line back, so that the oldest are left out when the message is full.
    // With the chat a, b, c the list becomes greeting, c, b, a, and turned round it is a, b, c,
    // greeting.
    for (auto line = _chat.rbegin(); line != _chat.rend(); ++line)
    {
        // One more for the comma that joins it to the others.
        size += line->size() + 1;
        if (size > Realtime::MaxMessageSize)
            break;
        lines.push_back(*line);
    }
    std::ranges::reverse(lines);
    return ChatBatch(lines);
}

void Room::CreateObject(RoomMember& sender, const Realtime::CreateObject& record)
{
    RequireOwnCar(sender, record);
    // Keep records the object as it tests it. A second message with the same id therefore ends
    // here, before anyone hears of it.
    Require(Keep(sender, record), "The player has that object, or all it may have");
    Broadcast(ControlMessage(MessageType::CreateObject, record));
}

void Room::DestroyObject(RoomMember& sender, const Realtime::DestroyObject& record)
{
    Require(record.OwnerId == sender.Info.RealtimeId, "An object is destroyed by its owner");
    // The owner was found to be the sender, so only the sender's own list has to be searched.
    std::erase_if(sender.Objects, [&](const auto& object) { return object.ObjectId == record.ObjectId; });
    // Goes to the sender too, as the notice of a new object does; relayed components and lists
    // leave him out.
    Broadcast(ControlMessage(MessageType::DestroyObject, record));
}

void Room::RelayObjectList(RoomMember& sender, const std::vector<Realtime::CreateObject>& records)
{
    Require(records.size() <= Realtime::MaxOwnedObjects, "No player has so many objects");
    // One foreign or malformed record rejects the whole message, although none of them is stored.
    for (const Realtime::CreateObject& record : records)
        RequireOwnCar(sender, record);
    // What goes on is the list as the room has it: the sender's may still name an object whose removal it has asked
    // for.
    Broadcast(ControlMessage(MessageType::ObjectList, sender.Objects), &sender);
}

void Room::Broadcast(std::string_view message, const RoomMember* except) const
{
    // Framed once for all members. The loop reads the shared buffer, so nothing in it may call
    // Framed on this thread.
    const std::string_view frame = Framed(message);
    for (RoomMember* member : _members)
        if (member != except)
            member->Deliver(frame);
}
}

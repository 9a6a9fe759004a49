/*
 * Runs the realm's rooms on one network thread with two HTTP servers, one for the lasting message
 * stream and one for JSON requests. A client opens its stream and is told its id, names itself by
 * a request that carries this id, then asks by another to be put into a room; from then on its
 * stream messages go to that room, which relays them. Public calls enter the thread through
 * `Invoke`, while handlers and timers already run there, so rooms, peers and riders need no lock.
 * One timer refills allowances and clears deserted rooms, others send heartbeats and move the
 * scripted riders.
 */
#include "LocalRealm/Rooms/RoomServer.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Net/Digest.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Net/SecureRandom.h"
#include "Engine/Net/WebSocket.h"
#include "Runtime/Extensions/TimeExtensions.h"

namespace LocalRealm
{
using namespace Game;
using Realtime::MessageType;

namespace
{
constexpr size_t MaxPeers = 5000;
// On top of the standing rooms. Tracks count towards it too.
constexpr size_t MaxRoomsOnRequest = 64;
// Counted in ticks and compared with "greater than": 240 ticks of 0.25 make exactly 60, so the
// room goes at the 241st.
constexpr double EmptyRoomSeconds = 60;
/// In characters, for every name and id that a request brings.
constexpr int LongestText = 64;

// Several times what a player with all cars sends, and at once all that it repeats for a room full of newcomers.
constexpr double MessagesPerSecond = 1000;
constexpr double MessagesAtOnce = 5000;
/// A long message counts as one for each so many bytes.
constexpr size_t BytesPerMessage = 2048;

// Both the timer's period and the time that each tick accounts for, so the two must stay equal. At
// 1000 messages a second, a tick gives back 250.
constexpr double TickSeconds = 0.25;

// As in the game data's "realmLanguages".
constexpr RoomLanguage English{"en-US", "EN"};
constexpr RoomLanguage Korean{"ko-KR", "KO"};

/// Who speaks another language rides with the English.
const RoomLanguage& LanguageOf(std::string_view code)
{
    // "ko-kr" is Korean as well, while an unknown code such as "fr-FR" falls to English. Rooms
    // made on request may carry any code, so this must find an answer for each.
    return Text::EqualsIgnoreCase(code, Korean.Code) ? Korean : English;
}

std::string Limited(std::string_view text)
{
    // Longer text is shortened, not refused, so the request still succeeds.
    return std::string(Text::Cut(text, LongestText));
}

/// A racer who loses the server asks for the same room after its restart.
std::string TrackId(const std::string& name)
{
    constexpr size_t LastDigits = 12;
    // The last group of a UUID has twelve hex digits, which are the first six bytes of the hash.
    // The group "9000" keeps tracks apart from the standing rooms, which have "8000" there.
    return "00000000-0000-4000-9000-" + Encoding::ToHex(Digest::Sha256(name)).substr(0, LastDigits);
}

template <class Response>
void Reply(const HttpExchange& exchange, const Response& response)
{
    // The status is 200 even where a request was turned down; the response then says so by what it
    // leaves empty.
    exchange.Reply(200, Records::ToText(response));
}
}

// A connected client. `_peers` owns it, and its room holds only a plain pointer to it, so it must
// leave the room before it is destroyed.
class RoomServer::Peer final : public RoomMember
{
public:
    // The bytes are framed already, so they go straight to the connection and past the socket's
    // own framing.
    void Deliver(std::string_view frames) override { Socket->Connection().Send(frames); }

    std::shared_ptr<WebSocket> Socket;
    // Set once and kept until the link closes. It stays valid because `_rooms` is a list, whose
    // elements do not move, and because `Tick` removes no room that has a player.
    Room* Joined = nullptr;
    // Lets `SetPlayerInfo` succeed once only.
    bool IsNamed = false;
    Allowance Messages{MessagesPerSecond, MessagesAtOnce};
};

RoomServer::RoomServer(const RoomOptions& options, std::optional<uint64_t> seed, std::function<int64_t()> clock)
    : _options(options), _seededIds(seed), _clock(std::move(clock))
{
    try
    {
        // Start runs on the server's thread, as all later work does, and what it throws, such as
        // for a taken port, comes out here.
        _thread.Invoke([this] { Start(); });
    }
    catch (...)
    {
        // No destructor runs for an object whose constructor throws, so the thread is stopped
        // here, before the members that its handlers use are destroyed.
        _thread.Stop();
        throw;
    }
}

RoomServer::~RoomServer()
{
    // `_thread` is declared before the rooms, peers and riders, and so is destroyed after them.
    // Without this stop, its timers could still reach them while they go.
    _thread.Stop();
}

void RoomServer::Start()
{
    _stream = std::make_unique<HttpServer>(_thread, Endpoint{.Port = _options.RealtimePort});
    _requests = std::make_unique<HttpServer>(_thread, Endpoint{.Port = _options.WWWPort});
    // Must come before the first room, since `AddRoom` writes this port into each room's info.
    _udp = UdpSocket::Bind(_thread, {}, nullptr);

    _stream->Route("/", [this](const HttpExchange& exchange) { Accept(exchange); });
    Route<Realtime::SetPlayerInfo>();
    Route<Realtime::ConnectToRoom>();
    Route<Realtime::CreateRoom>();
    Route<Realtime::RoomList>();
    Route<Realtime::RoomPlayerList>();
    Route<Realtime::PlayerInRoomsCount>();
    Route<Realtime::GetRoomObjects>();
    Route<Realtime::SendChatMessage>();

    // A negative option gives no riders at all, as the loops below then do nothing.
    const int riderCount = std::min(_options.Riders, RoomOptions::MaxRiders);
    if (riderCount > 0)
        _rounds = Round::OfWorld(_options.World);
    // The smaller half is rounded up: 19 riders make rooms of 19 and 10 in each language, 58 in
    // all. Without riders the same four rooms open empty.
    for (const RoomLanguage& language : {English, Korean})
        for (const int count : {riderCount, (riderCount + 1) / 2})
        {
            Room& room = AddStandingRoom(language);
            // Runs on across the rooms, so no two riders get the same number: with 19 riders the
            // rooms begin at 0, 19, 29 and 48.
            const int firstName = static_cast<int>(_riders.size());
            for (int index = 0; index < count; ++index)
                room.Join(_riders.emplace_back(room, _rounds, index, count, firstName + index));
        }

    const auto repeat = [this](double seconds, auto work) {
        _thread.Every(seconds, [work] {
            work();
            return true;
        });
    };
    repeat(TickSeconds, [this] { Tick(TickSeconds); });
    repeat(_options.HeartbeatSeconds, [this] { SendHeartbeat(); });
    // The riders of a track are made from those of the city, so without city riders there can be
    // none on a track either, and the timer is not needed.
    if (!_riders.empty())
        repeat(ScriptedRider::StepSeconds, [this] {
            for (ScriptedRider& rider : _riders)
                rider.Step(Now());
            for (RoomSlot& slot : _rooms)
                for (ScriptedRider& rider : slot.Riders)
                    rider.Step(Now());
        });
}

void RoomServer::Accept(const HttpExchange& exchange)
{
    // Checked before the handshake, so the client gets a plain HTTP answer instead of a stream
    // that closes at once.
    if (_peers.size() >= MaxPeers)
        return exchange.Reply(503, "The server is full", "text/plain");
    const std::shared_ptr<WebSocket> socket =
        WebSocket::Accept(exchange, {.Sent = Realtime::StreamFrames,
                                     .Received = Realtime::StreamFrames,
                                     .Tcp = {.ReceiveTimeoutSeconds = _options.SilenceSeconds}});
    // No peer has been made yet, so there is nothing to undo.
    if (!socket)
        return;

    const int64_t id = NewId();
    // The peer lives on the heap and keeps its address while the map grows, which the message
    // handler's reference relies on.
    Peer& peer = *(_peers[id] = std::make_unique<Peer>());
    peer.Info.RealtimeId = id;
    peer.Socket = socket;
    // Closing goes by id, as `Drop` has to find the map's entry in order to take it out.
    socket->SetHandlers(
        {.OnMessage = [this, &peer](const FrameReader::Message& frame) { Receive(peer, frame.Payload); },
         .OnClosed = [this, id](const std::string&) { Drop(id); }});
    // The client needs this id for its requests: `FindCaller` looks it up when the client names
    // itself or asks for a room.
    peer.Deliver(Room::Framed(Realtime::ControlMessage(MessageType::Id, Realtime::Id{id})));
}

/// It fits the four bytes that lead a frame, and lies above the ids of the scripted riders.
int64_t RoomServer::NewId()
{
    int32_t id = 0;
    // The starting 0 fails the test, so at least one id is drawn. Random bytes give a negative
    // number about half the time, which the same comparison rejects; the smallest id possible is
    // 20.
    while (id <= RoomOptions::MaxRiders || _peers.contains(id))
        if (_seededIds)
            id = _seededIds->Range(0, INT32_MAX);
        else
            SecureRandom::Fill({reinterpret_cast<char*>(&id), sizeof id});
    return id;
}

// Each message costs one, and one more for every full 2048 bytes: 100 bytes cost 1, 2048 cost 2
// and 5000 cost 3.
void RoomServer::Receive(Peer& peer, std::string_view bytes)
{
    // Cut off rather than thinned out: after its reconnect everybody agrees on this player again.
    if (!peer.Messages.Spend(1 + bytes.size() / BytesPerMessage))
        return peer.Socket->Close();
    // What comes before the player has a room is dropped, though it has been paid for above.
    if (!peer.Joined)
        return;
    try
    {
        peer.Joined->Receive(peer, bytes);
    }
    // What nobody can read is passed on to nobody.
    catch (const Realtime::MessageError&)
    {
        // Only this message is lost; the link stays open.
        return;
    }
    catch (const JsonError&)
    {
        return;
    }
}

void RoomServer::Drop(int64_t id)
{
    // Taken out of the map first, but kept alive to the end of the function, so that the room can
    // still use the member while it leaves. The id must be in the map, so this may run only once
    // for each peer.
    const std::unique_ptr<Peer> peer = std::move(_peers.extract(id).mapped());
    if (peer->Joined)
        peer->Joined->Leave(*peer);
}

void RoomServer::Tick(double seconds)
{
    for (const auto& [id, peer] : _peers)
    {
        peer->Messages.Refill(seconds);
        peer->ChatLines.Refill(seconds);
    }
    for (RoomSlot& slot : _rooms)
    {
        // Track riders are members too, so only members beyond them are players: five members with
        // five riders is an empty track, a sixth is a player. City riders are not in `slot.Riders`
        // and count as players here, which does not matter, as standing rooms are never removed.
        const bool hasPlayers = slot.Place.Members().size() > slot.Riders.size();
        slot.EmptySeconds = hasPlayers ? 0 : slot.EmptySeconds + seconds;
        slot.Place.RequestedChatLines.Refill(seconds);
    }
    // The track's riders go with the slot. `OpenTrack` can make the track anew later, under the
    // same id.
    _rooms.remove_if([](const RoomSlot& slot) { return slot.IsOnRequest && slot.EmptySeconds > EmptyRoomSeconds; });
}

/// The protocol has no ping, but an empty list of objects changes nothing.
void RoomServer::SendHeartbeat()
{
    // Framed once for all. The view lasts only until the next call of `Framed`, so the loop must
    // not frame anything else.
    const std::string_view frame = Room::Framed(Realtime::TextMessage(MessageType::ObjectList, "[]"));
    for (const auto& [id, peer] : _peers)
        peer->Deliver(frame);
}

int64_t RoomServer::Now() const
{
    // `Play` and `Step` both get their time from here, so a rider's part and its progress follow
    // the same clock.
    return _clock ? _clock() : ToTimestamp(UtcNow());
}

Room* RoomServer::FindRoom(std::string_view id)
{
    // The pointer is good until `Tick` removes the room, so it should not be kept for a room that
    // may stand empty.
    for (RoomSlot& slot : _rooms)
        if (slot.Place.Info().RoomId == id)
            return &slot.Place;
    return nullptr;
}

Room& RoomServer::AddRoom(RoomInfo info, bool isOnRequest)
{
    // Callers leave these two fields out. The slot goes to the end of the list, where `OpenTrack`
    // picks it up again.
    info.UdpPort = _udp->Port();
    info.CreateTime = IsoTime::Now();
    return _rooms.emplace_back(RoomSlot{Room(std::move(info)), isOnRequest}).Place;
}

Room& RoomServer::AddStandingRoom(const RoomLanguage& language)
{
    const auto earlier = std::ranges::count_if(_rooms, [&](const RoomSlot& slot) {
        return !slot.IsOnRequest && slot.Place.Info().LanguageCode == language.Code;
    });
    // The id counts the rooms of all languages, the name only those of its own. After the four
    // rooms of the start, the next English one ends in 000000000005 and is called EN3.
    return AddRoom({.RoomId = Format("00000000-0000-4000-8000-{0:D12}", ++_standingRoomCount),
                    .SceneName = "Worlds/" + _options.World,
                    .RoomName = Format("{0}{1}", language.Prefix, earlier + 1),
                    .LanguageCode = language.Code,
                    .RoomStatus = RoomStatus::Open,
                    .MaxPlayers = Realtime::StandardMaxPlayers,
                    .MaxCatMessage = Realtime::StandardMaxChatMessages},
                   false);
}

Room& RoomServer::RoomOnOffer(const RoomLanguage& language)
{
    for (RoomSlot& slot : _rooms)
        if (!slot.IsOnRequest && slot.Place.Info().LanguageCode == language.Code && slot.Place.HasPlace())
            return slot.Place;
    // So there is always a room to return, and merely asking for one can add to the list.
    return AddStandingRoom(language);
}

RealtimeConfigResponse RoomServer::Regions(const std::string& languageCode)
{
    RealtimeConfigResponse answer;
    // The answer is filled in on the server's thread and returned once that is done. The first
    // port is the one for requests, the second the one for the stream.
    _thread.Invoke([&] {
        answer.Regions.Set("local", {.OrleansServerIP = Endpoint::Loopback,
                                     .OrleansServerPort = WWWPort(),
                                     .OrleansServerPortRealtime = RealtimePort(),
                                     .OrleansServerRoomId = RoomOnOffer(LanguageOf(languageCode)).Info().RoomId});
    });
    return answer;
}

RealtimeRoomsConfigResponse RoomServer::RoomChoice()
{
    RealtimeRoomsConfigResponse answer;
    _thread.Invoke([&] {
        // Takes in city rooms made on request and rooms that are full, but no tracks, which are of
        // type `Race`.
        for (const RoomSlot& slot : _rooms)
            if (const RoomInfo& room = slot.Place.Info();
                room.RoomStatus == RoomStatus::Open && room.RoomType == RoomType::City)
                answer.RealmList.push_back({.RoomId = room.RoomId,
                                            .RoomName = room.RoomName,
                                            .LanguageCode = room.LanguageCode,
                                            .MaxPlayers = room.MaxPlayers,
                                            .PlayerInRoomCount = static_cast<int32_t>(slot.Place.Members().size()),
                                            .OrleansServerIP = Endpoint::Loopback,
                                            .OrleansServerPort = WWWPort(),
                                            .OrleansServerPortRealtime = RealtimePort()});
    });
    return answer;
}

std::vector<Venue> RoomServer::VenuesOf(const std::string& userId)
{
    std::vector<Venue> venues;
    _thread.Invoke([&] {
        // One user may have several links and so several venues. Peers without a room are skipped,
        // since `VenueOf` needs `Joined`.
        for (const auto& [id, peer] : _peers)
            if (peer->Joined && peer->Info.NakamaId == userId)
                venues.push_back(VenueOf(*peer));
    });
    return venues;
}

Venue RoomServer::VenueOf(const Peer& peer) const
{
    const Room& room = *peer.Joined;
    // Finds the slot by the room's address. It must be there, because a room with a player in it
    // is not removed.
    const auto slot = std::ranges::find(_rooms, &room, [](const RoomSlot& each) { return &each.Place; });
    Venue venue{room.Info().RoomId, _options.World, slot->TrackName, peer.EventUuid,
                static_cast<int>(room.Members().size())};
    // Only city riders are listed here, the ones that `Cast` can give a part to, so on a track
    // this list stays empty.
    for (const ScriptedRider& rider : _riders)
        if (std::ranges::count(room.Members(), &rider) > 0)
            venue.Riders.push_back(rider.Identity());
    // Both lists are searched because either may hold the room's riders. A person on a track is
    // also riding in the city, so the membership test decides which of the two counts here.
    for (const auto* riders : {&_riders, &slot->Riders})
        for (const ScriptedRider& rider : *riders)
            if (rider.HasArrived() && std::ranges::count(room.Members(), &rider) > 0)
                venue.Arrived.push_back(rider.Identity().UserId);
    return venue;
}

void RoomServer::Cast(const RivalPart& part)
{
    _thread.Invoke([&] {
        // Reaches city riders only; those on a track get their part in `FillGrid`. An unknown id
        // changes nothing.
        for (ScriptedRider& rider : _riders)
            if (rider.Identity().UserId == part.UserId)
                rider.Play(part, Now());
    });
}

TrackRoom RoomServer::OpenTrack(const std::string& name, const std::string& world, const std::vector<RivalPart>& rivals,
                                const std::string& homeRoom)
{
    TrackRoom track{.Address = Endpoint::Loopback};
    _thread.Invoke([&] {
        const auto open = std::ranges::find(_rooms, name, &RoomSlot::TrackName);
        // Later callers share the open track as it stands; their world and rivals are not used.
        if (open != _rooms.end())
            track.RoomId = open->Place.Info().RoomId;
        else
        {
            track.RoomId = TrackId(name);
            // Only lends the track its language, which also decides how its place is called.
            const Room* const home = FindRoom(homeRoom);
            const std::string language = home ? home->Info().LanguageCode : "";
            AddRoom({.RoomId = track.RoomId,
                     .SceneName = "Worlds/" + world,
                     .RoomName = PlaceOf(world, language),
                     .LanguageCode = language,
                     .RoomStatus = RoomStatus::Open,
                     .RoomType = RoomType::Race,
                     .MaxPlayers = Realtime::StandardMaxPlayers,
                     .MaxCatMessage = Realtime::StandardMaxChatMessages},
                    true);
            // `AddRoom` has just put the slot at the end of the list. The name is what lets the
            // next call find this track.
            _rooms.back().TrackName = name;
            FillGrid(_rooms.back(), rivals);
        }
        track.WWWPort = WWWPort();
        track.RealtimePort = RealtimePort();
    });
    return track;
}

/// They are the same people as in the city, where they go on meanwhile.
void RoomServer::FillGrid(RoomSlot& track, const std::vector<RivalPart>& rivals)
{
    for (const RivalPart& part : rivals)
        for (const ScriptedRider& rider : _riders)
            if (rider.Identity().UserId == part.UserId)
            {
                // The number of riders so far is this one's index, so the grid has no gaps: if the
                // second of three parts names nobody known, the others get 0 and 1. The list keeps
                // the racer's address fixed, which the room needs.
                ScriptedRider& racer =
                    track.Riders.emplace_back(track.Place, static_cast<int>(track.Riders.size()), rider);
                track.Place.Join(racer);
                racer.Play(part, Now());
                break;
            }
}

template <class Request>
void RoomServer::Route()
{
    // The request's type supplies the path and picks the `Serve` overload, so a new request needs
    // both an overload and a line in `Start`.
    _requests->Route(std::string(Realtime::RequestPath) + Request::Desc.Name, [this](const HttpExchange& exchange) {
        try
        {
            Serve(Realtime::FromJson<Request>(exchange.Parameter(Realtime::RequestParameter)), exchange);
        }
        catch (const JsonError& error)
        {
            exchange.Reply(400, error.what(), "text/plain");
        }
    });
}

/// The player of that id, if the request comes from the machine that its stream comes from.
RoomServer::Peer* RoomServer::FindCaller(int64_t id, const HttpExchange& exchange)
{
    const auto found = _peers.find(id);
    if (found == _peers.end())
        return nullptr;
    Peer& peer = *found->second;
    // Only addresses are compared, without ports, since a request comes over another connection
    // than the stream.
    return peer.Socket->Connection().Peer().Address == exchange.Connection->Peer().Address ? &peer : nullptr;
}

void RoomServer::Serve(const Realtime::SetPlayerInfo& request, const HttpExchange& exchange)
{
    Peer* const peer = FindCaller(request.PlayerInfo.RealtimeId, exchange);
    // The name has to come before the room, and cannot change after that.
    if (!peer || peer->IsNamed || peer->Joined)
        return exchange.Reply(403, "Not this player's request", "text/plain");
    // Its end point is not taken: the other clients would send datagrams to any address it names.
    peer->Info.NakamaId = Limited(request.PlayerInfo.NakamaId);
    peer->IsNamed = true;
    exchange.Reply(200, "{}");
}

void RoomServer::Serve(const Realtime::ConnectToRoom& request, const HttpExchange& exchange)
{
    Peer* const peer = FindCaller(request.PlayerId, exchange);
    Room* const room = FindRoom(request.RoomId);
    // Every member's id is known to all of its room, so a request must not take a player out of one.
    if (peer && room && !peer->Joined && room->HasPlace())
    {
        peer->Joined = room;
        room->Join(*peer);
        // Called for its effect, not its result: if this player took the last free place in the
        // language, another room opens now.
        RoomOnOffer(LanguageOf(room->Info().LanguageCode));
    }
    // Asking again for the room that the player is already in also succeeds. In all other failed
    // cases the response has no room.
    const bool isIn = peer && room && peer->Joined == room;
    Reply(exchange, Realtime::ConnectToRoomResponse{isIn ? std::optional(room->Info()) : std::nullopt});
}

void RoomServer::Serve(const Realtime::CreateRoom& request, const HttpExchange& exchange)
{
    // With the four rooms of the start, this refuses at 68 rooms.
    if (_rooms.size() >= _standingRoomCount + MaxRoomsOnRequest)
        return Reply(exchange, Realtime::CreateRoomResponse());
    // Numbers out of range are pulled in rather than refused: a limit of 0 players becomes 1,
    // while 0 chat lines is allowed.
    const Room& room =
        AddRoom({.RoomId = SecureRandom::Guid(),
                 .SceneName = Limited(request.SceneName),
                 .RoomName = Limited(request.RoomName),
                 .LanguageCode = Limited(request.LanguageCode),
                 .RoomStatus = request.RoomStatus,
                 .RoomType = request.RoomType,
                 .MaxPlayers = std::clamp(request.MaxPlayers, 1, Realtime::StandardMaxPlayers),
                 .MaxCatMessage = std::clamp(request.MaxChatMessages, 0, Realtime::StandardMaxChatMessages)},
                true);
    Reply(exchange, Realtime::CreateRoomResponse{room.Info()});
}

void RoomServer::Serve(const Realtime::RoomList&, const HttpExchange& exchange)
{
    std::vector<RoomInfo> rooms;
    // Unlike `RoomChoice`, this leaves nothing out: tracks and rooms that are not open are listed
    // as well.
    for (const RoomSlot& slot : _rooms)
        rooms.push_back(slot.Place.Info());
    Reply(exchange, Realtime::RoomListResponse{std::move(rooms)});
}

void RoomServer::Serve(const Realtime::RoomPlayerList& request, const HttpExchange& exchange)
{
    Realtime::PlayerInRoomResponse answer;
    // An unknown room gives an empty list, not an error. Scripted riders are members and appear
    // among the players.
    if (const Room* room = FindRoom(request.RoomId))
        for (const RoomMember* member : room->Members())
            answer.Players.push_back(member->Info);
    Reply(exchange, answer);
}

void RoomServer::Serve(const Realtime::PlayerInRoomsCount&, const HttpExchange& exchange)
{
    Realtime::PlayerInRoomsCountResponse answer;
    // Scripted riders are included in the numbers.
    for (const RoomSlot& slot : _rooms)
        answer.PlayerInRoomCount.Set(slot.Place.Info().RoomId, static_cast<int32_t>(slot.Place.Members().size()));
    Reply(exchange, answer);
}

void RoomServer::Serve(const Realtime::GetRoomObjects& request, const HttpExchange& exchange)
{
    Realtime::RoomObjectsResponse answer;
    if (const Room* room = FindRoom(request.RoomId))
        for (const RoomMember* member : room->Members())
            std::ranges::copy(member->Objects, std::back_inserter(answer.CreatedObjects));
    Reply(exchange, answer);
}

/// Anybody can send this request, so its line is no player's, and never the server's.
void RoomServer::Serve(const Realtime::SendChatMessage& request, const HttpExchange& exchange)
{
    Room* const room = FindRoom(request.RoomId);
    if (!room)
        return exchange.Reply(404, "No such room", "text/plain");
    if (request.MessageType != ChatMessageType::Player)
        return exchange.Reply(403, "Only the server speaks as the server", "text/plain");
    if (request.Message.empty())
        return exchange.Reply(400, "Expected a message", "text/plain");
    // Spent last, so that a request refused above uses up none of the allowance that all such
    // senders in the room share.
    if (!room->RequestedChatLines.Spend())
        return exchange.Reply(429, "Too many lines", "text/plain");
    // Only the nickname and the text are taken over from the request.
    room->Say({.Nickname = request.Nickname, .Message = request.Message});
    exchange.Reply(200, "{}");
}
}

#pragma once

#include "Engine/Base/Random.h"
#include "Engine/Net/HttpServer.h"
#include "LocalRealm/Rooms/RoomOptions.h"
#include "LocalRealm/Rooms/ScriptedRider.h"
#include "MetaNetwork/AuthResponses.h"

#include <list>

namespace LocalRealm
{
struct RoomLanguage
{
    const char* Code;
    /// What its rooms' names begin with.
    const char* Prefix;
};

/// Serves rooms from construction to destruction, on a thread of its own; any thread may call it. It keeps nothing on
/// the disk. It opens with two rooms in each language, and adds one whenever those of a language are full; the n-th of
/// these has the same id at every start, and so has a track.
///
/// Room requests carry no proof of who sends them. So ids cannot be guessed, and all that a request can do to a player
/// (name it, put it into a room) can be done once only: before anyone else has learnt the id.
class RoomServer final : public IEventHost
{
public:
    /// Throws if a port cannot be had. A `seed` makes the ids repeatable, and so no longer a secret. The
    /// `clock` gives the Unix seconds by which events are played; without one the device does.
    explicit RoomServer(const RoomOptions& options = {}, std::optional<uint64_t> seed = {},
                        std::function<int64_t()> clock = {});
    ~RoomServer();

    int RealtimePort() const { return _stream->Port(); }
    int WWWPort() const { return _requests->Port(); }

    // What the sign-in service says.

    /// The room on offer to who speaks that language.
    Game::RealtimeConfigResponse Regions(const std::string& languageCode = {});
    /// The open city rooms.
    Game::RealtimeRoomsConfigResponse RoomChoice();

    std::vector<Venue> VenuesOf(const std::string& userId) override;
    void Cast(const RivalPart& part) override;
    TrackRoom OpenTrack(const std::string& name, const std::string& world, const std::vector<RivalPart>& rivals,
                        const std::string& homeRoom = {}) override;

    Engine::NetThread& Thread() { return _thread; }

private:
    class Peer;

    struct RoomSlot
    {
        Room Place;
        /// A room that a client asked for goes once it has been empty for a while.
        bool IsOnRequest = false;
        double EmptySeconds = 0;
        /// What `OpenTrack` knows it by. No request can give a room one.
        std::string TrackName;
        /// The scripted riders of a track. Those of the city are the server's.
        std::list<ScriptedRider> Riders;
    };

    void Start();
    void Accept(const Engine::HttpExchange& exchange);
    void Receive(Peer& peer, std::string_view bytes);
    void Drop(int64_t id);
    void Tick(double seconds);
    void SendHeartbeat();
    int64_t NewId();
    int64_t Now() const;
    Venue VenueOf(const Peer& peer) const;
    void FillGrid(RoomSlot& track, const std::vector<RivalPart>& rivals);
    Room* FindRoom(std::string_view id);
    Room& AddRoom(Game::RoomInfo info, bool isOnRequest);
    Room& AddStandingRoom(const RoomLanguage& language);
    Room& RoomOnOffer(const RoomLanguage& language);

    template <class Request>
    void Route();
    Peer* FindCaller(int64_t id, const Engine::HttpExchange& exchange);
    void Serve(const Game::Realtime::SetPlayerInfo& request, const Engine::HttpExchange& exchange);
    void Serve(const Game::Realtime::ConnectToRoom& request, const Engine::HttpExchange& exchange);
    void Serve(const Game::Realtime::CreateRoom& request, const Engine::HttpExchange& exchange);
    void Serve(const Game::Realtime::RoomList& request, const Engine::HttpExchange& exchange);
    void Serve(const Game::Realtime::RoomPlayerList& request, const Engine::HttpExchange& exchange);
    void Serve(const Game::Realtime::PlayerInRoomsCount& request, const Engine::HttpExchange& exchange);
    void Serve(const Game::Realtime::GetRoomObjects& request, const Engine::HttpExchange& exchange);
    void Serve(const Game::Realtime::SendChatMessage& request, const Engine::HttpExchange& exchange);

    const RoomOptions _options;
    std::optional<Engine::Random> _seededIds;
    const std::function<int64_t()> _clock;
    Engine::NetThread _thread;
    std::unique_ptr<Engine::HttpServer> _stream;
    std::unique_ptr<Engine::HttpServer> _requests;
    /// Holds the port that the rooms name. No client sends to it.
    std::shared_ptr<Engine::UdpSocket> _udp;
    std::list<RoomSlot> _rooms;
    int _standingRoomCount = 0;
    std::unordered_map<int64_t, std::unique_ptr<Peer>> _peers;
    std::vector<Round> _rounds;
    std::list<ScriptedRider> _riders;
};
}

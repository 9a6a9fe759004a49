#pragma once

#include "Engine/Net/HttpServer.h"
#include "LocalRealm/Meta/MetaServer.h"
#include "LocalRealm/Rooms/RoomOptions.h"

namespace Game
{
struct AuthResponse;
struct RealtimeConfigResponse;
struct RealtimeRoomsConfigResponse;
}

namespace LocalRealm
{
class ContentServer;
class PlayerState;
class RoomServer;
struct RuleContext;

struct RealmOptions
{
    /// On loopback; 0 takes any free one.
    int Port = 0;
    /// The SQLite file; empty keeps everything in memory.
    std::string DatabasePath;
    /// Forgets all players first.
    bool IsFresh = false;
    /// The packed game data; empty serves none, and then the realm knows no rules of the game either.
    std::string ContentFolder;
    /// Hands out bikes for nothing, and the like, to whoever asks.
    bool AllowsCheats = false;
    /// Without events the realm still tells of their cycle, but lists no run in it.
    bool HasEvents = true;
    /// Logs each call with its time.
    bool IsVerbose = false;
    /// Unix seconds, asked on the threads of the realm and its rooms; the device's clock if there is none.
    std::function<int64_t()> Clock;
    /// Makes all that the rules and the rooms draw repeatable. Keys and user ids stay unguessable.
    std::optional<uint64_t> Seed;
    /// Runs on each new player, after the game's own rules.
    std::function<void(PlayerState&)> PrepareNewPlayer;
    RoomOptions Rooms;

    /// The file in the user's data folder, and the game data that ships with the program.
    static RealmOptions ForThisUser();
};

/// The game's servers in small: sign-in, game data and the meta server behind one port, and the room server beside
/// them. It serves from construction to destruction, on threads of its own, and touches nothing of the main loop. One
/// that is made in a simulation (`Engine::SimulatedClock`) follows the frames instead.
class Realm
{
public:
    /// Throws if the port, the database or the game data cannot be had.
    explicit Realm(const RealmOptions& options = {});
    ~Realm();

    int Port() const;
    /// What the client is given as its sign-in address: "http://127.0.0.1:PORT/".
    std::string AuthUrl() const;

    /// Waits for the disk at every call, so whatever must answer quickly wants a thread of its own.
    Engine::NetThread& Thread() { return _thread; }
    /// Takes further routes and socket upgrades.
    Engine::HttpServer& Http() { return *_http; }
    MetaServer& Meta() { return *_meta; }
    RoomServer& Rooms() { return *_rooms; }

    /// Reads or edits a player as a rule does, outside any call; a game that runs hears of the change. Needs game data.
    void Visit(const std::string& userId, const std::function<void(PlayerState&)>& rule);

    /// What the sign-in service says about rooms, instead of the own ones; both are asked on the realm's thread.
    /// `regions` is given the player's language.
    void SetRoomDirectory(std::function<Game::RealtimeConfigResponse(const std::string& languageCode)> regions,
                          std::function<Game::RealtimeRoomsConfigResponse()> rooms);

private:
    void Open(const RealmOptions& options);
    void ServeGame(const RealmOptions& options);
    Game::AuthResponse SignIn();

    std::unique_ptr<RoomServer> _rooms;
    Engine::NetThread _thread;
    std::unique_ptr<Engine::HttpServer> _http;
    std::unique_ptr<MetaServer> _meta;
    /// Null if the realm has no game data.
    std::unique_ptr<ContentServer> _content;
    std::shared_ptr<RuleContext> _rules;
};
}

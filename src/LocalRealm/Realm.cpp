/*
 * Starts the realm's servers, ties them together and stops them. The constructor runs Open on the
 * realm's thread, which makes the HTTP server, the meta server that uses it and the rooms, and
 * then adds the routes. With a content folder, ServeGame also makes the content server and hands
 * it a callback that builds the rules from the game data. Visit relies on the rule context which
 * that callback sets.
 */
#include "LocalRealm/Realm.h"

#include "Engine/Base/Paths.h"
#include "LocalRealm/ContentServer.h"
#include "LocalRealm/Events/Heat.h"
#include "LocalRealm/LegalPages.h"
#include "LocalRealm/Rooms/RoomServer.h"
#include "LocalRealm/Rules/GameRules.h"
#include "LocalRealm/Rules/PlayerState.h"
#include "MetaNetwork/AuthResponses.h"
#include "Runtime/Extensions/TimeExtensions.h"

namespace LocalRealm
{
using namespace Engine;
using namespace Game;

RealmOptions RealmOptions::ForThisUser()
{
    return {.DatabasePath = Paths::UserData() + "/realm.sqlite",
            .ContentFolder = WebContentConsts::EmbeddedContentFolderPath()};
}

Realm::Realm(const RealmOptions& options)
{
    try
    {
        // On the thread, which therefore serves no request before every route stands.
        _thread.Invoke([&] { Open(options); });
    }
    catch (...)
    {
        _thread.Stop(); // before the servers that it may be running are destroyed
        throw;
    }
}

Realm::~Realm()
{
    // Members are destroyed in the reverse order of their declaration, so `_http`, `_meta` and
    // `_content` go before `_thread` does. Without this stop the thread could still be running
    // their handlers.
    _thread.Stop();
}

int Realm::Port() const
{
    return _http->Port();
}

std::string Realm::AuthUrl() const
{
    return _http->Address() + "/";
}

void Realm::Open(const RealmOptions& options)
{
    _http = std::make_unique<HttpServer>(_thread, Endpoint{.Port = options.Port});
    _meta = std::make_unique<MetaServer>(_thread, *_http, options);
    _rooms = std::make_unique<RoomServer>(options.Rooms, options.Seed, options.Clock);
    // At once: clients come back within a second, and go elsewhere if their room is gone.
    Heat::ReopenTracks(_meta->Store(), *_rooms, options.Clock ? options.Clock() : ToTimestamp(UtcNow()));
    if (!options.ContentFolder.empty())
        ServeGame(options);
    ServeLegalPages(*_http);
    // SignIn runs for each request, so the answer carries the content's address and hash as they
    // are then.
    _http->Route("/", [this](const HttpExchange& exchange) { exchange.Reply(200, Records::ToText(SignIn())); });
    SetRoomDirectory([this](const std::string& languageCode) { return _rooms->Regions(languageCode); },
                     [this] { return _rooms->RoomChoice(); });
}

void Realm::ServeGame(const RealmOptions& options)
{
    // The callback holds its own copy of the options, so it does not depend on how long the
    // caller's object lives.
    const auto setRules = [this, options](std::shared_ptr<const Content> gameData) {
        _meta->EditRules([&](CallTable& calls) {
            // The table begins anew, so that no rule made for earlier game data stays in it if the
            // callback runs again.
            calls = BasicRules();
            _rules = AddGameRules(calls, std::move(gameData), options.AllowsCheats, options.Seed);
            _rules->HasEvents = options.HasEvents;
            _rules->EventHost = _rooms.get();
            if (options.PrepareNewPlayer)
                calls.OnNewPlayer([this, prepare = options.PrepareNewPlayer](PlayerTransaction& player) {
                    // `_rules` is looked up through `this` when a new player is made, so the
                    // context that is current then applies.
                    PlayerState::Run(player, *_rules, prepare);
                });
        });
    };
    _content = std::make_unique<ContentServer>(*_http, options.ContentFolder, setRules);
}

void Realm::Visit(const std::string& userId, const std::function<void(PlayerState&)>& rule)
{
    _meta->Update(userId, [&](PlayerTransaction& player) { PlayerState::Run(player, *_rules, rule); });
}

AuthResponse Realm::SignIn()
{
    // An answer must name an address and a hash even if there is nothing to fetch.
    AuthResponse answer{
        .ContentUrl = AuthUrl(), .MetaServerIP = AuthUrl(), .ServerKey = _meta->ServerKey(), .ContentHash = "none"};
    if (_content)
    {
        // Comes before the two reads below, so that address and hash are both taken after the
        // refresh.
        _content->Refresh();
        answer.ContentUrl = _content->Url();
        answer.ContentHash = _content->Hash();
        answer.CheckUpdate = true;
    }
    return answer;
}

void Realm::SetRoomDirectory(std::function<RealtimeConfigResponse(const std::string& languageCode)> regions,
                             std::function<RealtimeRoomsConfigResponse()> rooms)
{
    // The function is moved into the handler and lives as long as it does, so the caller need not
    // keep it.
    _http->Route("/getRealtimeConfig.php", [regions = std::move(regions)](const HttpExchange& exchange) {
        exchange.Reply(200, Records::ToText(regions(exchange.Parameter("lang"))));
    });
    _http->Route("/getRealmList.php", [rooms = std::move(rooms)](const HttpExchange& exchange) {
        exchange.Reply(200, Records::ToText(rooms()));
    });
}
}

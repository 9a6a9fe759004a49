#include "LocalRealm/Realm.h"

#include "Engine/Base/Paths.h"
#include "LocalRealm/Rooms/RoomServer.h"
#include "LocalRealm/Rules/GameRules.h"
#include "MetaNetwork/AuthResponses.h"
#include "WebContent/Content.h"
#include "WebContent/WebContentStorage.h"

namespace LocalRealm
{
using namespace Engine;
using namespace Game;

namespace
{
constexpr std::string_view ContentPath = "/content/";

/// Through "Worlds/Varnholt" on the right-hand lanes: up the south avenue, around the plaza and the town, and back.
std::vector<Vector3> TownRound()
{
    constexpr Vector2 EastHalf[] = {{2, -184}, {2, -40}, {6, -27},   {18, -18},   {27, -8},       {40, -3},
                                    {87, -3},  {93, 2},  {94.5f, 9}, {94.5f, 87}, {92.5f, 92.5f}, {87, 94.5f}};
    std::vector<Vector3> round;
    for (const Vector2 corner : EastHalf)
        round.push_back(Vector3::FromXZ(corner));
    for (size_t index = std::size(EastHalf); index-- > 0;)
        round.push_back({-round[index].X, 0, round[index].Z});
    return round;
}
}

RealmOptions RealmOptions::ForThisUser()
{
    return {.DatabasePath = Paths::UserData() + "/realm.sqlite",
            .ContentFolder = WebContentConsts::EmbeddedContentFolderPath(),
            .Rooms = {.Round = TownRound()}};
}

Realm::Realm(const RealmOptions& options) : _rooms(std::make_unique<RoomServer>(options.Rooms))
{
    // Built on the thread, which therefore serves no request before every route stands.
    _thread.Invoke([&] {
        _http = std::make_unique<HttpServer>(_thread, Endpoint{.Port = options.Port});
        _meta = std::make_unique<MetaServer>(_thread, *_http, options);
        ServeGame(options);
        ServeSignIn(options.ContentFolder);
        ServeContent(options.ContentFolder);
        SetRoomDirectory([this] { return _rooms->Regions(); }, [this] { return _rooms->RoomChoice(); });
    });
}

Realm::~Realm()
{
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

void Realm::ServeGame(const RealmOptions& options)
{
    if (options.ContentFolder.empty())
        return;
    const auto gameData = std::make_shared<Content>();
    gameData->Load(FolderWebContentStorage(options.ContentFolder));
    _meta->EditRules([&](CallTable& calls) { AddGameRules(calls, gameData, options.AllowsCheats); });
}

void Realm::ServeSignIn(const std::string& contentFolder)
{
    _http->Route("/", [this, contentFolder](const HttpExchange& exchange) {
        const std::optional<std::string> hash =
            contentFolder.empty() ? std::nullopt
                                  : WebContentStorageUtils::ReadHash(FolderWebContentStorage(contentFolder));
        const AuthResponse answer{
            .ContentUrl = _http->Address() + std::string(ContentPath),
            .MetaServerIP = _http->Address() + "/",
            .ServerKey = _meta->ServerKey(),
            .ContentHash = hash.value_or("none"),
            .CheckUpdate = hash.has_value(),
        };
        exchange.Reply(200, Records::ToText(answer));
    });
}

void Realm::ServeContent(const std::string& folder)
{
    _http->Route(std::string(ContentPath) + "*", [folder](const HttpExchange& exchange) {
        const std::string& name = exchange.Path;
        const bool isContent = !folder.empty() && name.ends_with(".bytes") && name.find('\0') == std::string::npos;
        if (const std::optional<std::string> bytes =
                isContent ? FolderWebContentStorage(folder).LoadBytes(name) : std::nullopt)
            exchange.Reply(200, *bytes, "application/octet-stream");
        else
            exchange.Reply(404, "Not found", "text/plain");
    });
}

void Realm::SetRoomDirectory(std::function<RealtimeConfigResponse()> regions,
                             std::function<RealtimeRoomsConfigResponse()> rooms)
{
    const auto answerWith = [](auto list) {
        return [list](const HttpExchange& exchange) { exchange.Reply(200, Records::ToText(list())); };
    };
    _http->Route("/getRealtimeConfig.php", answerWith(std::move(regions)));
    _http->Route("/getRealmList.php", answerWith(std::move(rooms)));
}
}

/*
 * Keeps one packed set of game data in memory, hands its parsed form to a listener and answers
 * HTTP requests with its raw bytes. The constructor loads before it adds the route, so no request
 * can come before there is a set. After that, Refresh loads again only when the folder's hash
 * differs from that of the set in use.
 */
#include "LocalRealm/ContentServer.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Net/HttpServer.h"
#include "WebContent/Content.h"
#include "WebContent/ContentError.h"
#include "WebContent/ContentSchema.h"

namespace LocalRealm
{
using namespace Engine;
using namespace Game;

namespace
{
constexpr const char* ContentPath = "/content/";
}

ContentServer::ContentServer(HttpServer& http, std::string folder, Listener onLoaded)
    : _folder(std::move(folder)), _onLoaded(std::move(onLoaded)), _url(http.Address() + ContentPath)
{
    Load();
    http.Route(Format("{0}*", ContentPath), [this](const HttpExchange& exchange) {
        // Only the part after the last slash is looked up: "/content/a/b" asks for "b".
        const std::string name = exchange.Path.substr(exchange.Path.rfind('/') + 1);
        if (const std::optional<std::string> bytes = _files.LoadBytes(name))
            exchange.Reply(200, *bytes, "application/octet-stream");
        else
            exchange.Reply(404, "Not found", "text/plain");
    });
}

void ContentServer::Refresh()
{
    try
    {
        // A missing hash differs too, so Load runs and throws the error that is logged below.
        if (WebContentStorageUtils::ReadHash(FolderWebContentStorage(_folder)) != _hash)
            Load();
    }
    catch (const ContentError& error)
    {
        LogSink::Error(Format("The earlier game data stays in use: {0}", error.what()));
    }
}

void ContentServer::Load()
{
    // The hash is written last and read first, so a set that is caught half packed is loaded again.
    const FolderWebContentStorage folder(_folder);
    const std::optional<std::string> hash = WebContentStorageUtils::ReadHash(folder);
    if (!hash)
        throw ContentError(Format("{0} holds no packed game data", _folder));

    MemoryWebContentStorage files;
    for (const std::string& name : Files::List(_folder))
        if (auto bytes = name.ends_with(ContentFile::Extension) ? folder.LoadBytes(name) : std::nullopt)
            files.Write(name, std::move(*bytes));
    const auto gameData = std::make_shared<Content>();
    gameData->Load(files);

    // The members change only after parsing and the listener have succeeded; if either throws, the
    // old bytes and the old hash stay together.
    _onLoaded(gameData);
    _files = std::move(files);
    _hash = *hash;
}
}

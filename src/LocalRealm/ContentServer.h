#pragma once

#include "WebContent/WebContentStorage.h"

#include <functional>

namespace Engine
{
class HttpServer;
}

namespace Game
{
class Content;
}

namespace LocalRealm
{
/// Serves a folder of packed game data from a copy in memory, so that the prices a client is shown are the ones the
/// rules charge, whatever is packed into the folder meanwhile. On the realm's thread only.
class ContentServer
{
public:
    using Listener = std::function<void(std::shared_ptr<const Game::Content>)>;

    /// `onLoaded` hears of each set before it is served. Throws if the folder holds no set that loads.
    ContentServer(Engine::HttpServer& http, std::string folder, Listener onLoaded);

    /// Takes up a set that has been packed since. If that does not load, the error is logged and the old one stays.
    void Refresh();

    /// The paths of the catalog follow it.
    const std::string& Url() const { return _url; }
    const std::string& Hash() const { return _hash; }

private:
    void Load();

    std::string _folder;
    Listener _onLoaded;
    std::string _url;
    std::string _hash;
    Game::MemoryWebContentStorage _files;
};
}

#pragma once

#include "Engine/Base/Object.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Tasks/Task.h"
#include "WebContent/WebContentCatalog.h"
#include "WebContent/WebContentStorage.h"

namespace Game
{
/// Brings the download cache up to date with the content server, and says for every content file which copy to read.
/// An update that is under way ends with the updater.
class WebContentUpdater : public Engine::Object
{
public:
    /// Takes 0..1 for the catalog, then 0..1 again for all the files. May be empty.
    using Progress = std::function<void(float)>;

    static constexpr int Attempts = 3;
    /// Seconds between two looks at the stored hash.
    static constexpr int CheckContentInterval = 60;

    /// The paths of the server's catalog are appended to `contentUrl` as they stand. Without an address nothing is
    /// fetched. `isCheckUpdate` starts the watch behind `ChangeConfig`.
    WebContentUpdater(
        std::string contentUrl, std::string contentHash, bool isCheckUpdate,
        std::shared_ptr<const IWebContentStorage> shipped = std::make_shared<EmbeddedWebContentStorage>());

    /// Without `isCheckUpdate` it gives the shipped set. Each failed attempt is logged; none if all have failed.
    Engine::Task<std::optional<ContentSources>> UpdateContent(bool isCheckUpdate, Progress progress = nullptr);

    /// The server's catalog has been read.
    Engine::Observable<> RemoteConfigDownloaded() const { return _remoteConfigDownloaded; }
    /// The cache has been written.
    Engine::Observable<> ContentDownloaded() const { return _contentDownloaded; }
    /// Fires at every look that finds the stored hash missing or different from this updater's.
    Engine::Observable<> ChangeConfig() const { return _changeConfig; }

private:
    using Entries = std::vector<WebContentCatalog::Entry>;

    ContentSources ShippedSources() const;
    ContentSources LocalSources() const;
    Engine::Task<ContentSources> DownloadSources(Progress progress);
    /// Takes the shipped copy where that is current, else the cached one. Entries that neither holds go to `outdated`.
    ContentSources ResolveFileSources(const WebContentCatalog& catalog, Entries& outdated) const;
    Engine::Task<std::vector<std::string>> DownloadContentFiles(Entries outdated, Progress progress);

    std::string _contentUrl;
    std::string _contentHash;
    std::shared_ptr<const IWebContentStorage> _embeddedWebContentStorage;
    std::shared_ptr<const DownloadedWebContentStorage> _downloadedWebContentStorage;
    Engine::ReactiveCommand<> _remoteConfigDownloaded;
    Engine::ReactiveCommand<> _contentDownloaded;
    Engine::ReactiveCommand<> _changeConfig;
    Engine::DisposableGroup _disposables;
};
}

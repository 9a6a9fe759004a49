/*
 * Decides for each content key whether it is read from the shipped set or the download cache, and
 * fetches what neither holds. `UpdateContent` takes one of three routes: shipped files only, local
 * files when there is no server address, or a download. A download reads the server's catalog,
 * resolves the sources, fetches and checks the outdated files in memory, and only then writes to
 * the cache. Failures travel as exceptions up to `UpdateContent`, which logs them and starts over.
 * Separately, a timer begun in the constructor compares the cache's stored hash with the one given
 * and signals a difference.
 */
#include "WebContent/WebContentUpdater.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Json.h"
#include "Engine/Net/Http.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/Extensions/TimeExtensions.h"
#include "Runtime/Log.h"
#include "WebContent/ContentError.h"

namespace Game
{
namespace
{
constexpr float DownloadTimeoutSeconds = 20;
// 64 << 20 is 67,108,864 bytes. The limit holds for one response, not for a whole update.
constexpr size_t MaxDownloadBytes = 64 << 20;

/// Keeps proxies from answering with an old copy.
std::string GetAntiCacheParameter()
{
    return Format("t={0}", ToTimestamp(UtcNow()));
}

/// None if the storage has no catalog that can be used.
std::optional<WebContentCatalog> ReadCatalog(const IWebContentStorage& storage)
{
    try
    {
        const std::optional<std::string> bytes = storage.LoadBytes(WebContentConsts::CatalogFile);
        std::optional<WebContentCatalog> catalog = bytes ? WebContentCatalog::Decode(*bytes) : std::nullopt;
        // A catalog that decodes but lists nothing counts as none, so callers can rely on at least
        // one entry.
        return catalog && !catalog->Entries.empty() ? catalog : std::nullopt;
    }
    catch (const ContentError& error)
    {
        Log::Error(Format("{0}: {1}", WebContentConsts::CatalogFile, error.what()));
        return std::nullopt;
    }
}

Task<std::string> DownloadFile(std::string url, WebContentUpdater::Progress progress)
{
    // The address is copied into the request, not moved, because the error message below still
    // needs it.
    HttpRequest request{.Url = url, .TimeoutSeconds = DownloadTimeoutSeconds, .MaxBytes = MaxDownloadBytes};
    request.OnProgress = [progress](size_t received, size_t total) {
        // While the total is 0 there is no fraction to give, so nothing is reported until the
        // final 1 after a successful transfer.
        if (total > 0)
            progress(static_cast<float>(received) / static_cast<float>(total));
    };

    const Task<HttpResponse> transfer = Http::Fetch(std::move(request));
    HttpResponse response = co_await transfer;

    if (!response.IsSuccess())
    {
        const std::string reason = response.IsAnswered() ? Format("HTTP status {0}", response.Status) : response.Error;
        Log::Error("Download error " + reason);
        throw ContentError(Format("Failed to download {0}\n{1}", url, reason));
    }
    progress(1);
    co_return std::move(response.Body);
}
}

WebContentUpdater::WebContentUpdater(std::string contentUrl, std::string contentHash, bool isCheckUpdate,
                                     std::shared_ptr<const IWebContentStorage> shipped)
    : _contentUrl(std::move(contentUrl)), _contentHash(std::move(contentHash)),
      _embeddedWebContentStorage(std::move(shipped)),
      _downloadedWebContentStorage(std::make_shared<DownloadedWebContentStorage>())
{
    // The watch depends on the constructor's own flag; the one passed to `UpdateContent` neither
    // starts nor stops it.
    if (!isCheckUpdate || _contentUrl.empty()) // without an address no hash is ever stored
        return;
    // An empty optional is unequal to any string, so a missing or unreadable hash file passes the
    // filter too. Both lambdas hold `this`, which is why the subscription belongs to
    // `_disposables`.
    Streams::Interval(CheckContentInterval)
        .Filter([this] { return WebContentStorageUtils::ReadHash(*_downloadedWebContentStorage) != _contentHash; })
        .Subscribe([this] { _changeConfig.Execute(); })
        .AddTo(_disposables);
}

// Every route runs inside the `try`, so a missing shipped catalog is retried like a network error
// and ends as none. Attempts follow each other without a pause. Bodies fetched by an attempt that
// fails during downloading are dropped, and the next attempt fetches them again.
Task<std::optional<ContentSources>> WebContentUpdater::UpdateContent(bool isCheckUpdate, Progress progress)
{
    // Calling an empty `std::function` throws, so a missing callback is replaced by one that does
    // nothing.
    if (!progress)
        progress = [](float) {};
    for (int attempt = 0; attempt < Attempts; ++attempt)
    {
        try
        {
            if (!isCheckUpdate)
                co_return ShippedSources();
            if (_contentUrl.empty())
                co_return LocalSources();
            const Task<ContentSources> download = DownloadSources(progress);
            ContentSources sources = co_await download;
            co_return sources;
        }
        catch (const std::exception& error)
        {
            Log::Error(error.what());
        }
    }
    co_return std::nullopt;
}

ContentSources WebContentUpdater::ShippedSources() const
{
    const std::optional<WebContentCatalog> shipped = ReadCatalog(*_embeddedWebContentStorage);
    if (!shipped)
        throw ContentError("Web Content update is disabled but embedded catalog does not exist.");
    ContentSources sources;
    for (const WebContentCatalog::Entry& entry : shipped->Entries)
        sources[entry.Key()] = _embeddedWebContentStorage;
    return sources;
}

ContentSources WebContentUpdater::LocalSources() const
{
    // A cached set with a hole is not patched from the shipped one: tables of two versions need not fit together.
    if (const std::optional<WebContentCatalog> cached = ReadCatalog(*_downloadedWebContentStorage))
    {
        // Here the list only shows whether the cached set has a hole. One entry in it is enough to
        // drop the whole cached result and use the shipped set.
        Entries outdated;
        ContentSources sources = ResolveFileSources(*cached, outdated);
        if (outdated.empty())
            return sources;
    }
    return ShippedSources();
}

Task<ContentSources> WebContentUpdater::DownloadSources(Progress progress)
{
    const std::string catalogUrl =
        Format("{0}/{1}?{2}", _contentUrl, WebContentConsts::CatalogFile, GetAntiCacheParameter());
    const Task<std::string> catalogDownload = DownloadFile(catalogUrl, progress);
    const std::string catalogBytes = co_await catalogDownload;
    const std::optional<WebContentCatalog> catalog = WebContentCatalog::Decode(catalogBytes);
    if (!catalog)
        throw ContentError("The catalog of the content server has no entries");
    // This fires before any content file is fetched, and again in each later attempt that gets
    // this far.
    _remoteConfigDownloaded.Execute();

    Entries outdated;
    ContentSources sources = ResolveFileSources(*catalog, outdated);
    const Task<std::vector<std::string>> downloads = DownloadContentFiles(outdated, progress);
    const std::vector<std::string> bodies = co_await downloads;

    // Nothing is written before all has arrived, and the hash comes last: where it matches, the set is whole.
    for (size_t i = 0; i < outdated.size(); ++i)
        _downloadedWebContentStorage->Write(outdated[i].FileName(), bodies[i]);
    _downloadedWebContentStorage->Write(WebContentConsts::CatalogFile, catalogBytes);
    // The stored value is the hash given to the constructor, not one computed from the files. The
    // timer compares with the same value, so a completed write quiets it.
    _downloadedWebContentStorage->Write(WebContentConsts::HashFile, Json(_contentHash).ToText());
    _contentDownloaded.Execute();
    co_return sources;
}

// Suppose the catalog lists A, B and C, where A is current in the shipped set, B only in the cache
// and C in neither. Then A maps to the shipped storage, B and C to the cache, and `outdated`
// receives C. Shipped keys are added last with `try_emplace`, which leaves those already mapped
// untouched.
ContentSources WebContentUpdater::ResolveFileSources(const WebContentCatalog& catalog, Entries& outdated) const
{
    ContentSources sources;
    for (const WebContentCatalog::Entry& entry : catalog.Entries)
    {
        const bool isShipped = entry.IsActual(*_embeddedWebContentStorage);
        if (!isShipped && !entry.IsActual(*_downloadedWebContentStorage))
            outdated.push_back(entry);
        // An outdated entry is mapped to the cache before its file is there. The result may
        // therefore be used only after those files have been written, or if `outdated` stayed
        // empty.
        sources[entry.Key()] = isShipped ? _embeddedWebContentStorage : _downloadedWebContentStorage;
    }

    // A table that the server does not list yet is read as it was shipped.
    if (const std::optional<WebContentCatalog> shipped = ReadCatalog(*_embeddedWebContentStorage))
        for (const WebContentCatalog::Entry& entry : shipped->Entries)
            sources.try_emplace(entry.Key(), _embeddedWebContentStorage);
    return sources;
}

// Files are fetched one after another, and body i belongs to entry i; `DownloadSources` relies on
// that order when it writes them.
Task<std::vector<std::string>> WebContentUpdater::DownloadContentFiles(Entries outdated, Progress progress)
{
    const std::string antiCache = GetAntiCacheParameter();
    // With nothing outdated this is 0, but the loop that divides by it does not run.
    const auto count = static_cast<float>(outdated.size());
    std::vector<std::string> bodies;
    for (const WebContentCatalog::Entry& entry : outdated)
    {
        const float done = static_cast<float>(bodies.size()) / count;
        // With 4 files and the second half received, this reports 1/4 + 0.5/4 = 0.375. The cap
        // keeps rounding from going above 1.
        const Progress fileProgress = [=](float fraction) { progress(std::min(done + fraction / count, 1.0f)); };
        fileProgress(0);

        // No slash is inserted before the path, unlike in the catalog's address, so `Path` has to
        // bring its own.
        const std::string url = Format("{0}{1}?{2}&file_number={3}/{4}", _contentUrl, entry.Path, antiCache,
                                       bodies.size() + 1, outdated.size());
        const Task<std::string> download = DownloadFile(url, fileProgress);
        std::string body = co_await download;
        // A mismatch gives up the whole attempt, not just this file, so the next one starts from a
        // freshly read catalog.
        if (WebContentStorageUtils::CalcMd5(body) != entry.Md5)
            throw ContentError(
                Format("MD5 mismatch for file {0}. Somebody regenerated content during your download", entry.Path));
        bodies.push_back(std::move(body));
    }
    co_return bodies;
}
}

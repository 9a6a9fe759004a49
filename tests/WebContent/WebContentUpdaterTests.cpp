/*
 * Runs the updater against a real HTTP server in the same process and checks which bytes a game
 * start would read. Three stores take part: the shipped package, the set the server holds, and the
 * download cache on disk. A test usually fills the server with Serve, runs one update through
 * Start or Finish, then compares the bytes read and the requests logged. The served set and the
 * raw logs belong to the server's thread, so the test thread reaches them only through Invoke. The
 * cache outlives each updater, which lets several starts in one test build on each other.
 */
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "Engine/Net/HttpServer.h"
#include "Engine/Net/NetThread.h"
#include "LocalRealm/Realm.h"
#include "Support/EngineTest.h"
#include "WebContent/TestContent.h"
#include "WebContent/WebContentUpdater.h"

using namespace Engine;
using namespace Game;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;

namespace
{
using Set = std::map<std::string, std::string>;

// The catalog holds name, size and MD5 of each file but no entry for itself, so it is encoded only
// after the loop has seen the whole set.
MemoryWebContentStorage WithCatalog(const Set& set)
{
    MemoryWebContentStorage storage;
    WebContentCatalog catalog;
    for (const auto& [name, bytes] : set)
    {
        storage.Write(name, bytes);
        catalog.Entries.push_back({name, std::ssize(bytes), WebContentStorageUtils::CalcMd5(bytes)});
    }
    storage.Write("catalog.bytes", catalog.Encode());
    return storage;
}

class WebContentUpdaterTest : public Testing::EngineTest
{
protected:
    WebContentUpdaterTest()
    {
        _server.Route("/*", [this](const HttpExchange& exchange) {
            // Only the part after the last slash selects the file, so a request that climbs out of
            // the folder still finds a plain name.
            const std::string name = exchange.Path.substr(exchange.Path.rfind('/') + 1);
            _requests.push_back(exchange.Path + "?" + exchange.Query);
            if (name != "catalog.bytes")
                _fetched.push_back(name);
            const std::optional<std::string> bytes = _served.LoadBytes(name);
            exchange.Reply(bytes ? 200 : 404, bytes.value_or(""));
        });
    }

    // The route handler uses members of this fixture, so the thread has to stop before any of them
    // is destroyed.
    ~WebContentUpdaterTest() override { _thread.Stop(); }

    void Serve(const MemoryWebContentStorage& files)
    {
        // The lambda refers to the caller's argument, so it has to run before Serve returns.
        _thread.Invoke([&] { _served = files; });
    }

    std::string Address() const { return _server.Address() + "/content/"; }

    std::optional<ContentSources> Finish(const Task<std::optional<ContentSources>>& update)
    {
        EXPECT_TRUE(RunUntil([&] { return update.IsDone(); }));
        _thread.Invoke([&] {
            // Exchanging empties the server's logs, so Requests and Fetched describe one update
            // and not the sum of all so far.
            Requests = std::exchange(_requests, {});
            Fetched = std::exchange(_fetched, {});
        });
        return update.Result();
    }

    /// One start of the game; gives the bytes that it would read, by key.
    Set Start(const std::string& address, bool isCheckUpdate = true)
    {
        WebContentUpdater updater(address, "hash", isCheckUpdate, Shipped);
        // An update that yields no sources becomes an empty map, which tests can tell from a
        // listed file that cannot be read: that one reads as "missing".
        const ContentSources sources = Finish(updater.UpdateContent(isCheckUpdate)).value_or(ContentSources());
        Set read;
        for (const auto& [key, storage] : sources)
            read[key] = storage->LoadBytes(key + ".bytes").value_or("missing");
        return read;
    }

    const Set Old = {{"A.bytes", "a1"}, {"b.bytes", "b1"}, {"c.bytes", "c1"}};
    const Set New = {{"A.bytes", "a2"}, {"b.bytes", "b2"}};
    const Set OldRead = {{"A", "a1"}, {"b", "b1"}, {"c", "c1"}};
    // The new set has no c, yet c stays readable with its shipped bytes: a served catalog adds to
    // the package and does not hide the rest of it.
    const Set NewRead = {{"A", "a2"}, {"b", "b2"}, {"c", "c1"}};
    // Built from Old, so it must be declared after it. Tests may replace it before calling Start,
    // which passes the current value to a new updater.
    std::shared_ptr<IWebContentStorage> Shipped = std::make_shared<MemoryWebContentStorage>(WithCatalog(Old));
    const DownloadedWebContentStorage Cache;
    /// Of the last update.
    std::vector<std::string> Requests;
    std::vector<std::string> Fetched;

private:
    // The server's thread owns these three.
    MemoryWebContentStorage _served;
    std::vector<std::string> _requests;
    std::vector<std::string> _fetched;
    NetThread _thread;
    // Takes the thread in its initializer, so it must stay declared after it; it is then also
    // destroyed first.
    HttpServer _server{_thread};
};

TEST_F(WebContentUpdaterTest, AnEditedPriceIsTheOnlyFileFetched)
{
    ContentPacker packer;
    for (const std::string& name : Files::List(Paths::Asset("content")))
    {
        const std::string text = Files::Read(Paths::Asset("content/" + name)).value();
        // Puts a minus sign before the amount, so 5 would become -5. Files without this text are
        // packed unchanged and must match the shipped ones.
        packer.AddText(name, Text::Replace(text, R"("BikePrices": [{"MoneyCode": "soft", "MoneyAmount": )",
                                           R"("BikePrices": [{"MoneyCode": "soft", "MoneyAmount": -)"));
    }
    Serve(packer.Pack());

    WebContentUpdater updater(Address(), "hash", true);
    Content content;
    content.DeserializeFromBinary(Finish(updater.UpdateContent(true)).value()).Result();

    EXPECT_THAT(Fetched, ElementsAre("bikePrices.bytes"));
    EXPECT_EQ(content.BikePrices.First()->MoneyAmount, -Testing::ShippedContent().BikePrices.First()->MoneyAmount);
}

TEST_F(WebContentUpdaterTest, AClientThatShipsNothingGetsTheWholeSetFromTheLocalRealm)
{
    const LocalRealm::Realm realm({.ContentFolder = WebContentConsts::EmbeddedContentFolderPath()});
    // The empty package leaves nothing to reuse, so all content has to come over HTTP.
    WebContentUpdater updater(realm.AuthUrl() + "content/", "hash", true, std::make_shared<MemoryWebContentStorage>());

    Content content;
    content.DeserializeFromBinary(Finish(updater.UpdateContent(true)).value()).Result();

    EXPECT_EQ(content.Phrases.size(), Testing::ShippedContent().Phrases.size());
}

TEST_F(WebContentUpdaterTest, DownloadsOnceAndReportsItsSteps)
{
    Serve(WithCatalog(New));
    WebContentUpdater updater(Address(), "hash", true, Shipped);
    std::vector<std::string> signals;
    std::vector<float> progress;
    std::ignore = updater.RemoteConfigDownloaded().Subscribe([&] {
        signals.push_back("catalog");
        // Drops what was reported up to the catalog's arrival; the checks below see only the
        // progress of the two files, with 0.5 as the halfway point.
        progress.clear();
    });
    std::ignore = updater.ContentDownloaded().Subscribe([&] { signals.push_back("files"); });

    Finish(updater.UpdateContent(true, [&](float fraction) { progress.push_back(fraction); }));

    EXPECT_THAT(Requests, ElementsAre(MatchesRegex(R"(/content//catalog.bytes\?t=[0-9]+)"),
                                      MatchesRegex(R"(/content/A.bytes\?t=[0-9]+&file_number=1/2)"),
                                      MatchesRegex(R"(/content/b.bytes\?t=[0-9]+&file_number=2/2)")));
    EXPECT_THAT(signals, ElementsAre("catalog", "files"));
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    EXPECT_THAT(progress, testing::IsSupersetOf({0.f, 0.5f, 1.f}));
    // The listing is in lower case, although the catalog says "A.bytes".
    EXPECT_THAT(Files::List(WebContentConsts::DownloadedContentFolderPath()),
                ElementsAre("a.bytes", "b.bytes", "catalog.bytes", "cataloghash.bytes"));
    EXPECT_EQ(Cache.LoadBytes("catalogHash.bytes"), R"("hash")");

    EXPECT_EQ(Start(Address()), NewRead);
    EXPECT_THAT(Fetched, IsEmpty());
}

TEST_F(WebContentUpdaterTest, AWrongDigestWritesNothingAndEveryAttemptAsksForAllAgain)
{
    MemoryWebContentStorage files = WithCatalog(New);
    // Replaces b after its digest was taken. "b3" is as long as "b2", so the size still fits and
    // only the MD5 can reveal it.
    files.Write("b.bytes", "b3");
    Serve(files);

    EXPECT_THAT(Start(Address()), IsEmpty());
    // Three attempts with two files each. A is intact but is fetched again, because a failed
    // attempt keeps nothing.
    EXPECT_THAT(Fetched, ElementsAre("A.bytes", "b.bytes", "A.bytes", "b.bytes", "A.bytes", "b.bytes"));
    EXPECT_THAT(TakeErrors(), Each(HasSubstr("MD5 mismatch for file b.bytes. Somebody regenerated")));
    EXPECT_THAT(Files::List(WebContentConsts::DownloadedContentFolderPath()), IsEmpty());
}

TEST_F(WebContentUpdaterTest, AServerWithoutAUsableCatalogGivesNoSources)
{
    EXPECT_THAT(Start(Address()), IsEmpty());
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Failed to download " + Address())).Times(3));

    MemoryWebContentStorage files;
    files.Write("catalog.bytes", "\x90");
    Serve(files);
    EXPECT_THAT(Start(Address()), IsEmpty());
    EXPECT_EQ(TakeErrors().size(), 3);
}

TEST_F(WebContentUpdaterTest, ADamagedCacheHeals)
{
    Serve(WithCatalog(New));
    Start(Address());
    const std::string cached = WebContentConsts::DownloadedContentFolderPath() + "/b.bytes";
    Files::Remove(cached);
    // Turns b.bytes into a folder, so the update has to clear it away before it can write the
    // file.
    Files::Write(cached + "/in a folder of that name", "xx");
    Cache.Write("catalog.bytes", "\x90");
    Cache.Write("catalogHash.bytes", "{");

    EXPECT_EQ(Start(Address()), NewRead);
    // A is not fetched again even though the cached catalog is unusable.
    EXPECT_THAT(Fetched, ElementsAre("b.bytes"));
    EXPECT_EQ(WebContentStorageUtils::ReadHash(Cache), "hash");
}

TEST_F(WebContentUpdaterTest, AFileMissingFromThePackageIsReadFromTheCache)
{
    // The package's catalog still lists b, but its bytes are left out.
    MemoryWebContentStorage package;
    package.Write("catalog.bytes", Shipped->LoadBytes("catalog.bytes").value());
    package.Write("A.bytes", "a1");
    package.Write("c.bytes", "c1");
    Shipped = std::make_shared<MemoryWebContentStorage>(package);
    Serve(WithCatalog(Old));

    EXPECT_EQ(Start(Address()), OldRead);
    EXPECT_THAT(Fetched, ElementsAre("b.bytes"));
}

TEST_F(WebContentUpdaterTest, ACatalogCannotWriteOutsideTheCache)
{
    MemoryWebContentStorage files = WithCatalog({{"../escape.sh", "x"}});
    // The server looks up the bare name; without this entry it would answer 404 and no write would
    // be tried.
    files.Write("escape.sh", "x");
    Serve(files);

    EXPECT_EQ(Start(Address())["escape"], "x");
    EXPECT_THAT(Files::List(Paths::UserData()), Each(testing::StartsWith("DownloadedWebContent/")));
}

TEST_F(WebContentUpdaterTest, WithoutAnAddressTheCachedSetIsUsedOnlyIfItIsWhole)
{
    EXPECT_EQ(Start(""), OldRead);
    Serve(WithCatalog(New));
    Start(Address());
    EXPECT_EQ(Start(""), NewRead);
    // Same length as "b2", so the size gives nothing away. One bad file rejects the whole cached
    // set: A goes back to "a1" too.
    Cache.Write("b.bytes", "xx");
    EXPECT_EQ(Start(""), OldRead);
}

TEST_F(WebContentUpdaterTest, WithCheckingOffOnlyTheShippedSetCounts)
{
    Serve(WithCatalog(New));
    Start(Address());
    // The newer cached set is passed over, and not even the catalog is requested.
    EXPECT_EQ(Start(Address(), false), OldRead);
    EXPECT_THAT(Requests, IsEmpty());

    Shipped = std::make_shared<MemoryWebContentStorage>();
    EXPECT_THAT(Start(Address(), false), IsEmpty());
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("embedded catalog does not exist.")).Times(3));
}

TEST_F(WebContentUpdaterTest, SignalsOnceAMinuteWhileTheStoredHashDiffers)
{
    // Lives through the same frames and the same differing hash as the other updater, but without
    // an address it must stay silent.
    WebContentUpdater withoutAddress("", "hash", true, Shipped);
    int needlessWarnings = 0;
    std::ignore = withoutAddress.ChangeConfig().Subscribe([&] { ++needlessWarnings; });

    Cache.Write("catalogHash.bytes", R"("hash")");
    WebContentUpdater updater(Address(), "hash", true, Shipped);
    int changes = 0;
    std::ignore = updater.ChangeConfig().Subscribe([&] { ++changes; });

    RunFrames(61, 1);
    EXPECT_EQ(changes, 0);
    Cache.Write("catalogHash.bytes", R"("other")");
    // 120 frames of one second span two checks, and the signal repeats because the hash still
    // differs.
    RunFrames(120, 1);
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(needlessWarnings, 0);
}

TEST_F(WebContentUpdaterTest, AnUpdateEndsWithItsUpdater)
{
    Serve(WithCatalog(New));
    auto updater = std::make_unique<WebContentUpdater>(Address(), "hash", true, Shipped);
    const Task<std::optional<ContentSources>> update = updater->UpdateContent(true);
    // Destroyed before any frame has run, so the task must end as cancelled and leave no catalog
    // in the cache.
    updater.reset();

    EXPECT_TRUE(RunUntil([&] { return update.IsCancelled(); }));
    EXPECT_FALSE(Cache.FileExists("catalog.bytes"));
}
}

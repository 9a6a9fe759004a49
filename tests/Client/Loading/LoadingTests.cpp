/*
 * Drives the steps before play starts: the loading screen's bar, the choice of region, the cached
 * phrases and the preloading of pooled objects. The tests share the engine fixture, which gives
 * them a catalogue to load templates from and WriteAsset to put their own JSON assets in it. Such
 * an asset is written before the code that reads it first runs. Expected failures are collected
 * with TakeErrors rather than left in the log.
 */
#include "Client/Loading/CachedLocalization.h"
#include "Client/Loading/LoadingScreen.h"
#include "Client/Loading/RegionChoice.h"
#include "Client/World/AssetPreloader.h"
#include "Engine/Base/Records.h"
#include "Engine/Canvas/Slider.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Runtime/TemplatePool.h"
#include "Support/EngineTest.h"
#include "WebContent/TestContent.h"

using namespace Game;
using namespace testing;

namespace
{
using LoadingTest = Testing::EngineTest;

TEST_F(LoadingTest, TheBarMovesATenthAStepAndTheScreenGoesWhenLoaded)
{
    LoadingScreen& screen = Instantiate(*Catalogue::Get<LoadingScreen>("templates/LoadingScreen"));
    const Slider& bar = *screen.GetSceneObject().FindBelow<Slider>();
    int loadedCount = 0;
    std::ignore = screen.WorldLoaded().Subscribe([&] { ++loadedCount; });

    screen.SetCurrentStep(LoadingStep::UpdatingContent);
    // Progress within a step fills that step's own tenth: half of the stretch from 0.3 to 0.4
    // reads 0.35.
    screen.StepProgress()(0.5f);
    EXPECT_FLOAT_EQ(bar.NormalizedValue(), 0.35f);
    screen.SetCurrentStep(LoadingStep::ParsingContent);
    EXPECT_FLOAT_EQ(bar.NormalizedValue(), 0.4f);
    screen.SetCurrentStep(LoadingStep::LoadingWorld);
    screen.SetCurrentStep(LoadingStep::ConnectingToRealtimeServer);
    EXPECT_FLOAT_EQ(bar.NormalizedValue(), 0.9f) << "it never runs backwards";

    screen.SetCurrentStep(LoadingStep::Loaded);
    EXPECT_FALSE(screen.IsRunning());
    // A step set after Loaded brings the screen back, yet the count below stays at one because
    // only reaching Loaded raises the event.
    screen.SetCurrentStep(LoadingStep::LoadingMetaScene);
    EXPECT_TRUE(screen.IsRunning());
    EXPECT_EQ(loadedCount, 1);
}

TEST_F(LoadingTest, TheFastestRegionThatAnswersIsChosen)
{
    constexpr int64_t None = AuthClient::NoAnswer;
    // Each row holds the ping of the first region, the ping of the second and the expected winner.
    // A tie and a double NoAnswer both go to the region that was added first.
    const std::tuple<int64_t, int64_t, std::string> cases[] = {
        {40, 25, "second"}, {None, 300, "second"}, {25, None, "first"}, {25, 25, "first"}, {None, None, "first"}};
    RegionChoice::Regions regions;
    // Without regions there is no value to return, so callers have to test the result before they
    // use it.
    EXPECT_FALSE(RegionChoice::Fastest(regions, {}));
    for (const char* name : {"first", "second"})
        regions.Set(name, {.OrleansServerRoomId = name});

    for (const auto& [first, second, chosen] : cases)
    {
        AuthClient::PingMap pings;
        pings.Set("first", first);
        pings.Set("second", second);
        EXPECT_EQ(RegionChoice::Fastest(regions, pings).value().OrleansServerRoomId, chosen) << first << " " << second;
    }
}

TEST_F(LoadingTest, CachedPhrasesFallBackByLanguageAndNotByKey)
{
    WriteAsset("settings/CachedLocalization.json", R"({"Type": "CachedLocalization", "Languages": [
        {"LanguageCode": "en-US", "KeyPairs": [{"Key": "yes", "Locale": "Yes"}, {"Key": "no", "Locale": "No"}]},
        {"LanguageCode": "de-DE", "KeyPairs": [{"Key": "yes", "Locale": "Ja"}]}]})");
    LanguageProvider::ChangeLanguage("de-DE");
    EXPECT_EQ(CachedLocalization::Localize("yes"), "Ja");
    // German exists but lacks this key, so the key itself comes back and not the English phrase.
    // French is not in the asset at all, so below the whole language falls back to en-US.
    EXPECT_EQ(CachedLocalization::Localize("no"), "no");
    LanguageProvider::ChangeLanguage("fr-FR");
    EXPECT_EQ(CachedLocalization::Localize("no"), "No");
}

TEST_F(LoadingTest, TheShippedPhraseCacheMatchesTheGameData)
{
    CachedLocalization& cache = *Catalogue::Get<CachedLocalization>(CachedLocalization::AssetPath);
    // This has to be a copy, since UpdatePhrases rewrites the same cache object and a reference
    // would compare it with itself.
    const std::vector<CachedLocaleLanguage> shipped = cache.Languages;
    cache.UpdatePhrases(Testing::ShippedContent());
    EXPECT_TRUE(Records::Equal(shipped, cache.Languages)) << "run the program phrasecache";
}

TEST_F(LoadingTest, ThePreloaderTopsThePoolUpPastBrokenEntries)
{
    WriteAsset("Broken.json", "{");
    WriteAsset("Room.json", R"({"Components": [{"Type": "GarageRoom"}]})");
    PrewarmedAssetsSettings settings;
    // Missing has no asset and is passed over silently, while Broken leaves the one error checked
    // below. The counts for Room are targets and not additions: 2 and then 3 leave 3 idle objects,
    // not 5.
    settings.PrewarmedObjects = {{"Missing", 1}, {"Broken", 1}, {"Room", 2}, {"Room", 3}};
    TemplatePool& pool = SceneObject::Create("Pool").AddComponent<TemplatePool>();

    AssetPreloader preloader;
    Await(preloader.PreloadAssets(&pool, &settings));
    // Releasing before the count checks that the pooled template is still the one the catalogue
    // returns for Room.
    Catalogue::ReleaseUnused();

    EXPECT_EQ(pool.IdleCount(*Catalogue::Get<InitializableComponentBase>("Room")), 3);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Broken")));
}
}

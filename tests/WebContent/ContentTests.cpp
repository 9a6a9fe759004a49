/*
 * Checks loaded content as its users see it: the order and look-up of records, links between
 * tables, failed and repeated loads, translations and small calculations. Tests give some tables
 * as JSON to `ContentWith`, or take packed files from `ContentFilesWith` and replace one with
 * their own bytes. Such files go to `Load`, or through `AllFrom` to `DeserializeFromBinary`, which
 * runs as a task. The fixture fails a test that leaves a logged error untaken.
 */
#include "Engine/Base/Loop.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Tasks/Task.h"
#include "Support/EngineTest.h"
#include "WebContent/Binary/MessagePackWriter.h"
#include "WebContent/ContentError.h"
#include "WebContent/TestContent.h"

using namespace Engine;
using namespace Game;
using namespace Testing;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace
{
using ContentTest = EngineTest;

// All keys share one storage, so a test can take a single key out of the result to make just that
// file missing.
ContentSources AllFrom(MemoryWebContentStorage files)
{
    const auto storage = std::make_shared<MemoryWebContentStorage>(std::move(files));
    ContentSources sources;
    for (const ContentFile& file : ContentSchema::Files())
        sources.emplace(file.Key, storage);
    return sources;
}

template <class Records>
std::vector<int> Ids(const Records& records)
{
    std::vector<int> ids;
    for (const auto& record : records)
        ids.push_back(record.Id);
    return ids;
}

TEST_F(ContentTest, TablesAndChildListsKeepTheOrderOfTheirFiles)
{
    // Price 8 belongs to a bike that does not exist, which does not stop the load. Codes go by
    // exact case, so the mechanism for "Box" is not one of "box".
    const auto content = ContentWith(R"({"bikes": [{"Id": 9}, {"Id": 2}, {"Id": 4}], "bikePrices": [
        {"Id": 7, "BikeId": 2}, {"Id": 1, "BikeId": 9}, {"Id": 3, "BikeId": 2}, {"Id": 8, "BikeId": 77}, {"Id": 5, "BikeId": 2}],
        "cargos": [{"Code": "box"}], "cargoMechanisms": [{"Id": 1, "CargoCode": "Box"}, {"Id": 2, "CargoCode": "box"}]})");

    EXPECT_THAT(Ids(content->Bikes), ElementsAre(9, 2, 4));
    EXPECT_THAT(Ids(content->Bikes.At(2).BikePrices), ElementsAre(7, 3, 5));
    // A child list leads to the same record as the table does.
    EXPECT_EQ(content->Bikes.First()->BikePrices.First(), content->BikePrices.Find(1));
    EXPECT_TRUE(content->Bikes.At(4).BikePrices.empty());
    EXPECT_THAT(Ids(content->Cargos.At("box").Mechanisms), ElementsAre(2));
}

TEST_F(ContentTest, LookUpsUseTheKeyOfTheFileAndChildrenTheFieldOfTheRecord)
{
    MemoryWebContentStorage files = ContentFilesWith(R"({"bikePrices": [{"Id": 1, "BikeId": 50}]})");
    // The key 1 and the `Id` 50 differ on purpose: the table finds the bike under 1, while the
    // price finds its bike by the field, 50.
    files.Write("bikes.bytes", MessagePackWriter().Map(1).Integer(1).Map(1).Text("Id").Integer(50).Bytes());
    Content content;
    content.Load(files);

    EXPECT_FALSE(content.Bikes.Contains(50));
    EXPECT_EQ(content.Bikes.At(1).BikePrices.size(), 1);
}

TEST_F(ContentTest, ALinkLogsEveryMiss)
{
    // The three prices have a known code, one in the wrong case and none at all.
    const auto content = ContentWith(
        R"({"bikes": [{"Id": 1, "DefaultColorId": 404, "BikePrices": [{"MoneyCode": "soft"}, {"MoneyCode": "Soft"}, {}]}]})");
    const WebContent::Bikes& bike = content->Bikes.At(1);

    EXPECT_EQ(bike.BikePrices[0].Money(), content->UiSettings->SoftMoney());
    EXPECT_EQ(bike.BikePrices[1].Money(), nullptr);
    EXPECT_EQ(bike.BikePrices[2].Money(), nullptr);
    EXPECT_EQ(bike.DefaultColor(), nullptr);
    // Asked twice because a miss is not remembered: each call logs its own error.
    EXPECT_EQ(bike.DefaultColor(), nullptr);
    // Taking the errors also clears them, or the fixture would fail the test.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Id Soft not found in Money"), HasSubstr("Id  not found in Money"),
                                          HasSubstr("Id 404 not found in CustomColors"),
                                          HasSubstr("Id 404 not found in CustomColors")));
}

TEST_F(ContentTest, WithoutTheLastFileAllOthersAreStoredAndNoneIsBoundUntilTheRetry)
{
    const ContentSources sources = AllFrom(ContentFilesWith("{}"));
    ContentSources lacking = sources;
    lacking.erase("videoAdSettings");
    Content content;

    // The task keeps the exception until `Result` throws it.
    EXPECT_THAT([&] { content.DeserializeFromBinary(lacking).Result(); },
                ThrowsMessage<ContentError>(HasSubstr("videoAdSettings")));
    // 143 is the number of files before the missing one, so it changes with the schema.
    for (const ContentFile& file : ContentSchema::Files().first(143))
        EXPECT_EQ(file.In(content).size(), file.In(ShippedContent()).size()) << file.Key;
    EXPECT_TRUE(content.Bikes.First()->BikeAvailableColors.empty());
    // Null without a logged error, which the fixture would report; links stay silent until they
    // are bound.
    EXPECT_EQ(content.Bikes.First()->DefaultColor(), nullptr);

    // The retry goes into the same object and now binds the records to each other.
    content.DeserializeFromBinary(sources).Result();
    EXPECT_FALSE(content.Bikes.First()->BikeAvailableColors.empty());
    EXPECT_NE(content.Bikes.First()->DefaultColor(), nullptr);
}

TEST_F(ContentTest, ADamagedTableFailsTheLoadEvenIfNothingLinksToIt)
{
    MemoryWebContentStorage files = ContentFilesWith("{}");
    // These bytes are no table, and the load must notice that although no other record asks for
    // one of these.
    files.Write("styleRanks.bytes", "rubbish");
    Content content;

    EXPECT_THAT([&] { content.Load(files); }, ThrowsMessage<ContentError>(HasSubstr("styleRanks.bytes")));
    EXPECT_TRUE(content.StyleRanks.empty());
}

TEST_F(ContentTest, ALargeSetLetsFramesPass)
{
    MemoryWebContentStorage files = ContentFilesWith("{}");
    // An empty map followed by a mebibyte of spaces: large in bytes, but with no records to
    // decode.
    files.Write("clientBuilds.bytes", "\x80" + std::string(1 << 20, ' '));
    Content content;

    const Task<> load = content.DeserializeFromBinary(AllFrom(files));
    // The load has paused to let frames run, so it cannot finish without them.
    EXPECT_FALSE(load.IsDone());
    RunFrames(2);
    EXPECT_TRUE(load.IsSucceeded());
}

TEST_F(ContentTest, ValidationNamesTheFirstEmptyTable)
{
    MemoryWebContentStorage files = ContentFilesWith("{}");
    // 0x80 is an empty map. Both tables are empty, and the message names Districts although goals
    // was replaced first: the order of the checks decides.
    files.Write("goals.bytes", "\x80");
    files.Write("Districts.bytes", "\x80");
    Content content;
    content.Load(files);

    testing::MockFunction<void(bool, const std::optional<std::string>&)> callback;
    EXPECT_CALL(callback,
                Call(false, testing::Optional(std::string("Content validation failed. Districts data not found."))));
    // Shipped content passes, and then there is no message.
    EXPECT_CALL(callback, Call(true, testing::Eq(std::nullopt)));
    content.Validate(callback.AsStdFunction());
    ShippedContent().Validate(callback.AsStdFunction());
}

TEST_F(ContentTest, AmbiguousTranslationsFailTheLoad)
{
    // Gives goal 101 two translations in the same language. The language comes as encoded bytes,
    // so that it can also be nil.
    const auto loadWithTwoTranslations = [](const std::string& language) {
        MessagePackWriter table;
        table.Map(2);
        for (const int id : {1, 2})
            table.Integer(id).Map(2).Text("GoalsId").Integer(101).Text("LanguagesCode").Raw(language);
        MemoryWebContentStorage files = ContentFilesWith(R"({"goals": [{"Id": 101}]})");
        files.Write("goals_translations.bytes", table.Bytes());
        Content().Load(files);
    };

    EXPECT_THAT([&] { loadWithTwoTranslations(MessagePackWriter().Text("ko-KR").Bytes()); },
                ThrowsMessage<ContentError>(HasSubstr("101 is translated twice into ko-KR")));
    EXPECT_THAT([&] { loadWithTwoTranslations(MessagePackWriter().Nil().Bytes()); },
                ThrowsMessage<ContentError>(HasSubstr("a translation of 101 has no language")));
}

TEST_F(ContentTest, SubscribersFollowTheLanguageAndFallBackToEnglish)
{
    const auto content = ContentWith(
        R"({"phrases": [{"Code": "hi", "Text": {"en-US": "Hello", "ko-KR": "안녕"}}, {"Code": "rare", "Text": {"ko-KR": "드문"}}]})");
    // Subscribing shows "Hello" at once. Each change to ko-KR shows the Korean text, even the
    // repeated one; "ko-kr" is no known code and falls back to English. After `Dispose` nothing
    // more arrives, which makes four texts.
    std::vector<std::string> shown;
    Disposable subscription = content->Phrases.At("hi").TranslationsResolve.Subscribe(
        [&](const auto* translation) { shown.push_back(translation->Text); });

    LanguageProvider::ChangeLanguage("ko-KR");
    LanguageProvider::ChangeLanguage("ko-KR");
    LanguageProvider::ChangeLanguage("ko-kr");
    subscription.Dispose();
    LanguageProvider::ChangeLanguage("en-US");

    EXPECT_THAT(shown, ElementsAre("Hello", "안녕", "안녕", "Hello"));
    // The language is en-US again, and this phrase has no English text to fall back to.
    EXPECT_EQ(content->Phrases.At("rare").TranslationsResolve.Translate(), nullptr);
}

TEST_F(ContentTest, TheSavedLanguageOutlivesARestartAndTheCurrentOneDoesNot)
{
    LanguageProvider::ChangeLanguage("ko-KR");
    Preferences::Save();
    // Stands for a restart: the current language returns to its default, while the saved one is
    // read back.
    Loop::Reset();

    EXPECT_EQ(LanguageProvider::Code(), "en-US");
    EXPECT_EQ(LanguageProvider::LocalLanguageCode(), "ko-KR");
}

TEST_F(ContentTest, CurvesAndRatesGoByOrderWithinTheirCategory)
{
    // The entries are out of order on purpose, and "cargoIntegrity" in another case is a category
    // of its own.
    const auto content = ContentWith(R"({"missionGeneratorSettings": [{"Id": 1,
        "GenericSettingsResolve": [
            {"Code": "b", "Category": "CargoIntegrity", "Order": 2, "Threshold": 1.0, "Value": 0.9},
            {"Code": "a", "Category": "CargoIntegrity", "Order": 1, "Threshold": 0.5, "Value": 0.7},
            {"Code": "c", "Category": "cargoIntegrity", "Order": 0, "Threshold": 9, "Value": 5}],
        "DifficultyModifiers": [
            {"Category": "RatesOnePoint", "Order": 2, "Coefficient": 3},
            {"Category": "RatesTimedReward", "Order": 1, "Coefficient": 8},
            {"Category": "RatesOnePoint", "Order": 1, "Coefficient": 2},
            {"Category": "RatesOnePoint", "Order": 1, "Coefficient": 1}]}]})");
    const WebContent::MissionGeneratorSettings& settings = *content->MissionGeneratorSettings.First();

    // The first threshold that is not below the input decides: 0.5 gives 0.7, and 0.51 passes on
    // to the threshold 1.0 and gives 0.9. Beyond the last threshold, and for NaN, the result is 1.
    for (const auto& [input, value] : {std::pair{-3.f, 0.7f}, {0.5f, 0.7f}, {0.51f, 0.9f}, {1.2f, 1.f}, {NAN, 1.f}})
        EXPECT_EQ(settings.GetGenericCoefficientByCode("CargoIntegrity", input), value) << input;
    // Rates of equal `Order` stay as in the file, 2 before 1; the one of the other category is
    // left out.
    EXPECT_THAT(settings.OnePointRates(), ElementsAre(2, 1, 3));
}

TEST_F(ContentTest, TheLastIntervalReachedPaysWhateverItsBorder)
{
    const auto content = ContentWith(
        R"({"mechanisms": [{"Id": 1, "Intervals": [{"Border": 20, "Reward": 12}, {"Border": 10, "Reward": 5}]}, {"Id": 2}]})");

    // A progress of 25 reaches both borders, and the later entry pays 5 although the border of the
    // first is higher. Below both, and without intervals, the reward is 0.
    for (const auto& [progress, reward] : {std::pair{25, 5}, {10, 5}, {9, 0}})
        EXPECT_EQ(content->Mechanisms.At(1).CalcMechanismReward(progress), reward) << progress;
    EXPECT_EQ(content->Mechanisms.At(2).CalcMechanismReward(25), 0);
}

TEST_F(ContentTest, ExchangesRoundUpInWholeNumbers)
{
    // 5 wanted at 3 for 2 is 7.5, so 8; wanting 0 costs as much as wanting 1. 16777217 is the
    // first whole number that a float cannot hold. There is no cost if the target amount is 0 or
    // the result exceeds an int.
    const std::tuple<int, int, int, std::optional<int>> cases[] = {
        {3, 2, 5, 8},
        {3, 2, 0, 2},
        {1, 1, 16'777'217, 16'777'217},
        {3, 0, 5, std::nullopt},
        {100, 1, INT32_MAX, std::nullopt},
    };
    for (const auto& [source, target, wanted, cost] : cases)
        EXPECT_EQ((WebContent::MoneyExchanges{.SourceAmount = source, .TargetAmount = target}.SourceAmountFor(wanted)),
                  cost);
}

TEST_F(ContentTest, CollectablesAreFoundByCodeAndDistrict)
{
    const auto content = ContentWith(
        R"({"collectables": [{"Code": "b", "DistrictSecondaryKey": "port"}, {"Code": "x"}, {"Code": "a", "DistrictSecondaryKey": "port"}]})");

    EXPECT_THAT(content->GetCollectablesInsideDistrict("port"),
                ElementsAre(content->GetCollectable("b"), content->GetCollectable("a")));
    // An empty district finds nothing, not even "x", which has no district.
    EXPECT_TRUE(content->GetCollectablesInsideDistrict("").empty());
    EXPECT_EQ(content->GetCollectable("c"), nullptr);
}
}

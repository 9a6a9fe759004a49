/*
 * Checks how texts are found, filled in and kept up to date when the language changes.
 * StartLocalization sets the device's language, registers the system and initialises it; after
 * that the tests bind labels or callbacks and switch with ChangeLanguage. A binding calls back at
 * once and again on a switch, until it is disposed.
 */
#include "Client/UI/Localization/KoreanTextCorrector.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Engine/Canvas/CanvasTest.h"
#include "Engine/Device/Device.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/UserTest.h"

#include <cstdlib>

using namespace Game;
using testing::ElementsAre;

namespace
{
// The line break in "lines" reaches the phrase as a backslash and an n. "english" and "korean"
// each lack the other language, and the first default language is hidden.
constexpr std::string_view Phrases = R"({
    "languages": [{"Code": "xx", "Default": true, "Hidden": true}, {"Code": "en-US"}, {"Code": "ko"},
                  {"Code": "de-DE", "Default": true}],
    "phrases": [{"Code": "lines", "Text": {"en-US": "one\\ntwo", "ko": "하나\\n둘"}},
                {"Code": "english", "Text": {"en-US": "{0} has {1:N0}"}},
                {"Code": "korean", "Text": {"ko": "한국어"}},
                {"Code": "short_meter", "Text": {"en-US": "m", "ko": "미터"}}]})";

LocalizationSystem& StartLocalization(const Content& content, User* user, const char* deviceLanguage)
{
    // The device's language is read from the environment, so both variables must be set before
    // Init.
    for (const char* variable : {"LANGUAGE", "LC_ALL"})
        setenv(variable, deviceLanguage, 1);
    auto& system = SceneObject::Create("Localization").AddComponent<LocalizationSystem>();
    ClientDependenciesAsset::Instance().Set({.Content = &content, .User = user, .LocalizationSystem = &system});
    // Whoever asks before Init waits, and gets the code that Init settles on.
    const Task<std::string> chosen = system.LanguageIsSetTo();
    EXPECT_FALSE(chosen.IsDone());
    system.Init({});
    EXPECT_EQ(chosen.Result(), system.Code());
    return system;
}

class Localization : public Testing::CanvasTest
{
protected:
    const std::unique_ptr<Content> GameData = Testing::ContentWith(Phrases);
    // Must stay below GameData, which its initialiser dereferences.
    LocalizationSystem& System = StartLocalization(*GameData, nullptr, "en_US.UTF-8");
};

TEST_F(Localization, BindingsFollowTheLanguageAndFallBack)
{
    const std::array<std::string, 3> cases[] = {
        {" lines ", "one\ntwo", "하나\n둘"},
        {"english", "{0} has {1:N0}", "{0} has {1:N0}"},
        {"korean", "korean", "한국어"},
        {" unknown", " unknown", " unknown"},
        {"", "", ""},
    };
    // Keys are looked up without their outer spaces, but an unknown key is shown as written. A
    // phrase without the current language shows its English text, and one without that shows its
    // key.
    for (const auto& [key, english, korean] : cases)
    {
        std::string shown = "nothing";
        System.ChangeLanguage("en-US");
        Disposable binding = System.Localize(key, [&](const std::string& text) { shown = text; });
        EXPECT_EQ(shown, english);
        System.ChangeLanguage("ko");
        binding.Dispose();
        // The binding is gone by now, so this switch must leave the Korean text in place.
        System.ChangeLanguage("en-US");
        EXPECT_EQ(shown, korean);
    }
    // Translate gives the raw phrase: the break is still escaped, and a phrase with no text in
    // this language gives nothing.
    EXPECT_EQ(System.Translate("lines"), "one\\ntwo");
    EXPECT_EQ(System.Translate("korean"), std::nullopt);
    EXPECT_EQ(System.Translate("unknown"), "unknown");
}

TEST_F(Localization, LabelsTakeValuesLetterForLetterAndFormattersAnew)
{
    Show(R"({"Name": "A", "Components": [{"Type": "Label"}]})");
    Label& label = At<Label>("A");
    DisposableSlot binding;
    binding = System.Localize(&label, "english", {"<b>Ace", 1200});
    EXPECT_EQ(label.ShownText(), "<b>Ace has 1,200");
    binding = System.Localize(&label, "english", {PhraseValue::Markup("<b>Ace"), 3});
    EXPECT_EQ(label.ShownText(), "Ace has 3");
    // A phrase as a value is translated again on a switch, even if the sentence around it has only
    // English.
    binding = System.Localize(&label, "english", {PhraseValue::Phrase("short_meter"), 3});
    System.ChangeLanguage("ko");
    EXPECT_EQ(label.ShownText(), "미터 has 3");
    System.ChangeLanguage("en-US");
    binding = System.Localize(&label, "{0} by", {PhraseValue::Phrase("short_meter")});
    System.ChangeLanguage("ko");
    EXPECT_EQ(label.ShownText(), "미터 by");
    System.ChangeLanguage("en-US");

    int count = 0;
    binding = TextLabelExtensions::Localize(&label, GameData.get(), "short_meter",
                                            LocalizationPrefixFormatter{[&] { return std::to_string(++count); }});
    System.ChangeLanguage("ko");
    EXPECT_EQ(label.GetText(), "2미터");
    EXPECT_EQ(System.LocalizationHelper()->GetDistanceMetersUIBetweenPoints({}, {12.2f, 0, 0}),
              "13<size=60%>미터</size>");
}

TEST_F(Localization, ALocalizedTextFollowsOnlyWhileItIsEnabled)
{
    SceneObject& canvas = Show(R"({"Name": "A", "Template": "templates/controls/Button",
                                   "Components": [{"Type": "LocalizedText", "Key": "short_meter"}]})");
    canvas.SetActive(false);
    System.ChangeLanguage("ko");
    // A switch while inactive is not followed; enabling catches up on it at once.
    EXPECT_EQ(At<Label>("A/Text").GetText(), "m");
    canvas.SetActive(true);
    EXPECT_EQ(At<Label>("A/Text").GetText(), "미터");
}

TEST_F(Localization, KoreanWordsAreKeptWholeInTextsOfSeveralLines)
{
    Show(
        R"({"Name": "A", "Components": [{"Type": "UiRect", "Size": [100, 100]}, {"Type": "Label", "Text": "도시로 나가기"}]})");
    // At a width of 100 the text needs several lines, so each word is wrapped and followed by a
    // space, the last one too.
    for (const char* code : {"ko", "ko-KR"})
        EXPECT_EQ(KoreanTextCorrector::CorrectorText(&At<Label>("A"), code),
                  "<nobr>도시로</nobr> <nobr>나가기</nobr> ");
    // "kok" is another language that merely starts with the same letters.
    EXPECT_EQ(KoreanTextCorrector::CorrectorText(&At<Label>("A"), "kok-IN"), "도시로 나가기");
    At("A").SetWidth(900);
    EXPECT_EQ(KoreanTextCorrector::CorrectorText(&At<Label>("A"), "ko"), "도시로 나가기");
}

TEST_F(Localization, OnlyWebLinksAreOpened)
{
    Show(R"({"Name": "A", "Components": [{"Type": "Label", "Align": "Center"}, {"Type": "TextLinksOpener"}]})");
    std::vector<std::string> opened;
    DisposableSlot browser;
    browser = Device::RedirectBrowser([&](const std::string& url) { opened.push_back(url); });
    for (const char* text : {R"(<link="https://a.test/">terms)", R"(<link="file:///bin/sh">terms)", "terms"})
    {
        At<Label>("A").SetText(text);
        Click({640, 360});
    }
    EXPECT_THAT(opened, ElementsAre("https://a.test/"));
    EXPECT_EQ(TakeErrors().size(), 1);
}

struct LanguageChoice : Testing::UserTest
{
    LanguageChoice() : UserTest(Phrases) {}
};

TEST_F(LanguageChoice, IsThePlayersElseTheDevicesElseTheDefault)
{
    // An empty stored language falls through to the device, whose "ko_KR.UTF-8" is reduced to
    // "ko". The hidden "xx" is passed over, which leaves the default "de-DE". A stored "tlh" is
    // kept although no such language is listed.
    const std::array<const char*, 3> cases[] = {
        {"", "ko_KR.UTF-8", "ko"}, {"", "xx_XX", "de-DE"}, {"en-US", "ko_KR", "en-US"}, {"tlh", "ko_KR", "tlh"}};
    for (const auto& [stored, device, chosen] : cases)
    {
        Await(Me().Settings().ChangeLanguage(stored));
        LocalizationSystem& system = StartLocalization(*GameData, &Me(), device);
        EXPECT_EQ(system.Code(), chosen);
        // The choice is written back to the player's settings, which may take some frames.
        EXPECT_TRUE(RunUntil([&] { return Me().Settings().GetCurrentLanguage() == chosen; }));
        system.Dispose();
    }
}
}

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "Shared/User/Parts/DailyTask.h"
#include "WebContent/TestContent.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <map>
#include <set>

using namespace Engine;

// A phrase's key is lower-case words with "_" between them. It is written whole wherever it is named, never composed,
// so that it can be found here.

namespace
{
/// What looks like a key and begins as one does, but is another name.
constexpr std::string_view OtherNames[] = {
    // What analytics hears
    "bike_purchase", "collectable_", "error_screen", "garage_purchase", "push_global", "push_onoff", "push_time_from",
    "push_time_to", "quest_bike_delivery_cancel", "quest_bike_delivery_start", "quest_campaign_delivery_start",
    "quest_campaign_pursuit_start", "quest_campaign_stunt_start", "quest_delivery_cancel", "quest_delivery_start",
    "quest_fast_track_cancel", "quest_fast_track_start", "quest_pursuit_cancel", "quest_pursuit_start",
    "quest_stunt_cancel", "quest_stunt_start", "stunt_dangerousdriving", "stunt_rang",
    // Why a bike is put back on the road
    "bike_crashed", "event_race_city_mission_started", "event_race_track_mission_started",
    "event_race_track_race_started",
    // A layout of the controls
    "cross_1"};

/// With the enumeration whose texts fill the gap.
const std::map<std::string_view, EnumDesc> ComposedKeys = {
    {"dailyquest_hint_{0}", DescOf(Game::TaskType())},
};

/// A text that follows one of these on the line must be a key, also one that begins as no other does.
constexpr std::string_view Askers[] = {"\"Key\": ", "Localize(", "Translate(", "Notifier("};

struct Naming
{
    std::string Text;
    std::string File;
    bool MustBeKey = false;
};

bool IsAsked(std::string_view before)
{
    return std::ranges::any_of(Askers, [&](std::string_view asker) {
        const size_t place = before.rfind(asker);
        return place != before.npos && before.find('"', place + asker.size()) == before.npos;
    });
}

/// Also the beginning of a composed one.
bool LooksLikeAKey(std::string_view text)
{
    const auto isOfAKey = [](char c) { return c == '_' || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9'); };
    const std::string_view start = text.substr(0, text.find('{'));
    return !start.empty() && std::ranges::all_of(start, isOfAKey);
}

void AddNaming(const Naming& naming, std::vector<Naming>& namings)
{
    const auto composed = ComposedKeys.find(naming.Text);
    if (composed == ComposedKeys.end())
        return namings.push_back(naming);
    for (const EnumDesc::Entry& entry : composed->second.Entries)
        namings.push_back({Format(naming.Text, entry.Text), naming.File, true});
}

void AddNamings(std::string_view line, const std::string& file, std::vector<Naming>& namings)
{
    for (size_t start = line.find('"'); start != line.npos;)
    {
        const size_t end = line.find('"', start + 1);
        if (end == line.npos)
            break;
        const std::string_view before = line.substr(0, start);
        // The phrases themselves, and other records.
        if (!before.ends_with("\"Code\": "))
        {
            const std::string_view text = line.substr(start + 1, end - start - 1);
            AddNaming({std::string(text), file, LooksLikeAKey(text) && IsAsked(before)}, namings);
        }
        start = line.find('"', end + 1);
    }
}

/// Every text in quotation marks below the folder.
std::vector<Naming> NamingsIn(const std::string& folder)
{
    std::vector<Naming> namings;
    for (const std::string& file : Files::List(folder))
        if (file.ends_with(".cpp") || file.ends_with(".h") || file.ends_with(".json"))
            for (const std::string& line : Text::Split(*Files::Read(folder + file), '\n'))
                AddNamings(line, file, namings);
    EXPECT_FALSE(namings.empty());
    return namings;
}

/// With its "_"; empty if it is the only one.
std::string FirstWord(std::string_view key)
{
    return std::string(key.substr(0, key.find('_') + 1));
}

const std::string Sources = Paths::Assets() + "/../src/";

TEST(Phrases, ExistWhereverTheyAreNamed)
{
    const auto& phrases = Testing::ShippedContent().Phrases;
    std::set<std::string> firstWords;
    for (const Game::WebContent::Phrases& phrase : phrases)
        firstWords.insert(FirstWord(phrase.Code));
    firstWords.erase("");

    for (const std::string& folder : {Paths::Asset("templates/"), Sources + "Client/", Sources + "Workshop/"})
        for (const auto& [text, file, mustBeKey] : NamingsIn(folder))
        {
            const bool isKey = mustBeKey || (LooksLikeAKey(text) && firstWords.contains(FirstWord(text)));
            EXPECT_TRUE(!isKey || phrases.Find(text) || std::ranges::count(OtherNames, text))
                << file << " names " << text;
        }
}

TEST(Phrases, AreAllNamed)
{
    std::set<std::string> named;
    for (const std::string& folder : {Sources, Paths::Assets() + "/"})
        for (const Naming& naming : NamingsIn(folder))
            named.insert(naming.Text);
    for (const Game::WebContent::Phrases& phrase : Testing::ShippedContent().Phrases)
        EXPECT_TRUE(named.contains(std::string(phrase.Code))) << "nothing shows " << phrase.Code;
}
}

/*
 * Checks that the packer refuses faulty texts with a message that names the place and the fault.
 * `FaultOf` adds one JSON text to the shipped content, packs both and returns the message. The
 * first test has faults in the form of the data, the second records that are well formed but refer
 * to something absent or lack what they need.
 */
#include "Engine/Base/Paths.h"
#include "WebContent/ContentError.h"
#include "WebContent/TestContent.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace Game;
using testing::HasSubstr;

namespace
{
/// What the packer says to the shipped texts and one more.
std::string FaultOf(std::string_view json)
{
    // The shipped texts are read once; each case works on a copy, so no case sees the records of
    // another.
    static const ContentPacker shipped = [] {
        ContentPacker packer;
        packer.AddFolder(Paths::Asset("content"));
        return packer;
    }();
    try
    {
        ContentPacker packer = shipped;
        packer.AddText("new.json", json);
        packer.Pack();
        // Matches none of the expected messages, so a fault that goes unnoticed fails the test.
        return "no fault";
    }
    catch (const ContentError& error)
    {
        return error.what();
    }
}

TEST(ContentPacker, RefusesWhatItCannotStore)
{
    // The shipped bikes already use Id 1, so giving it again is a fault, while 90 is free. Records
    // nested in a district are held to the rules of their own table, goals.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"bicycles": []})", R"(no table "bicycles")"},
        {R"({"bikes": [{"Id": 90, "Titel": "x"}]})", R"(Bikes has no field "Titel" (in bikes 90))"},
        {R"({"bikes": [{"Id": 90, "Order": "first"}]})", "(in bikes 90)"},
        {R"({"bikes": [{"Id": 90, "Order": 2147483648}]})", "a whole number of 32 bits"},
        {R"({"bikes": [{"Title": "x"}]})", "a record of bikes needs its Id"},
        {R"({"bikes": [{"Id": 1}]})", "bikes 1 is given twice"},
        {R"({"uiSettings": {}})", "uiSettings is given twice"},
        {R"({"Districts": [{"Id": 90, "DistrictGoalsResolve": [{"X": 1}]}]})", "a record of goals needs its Id"},
        {R"({"phrases": [{"Code": "x", "Text": {"en-US": "a", "en-US": "b"}}]})", R"("en-US" is given twice)"},
    };
    for (const auto& [json, fault] : cases)
        EXPECT_THAT(FaultOf(json), testing::AllOf(HasSubstr("new.json: line 1"), HasSubstr(fault)));
}

TEST(ContentPacker, RefusesWhatWouldBreakTheGameLater)
{
    // References and kinds go by exact spelling: "soft" is a known money and "gems" is not, and
    // "earnmoney" differs from "earnMoney". A phrase needs a text in both en-US and ko-KR.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"bikePrices": [{"Id": 90, "BikeId": 1, "MoneyCode": "gems"}]})",
         "bikePrices 90: MoneyCode gems is not in Money"},
        {R"({"bikePrices": [{"Id": 90, "MoneyCode": "soft"}]})", "bikePrices 90: BikeId is missing"},
        {R"({"garages": [{"Code": "x", "TitlePhrase": "typo"}]})",
         R"(garages "x": TitlePhrase typo is not in Phrases)"},
        {R"({"phrases": [{"Code": "x", "Text": {"ko-KR": "a"}}]})", R"(phrases "x": it has no Text in en-US)"},
        {R"({"phrases": [{"Code": "x", "Text": {"en-US": "a"}}]})", R"(phrases "x": it has no Text in ko-KR)"},
        {R"({"phrases": [{"Code": "x", "Text": {"en-US": "a", "xx": "b"}}]})", "LanguagesCode xx is not in Languages"},
        {R"({"phrases": [{"Code": "x", "Text": {"en-US": "a"}}], "phrases_translations": [{"Id": 90000, "PhrasesCode": "x", "LanguagesCode": "en-US"}]})",
         R"("x" in "en-US" is given twice)"},
        {R"({"customFlags": [{"Id": 90, "Preset": "icons/Typo"}]})",
         "customFlags 90: Preset icons/Typo names no asset"},
        {R"({"bikes": [{"Id": 90, "DefaultColorId": 1, "Archetype": "Typo"}]})",
         "bikes 90: Archetype Typo names no asset"},
        {R"({"customColors": [{"Id": 90, "Preset": "#12"}]})", "customColors 90: Preset #12 is no colour"},
        {R"({"goals": [{"Id": 900, "DistrictId": 1, "X": 1, "Kind": "earnmoney"}]})",
         "goals 900: Kind earnmoney is none of: earnMoney"},
        {R"({"skills": [{"Id": 90}]})", "skills 90: MaxValue must be above 0"},
        {R"({"mechanisms": [{"Id": 90}]})", "mechanisms 90: the last Border"},
        {R"({"mechanisms": [{"Id": 90, "Type": "FLIGHT", "Variants": [{"Item": "7"}]}]})", "names no tuning"},
    };
    for (const auto& [json, fault] : cases)
        EXPECT_THAT(FaultOf(json), testing::AllOf(HasSubstr("new.json: line 1"), HasSubstr(fault)));
}
}

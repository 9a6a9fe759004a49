/*
 * Reads records from JSON, writes them back and checks what is refused. The tables made by the
 * DESCRIBE macros name the fields, and Records follows them for reading, writing, copying,
 * comparing and resetting. Whole builds on Part, so the fields of the base come first in the text.
 * Sample is written exactly as ToText writes it, which lets a round trip be compared as plain
 * text.
 */
#include "Engine/Base/Color.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Base/Records.h"

#include <gmock/gmock.h>

#include <cstdlib>

using namespace Engine;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace
{
enum class Side : uint8_t
{
    // The gap between 0 and 5 shows that the value itself is written, not its place in the list.
    Left,
    Right = 5,
};
DESCRIBE_ENUM(Side, Left, Right)

struct Part
{
    RECORD(Part)

    int Id = -1;
    std::optional<std::string> Note;
};
DESCRIBE(Part, FIELD_AS(Id, "id"), FIELD(Note));

struct Whole : Part
{
    RECORD(Whole)

    float Weight = 0;
    Side Stand = Side::Left;
    Color Paint;
    std::vector<Part> Parts;
    OrderedMap<int64_t, bool> Owned;
};
DESCRIBE_DERIVED(Whole, Part, FIELD(Weight), FIELD(Stand), FIELD(Paint), FIELD(Parts), FIELD(Owned));

// An empty note and a missing one must stay apart, the first key of Owned needs more than 32 bits,
// and its keys are not in numeric order.
constexpr std::string_view Sample = R"({"id":1,"Note":"","Weight":0.1,"Stand":5,"Paint":"#FF8800",)"
                                    R"("Parts":[{"id":2,"Note":null}],"Owned":{"9000000000":true,"3":false}})";

TEST(RecordsTest, WritesWhatItReadInTheOrderOfTheTable)
{
    const auto whole = Records::FromText<Whole>(Sample);
    EXPECT_EQ(Records::ToText(whole), Sample);
    EXPECT_THAT(Records::ToText(whole, {.EnumsAsText = true, .SkipNone = true}),
                HasSubstr(R"("Stand":"Right","Paint":"#FF8800","Parts":[{"id":2}])"));
}

TEST(RecordsTest, CopiesComparesAndResets)
{
    const auto whole = Records::FromText<Whole>(Sample);
    Whole copy;
    Records::Copy(whole, copy);
    EXPECT_TRUE(Records::Equal(whole, copy));
    // The note was null and is now empty, which counts as a difference. It also shows that the
    // copy has parts of its own.
    copy.Parts[0].Note = "";
    EXPECT_FALSE(Records::Equal(whole, copy));
    Records::ResetToDefaults(copy);
    EXPECT_EQ(Records::ToText(copy), Records::ToText(Whole()));
}

TEST(RecordsTest, TheRulesDecideAboutCaseAndStrangers)
{
    const Json json = Json::Parse(R"({"ID": 4, "stand": "right", "Weight": null, "extra": [{}]})");
    // The name differs in case from id, so the default of -1 stays, and the null and the unknown
    // name do no harm. IgnoreCase covers names of fields and of enum values alike.
    EXPECT_EQ(Records::FromJson<Whole>(json).Id, -1);
    EXPECT_EQ(Records::FromJson<Whole>(json, {.IgnoreCase = true}).Stand, Side::Right);
    EXPECT_THROW(Records::FromJson<Whole>(json, {.IsStrict = true}), JsonError);
}

TEST(RecordsTest, EveryNumberIsReadToItsLastDigit)
{
    // The last number is a hair above the middle between two doubles, so its final digit decides
    // that it becomes 9007199254740994 and not 9007199254740992.
    for (const char* text : {"0.1", "-2.5E+3", "0e40", "0.0000000000000000000000000", "1e-400", "5e-324",
                             "1.7976931348623157e308", "9007199254740993.0000000000000000000001"})
        EXPECT_EQ(Json::Parse(text).AsNumber(), std::strtod(text, nullptr)) << text;
}

TEST(RecordsTest, RefusesWhatDoesNotFit)
{
    // The length of 4 keeps the zero byte inside the string, which would otherwise end there. The
    // million brackets must be refused by depth before reading them exhausts the stack.
    const std::pair<std::string, std::string> cases[] = {
        {R"({"id": 2147483648})", "fits 32 bits"},
        {R"({"Stand": -1})", "fits 8 bits"},
        {R"({"Stand": "Up"})", "one of Left, Right"},
        {R"({"Weight": 1e60})", "single precision"},
        {R"({"Paint": "red"})", "a colour like"},
        {R"({"Owned": {"x": true}})", "a whole number"},
        {"{\"Parts\": [{},\n{\"id\": true}]}", "line 2: expected a whole number, found true (at Parts[1].id)"},
        {"[]", "expected an object"},
        {"", "ends too early"},
        {std::string("{}\0x", 4), "zero byte"},
        {std::string(1'000'000, '['), "Nested deeper"},
    };
    for (const auto& [text, reason] : cases)
        EXPECT_THAT([&] { Records::FromText<Whole>(text); }, ThrowsMessage<JsonError>(HasSubstr(reason)));
}
}

/*
 * Checks formatting with numbered places, parsing of numbers and the handling of UTF-8. Malformed
 * formats are reported through the log and returned as they are, while text that is no number
 * gives no value. Broken UTF-8 becomes replacement characters, so reading can go on behind it.
 */
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Support/EngineTest.h"

using namespace Engine;

using FormatTest = Testing::EngineTest;

TEST_F(FormatTest, FillsPlaces)
{
    // Halves are rounded away from zero by the decimal digits as written: 2.675 gives 2.68
    // although the nearest double is slightly less. A result of zero loses its minus, and padding
    // counts characters, so é takes one place of three.
    const std::pair<std::string, const char*> cases[] = {
        {Format("{1} {0} {{{1}}}", "a", 2), "2 a {2}"},
        {Format("{0} {1} {2}", 0.1f, 1e7, INT64_MIN), "0.1 10000000 -9223372036854775808"},
        {Format("{0:00}:{1:00}:{2:D3}", 5, 59.6f, -7), "05:60:-007"},
        {Format("{0:F0} {1:F0} {2:F1} {3:F2} {4:F1}", 2.5, -0.4f, 99.95f, 2.675, 3), "3 0 100.0 2.68 3.0"},
        {Format("{0:N0} {1:#,0.0#} {2:0.##}", 1234567, 1000.5, 2.0f), "1,234,567 1,000.5 2"},
        {Format("[{0,4}|{1,-3}|{2,5:F1}]", 12, "é", 1.25), "[  12|é  |  1.3]"},
        {Format("{0:X2}{1:x} {2:F0}", 10, 255, NAN), "0Aff NaN"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(text, expected);
}

TEST_F(FormatTest, AMalformedFormatIsLoggedAndShownUnchanged)
{
    for (const char* format :
         {"{", "a}", "{1}", "{}", "{-1}", "{name}", "{0:Q}", "{0,x}", "{0,999999999}", "{0:F999999999}", "{0:\xff}"})
    {
        EXPECT_EQ(Format(format, 1), format);
        // Taking the errors also empties the list, so each format has to log exactly one. {1} is
        // among them because there is only one argument.
        EXPECT_EQ(TakeErrors().size(), 1u);
    }
}

TEST(Text, ParsesOnlyWholeNumbers)
{
    EXPECT_EQ(Text::ParseInt(" +12\n"), 12);
    EXPECT_EQ(Text::ParseFloat("-1.5e2"), -150.0f);
    // Neither parser may take any of these. 1e99 is a proper number but too large for a float.
    for (const char* text : {"", "+", "+-1", "1,5", "12a", "nan", "inf", "1e99"})
        EXPECT_FALSE(Text::ParseInt(text) || Text::ParseFloat(text)) << text;
    EXPECT_FALSE(Text::ParseInt("2147483648"));
}

TEST(Text, CountsCharactersAndSurvivesBrokenOnes)
{
    const std::string text = "aé€😀";
    EXPECT_EQ(Text::Decode(text), U"aé€😀");
    EXPECT_EQ(Text::Encode(U"aé€😀"), text);
    // Three characters are six bytes here: 1 + 2 + 3.
    EXPECT_EQ(Text::Cut(text, 3), "aé€");
    EXPECT_TRUE(Text::EqualsIgnoreCase("Éa Жё", "éA жЁ"));
    // In turn: a stray continuation byte, an overlong form, a sequence cut short, a surrogate and
    // a value above U+10FFFF. Each gives one replacement character and leaves the z intact.
    for (const char* broken : {"\x80", "\xC0\xAF", "\xE2\x82", "\xED\xA0\x80", "\xF4\x90\x80\x80"})
        EXPECT_EQ(Text::Decode(std::string(broken) + "z"), U"\uFFFDz");
}

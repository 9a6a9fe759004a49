/*
 * Checks how a label turns markup into shown text, measures it, breaks it into lines, shrinks it
 * and finds links in it. The tests share one label, 400 by 100 with a font size of 20, which the
 * fixture shows in the middle of the screen. The helpers change that label as they measure, so the
 * order of calls matters.
 */
#include "Engine/Canvas/CanvasTest.h"
#include "Engine/Canvas/Font.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Markup.h"

using namespace Engine;
using namespace Testing;

namespace
{
class CanvasText : public CanvasTest
{
protected:
    CanvasText()
    {
        Show(R"({"Name": "A", "Components": [{"Type": "UiRect", "Size": [400, 100]}, {"Type": "Label", "Size": 20}]})");
    }

    Label& TheLabel() const { return At<Label>("A"); }

    // Leaves `text` in the label, so a test must set its own text after measuring.
    float WidthOf(std::string_view text) const
    {
        TheLabel().SetText(text);
        return TheLabel().ContentWidth();
    }

    /// The index of the first character of the second line, in a label just wider than `fitting`.
    int BreakOf(std::string_view text, std::string_view fitting) const
    {
        // The spare 1 keeps rounding from breaking text that fits exactly.
        At("A").SetWidth(WidthOf(fitting) + 1);
        TheLabel().SetText(text);
        // Carets count shown characters, while the size counts bytes and is only an upper bound. Y
        // points up, so the second line has the smaller Y. No second line gives -1.
        for (int index = 0; index < std::ssize(text); ++index)
            if (TheLabel().CaretAt(index).Y < TheLabel().CaretAt(0).Y)
                return index;
        return -1;
    }
};
}

TEST_F(CanvasText, BrokenMarkupIsShownAsText)
{
    // Tags may cross or stay open. A tag with an unusable value or without a partner stays visible
    // as typed, whereas absurd but readable sizes still count as tags. A byte that is not valid
    // UTF-8 becomes one replacement character.
    const std::pair<std::string, std::string> cases[] = {
        {"<b>a<color=#f00>b</b>c</color><br>d", "abc\nd"},
        {"<size=60%>never closed", "never closed"},
        {"1 < 2 > 0 <b", "1 < 2 > 0 <b"},
        {"<<b>></i><></>", "<></i><></>"},
        {"<size=><size=x%><color=#12><link><b=1>", "<size=><size=x%><color=#12><link><b=1>"},
        {"<size=1e30>a<size=-1e30>b<size=0>c", "abc"},
        {"\xFF<b>\xC3", "\uFFFD\uFFFD"},
    };
    for (const auto& [text, shown] : cases)
    {
        TheLabel().SetText(text);
        EXPECT_EQ(TheLabel().ShownText(), shown);
    }
}

TEST_F(CanvasText, APlayersTextIsNeverMarkup)
{
    const std::string name = "<b><lt></color>";
    TheLabel().SetPlainText(name);
    EXPECT_EQ(TheLabel().ShownText(), name);
    // Unescaped, the tag in the name would close the colour around it.
    TheLabel().SetText("<color=red>" + Markup::Escape(name) + "</color>");
    EXPECT_EQ(TheLabel().ShownText(), name);
}

TEST_F(CanvasText, TagsChangeTheMeasure)
{
    const float plain = WidthOf("metres");
    EXPECT_NEAR(WidthOf("<size=60%>metres</size>"), plain * 0.6f, 0.01);
    EXPECT_NEAR(WidthOf("<size=40>metres</size>"), plain * 2, 0.01);
    EXPECT_GT(WidthOf("<b>metres</b>"), plain);
    EXPECT_NE(Font::Default()->GlyphFor(U'한', false).Index, 0u);
}

TEST_F(CanvasText, ASpareFontServesWhereTheMachineHasIt)
{
    WriteAsset("fonts/Bare.json", R"({
        "Type": "Font", "Regular": ["/usr/share/fonts/truetype/lato/Lato-Black.ttf"],
        "Spare": ["/nowhere.ttf", "/usr/share/fonts/truetype/nanum/NanumBarunGothic.ttf"]})");
    const Ref<Font> font = Catalogue::Get<Font>("fonts/Bare");
    EXPECT_NE(font->GlyphFor(U'한', true).Index, 0u);
    // Neither font has this character, so the regular face answers, as it does for a letter.
    EXPECT_EQ(font->GlyphFor(U'🏍', false).Face, font->GlyphFor(U'a', false).Face);
    EXPECT_THAT(LoggedLines(), testing::IsEmpty());
}

TEST_F(CanvasText, LinesBreakBetweenWords)
{
    EXPECT_EQ(BreakOf("one two three", "one two thr"), 8);
    EXPECT_EQ(BreakOf("one two", "one two"), -1);
    // The unbreakable part moves down whole, so the break falls after "one " at 4 and not at 8.
    EXPECT_EQ(BreakOf("one <nobr>two three</nobr>", "one two thr"), 4);
    EXPECT_EQ(BreakOf("새로운 오토바이", "새로운 오토"), 4);
    // A word wider than the line has no space to break at and is split.
    EXPECT_EQ(BreakOf("mmmmmmmm", "mmm"), 3);
}

TEST_F(CanvasText, TextThatDoesNotFitShrinksAndThenIsCut)
{
    // Measuring also leaves "Championship" as the text under test. At 0.8 of its width, size 20
    // has to shrink to 16 or a little less.
    At("A").SetSize({WidthOf("Championship") * 0.8f, 25});
    TheLabel().SetMinFontSize(10);
    EXPECT_EQ(TheLabel().LineCount(), 1);
    EXPECT_THAT(TheLabel().ShownFontSize(), testing::AllOf(testing::Le(16), testing::Gt(14)));

    TheLabel().SetMinFontSize(19);
    TheLabel().SetEllipsis(true);
    EXPECT_THAT(TheLabel().ShownText(), testing::AllOf(testing::StartsWith("Champi"), testing::EndsWith("…")));
    EXPECT_EQ(TheLabel().LineCount(), 1);
}

TEST_F(CanvasText, ALinkIsFoundUnderThePoint)
{
    const float before = WidthOf("see ");
    TheLabel().SetText(R"(see <link="https://a.test/?q=1">terms</link> now)");
    // The label spans 440 to 840 and its line runs through y = 360. The last point, at 400, is
    // inside the label but above the line.
    EXPECT_EQ(TheLabel().LinkAt({440 + before + 20, 360}), "https://a.test/?q=1");
    EXPECT_EQ(TheLabel().LinkAt({445, 360}), std::nullopt);
    EXPECT_EQ(TheLabel().LinkAt({440 + before + 20, 400}), std::nullopt);
}

/*
 * Checks where rectangles end up on a screen of 1280 by 720 whose origin is at the bottom left.
 * Positions follow from anchors, margins and the parent's rectangle, and layout components then
 * override those of their children. Except for the safe area, tests read straight after a change
 * without running a frame, so a stale cached position would fail them.
 */
#include "Engine/Canvas/CanvasTest.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Layout.h"
#include "Engine/Rendering/Screen.h"
#include "Support/Matchers.h"

using namespace Engine;
using namespace Testing;

using CanvasLayout = CanvasTest;

TEST_F(CanvasLayout, WordsAndMarginsPlaceARectangle)
{
    // Four margins go left, top, right, bottom: 10 + 30 from 1280 leaves 1240, and 20 + 40 from
    // 720 leaves 660. The last case stretches over the lower right quarter, 640 by 360, and is
    // then moved by (4, 2).
    const std::pair<std::string, Rect> cases[] = {
        {R"("Margin": [10, 20, 30, 40])", {10, 40, 1240, 660}},
        {R"("Size": [100, 50])", {590, 335, 100, 50}},
        {R"("Anchor": "TopRight", "Size": [100, 50], "Margin": 10)", {1170, 660, 100, 50}},
        {R"("Anchor": "BottomEdge", "Size": [0, 50], "Margin": [20, 5])", {20, 5, 1240, 50}},
        {R"("Anchor": [0.5, 0, 1, 0.5], "Pivot": "BottomLeft", "Position": [4, 2])", {644, 2, 640, 360}},
    };
    for (const auto& [fields, rect] : cases)
    {
        Show(R"({"Name": "A", "Components": [{"Type": "UiRect", )" + fields + "}]}");
        EXPECT_THAT(At("A").WorldRect(), IsRect(rect.X, rect.Y, rect.Width, rect.Height)) << fields;
    }
    EXPECT_THROW(Show(R"({"Components": [{"Type": "UiRect", "Anchor": "Middle"}]})"), AssetError);
}

TEST_F(CanvasLayout, EveryReadSeesTheChangeBeforeIt)
{
    Show(R"({"Name": "A", "Components": [{"Type": "UiRect"}], "Children": [{"Name": "Plain", "Children": [
            {"Name": "B", "Components": [{"Type": "UiRect", "Anchor": "RightEdge", "Size": [10, 0]}],
             "Children": [{"Name": "Mark"}]}]}]})");
    const Transform& mark = At<Transform>("A/Plain/B/Mark");
    EXPECT_THAT(mark.Position(), IsNear(Vector3{1280, 360, 0}));

    // The width changes about the centre, so the right edge moves to 640 + 200 = 840. The child
    // follows through an object that has no rectangle of its own.
    At("A").SetWidth(400);
    EXPECT_THAT(mark.Position(), IsNear(Vector3{840, 360, 0}));
    EXPECT_THAT(At("A/Plain/B").WorldCorners()[2], IsNear(Vector3{840, 720, 0}));

    // Only the lower left corner moves; the right edge stays at 840 and the top at 720.
    At("A").SetOffsetMin({0, 100});
    EXPECT_THAT(At("A").WorldRect(), IsRect(0, 100, 840, 620));
    At("A/Plain/B").GetTransform().SetPosition({500, 410, 0});
    // The parent's right edge is at 840 and its middle at 100 + 620 / 2 = 410, so the offset is
    // 500 - 840 and 0.
    EXPECT_THAT(At("A/Plain/B").AnchoredPosition(), IsNear(Vector2{-340, 0}));

    Screen::SetSize(1000, 500);
    // The right edge keeps its distance of 1280 - 840 = 440 from the screen's, and 1000 - 440 =
    // 560.
    EXPECT_THAT(At("A").WorldRect(), IsRect(0, 100, 560, 400));
}

TEST_F(CanvasLayout, PointsConvertBelowAFlatScale)
{
    Show(R"({"Name": "A", "Scale": [2, 2, 0], "Components": [{"Type": "UiRect"}], "Children": [
            {"Name": "B", "Components": [{"Type": "UiRect", "Size": [50, 50], "Position": [10, 0]}]}]})");
    const Transform& transform = At("A/B").GetTransform();
    // B stands at 640 + 2 * 10 = 660, so (680 - 660) / 2 = 10. A z scale of 0 cannot be inverted
    // and must yield 0, not infinity or NaN.
    EXPECT_EQ(transform.PointToLocal({680, 370, 0}), (Vector3{10, 5, 0}));
    EXPECT_EQ(transform.PointToWorld({10, 5, 0}), (Vector3{680, 370, 0}));
    EXPECT_TRUE(At("A/B").ContainsScreenPoint({705, 370}));

    At("A").GetTransform().SetLocalScale({});
    EXPECT_EQ(At("A").ScreenToLocal({705, 370}), Vector2::Zero);
    // Zero, the fallback of the conversion, would lie at the centre of B, so the hit test has to
    // refuse a collapsed scale by itself.
    EXPECT_FALSE(At("A/B").ContainsScreenPoint({705, 370}));
}

TEST_F(CanvasLayout, ScalerAndSafeAreaFollowTheScreen)
{
    SceneObject& canvas = Show(R"({"Name": "Safe", "Components": [{"Type": "SafeArea"}]})");
    auto& scaler = canvas.AddComponent<CanvasScaler>();
    Screen::SetSize(960, 1080);
    // Matching the width scales by 960 / 1920 = 0.5, which doubles the size in canvas units.
    // Matching the height gives 1080 / 1080 = 1.
    EXPECT_THAT(At("Safe").Size(), IsNear(Vector2{1920, 2160}));
    scaler.SetMatch(1);
    EXPECT_THAT(At("Safe").Size(), IsNear(Vector2{960, 1080}));

    scaler.SetMatch(0);
    Screen::SetSafeArea({40, 20, 900, 1000});
    RunFrames();
    EXPECT_THAT(At("Safe").WorldRect(), IsRect(40, 20, 900, 1000));
}

TEST_F(CanvasLayout, RowSharesItsRoomAndClosesGaps)
{
    Show(R"({"Name": "Row", "Components": [{"Type": "UiRect", "Anchor": "BottomLeft", "Size": [500, 100]},
                                           {"Type": "HorizontalLayout", "Padding": 10, "Spacing": 20}], "Children": [
            {"Name": "A", "Components": [{"Type": "UiRect", "Size": [140, 40]}]},
            {"Name": "Back", "Components": [{"Type": "UiRect", "IgnoreLayout": true}]},
            {"Name": "B", "Components": [{"Type": "UiRect", "Grow": 1}]},
            {"Name": "C", "Components": [{"Type": "UiRect", "Grow": 2}]}]})");
    EXPECT_THAT(At("Row/A").WorldRect(), IsRect(10, 30, 140, 40));
    // Padding and two gaps leave 500 - 20 - 40 = 440. A takes 140, and the remaining 300 is shared
    // 1 to 2, so C gets 200 and starts at 10 + 140 + 20 + 100 + 20 = 290. The child that ignores
    // the layout costs neither room nor a gap.
    EXPECT_THAT(At("Row/C").WorldRect(), IsRect(290, 10, 200, 80));
    EXPECT_THAT(At("Row/Back").WorldRect(), IsRect(0, 0, 500, 100));

    At("Row/A").SetWidth(290);
    EXPECT_THAT(At("Row/C").WorldRect(), IsRect(390, 10, 100, 80));
    At("Row/B").GetSceneObject().SetActive(false);
    At("Row/C").GetSceneObject().SetSiblingIndex(0);
    // With B inactive one gap is left: 480 - 20 - 290 = 170.
    EXPECT_THAT(At("Row/C").WorldRect(), IsRect(10, 10, 170, 80));
}

TEST_F(CanvasLayout, FittedColumnGrowsWithItsTextAndGridAlsoWhileInactive)
{
    Show(
        R"({"Name": "Column", "Active": false, "Components": [{"Type": "UiRect", "Anchor": "TopLeft", "Size": [250, 0]},
                {"Type": "VerticalLayout"}, {"Type": "ContentFitter"}], "Children": [
            {"Name": "Text", "Components": [{"Type": "Label", "Size": 20, "Text": "one"}]},
            {"Name": "Grid", "Components": [{"Type": "GridLayout", "Spacing": [10, 10]}], "Children": [
                {"Components": [{"Type": "UiRect"}]}, {"Components": [{"Type": "UiRect"}]},
                {"Name": "Third", "Components": [{"Type": "UiRect"}]}]}]})");
    const float line = At("Column/Text").Height();
    // Two cells of 100 and a gap fit into 250 but three do not, so the third starts a second row
    // and the grid is 210 high.
    EXPECT_THAT(At("Column/Grid/Third").WorldRect(), IsRect(0, 720 - line - 210, 100, 100));

    At<Label>("Column/Text").SetText("a few more words than fit on one line");
    EXPECT_NEAR(At("Column").Height(), 2 * line + 210, 0.01);
    At("Column").SetWidth(1000);
    // At 1000 wide the text needs one line and the grid one row.
    EXPECT_NEAR(At("Column").Height(), line + 100, 0.01);
}

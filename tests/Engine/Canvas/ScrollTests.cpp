/*
 * Drives a scroll view and a recycling list with simulated pointer and wheel input and lets frames
 * run so that gliding, springing and snapping play out. The scroll view shows 400 of a row 1400
 * high, which leaves 1000 to scroll. For the list, Rows supplies sizes and cells and records which
 * cells are in use; the list's recycling event takes them out again, so a cell handed out twice is
 * noticed.
 */
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/CanvasTest.h"
#include "Engine/Canvas/RecyclingList.h"

#include <unordered_set>

using namespace Engine;
using namespace Testing;
using testing::ElementsAre;

namespace
{
constexpr Vector2 Middle{640, 360};

class CanvasScrollView : public CanvasTest
{
protected:
    CanvasScrollView()
    {
        Show(
            R"({"Name": "View", "Template": "templates/controls/ScrollView", "Components": [{"Type": "UiRect", "Size": [300, 400]}],
            "Children": [{"Name": "Content", "Children": [
                {"Name": "Row", "Components": [{"Type": "UiRect", "Size": [0, 1400]}, {"Type": "Image"}, {"Type": "Button"}]}]}]})");
        RunFrames();
    }

    // Grows as the content moves up: 0 at the top, 1000 at the very end.
    float Scrolled() const { return At("View/Content").AnchoredPosition().Y; }

    DisposableGroup _subscriptions;
};

struct Rows : Object, IListSource
{
    int GetNumberOfCells() override { return Count; }
    // With the spacing of 10, a pair of rows takes 30 + 50 + 20 = 100.
    float GetCellViewSize(int dataIndex) override { return dataIndex % 2 == 0 ? 30 : 50; }
    ListCell& GetCellView(RecyclingList& list, int dataIndex) override
    {
        // Even and odd rows use different templates, so a recycled cell must come from the pool of
        // its own template; the names reveal a mix-up.
        ListCell& cell = list.TakeCell(*Templates[dataIndex % Templates.size()]);
        EXPECT_EQ(cell.GetSceneObject().Name(), Templates[dataIndex % Templates.size()]->GetSceneObject().Name());
        EXPECT_TRUE(InUse.insert(&cell).second) << "handed out again without having been recycled";
        return cell;
    }

    int Count = 500;
    std::vector<Ref<ListCell>> Templates;
    std::unordered_set<ListCell*> InUse;
};

/// A view of 400 over rows that take 50 on average.
class CanvasList : public CanvasTest
{
protected:
    RecyclingList& ShowList(const std::string& fields = "")
    {
        Show(R"({"Name": "List", "Components": [{"Type": "UiRect", "Size": [400, 400]}, {"Type": "Image"},
                {"Type": "RecyclingList", "Spacing": 10, )" +
             fields + R"(}]},
            {"Name": "Even", "Active": false, "Components": [{"Type": "ListCell"}]},
            {"Name": "Odd", "Active": false, "Components": [{"Type": "ListCell"}]})");
        _rows.Templates = {&At<ListCell>("Even"), &At<ListCell>("Odd")};
        RecyclingList& list = At<RecyclingList>("List");
        // Subscribed before the source is set, so that no recycling goes unrecorded and leaves a
        // stale entry in InUse.
        list.Recycling().Subscribe([this](Ref<ListCell> cell) { _rows.InUse.erase(cell.Get()); }).AddTo(_subscriptions);
        list.SetSource(&_rows);
        RunFrames();
        return list;
    }

    Rows _rows;
    DisposableGroup _subscriptions;
};
}

TEST_F(CanvasScrollView, ADragTakesThePressFromAButtonAndGlidesOn)
{
    int clicks = 0;
    At<Button>("View/Content/Row").Clicked().Subscribe([&] { ++clicks; }).AddTo(_subscriptions);
    Press(Middle);
    // A move of 3 is too short for a drag, so this release is the one click counted below.
    MoveTo(Middle + Vector2{0, 3});
    Release();
    EXPECT_EQ(Scrolled(), 0);

    Press(Middle);
    MoveTo(Middle + Vector2{5, 40});
    EXPECT_FALSE(At<Button>("View/Content/Row").IsPressed());
    // The content follows the pointer by the full 40 but ignores the 5 sideways.
    EXPECT_EQ(At("View/Content").AnchoredPosition(), (Vector2{0, 40}));
    Release();
    RunSeconds(4);
    EXPECT_EQ(clicks, 1);
    EXPECT_GT(Scrolled(), 100);
    EXPECT_EQ(At<ScrollView>("View").Velocity(), Vector2::Zero);
}

TEST_F(CanvasScrollView, ItSpringsBackFromBeyondItsEndAndTheWheelStopsThere)
{
    Press(Middle);
    MoveTo(Middle - Vector2{0, 200});
    // Beyond the end the content resists: a pull of 200 moves it by less than 150.
    EXPECT_THAT(Scrolled(), testing::AllOf(testing::Lt(-5), testing::Gt(-150)));
    Release();
    RunSeconds(2);
    EXPECT_NEAR(Scrolled(), 0, 0.1);

    Input::Send::Wheel({0, -50});
    RunSeconds(1);
    EXPECT_NEAR(Scrolled(), 1000, 0.1);
}

TEST_F(CanvasScrollView, APositionThatIsNoNumberIsIgnored)
{
    At<ScrollView>("View").SetVerticalPosition(0.5f);
    At<ScrollView>("View").SetVerticalPosition(NAN);
    EXPECT_NEAR(Scrolled(), 500, 0.1);
}

TEST_F(CanvasScrollView, TheThumbFollowsThePointerAndAPressBesideItBringsItThere)
{
    const UiRect& thumb = At("View/ScrollBar/Thumb");
    const Rect track = At("View/ScrollBar").WorldRect();
    const Vector2 grip = thumb.WorldRect().PointAt({0.5f, 0.9f});
    Press(grip);
    EXPECT_NEAR(Scrolled(), 0, 0.1);
    // Half of the thumb's free travel is half of the scroll range. The 200 sideways takes the
    // pointer off the bar without ending the drag.
    MoveTo(grip + Vector2{-200, -(track.Height - thumb.Height()) / 2});
    Release();
    RunSeconds(1);
    EXPECT_NEAR(Scrolled(), 500, 0.1) << "and it does not glide on";

    // The thumb cannot centre on a point this low, so it stops at the end of the track.
    Click(track.PointAt({0.5f, 0.01f}));
    EXPECT_NEAR(Scrolled(), 1000, 0.1);

    // A row as high as the view leaves nothing to scroll.
    At("View/Content/Row").SetHeight(400);
    RunSeconds(1);
    EXPECT_EQ(Pointer::HitTest(grip), &At<Graphic>("View/Content/Row"))
        << "with nothing to scroll it is not in the way";
}

TEST_F(CanvasScrollView, ItTellsOfMovesByCodeToo)
{
    std::vector<float> told;
    At<ScrollView>("View")
        .Changed()
        .Subscribe([&](Vector2 position) { told.push_back(position.Y); })
        .AddTo(_subscriptions);
    At("View/Content").SetAnchoredPosition({0, 250});
    RunFrames(3);
    At<ScrollView>("View").SetVerticalPosition(0);
    RunFrames(3);
    // The position runs from 1 at the top to 0 at the end, so 250 of 1000 reads 0.75. Frames
    // without a move tell nothing.
    EXPECT_THAT(told, ElementsAre(0.75f, 0));
}

TEST_F(CanvasList, OnlyTheRowsInViewEverExist)
{
    RecyclingList& list = ShowList();
    // The list spans y 160 to 560. Row 0 takes 30 and the gap 10 from the top, so row 1 lies from
    // 520 down to 470.
    EXPECT_THAT(list.ActiveCells()[1]->GetRect().WorldRect(), IsRect(440, 470, 400, 50));
    // The list can scroll 24990 - 400 = 24590. As 700 steps of 37 make 25900, the walk reaches the
    // end, and the larger steps lead all the way back.
    for (const float step : {37, -211})
        for (int i = 0; i < 700; ++i)
        {
            list.SetScrollPosition(list.ScrollPosition() + step);
            ASSERT_GE(list.ActiveCells().front()->GetRect().WorldRect().Max().Y, 560);
            // The view's lower edge is at 160; the extra 10 allows for a gap lying there.
            ASSERT_LE(list.ActiveCells().back()->GetRect().WorldRect().Y, 170);
        }
    EXPECT_LE(list.GetSceneObject().FindAllBelow<ListCell>(Inactive::Include).size(), 12u);
}

TEST_F(CanvasList, ReloadRecyclesAllAndTakesTheNewCount)
{
    RecyclingList& list = ShowList(R"("Horizontal": true)");
    _rows.Count = 20;
    list.Reload(1);
    EXPECT_EQ(list.ActiveCells().back()->DataIndex(), 19);
    // Reloading at 1 shows the end, so the last row, 50 wide, touches the right edge at 840.
    EXPECT_THAT(list.ActiveCells().back()->GetRect().WorldRect(), IsRect(790, 160, 50, 400));

    _rows.Count = 0;
    list.Reload();
    // An index outside the now empty list must do no harm.
    list.SnapTo(-1);
    RunFrames();
    EXPECT_TRUE(list.ActiveCells().empty() && _rows.InUse.empty());
}

TEST_F(CanvasList, AListenerMayDestroyItInTheMiddleOfAReload)
{
    // A Ref can still be asked after the object is destroyed, which the last check needs; a plain
    // reference could not.
    const Ref<RecyclingList> list = &ShowList();
    list->Recycling().Subscribe([list] { list->GetSceneObject().DestroyImmediate(); }).AddTo(_subscriptions);
    EXPECT_NO_THROW(list->Reload());
    RunFrames();
    EXPECT_FALSE(list);
}

TEST_F(CanvasList, AJumpEasesToItsRow)
{
    RecyclingList& list = ShowList();
    int arrivals = 0;
    list.JumpTo({.DataIndex = 100,
                 .Seconds = 1,
                 .Ease = [](float time) { return time * time; },
                 .OnArrived = [&] { ++arrivals; }});
    RunSeconds(0.5f);
    // Row 100 starts at 100 * 50 = 5000. Halfway through, the easing gives 0.5 * 0.5 = 0.25, and a
    // quarter of 5000 is 1250.
    EXPECT_NEAR(list.ScrollPosition(), 1250, 1);
    RunSeconds(1);
    EXPECT_EQ(list.ActiveCells().front()->DataIndex(), 100);
    EXPECT_EQ(arrivals, 1);
}

TEST_F(CanvasList, SnappingThatIsFinishedTellsTheRowToWhichItWouldHaveGlided)
{
    RecyclingList& list = ShowList(R"("Snapping": true)");
    std::vector<int> snapped;
    list.Snapped().Subscribe([&](Ref<ListCell> cell) { snapped.push_back(cell->DataIndex()); }).AddTo(_subscriptions);
    for (const bool isFinished : {false, true})
    {
        list.SetScrollPosition(0);
        Press(Middle);
        // Several small moves give the release a speed to glide on with.
        for (float way = 20; way <= 120; way += 20)
            MoveTo(Middle + Vector2{0, way});
        Release();
        if (isFinished)
            list.FinishSnapping();
        RunSeconds(3);
    }
    ASSERT_EQ(snapped.size(), 2u);
    EXPECT_EQ(snapped[0], snapped[1]);
    // After a drag of 120 the middle of the view is at 120 + 200 = 320, within row 6 (300 to 330).
    // A later row shows that the glide was counted.
    EXPECT_GT(snapped[0], 6) << "beyond where it was let go";
}

TEST_F(CanvasList, AfterADragItSnapsToOneRow)
{
    RecyclingList& list = ShowList(R"("Snapping": true)");
    std::vector<Ref<ListCell>> snapped;
    list.Snapped().Subscribe([&](Ref<ListCell> cell) { snapped.push_back(cell); }).AddTo(_subscriptions);
    Press(Middle);
    MoveTo(Middle + Vector2{0, 77});
    Release();
    RunSeconds(3);
    ASSERT_EQ(snapped.size(), 1u);
    EXPECT_NEAR(snapped[0]->GetRect().WorldRect().Center().Y, Middle.Y, 0.1);
}

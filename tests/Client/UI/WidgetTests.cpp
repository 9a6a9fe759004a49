/*
 * Drives the interface widgets with simulated frames, pointer input and assets written on the
 * spot, then checks the text, rectangles and events that come out. The probe types are the least a
 * list, slot or window needs in order to run. Most event tests write into the fixture's Notes, so
 * order and number are checked in one comparison, and they clear it between phases. Tests that
 * need translations, windows or currencies start the services before they build their widget.
 */
#include "Client/UI/Buttons/PressableButton.h"
#include "Client/UI/Lists/CustomScrollView.h"
#include "Client/UI/Lists/SelectableItemSlotViewBase.h"
#include "Client/UI/Lists/StackedViews.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Rewards/CoinsFlyImageEffectWindow.h"
#include "Client/UI/Timers/TimeSpanExtensions.h"
#include "Client/UI/Timers/Timer.h"
#include "Client/UI/Widgets/CounterUi.h"
#include "Client/UI/Widgets/PriceView.h"
#include "Client/UI/Widgets/TestLapTimeWidget.h"
#include "Client/UI/Widgets/UIVfxEffect.h"
#include "Client/UI/Widgets/UiMeshGraphic.h"
#include "Client/UI/Widgets/ValueBarView.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/CanvasTest.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"
#include "Engine/Scene/Scene.h"
#include "Support/Matchers.h"

using namespace Game;
using testing::ElementsAre;
using testing::IsEmpty;
using Testing::IsRect;

namespace
{
// Half of the 1280 by 720 screen.
constexpr Vector2 Middle{640, 360};

// A cell that names its object after its text, so tests can find it by a path such as "A/C/1". Its
// size of 40 matches the height in Cell.json, and Fade reports its end at once, without an
// animation.
class ProbeCell final : public StackedCellView<std::string>
{
    GAME_COMPONENT(ProbeCell, std::string)

    float CellSize() const override { return 40; }
    Observable<> Faded() const override { return _faded; }
    void Appear() override { GetSceneObject().SetName(InputParams()); }
    void Fade() override { _faded.Execute(); }

private:
    ReactiveCommand<> _faded;
};
DESCRIBE_TYPE(ProbeCell, Component);

// A row that counts how many of its kind are bound to a model. The counter is shared by all rows,
// so each Init needs its Deinit for it to return to 0.
class ProbeRow final : public GenericScrollerView<int, int>
{
    OBJECT_TYPE(ProbeRow)

    static inline int BoundCount = 0;

    Observable<int> OnClicked() override
    {
        // The model is read when the click comes, not when the stream is made, so a recycled row
        // reports the model it shows now.
        return GetSceneObject().Find<Button>()->Clicked().Map([this] { return InputParams(); });
    }

private:
    void Init() override { ++BoundCount; }
    void Deinit() override { --BoundCount; }
};
DESCRIBE_TYPE(ProbeRow, ListCell);

// Carries the scroller as a described field, so that JSON can set its list and row template.
struct ProbeList final : Component
{
    OBJECT_TYPE(ProbeList)

    GenericScroller<ProbeRow> Rows;
};
DESCRIBE_TYPE(ProbeList, Component, FIELD(Rows));

// Adds nothing to its base: the slot test needs only the selection and the identity of an item.
struct ProbeItem final : DtoBase
{
};

// The empty Init leaves everything the test sees to the base class.
class ProbeSlot final : public SelectableItemSlotViewBase<ProbeItem>
{
    OBJECT_TYPE(ProbeSlot)

private:
    void Init() override {}
};
DESCRIBE_TYPE(ProbeSlot, SelectableItemSlot);

// Records the currency codes in the order they are asked for and sends each of them, known or not,
// to the same anchor.
struct ProbeMoneyViews final : Object, IMoneyViews
{
    void ShowCurrency(const std::string& moneyCode) override { Shown.push_back(moneyCode); }
    Ref<Transform> GetTransformCurrency(const std::string&) const override { return Anchor; }

    std::vector<std::string> Shown;
    Ref<Transform> Anchor;
};

class Widgets : public Testing::CanvasTest
{
protected:
    /// The shipped game data in English, the template pool and windows.
    static const ClientServices& StartServices()
    {
        // Instantiating this template brings up the services, so it has to come before the
        // instance is asked for.
        Instantiate(*Catalogue::Get<SceneObject>("templates/gallery/Services"));
        return ClientDependenciesAsset::Instance();
    }

    /// An object "A" with these components.
    template <class T>
    T& Make(const std::string& components, const std::string& children = "")
    {
        Show(R"({"Name": "A", "Components": [)" + components + R"(], "Children": [)" + children + "]}");
        return At<T>("A");
    }

    // The label sits on the same object because the timer writes its text there.
    Timer& MakeTimer() { return Make<Timer>(R"({"Type": "Label"}, {"Type": "Timer"})"); }
    std::string Text(const char* path = "A") const { return At<Label>(path).ShownText(); }

    /// Notes when it is asked for which time, counted from now.
    Timer::Formatter Noting()
    {
        // The start time is taken when Noting is called, so each timer needs its own call. "0.3:
        // 5" means that after 0.3 s the timer asked for the text of 5 seconds. The empty result
        // leaves nothing to show.
        return [this, start = Time::Now()](double seconds) {
            Notes.push_back(Format("{0:0.##}: {1:0.##}", Time::Now() - start, seconds));
            return "";
        };
    }

    void Note(const Observable<>& stream, const std::string& note)
    {
        std::ignore = stream.Subscribe([this, note] { Notes.push_back(note); });
    }

    static void SpendInBackground(float seconds)
    {
        // Announces a pause and a return, then runs one frame in which the given seconds pass
        // while Time::Now moves by only FrameSeconds.
        Scene::AnnouncePaused();
        Scene::AnnounceResumed();
        Loop::RunFrame(seconds, FrameSeconds);
    }

    std::vector<std::string> Notes;
};
}

TEST_F(Widgets, ATimerWritesAtWholeUnitsAndFiresAtTheEnd)
{
    using enum Timer::UpdateFrequency;
    // A countdown writes its full time first and then whenever a whole unit is left: from 5.3 s
    // the next write comes after 0.3 s, at 5. By the minute, 90 s writes next at 60. Counting up
    // writes whole seconds passed and then the exact end, 2.5. A countdown of 0 writes nothing and
    // only ends.
    const struct
    {
        // A pointer to member lets one table hold both countdowns and timers that count up.
        decltype(&Timer::SetTimer) Start;
        double Seconds;
        Timer::UpdateFrequency Frequency;
        std::vector<std::string> Notes;
    } runs[] = {
        {&Timer::SetCountdown,
         5.3,
         EverySecond,
         {"0: 5.3", "0.3: 5", "1.3: 4", "2.3: 3", "3.3: 2", "4.3: 1", "5.3: 0", "end"}},
        {&Timer::SetCountdown, 2, EverySecond, {"0: 2", "1: 1", "2: 0", "end"}},
        {&Timer::SetCountdown, 90, EveryMinute, {"0: 90", "30: 60", "90: 0", "end"}},
        {&Timer::SetTimer, 2.5, EverySecond, {"0: 0", "1: 1", "2: 2", "2.5: 2.5", "end"}},
        {&Timer::SetCountdown, 0, EverySecond, {"end"}},
    };
    Timer& timer = MakeTimer();
    for (const auto& run : runs)
    {
        Notes.clear();
        // The first write happens inside the start call, before anyone has subscribed to the end.
        Note((timer.*run.Start)(run.Seconds, run.Frequency, Noting()), "end");
        // Just enough frames of 0.1 s to reach the end, 53 for 5.3 s. For 0 s no frame runs, so
        // that end has to arrive on subscribing.
        RunFrames(Math::RoundToInt(run.Seconds * 10), 0.1f);
        EXPECT_EQ(Notes, run.Notes);
    }
}

TEST_F(Widgets, ATimerCatchesUpAfterAPauseUnlessItWasStoppedOrReplaced)
{
    Timer& timer = MakeTimer();
    // Catching up has to work for a timer on a hidden object too.
    timer.GetSceneObject().SetActive(false);
    Note(timer.SetCountdown(1), "replaced");
    Note(timer.SetCountdown(10, {}, Noting()), "end");
    SpendInBackground(4);
    SpendInBackground(20);
    // After 4 s away 6 of the 10 are left, and 20 more seconds are cut off at 0. Time::Now gained
    // only 0.02 per frame. The replaced countdown never reports an end.
    EXPECT_THAT(Notes, ElementsAre("0: 10", "0.02: 6", "0.04: 0", "end"));

    Note(timer.SetCountdown(10, {}, Noting()), "end");
    timer.StopTimer();
    // Drops the "0: 10" written at the start, so only what follows the stop is checked.
    Notes.clear();
    SpendInBackground(20);
    RunSeconds(1);
    EXPECT_THAT(Notes, IsEmpty());
}

TEST_F(Widgets, ShortTimesShowTwoUnitsInTheCurrentLanguage)
{
    const ClientServices& services = StartServices();
    // By the minute, the next write is due with 60 s left, so the Korean text can only come from
    // the change of language.
    MakeTimer().SetCountdown(90, Timer::UpdateFrequency::EveryMinute);
    services.LocalizationSystem->ChangeLanguage("ko-KR");
    EXPECT_EQ(Text(), "1분 30초");

    services.LocalizationSystem->ChangeLanguage("en-US");
    // At most two units are shown. Whole days drop a zero hour, but hours and minutes keep the
    // zero after them. Fractions are cut, so 59.9 gives 59, and negative times show 0.
    const std::pair<double, const char*> times[] = {
        {2 * 86400 + 2400, "2d"}, {86400 + 3600, "1d 1h"}, {3 * 3600, "3h 0min"},
        {60, "1min 0s"},          {59.9, "59s"},           {-5, "0s"}};
    for (const auto& [seconds, text] : times)
    {
        At<Label>("A").SetText(TimeSpanExtensions::LocalizedShortTimeFormat(seconds));
        EXPECT_EQ(Text(), text);
    }
}

TEST_F(Widgets, AButtonClicksAfterItsReleaseAndOfTwoOnlyTheLater)
{
    Show(
        R"({"Name": "A", "Template": "templates/controls/MainButton", "Components": [{"Type": "UiRect", "Position": [-300, 0]}]},
            {"Name": "B", "Template": "templates/controls/SecondaryButton", "Components": [{"Type": "UiRect", "Position": [300, 0]}]})");
    const Vector2 onA = At("A").WorldRect().Center();
    Note(At<Button>("A").Clicked(), "A");
    Note(At<Button>("B").Clicked(), "B");
    Click(onA);
    // The click is reported only some time after the release, so nothing has arrived yet.
    EXPECT_THAT(Notes, IsEmpty());
    Click(onA);
    RunSeconds(0.2f);
    // A second click made before the first is reported doesn't swallow it.
    EXPECT_THAT(Notes, ElementsAre("A", "A"));

    Notes.clear();
    Input::Send::Press(Key::Alt); // a second finger, mirrored onto the other button
    // Each click also lands on the other button. Starting on A therefore reports B, the later of
    // the two, and starting on B reports A.
    for (const char* first : {"A", "B"})
    {
        Click(At(first).WorldRect().Center());
        RunSeconds(0.2f);
    }
    Input::Send::Release(Key::Alt);
    EXPECT_THAT(Notes, ElementsAre("B", "A"));

    Notes.clear();
    // One pixel inside the left edge: the held button shrinks, so by the release the finger is
    // outside it, and the click must still count.
    Press({At("A").WorldRect().X + 1, onA.Y});
    RunSeconds(0.2f);
    Release();
    RunSeconds(0.2f);
    EXPECT_THAT(Notes, ElementsAre("A")) << "it shrank away from the finger";

    Notes.clear();
    Click(onA);
    // Disabling drops the click that is still waiting and puts the scale back to one, even in the
    // middle of the press animation.
    At<Button>("A").SetEnabled(false);
    At<Button>("A").SetEnabled(true);
    RunSeconds(0.2f);
    EXPECT_THAT(Notes, IsEmpty());
    EXPECT_EQ(At("A").GetTransform().LocalScale(), Vector3::One);
}

TEST_F(Widgets, AHeldControlFollowsASlidingFinger)
{
    auto& pedal = Make<PressableButton>(
        R"({"Type": "UiRect", "Size": [100, 100]}, {"Type": "Image"}, {"Type": "PressableButton", "Graphic": "."})");
    Note(pedal.Clicked(), "down");
    Note(pedal.Released(), "up");
    // Moving over the control without pressing must do nothing.
    MoveTo(Middle);
    EXPECT_THAT(Notes, IsEmpty());

    // The press begins outside and counts as down only when the finger slides in.
    Press({10, 10});
    MoveTo(Middle);
    MoveTo({10, 10});
    // The finger has just left, but the control still counts as pressed. The up comes with the
    // next frame, which is why one is run before the finger returns.
    EXPECT_TRUE(pedal.IsPressedReactive().Value());
    RunFrames();
    MoveTo(Middle);
    Release();
    EXPECT_THAT(Notes, ElementsAre("down", "up", "down", "up"));

    Notes.clear();
    pedal.SetAvailable(false);
    Press(Middle);
    pedal.SetEnabled(false);
    // The last note is a down with no up after it, although the reactive value is back to false. A
    // listener can't rely on an up when the control is disabled while held.
    EXPECT_THAT(Notes, ElementsAre("up", "down"));
    EXPECT_FALSE(pedal.IsPressedReactive().Value());
}

TEST_F(Widgets, CoinsFlyInTurnAndTheirWindowClosesItself)
{
    WriteAsset("settings/CoinsFlyEffectPreset.json",
               R"({"Type": "CoinsFlyEffectPreset", "AnimationParameters": {"HUD": {
        "DurationScaleAppearances": 0.3, "DelayBeforeMovement": 0.2, "DurationMove": 1, "DurationScaleDisappearances": 0.4}}})");
    const Ref<IWindowManager> windows = StartServices().WindowManager;
    ProbeMoneyViews views;
    views.Anchor = &Make<UiRect>(R"({"Type": "UiRect", "Anchor": "TopRight", "Size": [40, 40]})").GetTransform();
    const auto window = windows->Show<CoinsFlyImageEffectWindow>({&views, {"soft", "unknown"}});
    Note(window->AnimationFinish(), "finished");
    Note(window.OnClosed(), "closed");
    const Transform& icon = window->GetSceneObject().FindChild("Icon")->GetTransform();

    // The flight lasts from 0.3 + 0.2 = 0.5 s to 1.5 s. The icon is still full size at 0.98 s and
    // smaller at 1.02 s, so shrinking starts halfway along.
    RunSeconds(0.98f);
    EXPECT_EQ(icon.LocalScale().X, 1);
    RunSeconds(0.04f);
    EXPECT_LT(icon.LocalScale().X, 1);
    // Adds up to 1.5 s, when the first icon has arrived.
    RunSeconds(0.48f);
    EXPECT_THAT(icon.Position(), Testing::IsNear(views.Anchor->Position(), 0.01f));
    EXPECT_THAT(views.Shown, ElementsAre("soft"));
    // The second currency is asked for a frame after the first has landed, so the icons never fly
    // together.
    RunFrames();
    EXPECT_THAT(views.Shown, ElementsAre("soft", "unknown"));
    // Covers the second flight of 1.5 s. A code nobody knows doesn't keep the window from
    // finishing and closing.
    RunSeconds(2);
    EXPECT_THAT(Notes, ElementsAre("finished", "closed"));

    // Without parameters there are no icons, but whoever waits for the finish must still be told.
    Note(windows->Show<CoinsFlyImageEffectWindow>()->AnimationFinish(), "nothing to fly");
    RunFrames();
    EXPECT_THAT(Notes, ElementsAre("finished", "closed", "nothing to fly"));
}

TEST_F(Widgets, StackedMessagesTakeTurnsNeverJumpAndAreNeverLost)
{
    WriteAsset("Cell.json", R"({"Components": [{"Type": "UiRect", "Size": [0, 40]}, {"Type": "ProbeCell"}]})");
    const Ref<ProbeCell> cell = Catalogue::Get<SceneObject>("Cell")->Find<ProbeCell>();
    // One pool serves both orientations, so the second pass can reuse the cells of the first.
    auto& pool = SceneObject::Create("Pool").AddComponent<TemplatePool>();
    for (const auto& [orientation, direction] : {std::pair{"BottomToTop", 1}, {"TopToBottom", -1}})
    {
        auto& stack = Make<StackedViews>(
            R"({"Type": "StackedViews", "Container": "./C", "VerticalLayout": "./C", "ScrollDuration": 1, "Orientation": ")" +
                std::string(orientation) + R"("})",
            R"({"Name": "C", "Components": [{"Type": "UiRect"}, {"Type": "VerticalLayout", "Spacing": 10}]})");
        // Mirrors the height about the middle of the screen for TopToBottom, so both orientations
        // share their numbers: a centre at 690 becomes 360 - 330 = 30.
        const auto fromEdge = [&](const char* path) {
            return Math::RoundToInt(Middle.Y + (At(path).WorldRect().Center().Y - Middle.Y) * direction);
        };
        stack.Init({cell, &pool});
        for (const char* text : {"1", "2", "3"})
            stack.Add(*cell, text);
        // Three messages were added, but the later two wait and have no object yet.
        EXPECT_EQ(At("A/C").GetSceneObject().Children().size(), 1);
        EXPECT_EQ(fromEdge("A/C/1"), 30);

        RunSeconds(1.5f);
        const int scrolling = fromEdge("A/C/2");
        // Even in the middle of a scroll neighbours keep their distance, 40 of cell plus 10 of
        // spacing.
        EXPECT_EQ(fromEdge("A/C/1"), scrolling + 50);
        At<ProbeCell>("A/C/1").Fade();
        // The first cell is gone, and the one behind it must not jump into the gap.
        EXPECT_EQ(fromEdge("A/C/2"), scrolling);

        At<ProbeCell>("A/C/2").Fade();
        stack.Add(*cell, "4");
        // Enough time for 3 and 4 to come in turn; 3 ends one step of 50 further in than 4.
        RunSeconds(3.1f);
        EXPECT_EQ(fromEdge("A/C/3"), 80);
        EXPECT_EQ(fromEdge("A/C/4"), 30);

        stack.Add(*cell, "5");
        // Clears the cell still waiting as well, so "5" must not turn up in the following two
        // seconds.
        stack.Clear();
        RunSeconds(2);
        EXPECT_THAT(At("A/C").GetSceneObject().Children(), IsEmpty());
        // Two objects have served all the messages, in the second orientation too, so faded cells
        // are reused.
        EXPECT_EQ(pool.IdleCount(*cell), 2);
    }
}

TEST_F(Widgets, ARecycledRowReportsItsNewModelOnce)
{
    WriteAsset("Row.json", R"({"Components": [{"Type": "UiRect", "Size": [300, 100]}, {"Type": "Image"},
                                              {"Type": "Button"}, {"Type": "ProbeRow"}]})");
    auto& list = Make<ProbeList>(R"({"Type": "UiRect", "Size": [300, 150]}, {"Type": "RecyclingList"},
                                    {"Type": "ProbeList", "Rows": {"Scroller": ".", "ViewTemplate": "Row"}})")
                     .Rows;
    std::vector<int> clicks;
    std::ignore = list.Clicked().Subscribe([&](int model) { clicks.push_back(model); });
    list.Init({});
    // An empty list is valid and binds no rows.
    EXPECT_THAT(list.GetActiveItems(), IsEmpty());

    list.Init({10, 11, 12, 13, 14, 15});
    // Rows are 100 high and the list 150, so its centre lies 75 below the top, inside the row
    // snapped to. Index 4 is model 14.
    list.SnapTo(4);
    Click(Middle);
    list.ResetPosition();
    // The same spot now shows model 10, but this click follows the last one too closely and is
    // ignored.
    Click(Middle);
    EXPECT_THAT(clicks, ElementsAre(14)) << "the second half of a double click is not for what has come there since";
    // Long enough for the next click to count as a new one.
    RunSeconds(0.6f);
    Click(Middle);
    EXPECT_THAT(clicks, ElementsAre(14, 10));
    // At the top only the first two rows fit into the 150, so only two of the six models are
    // bound.
    EXPECT_EQ(ProbeRow::BoundCount, 2);
    list.Dispose();
    EXPECT_EQ(ProbeRow::BoundCount, 0);
}

TEST_F(Widgets, AReusedSlotFollowsOnlyItsNewItem)
{
    // The mark is switched by tweens that sit on the mark itself, so they have to work while it is
    // inactive.
    auto& slot = Make<ProbeSlot>(
        R"({"Type": "Button"}, {"Type": "ProbeSlot", "Button": ".",
                                      "SelectedTween": "./Mark:TweenActivateObject", "NotSelectedTween": "./Mark:TweenDeactivateObject"})",
        R"({"Name": "Mark", "Components": [{"Type": "TweenActivateObject"}, {"Type": "TweenDeactivateObject"}]})");
    const SceneObject& mark = *slot.GetSceneObject().FindChild("Mark");
    const auto first = std::make_shared<ProbeItem>();
    const auto second = std::make_shared<ProbeItem>();
    slot.SetData(first);
    EXPECT_FALSE(mark.IsActive());
    slot.SetData(second);
    // The slot has let go of the first item, so selecting it must not light the mark.
    first->SetSelected(true);
    EXPECT_FALSE(mark.IsActive());
    second->SetSelected(true);
    EXPECT_TRUE(mark.IsActive());

    std::vector<std::shared_ptr<ProbeItem>> clicks;
    std::ignore = slot.OnClicked().Subscribe([&](const auto& item) { clicks.push_back(item); });
    At<Button>("A").Click();
    EXPECT_THAT(clicks, ElementsAre(second));
}

TEST_F(Widgets, ScrollingToTheBottomCountsWhatIsAddedMeanwhile)
{
    auto& view = Make<CustomScrollView>(
        R"({"Type": "CustomScrollView"})",
        R"({"Name": "C", "Components": [{"Type": "UiRect", "Anchor": "TopEdge", "Size": [0, 800]}]})");
    view.ScrollToBottom();
    // The content grows after the call but before the next frame. A target worked out for the 800
    // of the call would fall short of the new bottom.
    At("A/C").SetHeight(2000);
    RunFrames();
    EXPECT_NEAR(At("A/C").WorldRect().Y, 0, 0.1f);
}

TEST_F(Widgets, ACounterWaitsCountsAndIsReplaced)
{
    auto& counter = Make<CounterUi>(R"({"Type": "Label"}, {"Type": "CounterUi", "CounterLabel": "."})");
    // Halfway from 0 to 251 is 125.5, and the label shows 125: values on the way are rounded down.
    // The count itself starts after the 0.5 s delay.
    counter.StartCount(0, 251, 1, 0.5f, [this] { Notes.push_back("first"); });
    RunSeconds(0.5f);
    EXPECT_EQ(Text(), "0");
    RunSeconds(0.5f);
    EXPECT_EQ(Text(), "125");
    // Replaces the running count, whose callback must never come.
    counter.StartCount(125, 123'456'789, 0.2f, 0, [this] { Notes.push_back("second"); });
    RunSeconds(1);
    EXPECT_EQ(Text(), "123,456,789");
    EXPECT_THAT(Notes, ElementsAre("second"));
}

TEST_F(Widgets, AValueBarGlidesInRealTimeForTwoSecondsAtMost)
{
    auto& view = Make<ValueBarView>(R"({"Type": "ValueBarView", "ProgressBar": ".", "ValueText": "./Text"},
                                       {"Type": "Image"}, {"Type": "ImageFillProgressBar", "Image": "."})",
                                    R"({"Name": "Text", "Components": [{"Type": "Label"}]})");
    view.SetValue(3.2f);
    // The text rounds up, 3.2 to 4, and the bar stays full when the value exceeds its maximum.
    EXPECT_EQ(Text("A/Text"), "4");
    EXPECT_EQ(At<Image>("A").FillAmount(), 1);

    // Game time stands still from here on, so the bar can only move by real time.
    Time::SetScale(0);
    view.SetMaxValue(20);
    view.SetValue(13.2f, true);
    RunSeconds(1);
    // The way from 3.2 to 13.2 takes 2 s, so after 1 s the bar stands at 8.2 of 20.
    EXPECT_NEAR(At<Image>("A").FillAmount(), 8.2f / 20, 0.001f);
    EXPECT_TRUE(view.IsCounting());
    RunSeconds(1);
    EXPECT_EQ(view.Value(), 13.2f);
    EXPECT_FALSE(view.IsCounting());
}

TEST_F(Widgets, APriceSeparatesItsMiddleAndShowsNothingOfAnEarlierOne)
{
    StartServices();
    Show(R"({"Name": "A", "Template": "templates/ui/Price"})");
    auto& price = At<PriceView>("A");
    // Spells each item as "|" for a visible separator, "$" for an enabled icon and then the
    // amount, after two frames for the view to settle.
    const auto shown = [&] {
        RunFrames(2);
        std::string text;
        for (const SceneObject* item : price.GetSceneObject().Children())
            text += std::string(item->FindChild("Separator")->IsActive() ? "|" : "") +
                    (item->FindChild("Icon")->Find<Image>()->IsEnabled() ? "$" : "") +
                    item->FindBelow<Label>()->GetText();
        return text;
    };
    price.Refresh({{"soft", 1}, {"hard", 2}, {"like", 3}});
    // Only the middle one of three items has a separator.
    EXPECT_EQ(shown(), "$1|$2$3");
    price.Refresh({{"unknown", 7}});
    // An unknown currency shows its amount without an icon, and nothing of the three earlier items
    // is left.
    EXPECT_EQ(shown(), "7");
    price.Dispose();
    EXPECT_EQ(shown(), "");
}

TEST_F(Widgets, AMeshIsStretchedOntoItsRectangle)
{
    auto& graphic = Make<UiMeshGraphic>(R"({"Type": "UiMeshGraphic", "Mesh": "gallery/Cog"})");
    CanvasMesh mesh;
    graphic.BuildMesh(mesh, {.Area = {10, 20, 300, 100}});
    // The outermost vertices have to touch all four sides: x from 10 to 10 + 300, y from 20 to 20
    // + 100, whatever the proportions of the mesh.
    const auto xs = std::ranges::minmax(mesh.Vertices, {}, [](const auto& vertex) { return vertex.Position.X; });
    const auto ys = std::ranges::minmax(mesh.Vertices, {}, [](const auto& vertex) { return vertex.Position.Y; });
    EXPECT_THAT((std::array{xs.min.Position.X, xs.max.Position.X, ys.min.Position.Y, ys.max.Position.Y}),
                testing::Pointwise(testing::FloatNear(0.01f), std::array{10.0f, 310.0f, 20.0f, 120.0f}));
}

TEST_F(Widgets, LapTimesRoundToHundredthsAndCarry)
{
    auto& laps =
        Make<TestLapTimeWidget>(R"({"Type": "Label"}, {"Type": "TestLapTimeWidget", "CurrentLapTimeText": "."})");
    // The parts are minutes, seconds and hundredths. 65.437 rounds to 1 min 5.44 s, and 59.999
    // rounds up to a whole minute instead of showing 60 seconds.
    for (const auto& [seconds, text] : {std::pair{65.437f, "CURRENT: 01:05:44"}, {59.999f, "CURRENT: 01:00:00"}})
    {
        laps.SetCurrentTime(seconds);
        EXPECT_EQ(Text(), text);
    }
}

TEST_F(Widgets, EffectsStartInTheNextFrameUnlessDisposedBefore)
{
    auto& effect = Make<UIVfxEffect>(R"({"Type": "ParticleEmitter", "PlaysWhenEnabled": false},
                                        {"Type": "UIVfxEffect", "ParticleEffects": ["."]})");
    // Disposed before a frame has run, so the pending start must be dropped. The emitter doesn't
    // play by itself, so any emission would come from the effect.
    effect.PlayAsDisposable().Dispose();
    RunFrames(2);
    EXPECT_FALSE(At<ParticleEmitter>("A").IsEmitting());
    Disposable playing = effect.PlayAsDisposable();
    RunFrames();
    EXPECT_TRUE(At<ParticleEmitter>("A").IsEmitting());
    // Stopping needs no frame, unlike starting.
    playing.Dispose();
    EXPECT_FALSE(At<ParticleEmitter>("A").IsEmitting());
}

TEST_F(Widgets, APanelKeepsItsMarginInsideTheSafeAreaAndComesBack)
{
    // The margin of 20 units is 10 pixels. In the first case the safe area spans x from 80 to
    // 1220, so the panel runs from 90 to 1210 and keeps its height. An inset on the left alone
    // leaves Width unchanged, but WidthAndBottom follows it. Bottom lifts the lower edge to 30 +
    // 10 and ignores the inset at the top.
    const struct
    {
        const char* Area;
        Rect Safe, Panel;
    } cases[] = {
        {"Width", {80, 30, 1140, 690}, {90, 10, 1120, 700}},
        {"Width", {80, 0, 1200, 720}, {10, 10, 1260, 700}},
        {"Bottom", {80, 30, 1140, 640}, {10, 40, 1260, 670}},
        {"WidthAndBottom", {80, 30, 1200, 640}, {90, 40, 1180, 670}},
    };
    for (const auto& [area, safe, panel] : cases)
    {
        const auto& rect =
            Make<UiRect>(R"({"Type": "UiRect", "Margin": 20}, {"Type": "SafeAreaAdaptiveUi", "AdaptiveArea": ")" +
                         std::string(area) + R"("})");
        // Two canvas units to a pixel.
        rect.GetSceneObject().Parent()->AddComponent<CanvasScaler>().SetReferenceResolution(Screen::Size() * 2);
        Screen::SetSafeArea(safe);
        RunFrames();
        EXPECT_THAT(rect.WorldRect(), IsRect(panel.X, panel.Y, panel.Width, panel.Height)) << area;
        // Setting the size makes the whole screen safe again, and the panel has to return to its
        // plain margins.
        Screen::SetSize(1280, 720);
        RunFrames();
        EXPECT_THAT(rect.WorldRect(), IsRect(10, 10, 1260, 700)) << area;
    }
}

TEST_F(Widgets, TheGalleryPagesRunAndEndWithoutAnError)
{
    for (const std::string name : {"Look", "Icons", "Windows", "Tutorial", "Garage", "Widgets", "Animations"})
    {
        const std::string address = "templates/gallery/" + name;
        SceneObject& page = Instantiate(*Catalogue::Get<SceneObject>(address));
        RunFrames(2);
        // The buttons are collected before the first click, so those that a click adds are not
        // pressed.
        for (const Ref<Button>& button : page.FindAllBelow<Button>())
            button->Click();
        RunFrames(20, 0.1f);
        page.DestroyImmediate();
        // Gives delayed work five more seconds to run after its page has gone, where a late
        // callback would report an error.
        RunFrames(5, 1);
        EXPECT_THAT(TakeErrors(), IsEmpty()) << address;
    }
}

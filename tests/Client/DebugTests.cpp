/*
 * Drives the debug window and its controls as a user would, through keys, clicks, text and
 * sliders. Actions under test append to Calls, so both the fact and the order of their running can
 * be compared. The tests cover shortcuts, remembered input, the line of active switches, screen
 * sizes, time scaling and a stopwatch. Controls are made from templates, and some need frames to
 * run before they respond.
 */
#include "Client/DebugWindow/ActiveCheatsInfo.h"
#include "Client/DebugWindow/DebugActions.h"
#include "Client/DebugWindow/DebugDropdowns.h"
#include "Client/DebugWindow/DebugHotKeyService.h"
#include "Client/DebugWindow/DebugMainPage.h"
#include "Client/DebugWindow/DebugWindow.h"
#include "Client/DebugWindow/SceneTools.h"
#include "Client/InterfaceTest.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/InputField.h"
#include "Engine/Canvas/Slider.h"
#include "Engine/Input/Input.h"
#include "Engine/Rendering/Presentation.h"

using namespace Game;
using namespace testing;

namespace
{
struct DebugTools : Testing::InterfaceTest
{
    static void Press(Engine::Key key)
    {
        Input::Send::Tap(key);
        RunFrames(2);
    }

    DebugWindow& Window = Make<DebugWindow>("templates/debug/DebugWindow");
    std::vector<std::string> Calls;
};

TEST_F(DebugTools, GiveAKeyToOneActionOnly)
{
    DebugHotKeyService service;
    const auto action = [this](std::string name) {
        return DebugHotKeyService::Action{name, [this, name] { Calls.push_back(name); }};
    };
    auto& button = Make<DebugAction>("DebugInfoButtons/DebugButton");
    button.SetTitle("Jump");
    service.AddHotKey(Engine::Key::F5, action("Jump"), &button.GetSceneObject());
    // A taken key and a taken name are both refused with an error, and the first entry stays: F5
    // keeps Jump, and F6 does nothing below.
    service.AddHotKey(Engine::Key::F5, action("Land"));
    service.AddHotKey(Engine::Key::F6, action("Jump"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Shortcut for (F5) already exist : Land "),
                                          HasSubstr("Shortcut for Jump already exist : (F5)")));
    service.TryCreateHotKey(Engine::Key::F5, true, false, action("Fly"));
    Press(Engine::Key::F5);
    Press(Engine::Key::F6);
    EXPECT_THAT(Calls, ElementsAre("Jump"));
    // Control stays held from here. The plain F5 shortcut does not mind the modifier, so Jump runs
    // along with Fly.
    Input::Send::Press(Engine::Key::Control);
    Press(Engine::Key::F5);
    EXPECT_THAT(Calls, ElementsAre("Jump", "Jump", "Fly"));

    EXPECT_EQ(button.Title(), "Jump(F5)");
    // Removal goes by name and also takes the key off the button's title.
    service.RemoveHotKey("Jump");
    EXPECT_EQ(button.Title(), "Jump");
}

TEST_F(DebugTools, RememberWhatWasEnteredAndPassItOn)
{
    // Every control made here bears the same title, so the second one can find what was entered in
    // the first.
    const auto make = [&](const DebugCallback& action) -> DebugActionInt& {
        auto& control = Make<DebugActionInt>("DebugInfoButtons/DebugButtonInputInt");
        control.SetTitle("SetSpeed");
        control.SetAction(action);
        return control;
    };
    DebugActionInt& control =
        make(std::function<void(int)>([&](int value) { Calls.push_back(std::to_string(value)); }));
    auto& field = At<InputField>(control, "Number");
    EXPECT_EQ(field.GetText(), "-1");
    // Text that is no number passes on -1, the same value an untouched field shows.
    for (const char* text : {"12", "fast"})
    {
        field.SetText(text);
        control.Button().Click();
    }
    EXPECT_THAT(Calls, ElementsAre("12", "-1"));
    // The new control starts with 12: the unreadable entry after it was not remembered in its
    // place.
    EXPECT_EQ(At<InputField>(make(std::function<void(int)>()), "Number").GetText(), "12");
}

TEST_F(DebugTools, ListTheSwitchesThatAreOn)
{
    auto& info = At<ActiveCheatsInfo>(Window, "ActiveCheats");
    auto& control = Make<DebugActionToggle>("DebugInfoButtons/DebugButtonInputToggle");
    control.SetTitle("Fly");
    control.SetAction(std::function<void(bool)>([&](bool isOn) { Calls.push_back(isOn ? "on" : "off"); }));
    info.AddToggle({&control});
    // The same switch is listed a second time with its sense reversed. On, it shows through the
    // plain entry as Fly; off, through the inverted one as Fly:Off. The line thus has one entry in
    // either state.
    info.AddToggle({.ToggleWrapper = &control, .Inverted = true});
    const auto& line = *info.GetSceneObject().Find<Label>();
    control.OnClick();
    EXPECT_EQ(line.GetText(), "Active cheats:   Fly ");
    control.OnClick();
    EXPECT_EQ(line.GetText(), "Active cheats:   Fly:Off ");
    EXPECT_THAT(Calls, ElementsAre("on", "off"));
}

TEST_F(DebugTools, OfferEachWidthInTheScreensShape)
{
    const std::vector<Vector2Int> resolutions = SelectDisplayResolutionDebugDropdown::ResolutionsFor({2400, 1080});
    // The screen's own size comes first, then fixed widths with a height of 1080 / 2400 = 0.45 of
    // each. Heights are cut, not rounded: 2048 gives 921.6 and so 921. For 1600 and 1920 the exact
    // results are 720 and 864, but one less is expected, so another order of calculation would
    // change the list.
    EXPECT_THAT(resolutions,
                ElementsAre(Vector2Int{2400, 1080}, Vector2Int{640, 288}, Vector2Int{1280, 576}, Vector2Int{1600, 719},
                            Vector2Int{1920, 863}, Vector2Int{2048, 921}, Vector2Int{2560, 1152}));
}

TEST_F(DebugTools, ScaleTimeWithItsSteps)
{
    Window.SetVisible(true);
    // The page is inactive until it is opened, so the search has to include inactive objects.
    auto& page = *Window.GetSceneObject().FindBelow<DebugMainPage>(Inactive::Include);
    page.GetSceneObject().SetActive(true);
    RunFrames();
    const float step = Time::DefaultPhysicsStep;
    auto& slider = At<Slider>(page, "Content/Actions/TimeScale/Slider");
    slider.SetValue(0.5f);
    // The physics step shrinks with the time scale, which keeps the number of steps per real
    // second the same.
    EXPECT_FLOAT_EQ(Time::PhysicsStep, step / 2);
    slider.SetValue(0);
    EXPECT_EQ(Time::Scale(), 0);
    // At a scale of zero the step keeps its last value, since a step of zero could not advance the
    // physics.
    EXPECT_FLOAT_EQ(Time::PhysicsStep, step / 2);
    At<Button>(page, "Content/Actions/FixedDelta").Click();
    At<Button>(page, "Content/Actions/TimeScales/One").Click();
    EXPECT_FLOAT_EQ(Time::PhysicsStep, step);

    const auto nextRate = [&](int rate) {
        Presentation::Settings().TargetFrameRate = rate;
        At<Button>(page, "Content/Actions/TargetFps").Click();
        return *Presentation::Settings().TargetFrameRate;
    };
    // The button takes 120 on to 5 and 25 on to 10, so the next rate is not simply the next higher
    // one.
    EXPECT_EQ(nextRate(120), 5);
    EXPECT_EQ(nextRate(25), 10);
}

TEST_F(DebugTools, TimeOnlyWhatWasStarted)
{
    SceneObject& object = SceneObject::Create("Watch");
    const Label& label = object.AddComponent<Label>();
    auto& watch = object.AddComponent<DebugScreenTimer>();
    RunFrames(2);
    // A watch that was not started hides its own object.
    EXPECT_FALSE(object.IsActive());
    watch.StartTimer();
    RunFrames(5);
    // Five frames make 0.10, which is 0.02 s a frame.
    EXPECT_EQ(label.GetText(), "0.10");
}
}

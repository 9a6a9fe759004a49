/*
 * Checks how scripted clicks, the Enter key and a gamepad reach two modal question windows that
 * lie one over the other. The fixture writes the window's template, starts the game and shows both
 * windows with a pointer to one shared list. A pressed button adds its window's text and its own
 * name to that list and closes the window, so the entries tell which window took the input and in
 * what order.
 */
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/UI/Windows/TypedWindow.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Time.h"
#include "Engine/Input/Input.h"
#include "Journeys/Fixture/Journey.h"
#include "Workshop/Script/RideVerbs.h"
#include "Workshop/Script/Sight.h"

using namespace Game;
using namespace testing;

namespace
{
struct Question
{
    std::string Text;
    // Owned by whoever shows the window. The button handler uses it without a null check, so it
    // must be set and must outlive the window.
    std::vector<std::string>* Answers = nullptr;
};

class ProbeQuestionWindow final : public TypedWindow<ProbeQuestionWindow, Question>
{
    OBJECT_TYPE(ProbeQuestionWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override
    {
        GetSceneObject().SetName(InputParams().Text);
        for (const auto& button : GetSceneObject().FindChild("Panel/Buttons")->FindAllBelow<Button>())
            OnClick(button, [this, button] {
                // Records the button's object name, not its label: Yes in Upper adds "Upper Yes",
                // though the button reads "Yes, please".
                InputParams().Answers->push_back(InputParams().Text + " " + button->GetSceneObject().Name());
                Close();
            });
    }
};
DESCRIBE_TYPE(ProbeQuestionWindow, Window);

/// Two modal windows, "Upper" over "Lower", in the running game.
struct Desktop : Testing::Journey
{
    void SetUp() override
    {
        WriteAsset("templates/windows/ProbeQuestionWindow.json", R"({
            "Template": "templates/ui/Dialog", "Components": [{ "Type": "ProbeQuestionWindow" }],
            "Children": [{ "Name": "Panel", "Children": [{ "Name": "Buttons", "Children": [
                { "Name": "No", "Template": "templates/controls/SecondaryButton" },
                { "Name": "Yes", "Template": "templates/controls/MainButton",
                  "Children": [{ "Name": "Text", "Components": [{ "Type": "Label", "Text": "Yes, please" }] }] }
            ] }] }]
        })");
        Start();
        for (const char* text : {"Lower", "Upper"})
            Client().WindowManager->Show<ProbeQuestionWindow>({text, &Answers});
        Play("wait Upper");
    }

    std::vector<std::string> Answers;
};

TEST_F(Desktop, AStepThatCannotBeDoneFailsAndTellsWhatWasOnTheScreen)
{
    // Upper covers Lower, so the first click fails and the second must not be tried: an "Upper No"
    // would show up in the answers checked at the end.
    const std::string failure = FailureOf("click Lower/Yes; click Upper/No");
    EXPECT_THAT(failure, AllOf(HasSubstr("Lower/Yes is covered by"), HasSubstr("ProbeQuestionWindow (Shown)"),
                               HasSubstr("Buttons/No"), HasSubstr("'YES, PLEASE'")));
    const std::string announced = "picture: ";
    EXPECT_TRUE(Files::Exists(failure.substr(failure.rfind(announced) + announced.size()))) << failure;

    const std::pair<const char*, const char*> cases[] = {
        {"expect no Upper", "Upper is still there"},
        {"wait Upper/'Yes' within 2", "after 2 s Upper/'Yes' is not shown"},
        {"type hello", "no field has the keyboard"},
        {"1 tap Up", "expected one of click"},
        {"tap Nothing", "no button \"Nothing\""},
        {"tap A B", "\"B\" is left over"},
        {"click Upper/'Yes", "expected a name"}};
    ScriptPlayer withoutPictures({.RunFrame = [] { RunFrames(); }});
    for (const auto& [step, reason] : cases)
        EXPECT_THAT(Testing::FailureIn([&] { withoutPictures.Play(Script(step)); }), HasSubstr(reason));

    // Quoted text has to match the whole label: 'Yes' fails in the cases above, while 'Yes*' finds
    // "Yes, please".
    Play("click Upper/'Yes*'; click Lower/No; wait no ProbeQuestionWindow");
    EXPECT_THAT(Answers, ElementsAre("Upper Yes", "Lower No"));
}

TEST_F(Desktop, EnterPressesTheMainButtonOfTheTopWindowAndNothingElse)
{
    // A key held for a second counts as one press: Upper closes, Lower stays, and Lower needs a
    // new tap.
    Play("hold Enter 1; expect Lower; tap Enter; wait no ProbeQuestionWindow; pass 0.5");
    EXPECT_THAT(Answers, ElementsAre("Upper Yes", "Lower Yes"));
    EXPECT_FALSE(Input::IsEnteringText()) << "the chat has the same key";
}

TEST_F(Desktop, ThePadIsAMouseInWindowsAndRidesAgainAfterThem)
{
    Play("press PadRightTrigger; press LeftStickRight; pass 0.05; expect PadPointer/Mark");
    EXPECT_EQ(OwnBike().Input(), BikeInputSnapshot());

    const Vector2 button = Sight::FindReach(ObjectName("Upper/Yes")).Point;
    // The time bound ends the loop if the pointer never gets there.
    while (Input::PointerPosition().X < button.X && Time::RealNow() < 60)
        RunFrames();
    Play("release LeftStickRight; press LeftStickDown");
    while (Input::PointerPosition().Y > button.Y + 15 && Time::RealNow() < 60)
        RunFrames();
    // PadEast closes Lower without an answer and stays down, so the check below can tell that a
    // button still held from the window starts no stunt.
    Play(
        "release LeftStickDown; shot pointer.png; tap PadSouth; wait no Upper; press PadEast; wait no Lower; pass 0.1");

    EXPECT_THAT(Answers, ElementsAre("Upper Yes"));
    EXPECT_FALSE(Input::IsHeld("StuntThree")) << "east was pressed to go back";
    // The trigger has been down since the first step, so driving resumes without a new press.
    EXPECT_GT(OwnBike().Input().DriveAxes.Y, 0);
    Play("expect no PadPointer/Mark");
}
}

/*
 * Plays a user at the mouse and keyboard and checks what the controls report. Show builds a canvas
 * from JSON, Note subscribes to a control's stream, and input sent through Input::Send takes
 * effect in the frames that run after it. What the streams tell is gathered as text in _heard, in
 * order, and Heard hands it over and empties it. At looks on the canvas shown last, so controls of
 * an earlier canvas must be fetched before the next Show.
 */
#include "Engine/Canvas/CanvasTest.h"
#include "Engine/Canvas/DropDown.h"
#include "Engine/Canvas/InputField.h"
#include "Engine/Canvas/Slider.h"
#include "Support/FrenchKeyboard.h"

using namespace Engine;
using namespace Testing;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
/// Stands for the game's, which the templates of its controls name.
class ClickSound final : public Component
{
    OBJECT_TYPE(ClickSound)
};
DESCRIBE_TYPE(ClickSound, Component);

constexpr Vector2 Middle{640, 360};
const std::string AButton = R"({"Name": "A", "Template": "templates/controls/Button"})";

class CanvasControls : public CanvasTest
{
protected:
    template <class T>
    void Note(const Observable<T>& stream, std::string name = "")
    {
        // Strings are added as they are, since PrintToString would put them in quotes. A Unit
        // carries no value, so its name alone is noted.
        const auto note = [this, name](const T& value) {
            if constexpr (std::is_same_v<T, Unit>)
                _heard.push_back(name);
            else if constexpr (std::is_same_v<T, std::string>)
                _heard.push_back(name + value);
            else
                _heard.push_back(name + testing::PrintToString(value));
        };
        stream.Subscribe(note).AddTo(_subscriptions);
    }

    /// So late that it is not the second half of a double click.
    static void Click(Vector2 point)
    {
        RunSeconds(0.5f);
        CanvasTest::Click(point);
    }

    std::vector<std::string> Heard() { return std::exchange(_heard, {}); }

    static void Type(Key key)
    {
        Input::Send::Tap(key);
        RunFrames(2);
    }

    static void Type(std::string text)
    {
        Input::Send::Text(std::move(text));
        RunFrames();
    }

    std::vector<std::string> _heard;
    // Declared after _heard and so destroyed before it, while the list that the listeners write to
    // still exists.
    DisposableGroup _subscriptions;
};
}

TEST_F(CanvasControls, TheCanvasOnTopTakesTheClickUntilItIsSwitchedOff)
{
    Canvas& upper = *Show(AButton).Find<Canvas>();
    Note(At<Button>("A").Clicked(), "upper");
    // Without this the canvas shown later would lie on top and take the first click.
    upper.SetSortingOrder(5);
    Show(AButton);
    Note(At<Button>("A").Clicked(), "lower");

    Click(Middle);
    upper.SetEnabled(false);
    Click(Middle);
    upper.SetEnabled(true);
    // The canvas is still drawn, but without its HitTester it lets the pointer through.
    upper.GetSceneObject().Find<HitTester>()->SetEnabled(false);
    Click(Middle);
    EXPECT_THAT(Heard(), ElementsAre("upper", "lower", "lower"));
}

TEST_F(CanvasControls, GroupsAndMasksKeepThePointerAway)
{
    Show(AButton);
    Note(At<Button>("A").Clicked(), "behind");
    Show(R"({"Name": "Hole", "Components": [{"Type": "UiRect", "Size": [60, 60]}, {"Type": "Mask", "CornerRadius": 30},
            {"Type": "CanvasGroup"}], "Children": [)" +
         AButton + "]}");
    Note(At<Button>("Hole/A").Clicked(), "front");

    Click(Middle);
    // This is inside the square of 60 but about 38 from its centre, so outside the circle that a
    // corner radius of 30 leaves. The click reaches the button behind.
    Click(Middle + Vector2{27, 27});
    EXPECT_THAT(Heard(), ElementsAre("front", "behind"));

    // A group that is not interactable still swallows the click. Only once it no longer blocks the
    // pointer does the button behind get it.
    At<CanvasGroup>("Hole").SetInteractable(false);
    Click(Middle);
    EXPECT_THAT(Heard(), IsEmpty());
    At<CanvasGroup>("Hole").SetBlocksPointer(false);
    Click(Middle);
    EXPECT_THAT(Heard(), ElementsAre("behind"));
}

TEST_F(CanvasControls, AClickNeedsDownAndUpOnTheSameButton)
{
    SceneObject& canvas = Show(AButton);
    Button& button = At<Button>("A");
    Note(button.Clicked(), "click");

    Press(Middle);
    EXPECT_TRUE(button.IsPressed() && button.IsHovered());
    MoveTo({10, 10});
    Release();
    EXPECT_FALSE(button.IsPressed() || button.IsHovered());
    Press(Middle);
    // Letting go of everything at once ends the press but is no click, even though the pointer is
    // still over the button.
    Input::Send::ReleaseAll();
    RunFrames();
    EXPECT_FALSE(button.IsPressed());
    Press(Middle);
    // Switching the canvas off forgets the press, so the release that follows does not count.
    canvas.SetActive(false);
    Release();
    EXPECT_THAT(Heard(), IsEmpty());

    canvas.SetActive(true);
    button.Clicked().Subscribe([&] { canvas.DestroyImmediate(); }).AddTo(_subscriptions);
    Press(Middle);
    // The pointer may move between down and up as long as it stays on the button. The listener
    // destroys the canvas in the middle of the click, and the frames after it must cope.
    MoveTo(Middle + Vector2{50, 0});
    Release();
    RunFrames();
    EXPECT_THAT(Heard(), ElementsAre("click"));
}

TEST_F(CanvasControls, ToggleAndSliderTellOnlyWhatChanged)
{
    Show(
        R"({"Name": "T", "Template": "templates/controls/Toggle", "Components": [{"Type": "UiRect", "Anchor": "BottomLeft"}]},
            {"Name": "S", "Template": "templates/controls/Slider",
             "Components": [{"Type": "Slider", "MaxValue": 4, "WholeNumbers": true}]})");
    Note(At<Toggle>("T").Changed());
    Note(At<Slider>("S").Changed());

    At<Toggle>("T").SetOn(true, Notify::No);
    EXPECT_TRUE(At("T/Box/Mark").GetSceneObject().IsActive());
    Click({100, 20});
    // The middle of 0 to 4 is 2. Moving by 5 still rounds to 2 and so tells nothing, and the far
    // corner is held to the maximum of 4.
    Press(Middle);
    MoveTo(Middle + Vector2{5, 0});
    MoveTo({1200, 700});
    Release();
    // Set silently, so 1 is not heard, but the fill still follows to a quarter of the track.
    At<Slider>("S").SetValue(1, Notify::No);
    EXPECT_THAT(Heard(), ElementsAre("false", "2", "4"));
    EXPECT_FLOAT_EQ(At("S/Track/Fill").Width(), At("S/Track").Width() / 4);
}

TEST_F(CanvasControls, DropDownOpensOverItsSiblingsAndClosesOnAnyClick)
{
    // The image comes later among the siblings and covers the lower 45 percent of the screen,
    // where the list opens. If the list were not raised above it, the image would take the click.
    Show(R"({"Name": "D", "Template": "templates/controls/DropDown"},
            {"Components": [{"Type": "UiRect", "Anchor": [0, 0, 1, 0.45]}, {"Type": "Image"}]})");
    DropDown& dropDown = At<DropDown>("D");
    dropDown.SetOptions({"zero", "one", "two"});
    Note(dropDown.Changed());

    Click(Middle);
    // The centre of three options is the second one, whose index 1 is what is heard.
    Click(At("D/List").WorldRect().Center());
    EXPECT_FALSE(dropDown.IsOpen());
    EXPECT_EQ(At<Label>("D/Text").GetText(), "one");
    Click(Middle);
    EXPECT_TRUE(dropDown.IsOpen());
    Click({10, 700});
    EXPECT_FALSE(dropDown.IsOpen());
    // An index beyond the end is held to the last option, 2.
    dropDown.SetValue(9, Notify::No);
    EXPECT_EQ(dropDown.Value(), 2);
    EXPECT_THAT(Heard(), ElementsAre("1"));
}

TEST_F(CanvasControls, InputFieldEditsWholeCharactersWithinItsLimit)
{
    Show(
        R"({"Name": "F", "Template": "templates/controls/InputField", "Components": [{"Type": "InputField", "CharacterLimit": 5}]})");
    InputField& field = At<InputField>("F");
    Note(field.EditBegun(), "begun:");
    Note(field.Changed());
    Note(field.Submitted(), "submitted:");
    Note(field.EditEnded(), "ended:");

    Type("unheard");
    Click(Middle);
    EXPECT_TRUE(Input::IsEnteringText());
    // The line break is dropped and does not submit. With two characters in place and a limit of
    // 5, only the first three of the next text fit, which are <b>.
    Type("한국\n");
    Type(Key::Left);
    Type("<b>long");
    Type(Key::Home);
    // Delete removes the whole character, although it takes three bytes in UTF-8.
    Type(Key::Delete);
    Type(Key::Enter);
    EXPECT_THAT(Heard(), ElementsAre("begun:", "한국", "한<b>국", "<b>국", "submitted:<b>국", "ended:<b>국"));
    // Typed tags are shown as letters and not taken for markup.
    EXPECT_EQ(At<Label>("F/View/Text").ShownText(), "<b>국");

    Click(Middle);
    Input::Send::Press(Key::Shift);
    // With Shift held, the caret moving left selects the last character, which the next one typed
    // replaces. Clicking elsewhere then ends the edit without submitting it.
    Type(Key::Left);
    Type("!");
    Click({10, 10});
    EXPECT_THAT(Heard(), ElementsAre("begun:<b>국", "<b>!", "ended:<b>!"));
    EXPECT_FALSE(Input::IsEnteringText());

    field.BeginEdit();
    Canvas::RootOf(field.GetSceneObject())->SetEnabled(false);
    RunFrames(2);
    EXPECT_FALSE(Input::IsEnteringText());
}

TEST_F(CanvasControls, ShortcutsGoByTheLettersOfTheKeyboardsLayout)
{
    const FrenchKeyboard keyboard;
    Show(R"({"Name": "F", "Template": "templates/controls/InputField"})");
    InputField& field = At<InputField>("F");
    field.BeginEdit();
    Type("now");
    Input::SetClipboard("one\ttwo\r\nthree");

    Input::Send::Press(Key::Control);
    // Keys stand for places on the keyboard. On a French one this place types q, so nothing is
    // selected and the paste is added behind now. The place of Q types a, and with it the second
    // paste replaces everything.
    Type(Key::A);
    Type(Key::V);
    // A field of one line turns the tab and the line break, though it is two characters, into one
    // space each.
    EXPECT_EQ(field.GetText(), "nowone two three");
    Type(Key::Q);
    Type(Key::V);
    EXPECT_EQ(field.GetText(), "one two three");
}

TEST_F(CanvasControls, ASyllableUnderCompositionStandsAtTheCaretAndIsNotLostWithTheEdit)
{
    Show(R"({"Name": "F", "Template": "templates/controls/InputField"})");
    InputField& field = At<InputField>("F");
    const Label& shown = At<Label>("F/View/Text");
    field.BeginEdit();
    Type("<국");
    Type(Key::Left);
    Input::Send::Composition("하");
    RunFrames();
    EXPECT_EQ(shown.ShownText(), "<하국");
    // The syllable is only shown while it is being composed and is not yet part of the text.
    EXPECT_EQ(field.GetText(), "<국");

    // One frame receives the end of a composition, the finished syllable and the start of the
    // next, and has to apply them in this order.
    Input::Send::Composition("");
    Input::Send::Text("한");
    Input::Send::Composition("ㅁ");
    RunFrames();
    EXPECT_EQ(shown.ShownText(), "<한ㅁ국");
    Click({10, 10});
    // Ending the edit takes the unfinished syllable into the text instead of dropping it.
    EXPECT_EQ(field.GetText(), "<한ㅁ국");
    EXPECT_TRUE(Input::Composition().empty());
}

TEST_F(CanvasControls, AFieldThatIsClosedByTheEndOfAnothersEditLeavesTheKeyboardFree)
{
    SceneObject& window = Show(R"({"Name": "A", "Template": "templates/controls/InputField"},
                                  {"Name": "B", "Template": "templates/controls/InputField"})");
    At<InputField>("A").EditEnded().Subscribe([&] { window.SetActive(false); }).AddTo(_subscriptions);
    At<InputField>("A").BeginEdit();
    // Beginning here ends the edit of A, whose listener switches off the window with B in it. B
    // must then not hold on to the keyboard.
    At<InputField>("B").BeginEdit();
    EXPECT_FALSE(Input::IsEnteringText());
}

TEST_F(CanvasControls, AnyListenerMayDestroyTheWholeCanvas)
{
    // T follows from the member pointer, and the returned stream may be of any type, so one check
    // serves all controls.
    const auto check = [this]<class T>(const std::string& name, auto (T::*stream)() const) {
        SCOPED_TRACE(name);
        const Ref<SceneObject> canvas = &Show(R"({"Name": "C", "Template": "templates/controls/)" + name + "\"}");
        if (auto* dropDown = At("C").GetSceneObject().Find<DropDown>())
            dropDown->SetOptions({"a", "b", "c", "d"});
        (At<T>("C").*stream)().Subscribe([canvas] { canvas->DestroyImmediate(); }).AddTo(_subscriptions);
        // The same input goes to every control, so that each stream speaks at some point: the
        // click presses or begins an edit, x changes the text, Enter submits and ends, and the
        // last click picks from an open list. Once the canvas is gone, the rest must find nobody.
        Click(Middle);
        Type("x");
        Type(Key::Enter);
        Click(Middle - Vector2{0, 130});
        // The Ref turns empty when its object is destroyed, which proves that the listener was
        // called.
        EXPECT_FALSE(canvas);
        EXPECT_FALSE(Input::IsEnteringText());
    };
    check("Button", &Button::Clicked);
    check("Toggle", &Toggle::Changed);
    check("Slider", &Slider::Changed);
    check("DropDown", &DropDown::Changed);
    for (const auto stream :
         {&InputField::EditBegun, &InputField::Changed, &InputField::Submitted, &InputField::EditEnded})
        check("InputField", stream);
}

TEST_F(CanvasControls, InputFieldKeepsItsCaretInView)
{
    Show(R"({"Name": "F", "Template": "templates/controls/InputField"})");
    // Looks up both rectangles anew on each call, since the text scrolls: first to its end for the
    // 80 letters, then back to the start.
    const auto isCaretInView = [&] {
        return At("F/View").ContainsScreenPoint(At("F/View/Text/Caret").WorldRect().Center());
    };
    Click(Middle);
    Type(std::string(80, 'w'));
    EXPECT_TRUE(isCaretInView());
    Type(Key::Home);
    EXPECT_TRUE(isCaretInView());
}

// The steps of keys and mouse. Each runs the frames in which the game notices it.

#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Engine/Base/Time.h"
#include "Engine/Input/Input.h"
#include "Engine/Input/InputBindings.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/SceneObject.h"
#include "Workshop/Script/ScriptPlayer.h"
#include "Workshop/Script/Sight.h"

namespace Game
{
namespace
{
/// Long enough for a window to open.
constexpr float ClickTimeLimit = 5;
/// Pixels a frame. A button that flies in faster would be gone from under the pointer before it is let go.
constexpr float RestingSpeed = 2;

// Runs while the step is read, so an unknown name fails there and not in the middle of a ride.
Key TakeKey(StepText& text)
{
    // The game's buttons first: "Up" is the throttle, whatever key that is.
    const std::string name = text.TakeWord();
    const Ref<InputBindings> bindings = Catalogue::Get<InputBindings>("settings/Input");
    const std::optional<Key> key = ParseEnum<Key>(name);
    // A key's own name counts only if no button bears it. Otherwise the first key bound to the
    // button is taken, so a button needs at least one.
    if (key && std::ranges::count(bindings->Buttons, name, &ButtonBinding::Name) == 0)
        return *key;
    return bindings->ButtonNamed(name).Keys.at(0);
}

Vector2 TakePoint(StepText& text)
{
    // Taken in a statement of its own to show the order: each call moves on in the text, and X
    // stands before Y.
    const float x = text.TakeNumber();
    return {x, text.TakeNumber()};
}

/// Scripts count from the top, as a picture viewer does.
Vector2 OnScreen(Vector2 inPicture)
{
    // The engine counts Y from the bottom: on a screen 720 high, 100 from the top becomes 620.
    return {inPicture.X, Screen::Size().Y - inPicture.Y};
}

// Runs frames after the change, so that a press and a release in a row are not lost within one
// frame.
void SetKey(ScriptPlayer& player, Key key, bool isDown)
{
    isDown ? Input::Send::Press(key) : Input::Send::Release(key);
    player.RunFrames();
}

void Hold(ScriptPlayer& player, Key key, float seconds)
{
    SetKey(player, key, true);
    // The press has already taken a frame, which counts as part of the hold: for 0.5 seconds at
    // 0.02 a frame, 0.48 are left.
    player.Pass(seconds - Time::UnscaledDelta());
    SetKey(player, key, false);
}

Vector2 AwaitReach(ScriptPlayer& player, const ObjectName& name, float timeLimit)
{
    Sight::Reach reach;
    // Looks twice, with frames in between, and accepts the place only if nothing is in the way
    // both times and it moved by no more than RestingSpeed. Otherwise the text says why it still
    // waits.
    player.Await(timeLimit, [&] {
        const Sight::Reach before = Sight::FindReach(name);
        if (!before.Obstacle.empty())
            return before.Obstacle;
        player.RunFrames();
        reach = Sight::FindReach(name);
        const bool isMoving = reach.Obstacle.empty() && Distance(before.Point, reach.Point) > RestingSpeed;
        return isMoving ? name.ToText() + " does not come to rest" : reach.Obstacle;
    });
    // The later of the two looks, so the pointer goes to where the target is now.
    return reach.Point;
}

/// Brings the pointer to "X Y", or onto what is named.
Verb::Action ReadMove(StepText& text)
{
    // A bare point is taken at once, with no wait and no look at what lies there.
    if (text.StartsWithNumber())
        return [point = TakePoint(text)](ScriptPlayer&) { Input::Send::PointerTo(OnScreen(point)); };
    // Must be read before the name, which takes all that is left of the step.
    const float timeLimit = text.TakeTimeLimit(ClickTimeLimit);
    return [timeLimit, name = ObjectName(text.TakeRest())](ScriptPlayer& player) {
        Input::Send::PointerTo(AwaitReach(player, name, timeLimit));
    };
}

const Verb press("press", [](StepText& text) -> Verb::Action {
    return [key = TakeKey(text)](ScriptPlayer& player) { SetKey(player, key, true); };
});

const Verb release("release", [](StepText& text) -> Verb::Action {
    return [key = TakeKey(text)](ScriptPlayer& player) { SetKey(player, key, false); };
});

const Verb tap("tap", [](StepText& text) -> Verb::Action {
    return [key = TakeKey(text)](ScriptPlayer& player) { Hold(player, key, 0); };
});

const Verb hold("hold", [](StepText& text) -> Verb::Action {
    const Key key = TakeKey(text);
    return [key, seconds = text.TakeNumber()](ScriptPlayer& player) { Hold(player, key, seconds); };
});

const Verb move("move", [](StepText& text) -> Verb::Action {
    return [moveThere = ReadMove(text)](ScriptPlayer& player) {
        moveThere(player);
        player.RunFrames();
    };
});

const Verb click("click", [](StepText& text) -> Verb::Action {
    // No frame is run between the move and the press, so a target has no time to slip away from
    // under the pointer.
    return [moveThere = ReadMove(text)](ScriptPlayer& player) {
        moveThere(player);
        Hold(player, Key::MouseLeft, 0);
        // The next step must find it done: a press elsewhere would even call the click off.
        const Graphic* hit = Pointer::HitTest(Input::PointerPosition());
        // Found from whatever lies under the pointer, as a click may go to a bare point. Without
        // such a button there is nothing to wait for, and the step ends at once.
        const Ref<ButtonAnimation> button = hit ? hit->GetSceneObject().FindAbove<ButtonAnimation>() : nullptr;
        player.Await(ClickTimeLimit, [&] { return button && button->IsAboutToClick() ? "it has not come up" : ""; });
    };
});

const Verb drag("drag", [](StepText& text) -> Verb::Action {
    const Vector2 way = TakePoint(text);
    const float seconds = text.TakeNumber();
    return [=](ScriptPlayer& player) {
        const Vector2 from = Input::PointerPosition();
        SetKey(player, Key::MouseLeft, true);
        // Set back by one frame, so that the first pass already moves the pointer: with 0.02 a
        // frame and 0.5 seconds, by about 0.04 of the way.
        const double start = Time::RealNow() - Time::UnscaledDelta();
        // Frames run after every move, the last included, so the game sees the pointer at its goal
        // before the button is let go.
        for (float share = 0; share < 1; player.RunFrames())
        {
            // The clamp makes the last share exactly 1, which ends the loop at the goal. Zero
            // seconds jump there in one step and avoid a division by zero.
            share = seconds > 0 ? Math::Clamp01(static_cast<float>(Time::RealNow() - start) / seconds) : 1;
            // Counted from the starting point each time, so errors do not add up. Y is turned
            // round because scripts count downwards.
            Input::Send::PointerTo(from + Vector2{way.X, -way.Y} * share);
        }
        SetKey(player, Key::MouseLeft, false);
    };
});

const Verb wheel("wheel", [](StepText& text) -> Verb::Action {
    return [notches = text.TakeNumber()](ScriptPlayer& player) {
        Input::Send::Wheel({0, notches});
        player.RunFrames();
    };
});

const Verb type("type", [](StepText& text) -> Verb::Action {
    return [letters = text.TakeRest()](ScriptPlayer& player) {
        // Fails here, where the cause is plain, rather than in a later step that misses the text.
        if (!Input::IsEnteringText())
            throw std::runtime_error("no field has the keyboard");
        Input::Send::Text(letters);
        player.RunFrames();
    };
});
}
}

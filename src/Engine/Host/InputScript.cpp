/*
 * Turns a timetable into actions kept by their second, and does those that are due. The
 * constructor cuts the text into lines and steps; reading a step takes words off its front until
 * none is left, and stores a closure for later. Numbers, keys and verbs are thus checked before
 * the run begins, while elements and the size of the screen are looked up when a step is done.
 * Most steps only queue input through `Input::Send`, so the game sees them in a later frame.
 */
#include "Engine/Host/InputScript.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/UiRect.h"
#include "Engine/Input/Input.h"
#include "Engine/Input/InputBindings.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Rendering/Texture.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Scene.h"

namespace Engine
{
namespace
{
// Cuts the first word off `text`, so that the next call finds the next one: "hold Up 3" gives
// "hold" and leaves "Up 3". Without a space the whole text is the word, and `text` ends up empty.
std::string_view TakeWord(std::string_view& text)
{
    const std::string_view word = text.substr(0, text.find(' '));
    text = Text::Trim(text.substr(word.size()));
    return word;
}

float TakeNumber(std::string_view& text)
{
    const std::string_view word = TakeWord(text);
    if (const std::optional<float> number = Text::ParseFloat(word))
        return *number;
    throw std::invalid_argument(Format("expected a number, got \"{0}\"", word));
}

Vector2 TakePoint(std::string_view& text)
{
    const float x = TakeNumber(text);
    return {x, TakeNumber(text)};
}

// The name of a key goes before that of a button. A button stands for the first of its keys.
Key TakeKey(std::string_view& text)
{
    const std::string_view name = TakeWord(text);
    if (const std::optional<Key> key = ParseEnum<Key>(name))
        return *key;
    return Catalogue::Get<InputBindings>("settings/Input")->ButtonNamed(name).Keys.at(0);
}

/// Scripts count from the top, as a picture viewer does.
Vector2 OnScreen(Vector2 inPicture)
{
    // On a screen 720 high, 100 from the top becomes 620 from the bottom.
    return {inPicture.X, Screen::Size().Y - inPicture.Y};
}

/// The middle of the interface element whose path ends so; of several, the last.
Vector2 MiddleOf(const std::string& name)
{
    std::optional<Vector2> middle;
    // The slashes make whole names match: "Go" finds "Menu/Go" but not "Menu/LetGo", and also an
    // element without a parent.
    for (const Ref<UiRect>& element : Scene::FindAllAnywhere<UiRect>())
        if (element->GetSceneObject().IsActiveInScene() &&
            ("/" + element->GetSceneObject().Path()).ends_with("/" + name))
            middle = element->WorldRect().Center();
    if (!middle)
        throw std::runtime_error(Format("There is no element \"{0}\" on the screen to click", name));
    return *middle;
}
}

InputScript::InputScript(std::string_view text)
{
    for (const std::string& line : Text::Split(text, '\n'))
    {
        // Looked at before the line is cut at semicolons, so a remark may contain some.
        if (Text::Trim(line).starts_with('#'))
            continue;
        for (const std::string& step : Text::Split(line, ';'))
        {
            try
            {
                // A semicolon at the end of a line leaves a blank step, which is no mistake.
                if (!Text::IsBlank(step))
                    Read(Text::Trim(step));
            }
            catch (const std::invalid_argument& refusal)
            {
                throw std::invalid_argument(Format("In the step \"{0}\": {1}", Text::Trim(step), refusal.what()));
            }
        }
    }
}

void InputScript::Read(std::string_view step)
{
    const double time = TakeNumber(step);
    const std::string_view verb = TakeWord(step);
    if (verb == "drag")
        return ReadDrag(time, step);

    // Each capture is worked out here and not when the step is done, so a wrong key is refused at
    // once. A click that begins with a digit is at a point, any other on an element by name.
    if (verb == "press")
        _steps.emplace(time, [key = TakeKey(step)] { Input::Send::Press(key); });
    else if (verb == "release")
        _steps.emplace(time, [key = TakeKey(step)] { Input::Send::Release(key); });
    else if (verb == "tap")
        _steps.emplace(time, [key = TakeKey(step)] { Input::Send::Tap(key); });
    else if (verb == "hold")
    {
        const Key key = TakeKey(step);
        // "1 hold Up 3" presses at 1 and lets go at 4. Equal times keep the order in which they
        // were added, so even a hold of no length presses first.
        _steps.emplace(time, [key] { Input::Send::Press(key); });
        _steps.emplace(time + std::max(0.0f, TakeNumber(step)), [key] { Input::Send::Release(key); });
    }
    else if (verb == "move")
        _steps.emplace(time, [point = TakePoint(step)] { Input::Send::PointerTo(OnScreen(point)); });
    else if (verb == "click" && !step.empty() && !std::isdigit(static_cast<unsigned char>(step[0])))
        _steps.emplace(time, [name = std::string(std::exchange(step, {}))] { Input::Send::Click(MiddleOf(name)); });
    else if (verb == "click")
        _steps.emplace(time, [point = TakePoint(step)] { Input::Send::Click(OnScreen(point)); });
    else if (verb == "wheel")
        _steps.emplace(time, [notches = TakeNumber(step)] { Input::Send::Wheel({0, notches}); });
    else if (verb == "type" && !step.empty())
        _steps.emplace(time, [text = std::string(std::exchange(step, {}))] { Input::Send::Text(text); });
    else if (verb == "shot" && !step.empty())
        _steps.emplace(time, [path = std::string(std::exchange(step, {}))] { SaveScreenshot(path); });
    else if (verb == "quit")
        _steps.emplace(time, Loop::RequestQuit);
    else
        throw std::invalid_argument(
            "expected press, release, tap, hold, move, click, drag, wheel, type TEXT, shot FILE or quit");

    // Verbs that take the rest as text have emptied `step` by now. "1 tap A B" still has "B" and
    // is refused.
    if (!step.empty())
        throw std::invalid_argument(Format("\"{0}\" is left over", step));
}

void InputScript::ReadDrag(double time, std::string_view arguments)
{
    constexpr int Moves = 30;
    const Vector2 from = TakePoint(arguments);
    const Vector2 to = TakePoint(arguments);
    const double seconds = std::max(0.0f, TakeNumber(arguments));
    // Both ends count, so there are 31 positions: 300 pixels in 3 seconds are steps of 10 pixels,
    // 0.1 seconds apart. The button goes down after the first, when the pointer is in place.
    for (int move = 0; move <= Moves; ++move)
    {
        const float share = static_cast<float>(move) / Moves;
        _steps.emplace(time + seconds * share,
                       [point = Lerp(from, to, share)] { Input::Send::PointerTo(OnScreen(point)); });
        if (move == 0)
            _steps.emplace(time, [] { Input::Send::Press(Key::MouseLeft); });
    }
    // Added last, so it follows the last move, which has the same time.
    _steps.emplace(time + seconds, [] { Input::Send::Release(Key::MouseLeft); });
}

void InputScript::RunUntil(double seconds)
{
    // A step leaves the timetable before it is done, so one that fails is not tried again. After a
    // slow frame all that are overdue follow in their order.
    while (!_steps.empty() && _steps.begin()->first <= seconds)
        LogSink::Guard(_steps.extract(_steps.begin()).mapped());
}

void InputScript::SaveScreenshot(const std::string& path)
{
    Files::Write(path, Renderer::TakePicture()->EncodePng());
}
}

#include "Engine/Host/DesktopKeyboard.h"

#include "Engine/Base/Text.h"
#include "Engine/Rendering/Screen.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <utility>

#undef None // of the headers of X

namespace Engine
{
namespace
{
bool IsHangul(std::string_view text)
{
    const char32_t first = Text::TakeCharacter(text);
    return (first >= 0x1100 && first < 0x1200) || (first >= 0x3130 && first < 0x3190) ||
           (first >= 0xAC00 && first < 0xD7B0);
}

/// The desktop counts from the top, and on a dense display in larger units than pixels.
SDL_Rect OnWindow(SDL_Window* window, const Rect& area)
{
    int height = 0;
    SDL_GetWindowSize(window, nullptr, &height);
    const float unit = Screen::Size().Y / static_cast<float>(height);
    return {static_cast<int>(area.X / unit), height - static_cast<int>(area.Max().Y / unit),
            static_cast<int>(area.Width / unit), static_cast<int>(area.Height / unit)};
}
}

void DesktopKeyboard::FollowTextEntry()
{
    // While riding, an input method must not gather the keys into syllables.
    if (const bool isEntering = Input::IsEnteringText(); isEntering != (SDL_IsTextInputActive() == SDL_TRUE))
    {
        (isEntering ? SDL_StartTextInput : SDL_StopTextInput)();
        SDL_EventState(SDL_SYSWMEVENT, isEntering);
        (isEntering ? SDL_AddEventWatch : SDL_DelEventWatch)(OnEventMade, this);
    }
    SDL_Window* window = SDL_GetKeyboardFocus();
    if (window && std::exchange(_textArea, Input::TextArea()) != Input::TextArea())
    {
        const SDL_Rect area = OnWindow(window, _textArea);
        SDL_SetTextInputRect(&area);
    }
}

/// Runs as an event of the desktop is turned into one of the library, and before the input method hears of it.
int DesktopKeyboard::OnEventMade(void* keyboard, SDL_Event* event)
{
    auto& self = *static_cast<DesktopKeyboard*>(keyboard);
    if (event->type == SDL_KEYDOWN)
        self.FeignAlt(false);
    if (event->type != SDL_SYSWMEVENT || event->syswm.msg->subsystem != SDL_SYSWM_X11)
        return 0;
    const XEvent& native = event->syswm.msg->msg.x11.event;
    const bool isAside =
        native.type == KeyPress && !self.IsForInputMethod(native.xkey.keycode, (native.xkey.state & ShiftMask) != 0);
    self.FeignAlt(isAside);
    self._isComposing &= !isAside;
    return 0;
}

/// Korean input methods take every key, and hand back what is no letter in a way that the library does not hear. With
/// Alt they leave it alone, and end the syllable. `place` counts the keys as X does, from Escape on.
bool DesktopKeyboard::IsForInputMethod(unsigned place, bool hasShift) const
{
    constexpr unsigned Backspace = 22;
    constexpr unsigned Space = 65;
    constexpr std::pair<unsigned, unsigned> WithoutLetter[] = {{9, 23},        {34, 37},   {47, 49},  {51, 51},
                                                               {59, 61},       {79, 91},   {94, 96},  {104, 104},
                                                               {Space, Space}, {106, 106}, {110, 119}};
    const bool hasLetter = std::ranges::none_of(
        WithoutLetter, [place](const auto& range) { return place >= range.first && place <= range.second; });
    const bool erasesLetter = place == Backspace && _isComposing;
    const bool switchesLanguage = place == Space && hasShift;
    return !_isKorean || hasLetter || erasesLetter || switchesLanguage;
}

void DesktopKeyboard::FeignAlt(bool isHeld)
{
    const int modifiers = SDL_GetModState();
    if (isHeld == _feignsAlt || (isHeld && (modifiers & KMOD_LALT) != 0))
        return;
    _feignsAlt = isHeld;
    SDL_SetModState(static_cast<SDL_Keymod>(modifiers ^ KMOD_LALT));
}

void DesktopKeyboard::TakeKey(Key key, const SDL_KeyboardEvent& event)
{
    const bool isDown = event.state == SDL_PRESSED;
    const SDL_Keycode sign = event.keysym.sym;
    const bool isShortcut = (event.keysym.mod & KMOD_CTRL) != 0;
    const bool isOnNumberPad = sign >= SDLK_KP_DIVIDE && sign <= SDLK_KP_PERIOD && sign != SDLK_KP_ENTER;
    const bool isSign = sign >= SDLK_SPACE && sign != SDLK_DELETE && (sign & SDLK_SCANCODE_MASK) == 0;
    const bool isPrinting = !isShortcut && (isSign || isOnNumberPad);
    _waiting.push_back({key, isDown, isDown && isPrinting, isDown && (event.keysym.mod & KMOD_LALT) != 0, {}});
    if (!_hasInputMethod)
        SendKeys();
}

void DesktopKeyboard::TakeText(const char* text)
{
    if (!_waiting.empty() && std::exchange(_waiting.back().IsPrinting, false))
        _waiting.back().Text = text;
    else if (std::exchange(_dropped, {}) != text)
        Input::Send::Text(text);
}

void DesktopKeyboard::TakeComposition(const char* text)
{
    const std::string before = std::exchange(_composition, text);
    _isComposing = !_composition.empty();
    Input::Send::Composition(text);
    if (!_isComposing)
    {
        // It ends with one such event before the text, and another after it.
        if (before.empty())
            SendAnsweredKey();
        return;
    }
    _hasInputMethod = true;
    _isKorean = IsHangul(_composition);
    _dropped.clear();
}

void DesktopKeyboard::SendKeys()
{
    while (!_waiting.empty())
        SendFirstKey();
}

void DesktopKeyboard::SendAnsweredKey()
{
    bool isAnswered = false;
    while (!_waiting.empty() && !isAnswered)
    {
        isAnswered = _waiting.front().IsAnswered;
        SendFirstKey();
    }
}

void DesktopKeyboard::SendFirstKey()
{
    const Stroke stroke = std::move(_waiting.front());
    _waiting.pop_front();
    if (stroke.Key != Key::None)
        Input::Send::Pressure(stroke.Key, stroke.IsDown);
    if (!stroke.Text.empty())
        Input::Send::Text(stroke.Text);
}

std::string DesktopKeyboard::LetterAt(Key key)
{
    constexpr SDL_Keycode EndOfLatin = 0x250;
    const int index = static_cast<int>(key) - static_cast<int>(Key::A);
    const SDL_Keycode sign = SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(SDL_SCANCODE_A + index));
    // Keyboards for other scripts also bear the letters of the USA, even where they write a comma.
    const bool isLatin =
        sign > SDLK_SPACE && sign != SDLK_DELETE && std::max(sign, SDL_GetKeyFromScancode(SDL_SCANCODE_A)) < EndOfLatin;
    std::string letter;
    Text::AppendCharacter(letter, isLatin ? sign : 'A' + index);
    return Text::ToUpper(letter);
}

void DesktopKeyboard::DropComposition()
{
    _dropped = std::exchange(_composition, {});
    SDL_StopTextInput();
    SDL_StartTextInput();
}
}

#include "Engine/Host/DesktopWindow.h"
#include "Engine/Rendering/Device/OffscreenContext.h"
#include "Support/EngineTest.h"

#include <SDL.h>
#include <SDL_syswm.h>

#undef None
#undef Bool
#undef Status

using namespace Engine;
using namespace Testing;
using testing::ElementsAre;

namespace
{
class DesktopKeyboards : public EngineTest
{
protected:
    /// Usually as a key that the input method was kept from.
    static void SendKey(SDL_Scancode place, SDL_Keycode sign, const char* text = "", SDL_Keymod modifiers = KMOD_LALT)
    {
        SDL_Event event{.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED}};
        event.key.keysym = {.scancode = place, .sym = sign, .mod = static_cast<Uint16>(modifiers)};
        SDL_PushEvent(&event);
        if (*text)
            SendText(text);
    }

    static void SendText(const char* text)
    {
        SDL_Event event{.text = {.type = SDL_TEXTINPUT}};
        SDL_strlcpy(event.text.text, text, sizeof(event.text.text));
        SDL_PushEvent(&event);
    }

    static void Compose(std::initializer_list<const char*> states)
    {
        for (const char* text : states)
        {
            SDL_Event event{.edit = {.type = SDL_TEXTEDITING}};
            SDL_strlcpy(event.edit.text, text, sizeof(event.edit.text));
            SDL_PushEvent(&event);
        }
    }

    /// The texts and keys that a field hears of in the next frame.
    std::vector<std::string> Typed()
    {
        _window.ReadEvents();
        RunFrames();
        std::vector<std::string> strokes;
        for (const Keystroke& stroke : Input::Keystrokes())
            strokes.push_back(stroke.Text.empty() ? EnumText(stroke.Key) : stroke.Text);
        return strokes;
    }

private:
    const int _driver = SDL_setenv("SDL_VIDEODRIVER", "offscreen", true);
    const OffscreenContext _context; // unloading its driver would leak memory
    DesktopWindow _window{"Test"};
};
}

// In the order in which the library tells of it: first all keys of a frame, and then what the input method did.
TEST_F(DesktopKeyboards, AKeyEndsTheSyllableBeforeItActs)
{
    const Disposable entry = Input::BeginTextEntry();
    Typed();
    Compose({"ㄴ", "녀", "녕"});
    EXPECT_THAT(Typed(), ElementsAre());
    EXPECT_EQ(Input::Composition(), "녕");

    SendKey(SDL_SCANCODE_SPACE, SDLK_SPACE, " ");
    Compose({""});
    SendText("녕");
    Compose({""});
    EXPECT_THAT(Typed(), ElementsAre("녕", "Space", " "));

    // A long frame.
    SendKey(SDL_SCANCODE_SPACE, SDLK_SPACE, " ");
    SendKey(SDL_SCANCODE_RETURN, SDLK_RETURN);
    Compose({"하", ""});
    SendText("하");
    Compose({"", "요", ""});
    SendText("요");
    Compose({""});
    EXPECT_THAT(Typed(), ElementsAre("하", "Space", " ", "요", "Enter"));
    EXPECT_EQ(Input::Composition(), "");

    Compose({"녕"});
    Typed();
    SendKey(SDL_SCANCODE_LCTRL, SDLK_LCTRL);
    SendKey(SDL_SCANCODE_A, SDLK_a, "", KMOD_LCTRL);
    Compose({""});
    SendText("녕");
    Compose({""});
    EXPECT_THAT(Typed(), ElementsAre("녕", "Control", "A"));

    Compose({"녕"});
    Typed();
    SendKey(SDL_SCANCODE_KP_5, SDLK_KP_5, "5");
    Compose({""});
    SendText("녕");
    Compose({""});
    EXPECT_THAT(Typed(), ElementsAre("녕", "5"));
}

TEST_F(DesktopKeyboards, ASyllableThatWasTakenIsNotWrittenAgain)
{
    const Disposable entry = Input::BeginTextEntry();
    Compose({"녕"});
    Typed();
    EXPECT_EQ(Input::TakeComposition(), "녕");
    Compose({""});
    SendText("녕");
    Compose({""});
    EXPECT_THAT(Typed(), ElementsAre());
    Compose({"녕", ""});
    SendText("녕");
    EXPECT_THAT(Typed(), ElementsAre("녕"));
}

TEST_F(DesktopKeyboards, AKeyWithoutALetterIsKeptFromAKoreanInputMethod)
{
    Typed(); // as while riding
    const Disposable entry = Input::BeginTextEntry();
    Typed();
    for (const auto& [place, isKeptBack] : {std::pair{65u, true}, {36u, true}, {38u, false}})
    {
        SDL_SysWMmsg message{.subsystem = SDL_SYSWM_X11};
        message.msg.x11.event.xkey = {.type = KeyPress, .keycode = place};
        SDL_Event event{.syswm = {.type = SDL_SYSWMEVENT, .msg = &message}};
        SDL_PushEvent(&event);
        EXPECT_EQ((SDL_GetModState() & KMOD_LALT) != 0, isKeptBack) << place;
        Typed();
    }
}

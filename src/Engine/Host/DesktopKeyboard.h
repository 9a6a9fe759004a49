#pragma once

#include "Engine/Input/Input.h"

#include <deque>

struct SDL_KeyboardEvent;
union SDL_Event;

namespace Engine
{
/// The keyboard's layout, and the input method that makes syllables of typed letters.
class DesktopKeyboard final : private Input::IKeyboard
{
public:
    DesktopKeyboard() { Input::UseKeyboard(this); }
    DesktopKeyboard(const DesktopKeyboard&) = delete;
    DesktopKeyboard& operator=(const DesktopKeyboard&) = delete;
    ~DesktopKeyboard() { Input::UseKeyboard(nullptr); }

    /// Call it before the events of a frame are read.
    void FollowTextEntry();
    void TakeKey(Key key, const SDL_KeyboardEvent& event);
    void TakeText(const char* text);
    void TakeComposition(const char* text);
    /// Call it after the events of a frame are read.
    void SendKeys();

private:
    struct Stroke
    {
        Engine::Key Key;
        bool IsDown;
        /// Its text comes next.
        bool IsPrinting;
        /// The input method tells when it has ended the syllable for it.
        bool IsAnswered;
        std::string Text;
    };

    static int OnEventMade(void* keyboard, SDL_Event* event);
    bool IsForInputMethod(unsigned place, bool hasShift) const;
    void FeignAlt(bool isHeld);
    void SendAnsweredKey();
    void SendFirstKey();
    std::string LetterAt(Key key) override;
    void DropComposition() override;

    /// The library tells of all keys of a frame first, and then what the input method has made of them. So once there
    /// is one, the keys wait for that.
    std::deque<Stroke> _waiting;
    bool _hasInputMethod = false;
    bool _isKorean = true;
    std::string _composition;
    /// Already known to have ended while the library has yet to tell.
    bool _isComposing = false;
    /// The input method may write this all the same.
    std::string _dropped;
    bool _feignsAlt = false;
    Rect _textArea;
};
}

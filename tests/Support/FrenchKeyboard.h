/*
 * Makes itself the engine's keyboard while it exists and answers each letter key with what a
 * French layout has there.
 */
#pragma once

#include "Engine/Input/Input.h"

namespace Testing
{
/// The player's keyboard, as long as it exists.
class FrenchKeyboard final : private Engine::Input::IKeyboard
{
public:
    FrenchKeyboard() { Engine::Input::UseKeyboard(this); }
    FrenchKeyboard(const FrenchKeyboard&) = delete;
    FrenchKeyboard& operator=(const FrenchKeyboard&) = delete;
    ~FrenchKeyboard() { Engine::Input::UseKeyboard(nullptr); }

private:
    std::string LetterAt(Engine::Key key) override
    {
        constexpr std::string_view Letters = "QBCDEFGHIJKL,NOPARSTUVZXYW";
        // `Key::A` has index 0 and gives "Q"; a key outside the 26 letters has no entry.
        return std::string(1, Letters[static_cast<int>(key) - static_cast<int>(Engine::Key::A)]);
    }
    void DropComposition() override {}
};
}

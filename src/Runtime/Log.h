#pragma once

#include "Runtime/Extensions/CollectionExtensions.h"

#include <string_view>

namespace Engine
{
class Object;
}

/// The game's log lines, tagged with the time, the frame and the calling file. Callable from any thread.
/// `context` is a scene object or component that the line is about; `file` is never given by hand.
namespace Game::Log
{
void Info(std::string_view message, const Object* context = nullptr, const char* file = __builtin_FILE());
void Error(std::string_view message, const Object* context = nullptr, const char* file = __builtin_FILE());

/// Guards that log nothing. True means that something is wrong: `if (Log::Assert::IsNotNull(_view)) return;`
namespace Assert
{
[[nodiscard]] constexpr bool IsFalse(bool needed)
{
    return !needed;
}

template <class Pointer>
[[nodiscard]] bool IsNotNull(const Pointer& needed)
{
    return !needed;
}

template <class Items>
[[nodiscard]] bool IsNotNullOrEmpty(const Items& needed)
{
    return IsNullOrEmpty(needed);
}
}
}

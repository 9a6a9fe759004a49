#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// For taking the lines of text protocols apart.
namespace Engine::Scan
{
/// Takes everything up to the first `separator`, and the separator, off the front; all of it if there is none.
std::string_view TakeUntil(std::string_view& text, std::string_view separator);
std::string_view TrimBlanks(std::string_view text);
/// Of ASCII letters only.
std::string ToLower(std::string_view text);
/// None unless the text is all decimal digits and the number at most `largest`.
std::optional<uint64_t> Number(std::string_view text, uint64_t largest);
}

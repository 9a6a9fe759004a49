/*
 * Cuts protocol text into views of the caller's buffer, apart from ToLower, which copies, and
 * Number, which parses.
 */
#include "Engine/Net/Scan.h"

#include <algorithm>
#include <charconv>

namespace Engine::Scan
{
std::string_view TakeUntil(std::string_view& text, std::string_view separator)
{
    const std::string_view taken = text.substr(0, text.find(separator));
    // Clamped, because without a separator the whole text is taken: with ": ", "a: b" leaves "b"
    // and "a" leaves nothing.
    text.remove_prefix(std::min(taken.size() + separator.size(), text.size()));
    return taken;
}

std::string_view TrimBlanks(std::string_view text)
{
    constexpr std::string_view Blanks = " \t\r\n";
    text.remove_prefix(std::min(text.find_first_not_of(Blanks), text.size()));
    // For blanks only, npos + 1 is 0, so the result is empty.
    return text.substr(0, text.find_last_not_of(Blanks) + 1);
}

std::string ToLower(std::string_view text)
{
    std::string lower(text);
    for (char& letter : lower)
        if (letter >= 'A' && letter <= 'Z')
            letter += 'a' - 'A';
    return lower;
}

std::optional<uint64_t> Number(std::string_view text, uint64_t largest)
{
    uint64_t number = 0;
    const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
    // "12x" stops before the end; an empty text or a sign is already an error of from_chars.
    if (error != std::errc() || end != text.end() || number > largest)
        return std::nullopt;
    return number;
}
}

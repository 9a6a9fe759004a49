#include "Engine/Base/Text.h"

#include <charconv>
#include <cmath>

namespace Engine::Text
{
namespace
{
template <class Number>
std::optional<Number> Parse(std::string_view text)
{
    text = Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    Number number{};
    const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
    if (error != std::errc() || end != text.end() || !std::isfinite(number))
        return std::nullopt;
    return number;
}

/// A run of capitals whose small letters follow at a fixed distance.
struct Capitals
{
    char32_t First;
    char32_t Last;
    char32_t Distance;
};

constexpr Capitals AllCapitals[] = {{'A', 'Z', 32},     {0xC0, 0xD6, 32},   {0xD8, 0xDE, 32},  {0x391, 0x3A1, 32},
                                    {0x3A3, 0x3AB, 32}, {0x400, 0x40F, 80}, {0x410, 0x42F, 32}};

char32_t Lower(char32_t character)
{
    for (const Capitals& run : AllCapitals)
        if (character >= run.First && character <= run.Last)
            return character + run.Distance;
    return character;
}

char32_t Upper(char32_t character)
{
    for (const Capitals& run : AllCapitals)
        if (character >= run.First + run.Distance && character <= run.Last + run.Distance)
            return character - run.Distance;
    return character;
}

std::string Map(std::string_view text, char32_t (*change)(char32_t))
{
    std::string result;
    while (!text.empty())
        AppendCharacter(result, change(TakeCharacter(text)));
    return result;
}

bool IsCharacter(char32_t code)
{
    return code < 0xD800 || (code > 0xDFFF && code <= 0x10FFFF);
}

/// How many bytes follow the first one in the shortest encoding.
int TrailingBytes(char32_t character)
{
    return (character >= 0x80) + (character >= 0x800) + (character >= 0x10000);
}
}

std::optional<int> ParseInt(std::string_view text)
{
    return Parse<int>(text);
}
std::optional<int64_t> ParseLong(std::string_view text)
{
    return Parse<int64_t>(text);
}
std::optional<float> ParseFloat(std::string_view text)
{
    return Parse<float>(text);
}
std::optional<double> ParseDouble(std::string_view text)
{
    return Parse<double>(text);
}

std::string_view Trim(std::string_view text)
{
    constexpr std::string_view WhiteSpace = " \t\n\v\f\r";
    const size_t first = text.find_first_not_of(WhiteSpace);
    if (first == text.npos)
        return text.substr(0, 0);
    return text.substr(first, text.find_last_not_of(WhiteSpace) - first + 1);
}

bool IsBlank(std::string_view text)
{
    return Trim(text).empty();
}

std::vector<std::string> Split(std::string_view text, char separator)
{
    std::vector<std::string> pieces;
    for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        pieces.emplace_back(text.substr(0, end));
    pieces.emplace_back(text);
    return pieces;
}

std::string_view TakeUntil(std::string_view& text, std::string_view separator)
{
    const std::string_view taken = text.substr(0, text.find(separator));
    text.remove_prefix(std::min(taken.size() + separator.size(), text.size()));
    return taken;
}

std::string Join(std::span<const std::string> pieces, std::string_view separator)
{
    std::string text;
    for (const std::string& piece : pieces)
    {
        if (&piece != pieces.data())
            text += separator;
        text += piece;
    }
    return text;
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to)
{
    std::string result;
    for (size_t at; !from.empty() && (at = text.find(from)) != text.npos; text.remove_prefix(at + from.size()))
        result.append(text.substr(0, at)).append(to);
    return result.append(text);
}

std::string ToLower(std::string_view text)
{
    return Map(text, Lower);
}
std::string ToUpper(std::string_view text)
{
    return Map(text, Upper);
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b)
{
    if (a.size() != b.size())
        return false;
    while (!a.empty() && !b.empty())
        if (Lower(TakeCharacter(a)) != Lower(TakeCharacter(b)))
            return false;
    return a.empty() && b.empty();
}

char32_t TakeCharacter(std::string_view& text)
{
    const auto first = static_cast<uint8_t>(text.front());
    text.remove_prefix(1);
    if (first < 0x80)
        return first;
    if (first < 0xC0 || first >= 0xF8)
        return ReplacementCharacter;

    const int trailing = 1 + (first >= 0xE0) + (first >= 0xF0);
    char32_t character = first & (0x3F >> trailing);
    for (int count = 0; count < trailing; ++count)
    {
        if (text.empty() || (text.front() & 0xC0) != 0x80)
            return ReplacementCharacter;
        character = character << 6 | (text.front() & 0x3F);
        text.remove_prefix(1);
    }
    return IsCharacter(character) && TrailingBytes(character) == trailing ? character : ReplacementCharacter;
}

void AppendCharacter(std::string& text, char32_t character)
{
    constexpr uint8_t FirstByteMarks[] = {0, 0xC0, 0xE0, 0xF0};
    if (!IsCharacter(character))
        character = ReplacementCharacter;
    int trailing = TrailingBytes(character);
    text += static_cast<char>(FirstByteMarks[trailing] | character >> (6 * trailing));
    while (trailing-- > 0)
        text += static_cast<char>(0x80 | (character >> (6 * trailing) & 0x3F));
}

std::u32string Decode(std::string_view text)
{
    std::u32string characters;
    while (!text.empty())
        characters += TakeCharacter(text);
    return characters;
}

std::string Encode(std::u32string_view characters)
{
    std::string text;
    for (const char32_t character : characters)
        AppendCharacter(text, character);
    return text;
}

int CharacterCount(std::string_view text)
{
    int count = 0;
    for (; !text.empty(); ++count)
        TakeCharacter(text);
    return count;
}

std::string_view Cut(std::string_view text, int characterCount)
{
    std::string_view rest = text;
    for (; characterCount > 0 && !rest.empty(); --characterCount)
        TakeCharacter(rest);
    return text.substr(0, text.size() - rest.size());
}
}

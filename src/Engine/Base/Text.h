#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// UTF-8 text. Nothing here follows the locale.
namespace Engine::Text
{
// The whole text must be the number, but for white space around it and a leading plus. None if it is out of range.

std::optional<int> ParseInt(std::string_view text);
std::optional<int64_t> ParseLong(std::string_view text);
/// Reads a finite number; its decimal mark is a point.
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);

/// The text without white space at either end; a view into `text`.
std::string_view Trim(std::string_view text);
/// Empty, or only white space.
bool IsBlank(std::string_view text);
/// Empty pieces are kept, so there is always one more piece than there are separators.
std::vector<std::string> Split(std::string_view text, char separator);
/// Takes everything up to the first `separator`, and the separator, off `text`; all of it if there is none.
std::string_view TakeUntil(std::string_view& text, std::string_view separator);
std::string Join(std::span<const std::string> pieces, std::string_view separator);
/// Replaces every occurrence.
std::string Replace(std::string_view text, std::string_view from, std::string_view to);

/// Knows the letters of Latin-1 and the basic Greek and Cyrillic alphabets.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);

/// What a malformed byte decodes to.
constexpr char32_t ReplacementCharacter = 0xFFFD;
/// Takes the first character off `text`, which must not be empty.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);
std::u32string Decode(std::string_view text);
std::string Encode(std::u32string_view characters);
int CharacterCount(std::string_view text);
/// The first `characterCount` characters, or all if there are fewer; a view into `text`.
std::string_view Cut(std::string_view text, int characterCount);
}

/*
 * Turns a format with numbered places into text. `FormatList` hands it to `TryFormat`, which
 * copies plain text and passes what stands between braces to `AppendPlace`; there `Show` picks the
 * way of writing by the argument's type. Numbers are first written as plain decimals, and the
 * style then works on those digits alone. A bad style, index or brace travels up as an empty
 * optional, so the log is written in one place.
 */
#include "Engine/Base/Format.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

namespace Engine
{
namespace
{
/// The most that a format may ask for as a width or a count of digits.
constexpr int LargestCount = 1000;

// What both letter styles and pictures boil down to, so `ApplyStyle` needs to know only this. The
// default of one whole digit is why F2 shows 0.5 as 0.50, while the picture `#.00` asks for none
// and shows .50.
struct NumberStyle
{
    size_t WholeDigits = 1;
    size_t FewestDecimals = 0;
    size_t MostDecimals = 0;
    bool HasGroups = false;
    std::string_view Prefix;
    std::string_view Suffix;
};

template <class Number, class... Options>
std::string ToChars(Number number, Options... options)
{
    char buffer[400]; // the longest double, written without an exponent
    return {buffer, std::to_chars(buffer, std::end(buffer), number, options...).ptr};
}

std::optional<size_t> ParseCount(std::string_view text, size_t whenEmpty)
{
    if (text.empty())
        return whenEmpty;
    const int count = Text::ParseInt(text).value_or(-1);
    return count >= 0 && count <= LargestCount ? std::optional<size_t>(count) : std::nullopt;
}

// For `$#,0.0#/s` the picture is `#,0.0#`: one whole digit, one to two decimals, groups, with `$`
// before and `/s` after.
std::optional<NumberStyle> ParsePicture(std::string_view text)
{
    const size_t first = text.find_first_of("0#.");
    const size_t last = text.find_last_of("0#");
    if (last == text.npos)
        return std::nullopt;
    const std::string_view picture = text.substr(first, last - first + 1);
    if (picture.find_first_not_of("0#.,") != picture.npos)
        return std::nullopt;

    const std::string_view whole = picture.substr(0, picture.find('.'));
    const std::string_view decimals = picture.substr(std::min(whole.size() + 1, picture.size()));
    NumberStyle style;
    style.WholeDigits = std::ranges::count(whole, '0');
    style.FewestDecimals = std::ranges::count(decimals, '0');
    style.MostDecimals = decimals.size();
    style.HasGroups = whole.find(',') != whole.npos;
    style.Prefix = text.substr(0, first);
    style.Suffix = text.substr(last + 1);
    return style;
}

// `text` must not be empty; `Show` sees to that. Text that starts with no letter is a picture.
std::optional<NumberStyle> ParseStyle(std::string_view text)
{
    const char letter = Text::ToUpper(text.substr(0, 1)).front();
    if (letter < 'A' || letter > 'Z')
        return ParsePicture(text);

    const std::optional<size_t> count = ParseCount(text.substr(1), letter == 'D' ? 1 : 2);
    if (!count || (letter != 'D' && letter != 'F' && letter != 'N'))
        return std::nullopt;
    NumberStyle style;
    // D0 still asks for one digit, since zero would otherwise come out as an empty text.
    if (letter == 'D')
        style.WholeDigits = std::max<size_t>(*count, 1);
    else
        style.FewestDecimals = style.MostDecimals = *count;
    style.HasGroups = letter == 'N';
    return style;
}

// If all digits are nines, `last` is npos and `last + 1` wraps to 0, so all turn to zero and a 1
// goes in front: 99 gives 100, while 199 gives 200.
void AddOne(std::string& digits)
{
    const size_t last = digits.find_last_not_of('9');
    std::fill(digits.begin() + (last + 1), digits.end(), '0');
    if (last == digits.npos)
        digits.insert(0, "1");
    else
        ++digits[last];
}

/// Rounds the decimal text and not the binary number, so 2.675 gives 2.68 as it would on paper.
std::string ApplyStyle(std::string_view plain, const NumberStyle& style)
{
    const bool isNegative = plain.starts_with('-');
    plain.remove_prefix(isNegative);
    const size_t point = std::min(plain.find('.'), plain.size());

    std::string digits = Text::Replace(plain, ".", "");
    // Cuts or pads to one digit more than is shown, and that digit alone decides the rounding:
    // 2.675 with two decimals is 2675, drops the 5 and turns 267 into 268.
    digits.resize(point + style.MostDecimals + 1, '0');
    const bool roundsUp = digits.back() >= '5';
    digits.pop_back();
    if (roundsUp)
        AddOne(digits);
    // Judged after rounding, so that -0.004 with two decimals shows 0.00 without a minus.
    const bool isZero = digits.find_first_not_of('0') == digits.npos;

    // Measured from the end, because a carry may have made the whole part longer: 9.99 with one
    // decimal becomes 100, so 10 and 0.
    std::string whole = digits.substr(0, digits.size() - style.MostDecimals);
    std::string decimals = digits.substr(whole.size());
    if (whole == "0")
        whole.clear();
    if (whole.size() < style.WholeDigits)
        whole.insert(0, style.WholeDigits - whole.size(), '0');
    // Works from the right, so the places still to come do not shift: 1234567 becomes 1234,567 and
    // then 1,234,567.
    for (size_t at = whole.size(); style.HasGroups && at > 3; at -= 3)
        whole.insert(at - 3, 1, ',');
    while (decimals.size() > style.FewestDecimals && decimals.back() == '0')
        decimals.pop_back();

    std::string text = isNegative && !isZero ? "-" : "";
    return text.append(style.Prefix)
        .append(whole)
        .append(decimals.empty() ? "" : ".")
        .append(decimals)
        .append(style.Suffix);
}

// A negative number arrives here wrapped to 64 bits, so -1 shows sixteen digits F.
std::optional<std::string> Hexadecimal(uint64_t number, std::string_view style)
{
    const std::optional<size_t> count = ParseCount(style.substr(1), 1);
    if (!count)
        return std::nullopt;
    const std::string digits = ToChars(number, 16);
    return std::string(*count - std::min(*count, digits.size()), '0') +
           (style[0] == 'X' ? Text::ToUpper(digits) : digits);
}

std::optional<std::string> Show(std::string_view text, std::string_view)
{
    return std::string(text);
}
// Without this overload a char would go to the template and show as its number.
std::optional<std::string> Show(char character, std::string_view)
{
    return std::string(1, character);
}

template <class Number>
std::optional<std::string> Show(Number number, std::string_view styleText)
{
    std::string plain;
    if constexpr (std::is_integral_v<Number>)
    {
        if (styleText.starts_with('X') || styleText.starts_with('x'))
            return Hexadecimal(number, styleText);
        plain = ToChars(number);
    }
    else
    {
        if (!std::isfinite(number))
            return std::isnan(number) ? "NaN" : number > 0 ? "Infinity" : "-Infinity";
        // Turns -0 into 0, and avoids an exponent, which `ApplyStyle` could not read.
        plain = ToChars(number == 0 ? 0 : number, std::chars_format::fixed);
    }
    if (styleText.empty())
        return plain;
    const std::optional<NumberStyle> style = ParseStyle(styleText);
    return style ? std::optional(ApplyStyle(plain, *style)) : std::nullopt;
}

/// `place` is what stands between the braces.
bool AppendPlace(std::string& result, std::string_view place, std::span<const FormatArgument> arguments)
{
    std::string_view style = place;
    std::string_view widthText = Text::TakeUntil(style, ":");
    // Takes the index off `widthText`, so it must run before the width is read: `0,-8:F2` gives
    // index 0, width -8 and style F2.
    const int index = Text::ParseInt(Text::TakeUntil(widthText, ",")).value_or(-1);
    const std::optional<int> width = widthText.empty() ? 0 : Text::ParseInt(widthText);
    if (index < 0 || index >= std::ssize(arguments) || !width || *width < -LargestCount || *width > LargestCount)
        return false;

    const std::optional<std::string> text =
        std::visit([&](auto value) { return Show(value, style); }, arguments[index].Value);
    if (!text)
        return false;
    const std::string padding(*width == 0 ? 0 : std::max(0, std::abs(*width) - Text::CharacterCount(*text)), ' ');
    result += *width > 0 ? padding + *text : *text + padding;
    return true;
}

std::optional<std::string> TryFormat(std::string_view rest, std::span<const FormatArgument> arguments)
{
    std::string result;
    for (size_t brace; (brace = rest.find_first_of("{}")) != rest.npos;)
    {
        result += rest.substr(0, brace);
        rest.remove_prefix(brace);
        // The index of the last character to drop: 1 for a doubled brace, else that of the closing
        // brace. At 0 a closing brace stands alone, which fails.
        size_t end = 1;
        if (rest.starts_with("{{") || rest.starts_with("}}"))
            result += rest.front();
        else if (end = rest.find('}');
                 end == 0 || end == rest.npos || !AppendPlace(result, rest.substr(1, end - 1), arguments))
            return std::nullopt;
        rest.remove_prefix(end + 1);
    }
    return result.append(rest);
}
}

std::string FormatList(std::string_view format, std::span<const FormatArgument> arguments)
{
    if (std::optional<std::string> text = TryFormat(format, arguments))
        return std::move(*text);
    LogSink::Error("Failed to format string '" + std::string(format) +
                   "'\nMalformed format, or a place without an argument");
    return std::string(format);
}
}

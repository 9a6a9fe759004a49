#include "Runtime/Extensions/StringExtensions.h"

#include "Engine/Base/Text.h"
#include "Runtime/Log.h"

namespace Game
{
std::string SafeFormatList(std::optional<std::string_view> format, std::span<const FormatArgument> arguments)
{
    if (format)
        return FormatList(*format, arguments);
    Log::Error("Failed to format string 'null'");
    return "NULL";
}

std::string TrimEnd(std::string_view text, std::string_view suffix, Case letterCase)
{
    if (suffix.size() > text.size())
        return std::string(text);
    const size_t kept = text.size() - suffix.size();
    const std::string_view end = text.substr(kept);
    const bool matches = letterCase == Case::Exact ? end == suffix : Text::EqualsIgnoreCase(end, suffix);
    return std::string(matches ? text.substr(0, kept) : text);
}

bool IsNotEmpty(std::optional<std::string_view> text)
{
    return text && !text->empty();
}

std::string Colorize(std::string_view text, std::string_view color)
{
    return Format("<color={0}>{1}</color>", color, text);
}

std::string Colorize(std::string_view text, Color color)
{
    return Colorize(text, ToHexString(color));
}

std::string ToHexString(Color color, bool addAlpha)
{
    const auto hex = [](float channel) { return Format("{0:X2}", Math::TruncateToInt(channel * 255) & 0xFF); };
    return "#" + hex(color.R) + hex(color.G) + hex(color.B) + (addAlpha ? hex(color.A) : "");
}
}

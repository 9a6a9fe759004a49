#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/Format.h"
#include "Runtime/Game.h"

#include <optional>

namespace Game
{
std::string SafeFormatList(std::optional<std::string_view> format, std::span<const FormatArgument> arguments);

/// `Format` for a format that may be missing, such as a phrase: that is logged and gives "NULL".
template <class... Arguments>
std::string SafeFormat(std::optional<std::string_view> format, const Arguments&... arguments)
{
    return SafeFormatList(format, std::array<FormatArgument, sizeof...(Arguments)>{FormatArgument(arguments)...});
}

enum class Case
{
    Exact,
    Ignored,
};

/// The text without `suffix`, if it ends with that.
std::string TrimEnd(std::string_view text, std::string_view suffix, Case letterCase = Case::Exact);
bool IsNotEmpty(std::optional<std::string_view> text);

/// Wraps the text in a colour tag of the labels' mark-up.
std::string Colorize(std::string_view text, std::string_view color);
std::string Colorize(std::string_view text, Color color);
/// "#RRGGBB" or "#RRGGBBAA". Unlike `Color::ToHex` it cuts fractions off: a half gives 7F.
std::string ToHexString(Color color, bool addAlpha = false);
}

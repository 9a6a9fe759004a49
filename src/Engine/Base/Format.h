#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

namespace Engine
{
/// One value for `Format`. It only views a text, so it must not outlive the call.
struct FormatArgument
{
    FormatArgument(std::string_view text) : Value(text) {}
    FormatArgument(const std::string& text) : Value(std::string_view(text)) {}
    FormatArgument(const char* text) : Value(std::string_view(text ? text : "")) {}
    FormatArgument(float number) : Value(number) {}
    FormatArgument(double number) : Value(number) {}

    template <class T>
        requires std::is_integral_v<T> || std::is_enum_v<T>
    FormatArgument(T value)
    {
        if constexpr (std::same_as<T, bool>)
            Value = std::string_view(value ? "True" : "False");
        else if constexpr (std::same_as<T, char>)
            Value = value;
        else if constexpr (std::is_unsigned_v<T>)
            Value = static_cast<uint64_t>(value);
        else
            Value = static_cast<int64_t>(value);
    }

    std::variant<std::string_view, char, int64_t, uint64_t, float, double> Value;
};

/// `Format` for arguments that are only known at run time.
std::string FormatList(std::string_view format, std::span<const FormatArgument> arguments);

/// Fills the places `{index[,width][:style]}`; "{{" and "}}" are braces. A width pads on the left, a negative one on
/// the right. The styles of numbers, which round halves away from zero and never follow the locale:
///
///     none     the shortest text that reads back as the same number
///     F2       two decimals          N0    thousands set off by commas
///     D3       at least 3 digits     X2    hexadecimal (x2: small letters)
///     00, 0.0#, #,0   a picture: 0 is a digit, # a digit if needed; text may stand before and after it
///
/// A malformed format is logged and returned unchanged.
template <class... Arguments>
std::string Format(std::string_view format, const Arguments&... arguments)
{
    return FormatList(format, std::array<FormatArgument, sizeof...(Arguments)>{FormatArgument(arguments)...});
}
}

#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{
/// The one table between an enumeration and its texts. It is found through a function `DescOf(Enum)` beside the
/// enumeration: `DESCRIBE_ENUM` writes it, or write it by hand where texts and enumerators differ.
struct EnumDesc
{
    struct Entry
    {
        template <class Enum>
        Entry(Enum value, std::string_view text = {}) : Value(static_cast<int64_t>(value)), Text(text)
        {
        }

        int64_t Value;
        std::string_view Text;
    };

    /// `texts` is "A, B, C".
    static EnumDesc FromList(std::string_view texts, std::vector<Entry> values);

    std::optional<int64_t> Find(std::string_view text, bool ignoreCase = false) const;
    /// The number, for a value that has no text.
    std::string TextOf(int64_t value) const;

    std::vector<Entry> Entries;
};

template <class Enum>
std::string EnumText(Enum value)
{
    return DescOf(value).TextOf(static_cast<int64_t>(value));
}

template <class Enum>
std::optional<Enum> ParseEnum(std::string_view text, bool ignoreCase = false)
{
    const std::optional<int64_t> value = DescOf(Enum{}).Find(text, ignoreCase);
    return value ? std::optional(static_cast<Enum>(*value)) : std::nullopt;
}
}

/// In the header, in the enumeration's namespace: `DESCRIBE_ENUM(Side, Left, Right)`.
#define DESCRIBE_ENUM(Enum, ...)                                                                                       \
    inline const ::Engine::EnumDesc& DescOf(Enum)                                                                      \
    {                                                                                                                  \
        using enum Enum;                                                                                               \
        static const auto desc = ::Engine::EnumDesc::FromList(#__VA_ARGS__, {__VA_ARGS__});                            \
        return desc;                                                                                                   \
    }

/*
 * Pairs texts with enumeration values by position and searches them in listed order, so the first
 * of several equal values gives the text.
 */
#include "Engine/Base/EnumDesc.h"

#include "Engine/Base/Text.h"

namespace Engine
{
EnumDesc EnumDesc::FromList(std::string_view texts, std::vector<Entry> values)
{
    for (Entry& entry : values)
    {
        texts.remove_prefix(texts.find_first_not_of(", "));
        // The text is a view into texts, which must outlive the description; the literal from
        // DESCRIBE_ENUM does.
        entry.Text = texts.substr(0, texts.find_first_of(", "));
        texts.remove_prefix(entry.Text.size());
    }
    return {std::move(values)};
}

std::optional<int64_t> EnumDesc::Find(std::string_view text, bool ignoreCase) const
{
    for (const Entry& entry : Entries)
        if (ignoreCase ? Text::EqualsIgnoreCase(entry.Text, text) : entry.Text == text)
            return entry.Value;
    return std::nullopt;
}

std::string EnumDesc::TextOf(int64_t value) const
{
    for (const Entry& entry : Entries)
        if (entry.Value == value)
            return std::string(entry.Text);
    return std::to_string(value);
}
}

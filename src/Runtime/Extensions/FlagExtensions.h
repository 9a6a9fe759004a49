#pragma once

// The text of an enumeration whose members are bits.

#include "Engine/Base/EnumDesc.h"
#include "Engine/Base/Text.h"
#include "Runtime/Game.h"

namespace Game
{
/// The names of the bits that are set, in the order of the table: "Time, Fragile". Without any, the name of 0.
template <class Enum>
std::string FlagsText(Enum flags)
{
    std::string names;
    for (const EnumDesc::Entry& member : DescOf(flags).Entries)
        if (member.Value & static_cast<int64_t>(flags))
            names.append(names.empty() ? "" : ", ").append(member.Text);
    return names.empty() ? EnumText(flags) : names;
}

/// Reads what `FlagsText` writes, in any letter case; none if a name is unknown.
template <class Enum>
std::optional<Enum> ParseFlags(std::string_view text)
{
    int64_t flags = 0;
    for (const std::string& name : Text::Split(text, ','))
    {
        const std::optional<int64_t> member = DescOf(Enum()).Find(Text::Trim(name), true);
        if (!member)
            return std::nullopt;
        flags |= *member;
    }
    return static_cast<Enum>(flags);
}
}

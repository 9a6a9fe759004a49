#pragma once

// What all sections are made of. A section of the player's state travels in a diff and lies in a stored document.
// Fields are spelled like their JSON members. Times are Unix seconds of the server clock. An optional list that is
// absent means "unchanged".

#include "Engine/Base/RecordDesc.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Game
{
template <class Entry>
using OptionalList = std::optional<std::vector<Entry>>;

template <class Entry>
std::span<const Entry> EntriesOrNone(const OptionalList<Entry>& entries)
{
    return entries ? *entries : std::span<const Entry>();
}

struct IdEntry
{
    RECORD(IdEntry)
    int id = 0;
};

struct CodeEntry
{
    RECORD(CodeEntry)
    std::string code;
};
}

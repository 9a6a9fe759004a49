#pragma once

#include <cstdint>
#include <string>

namespace Game
{
/// A moment, stored as ISO 8601 text. It is written in the device's time zone with its offset; a text without a zone
/// is read as the device's.
struct IsoTime
{
    static IsoTime Now();

    using Stored = std::string;
    std::string ToStored() const;
    static IsoTime FromStored(const std::string& text);

    auto operator<=>(const IsoTime&) const = default;

    int64_t UnixMilliseconds = 0;
};
}

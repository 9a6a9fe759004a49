#pragma once

#include <string>

namespace Game
{
/// The part of the day in which reminders may come, in seconds after midnight.
struct AllowedHours
{
    static constexpr int Hour = 3600;
    static constexpr int LastHour = 23 * Hour;

    /// Gives at least an hour within one day: an end before the start goes to the last hour, and of two equal times the
    /// start moves an hour back or, at midnight, the end an hour on.
    AllowedHours Corrected() const;
    /// "9:00"
    static std::string TextOf(int seconds) { return std::to_string(seconds / Hour) + ":00"; }

    bool operator==(const AllowedHours&) const = default;

    int From = 0;
    int To = 0;
};
}

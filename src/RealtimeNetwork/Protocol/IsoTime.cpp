/*
 * Converts between a count of milliseconds since the Unix epoch and ISO 8601 text. Writing splits
 * the count into whole seconds and a remainder and prints the device's local calendar with its
 * offset. Reading goes from left to right: date and time, an optional fraction, then the zone,
 * whose presence decides which calendar conversion is used.
 */
#include "RealtimeNetwork/Protocol/IsoTime.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Text.h"
#include "Runtime/Extensions/TimeExtensions.h"

#include <ctime>

namespace Game
{
namespace
{
constexpr const char* DateAndTime = "%Y-%m-%dT%H:%M:%S";

/// Takes ".1234567" off `text`, if it begins so.
int TakeMilliseconds(std::string_view& text)
{
    if (!text.starts_with('.'))
        return 0;
    const std::string_view fraction = text.substr(0, text.find_first_not_of("0123456789", 1));
    text.remove_prefix(fraction.size());
    // The fraction counts as a decimal: ".1234567" becomes 0.1234567 and gives 123.
    return Math::RoundToInt(Text::ParseDouble("0" + std::string(fraction)).value_or(0) * 1000);
}
}

IsoTime IsoTime::Now()
{
    return {std::chrono::floor<std::chrono::milliseconds>(UtcNow() - EpochTime).count()};
}

std::string IsoTime::ToStored() const
{
    const std::chrono::milliseconds moment(UnixMilliseconds);
    // Rounding down keeps the remainder within 0 to 999 before 1970 too: -1 ms is second -1 and
    // 999 ms.
    const auto whole = std::chrono::floor<std::chrono::seconds>(moment);
    const std::tm local = ToLocalTime(whole.count());
    const long offsetMinutes = std::abs(local.tm_gmtoff) / 60;
    return Format("{0:D4}-{1:D2}-{2:D2}T{3:D2}:{4:D2}:{5:D2}.{6:D3}0000{7}{8:D2}:{9:D2}", local.tm_year + 1900,
                  local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec, (moment - whole).count(),
                  local.tm_gmtoff < 0 ? '-' : '+', offsetMinutes / 60, offsetMinutes % 60);
}

IsoTime IsoTime::FromStored(const std::string& text)
{
    const std::invalid_argument refusal("a date like 2024-05-17T20:15:00Z");
    tm parts{.tm_isdst = -1};
    const char* const end = strptime(text.c_str(), DateAndTime, &parts);
    if (!end)
        throw refusal;
    std::string_view zone = end;
    const int milliseconds = TakeMilliseconds(zone);
    if (zone.empty())
        return {mktime(&parts) * 1000 + milliseconds};

    tm offset{};
    if (strptime(text.c_str() + text.size() - zone.size(), "%z", &offset) != text.c_str() + text.size())
        throw refusal;
    // The parts are taken as UTC and the offset removed: 20:15 at +02:00 gives 18:15 UTC.
    return {(timegm(&parts) - offset.tm_gmtoff) * 1000 + milliseconds};
}
}

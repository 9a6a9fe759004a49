/*
 * Turns a number of seconds into display text by whole-number division, so fractions are dropped
 * and nothing is rounded up.
 */
#include "Client/UI/Timers/TimeSpanExtensions.h"

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Base/Format.h"

namespace Game
{
namespace
{
using Suffix = const std::string& (LocalizationHelper::*)() const;

std::string Part(int64_t number, Suffix suffix)
{
    // Without a helper the number is still written, with an empty suffix.
    const Ref<const LocalizationHelper> units = LocalizationSystem::LocalizationHelper();
    return Format("{0}<size=80%>{1}</size>", number, units ? (*units.*suffix)() : std::string());
}
}

std::string TimeSpanExtensions::LocalizedShortTimeFormat(double seconds)
{
    // NaN fails the comparison too and counts as zero. For example 93784 gives 1 day, 2 hours, 3
    // minutes and, from `total % 60`, 4 seconds.
    const int64_t total = seconds > 0 ? Math::TruncateToLong(seconds) : 0;
    const int64_t minutes = total / 60 % 60;
    const int64_t hours = total / 60 / 60 % 24;
    const int64_t days = total / 60 / 60 / 24;
    const auto hourPart = [&] { return Part(hours, &LocalizationHelper::ShortTimeHourLocalized); };
    const auto minutePart = [&] { return Part(minutes, &LocalizationHelper::ShortTimeMinuteLocalized); };

    // Zero hours are left out after days, but zero minutes stay after hours.
    if (days > 0)
        return Part(days, &LocalizationHelper::ShortTimeDayLocalized) + (hours > 0 ? " " + hourPart() : "");
    if (hours > 0)
        return hourPart() + " " + minutePart();
    return (minutes > 0 ? minutePart() + " " : "") + Part(total % 60, &LocalizationHelper::ShortTimeSecondLocalized);
}

std::string TimeSpanExtensions::ClockFormat(int seconds)
{
    // Minutes do not wrap into hours: 3675 gives "61:15".
    return Format("{0:00}:{1:00}", seconds / 60, seconds % 60);
}
}

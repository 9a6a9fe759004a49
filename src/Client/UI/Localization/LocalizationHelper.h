/*
 * Keeps translated unit names as plain strings, so that callers can read them without a lookup or
 * a subscription. The constructor binds a phrase key to each string, and a change of language
 * rewrites the strings in place. The getters and the distance texts read whatever is stored at
 * that moment, so a text built earlier keeps its old unit.
 */
#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <string>

namespace Game
{
class Content;

/// The short names of units, always in the current language.
class LocalizationHelper final : public Object
{
public:
    static constexpr std::string_view ShortDistanceMetersLocalizationKey = "short_meter";
    static constexpr std::string_view ShortKilometersPerHourLocalizationKey = "short_kmh";
    static constexpr std::string_view ShortTimeDayLocalizationKey = "short_time_day";
    static constexpr std::string_view ShortTimeHourLocalizationKey = "short_time_hour";
    static constexpr std::string_view ShortTimeMinuteLocalizationKey = "short_time_minute";
    static constexpr std::string_view ShortTimeSecondLocalizationKey = "short_time_second";

    // Without content the keys themselves serve as the names.
    explicit LocalizationHelper(const Content* content);

    // The reference is to the live field; copy it if the text must outlast this object or a change
    // of language.
    const std::string& ShortDistanceMetersLocalized() const { return _meters; }
    const std::string& ShortKilometersPerHourLocalized() const { return _kilometersPerHour; }
    const std::string& ShortTimeDayLocalized() const { return _day; }
    const std::string& ShortTimeHourLocalized() const { return _hour; }
    const std::string& ShortTimeMinuteLocalized() const { return _minute; }
    const std::string& ShortTimeSecondLocalized() const { return _second; }

    /// Whole metres, rounded up, with the small unit.
    std::string GetDistanceMetersUIBetweenPoints(Vector3 source, Vector3 target) const;
    std::string GetDistanceMetersUIPostfixLocalized() const { return GetDistanceUIPostfixLocalized(_meters); }
    /// Marks a unit up to be drawn smaller than its number.
    static std::string GetDistanceUIPostfixLocalized(std::string_view postfix);

private:
    std::string _meters;
    std::string _kilometersPerHour;
    std::string _day;
    std::string _hour;
    std::string _minute;
    std::string _second;
    // Declared last and so destroyed first, while the strings that its callbacks write to still
    // exist.
    DisposableGroup _bindings;
};
}

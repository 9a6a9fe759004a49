/*
 * Subscribes its unit names to their phrases once, in the constructor, and from then on just reads
 * the stored text.
 */
#include "Client/UI/Localization/LocalizationHelper.h"

#include "Client/UI/Localization/LocalizationSystem.h"

namespace Game
{
LocalizationHelper::LocalizationHelper(const Content* content)
{
    // The callbacks hold references to this object's fields, so it must not move while they are
    // bound.
    const auto bind = [&](std::string_view key, std::string& field) {
        LocalizationSystem::Localize(content, key, [&field](const std::string& text) {
            field = text;
        }).AddTo(_bindings);
    };
    bind(ShortDistanceMetersLocalizationKey, _meters);
    bind(ShortKilometersPerHourLocalizationKey, _kilometersPerHour);
    bind(ShortTimeDayLocalizationKey, _day);
    bind(ShortTimeHourLocalizationKey, _hour);
    bind(ShortTimeMinuteLocalizationKey, _minute);
    bind(ShortTimeSecondLocalizationKey, _second);
}

std::string LocalizationHelper::GetDistanceMetersUIBetweenPoints(Vector3 source, Vector3 target) const
{
    // A distance of 12.1 is written as 13, so anything above zero shows at least 1.
    return Format("{0}{1}", Math::CeilToInt(Distance(source, target)), GetDistanceMetersUIPostfixLocalized());
}

std::string LocalizationHelper::GetDistanceUIPostfixLocalized(std::string_view postfix)
{
    return Format("<size=60%>{0}</size>", postfix);
}
}

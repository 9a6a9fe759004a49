/*
 * Finds out which settings differ between two moments and reports them in one event. TakeSnapshot
 * turns the live settings, profile, notification choices and control layout into texts under
 * report names. SetStartAnalyticData keeps one such snapshot, and TrySendSettingsChangedAnalytic
 * takes a second and compares the two, so the start must be set before the player can change
 * anything. Sending does not renew the start snapshot.
 */
#include "Client/LocalStorage/SettingsAnalyticHelper.h"

#include "Analytics/IAnalytics.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Text.h"
#include "Shared/User/Parts/UserNotifications.h"
#include "WebContent/LanguageProvider.h"

namespace Game
{
namespace
{
/// By their names in reports.
constexpr std::pair<ControlUIElementType, const char*> ReportedControls[] = {
    {ControlUIElementType::Joystick, "joystick"},
    {ControlUIElementType::Slider, "slider"},
    {ControlUIElementType::SliderRearWheel, "sliderrearwheel"},
    {ControlUIElementType::SliderFrontWheel, "sliderfrontwheel"},
    {ControlUIElementType::ButtonsTurnLeft, "buttonleft"},
    {ControlUIElementType::ButtonsTurnRight, "buttonright"},
    {ControlUIElementType::Emotions, "emoji"},
    {ControlUIElementType::MoveForward, "gas"},
    {ControlUIElementType::Brake, "brake"},
    {ControlUIElementType::Stunt1, "stunt1"},
    {ControlUIElementType::Stunt2, "stunt2"},
    {ControlUIElementType::Stunt3, "stunt3"},
    {ControlUIElementType::ButtonsFrontWheel, "front"},
    {ControlUIElementType::ButtonsRearWheel, "rear"},
};

const char* OnOff(bool isOn)
{
    return isOn ? "on" : "off";
}

std::string HourOfDay(int seconds)
{
    // Whole hours since midnight, wrapped at a day: 81000 seconds give 22, and 90000 give 25,
    // which becomes 1.
    return std::to_string(seconds / (60 * 60) % 24);
}

std::string GetAllowanceMapFlattened(const UserNotifications& notifications)
{
    std::vector<std::string> lines;
    // The whole map becomes one text, a line per id such as "5_on", so a change to one id reports
    // the full list before and after.
    for (const auto& [id, allowance] : notifications.AllowanceMap())
        lines.push_back(Format("{0}_{1}", id, OnOff(allowance->IsAllowed().Value())));
    return Text::Join(lines, "\n");
}
}

SettingsAnalyticHelper::SettingsAnalyticHelper(Ref<IAnalytics> analytics, const LocalDataSettings& settings,
                                               const UserNotifications& notifications)
    : _analytics(analytics), _settings(settings), _notifications(notifications)
{
}

void SettingsAnalyticHelper::TrySendSettingsChangedAnalytic(SettingsShowingPlace placeFrom) const
{
    // Without a start snapshot the loop below has nothing to walk, and no event goes out.
    const Snapshot finishValues = TakeSnapshot();
    std::vector<std::string> names, from, to;
    for (const auto& [name, startValue] : _startValues)
    {
        // At finds the name because both snapshots are built from the same fixed set of names.
        // Comparison is by reported text: a size going from 1.001 to 1.004 is "100%" both times
        // and counts as unchanged.
        if (startValue == finishValues.At(name))
            continue;
        // The three lists grow together, so the same position in the joined texts belongs to the
        // same setting: "music/language", "on/en", "off/de".
        names.push_back(name);
        from.push_back(startValue);
        to.push_back(finishValues.At(name));
    }
    if (!names.empty())
        _analytics->SendSettingsChanged(Text::Join(names, "/"), Text::Join(from, "/"), Text::Join(to, "/"),
                                        placeFrom == SettingsShowingPlace::FromGarageUI ? "garage" : "map");
}

SettingsAnalyticHelper::Snapshot SettingsAnalyticHelper::TakeSnapshot() const
{
    Snapshot values{
        {"left_controls", Text::ToLower(EnumText(_settings.ControlsType.Value()))},
        {"music", OnOff(_settings.MusicEnabled.Value())},
        {"evnsound", OnOff(_settings.AmbientEnabled.Value())},
        {"motosound", OnOff(_settings.BikeSfxEnabled.Value())},
        {"graphics_quality", Text::ToLower(EnumText(_settings.GraphicSettings.Value().SettingsType))},
        {"language", LanguageProvider::Code()},
        {"profile_change_nick", _settings.Nickname.Value()},
        {"profile_change_gender", _settings.Gender.Value()},
        {"push_global", OnOff(_notifications.IsAllowed())},
        {"push_onoff", GetAllowanceMapFlattened(_notifications)},
        {"push_time_from", HourOfDay(_notifications.From())},
        {"push_time_to", HourOfDay(_notifications.To())},
    };
    for (const auto& [type, name] : ReportedControls)
    {
        // Two values per control, so moving one and resizing it are reported apart. Size is a
        // factor: 1.25 is written as "125%".
        const ControlSettingsData& layout = _settings.ControlSetting(type).Value();
        values.Set(Format("controlplace_{0}", name),
                   Format("X:{0} Y:{1}", layout.AnchoredPositionX, layout.AnchoredPositionY));
        values.Set(Format("controlsize_{0}", name), Format("{0}%", Math::TruncateToInt(layout.Size * 100)));
    }
    return values;
}
}

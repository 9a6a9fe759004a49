/*
 * Stores the player's settings as key and text pairs, and derives from them a mission counter and
 * two lists kept as JSON. `Apply` replaces the stored pairs, then refreshes the derived values.
 * Plain settings are sent through `Send` and become readable here once a section brings them back.
 * The visited rooms and sent tutorial steps work the other way round: they change locally first
 * and are then written out whole, so later sections must not overwrite them.
 */
#include "Shared/User/Parts/UserSettings.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Device/Device.h"
#include "Runtime/Log.h"
#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Diff.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE(ShortRoomInfo, FIELD(roomName), FIELD(languageCode));
DESCRIBE(AnalyticsTutorialStep, FIELD(step), FIELD(index), FIELD(result));

namespace
{
// Stored settings are found by these exact texts, so changing one would cut the player off from
// the value saved under it.
constexpr std::string_view LanguageKey = "language";
constexpr std::string_view ShardLanguageFilterKey = "shardLanguageFilter";
constexpr std::string_view LastRoomNameKey = "lastRoomName";
constexpr std::string_view CompletedMissionsKey = "completedMissionsAmount";

/// A setting whose value is a JSON object with one list.
struct ListSetting
{
    std::string_view Key;
    std::string_view Member;

    template <class Item>
    std::string Write(const std::vector<Item>& items) const
    {
        // Two rooms in `VisitedRooms` become an object whose single member "rooms" holds an array
        // of two records.
        return Json::Object({{Member, Records::ToJson(items)}}).ToText();
    }

    /// Empty for a text that is empty or broken.
    template <class Item>
    std::vector<Item> Read(const std::string& text) const
    {
        try
        {
            // A setting that was never saved reads as empty text, which isn't valid JSON, so it is
            // caught here rather than logged as an error.
            return text.empty() ? std::vector<Item>() : Records::FromJson<std::vector<Item>>(Json::Parse(text)[Member]);
        }
        catch (const JsonError& error)
        {
            // The error ends here, so one broken list doesn't keep `Apply` from handling the other
            // settings.
            Log::Error(Format("Unable to read the setting \"{0}\": {1}", Key, error.what()));
            return {};
        }
    }
};

constexpr ListSetting VisitedRooms{"lastVisitedRooms", "rooms"};
constexpr ListSetting SentTutorialSteps{"sentAnalyticsTutorialSteps", "steps"};
}

UserSettings::UserSettings(const UserServices& services) : UserPart(services, &Diff::settings) {}

void UserSettings::Apply(const SettingsDiff& section)
{
    // A section in which every pair is already stored is ignored. That includes an empty section,
    // which therefore doesn't wipe the settings.
    const auto isKnown = [this](const SettingsKeyValuePair& pair) { return std::ranges::count(_settings, pair) > 0; };
    if (std::ranges::all_of(section, isKnown))
        return;
    // The list is replaced, not merged: a key that the new section lacks reads as empty
    // afterwards. This must come before the `ValueOf` calls below, which search the new list.
    _settings = section;

    // If the text is missing or not a number, the last amount stays.
    if (const std::optional<int> amount = Text::ParseInt(ValueOf(CompletedMissionsKey)))
        _completedMissionsAmount.SetValue(*amount);
    // The flag is set by the first section that gets this far, even if it holds no rooms, so the
    // list is read from the server at most once.
    if (!std::exchange(_areRoomsKnown, true))
        _lastVisitedRooms = VisitedRooms.Read<ShortRoomInfo>(ValueOf(VisitedRooms.Key));
    // Here emptiness is the guard: the server's list is read again with each new section until
    // there is at least one step, after which the local list counts.
    if (_sentAnalyticsTutorialSteps.empty())
        _sentAnalyticsTutorialSteps = SentTutorialSteps.Read<AnalyticsTutorialStep>(ValueOf(SentTutorialSteps.Key));
    _updated.Execute();
}

RpcCall UserSettings::UpdateCompletedMissionsAmount(const RpcAnalyticsData& analyticsData)
{
    // Widened before adding, so that the largest `int` doesn't overflow. An amount of 7 sends "8",
    // while the property stays at 7 until a section brings the new value.
    return Send(CompletedMissionsKey, std::to_string(int64_t{_completedMissionsAmount.Value()} + 1), analyticsData);
}

RpcCall UserSettings::AddRoomToVisited(const std::string& roomName, const std::string& languageCode)
{
    // If no section has come yet, this keeps the first one from replacing the list that is being
    // started here.
    _areRoomsKnown = true;
    const ShortRoomInfo room{roomName, languageCode};
    // A room already in the list keeps its place; visiting it again doesn't make it the newest.
    if (std::ranges::count(_lastVisitedRooms, room) == 0)
    {
        _lastVisitedRooms.push_back(room);
        // A negative limit counts as 0. Otherwise the loop below would go on erasing from an empty
        // vector.
        const int limit = std::max(_content.RealmSettings->LastPlayedRealmCountToSave, 0);
        // New rooms go to the end, so the front is the oldest: with a limit of 3, a fourth room
        // pushes out the first.
        while (std::ssize(_lastVisitedRooms) > limit)
            _lastVisitedRooms.erase(_lastVisitedRooms.begin());
    }
    return Send(VisitedRooms.Key, VisitedRooms.Write(_lastVisitedRooms));
}

void UserSettings::RemoveMissingVisitedRooms(const std::vector<ShortRoomInfo>& availableRooms)
{
    // The server still has the longer list after this; the next `AddRoomToVisited` writes the
    // shortened one.
    std::erase_if(_lastVisitedRooms, [&](const ShortRoomInfo& visited) {
        return std::ranges::none_of(availableRooms, [&](const ShortRoomInfo& room) {
            return Text::EqualsIgnoreCase(room.roomName, visited.roomName) &&
                   Text::EqualsIgnoreCase(room.languageCode, visited.languageCode);
        });
    });
}

RpcCall UserSettings::UpdateLastRoomName(const std::string& roomName, const RpcAnalyticsData& analyticsData)
{
    return Send(LastRoomNameKey, roomName, analyticsData);
}

RpcCall UserSettings::AddSentAnalyticsTutorialStep(const std::string& stepName, int index, const std::string& result)
{
    const AnalyticsTutorialStep step{stepName, index, result};
    // All three fields must match, so the same step with another result is added as its own entry.
    if (std::ranges::count(_sentAnalyticsTutorialSteps, step) == 0)
        _sentAnalyticsTutorialSteps.push_back(step);
    return Send(SentTutorialSteps.Key, SentTutorialSteps.Write(_sentAnalyticsTutorialSteps));
}

std::string UserSettings::GetCurrentLanguage() const
{
    return ValueOf(LanguageKey);
}

std::string UserSettings::GetShardLanguageFilter() const
{
    return ValueOf(ShardLanguageFilterKey);
}

RpcCall UserSettings::ChangeLanguage(const std::string& langCode, const RpcAnalyticsData& analyticsData)
{
    return Send(LanguageKey, langCode, analyticsData);
}

RpcCall UserSettings::UpdateShardLanguageFilter(const std::string& languageCode, const RpcAnalyticsData& analyticsData)
{
    return Send(ShardLanguageFilterKey, languageCode, analyticsData);
}

RpcCall UserSettings::SaveDeviceConfiguration(const RpcAnalyticsData& analyticsData)
{
    const MachineFacts& machine = Device::Machine();
    // Setting values are texts, so the numbers are converted. All the pairs travel in one call.
    const SettingsDiff settings = {{"device_model", machine.Model},
                                   {"device_name", machine.Name},
                                   {"system_memory", std::to_string(machine.MemoryMegabytes)},
                                   {"video_memory", std::to_string(Device::Display().GraphicsMemoryMegabytes)},
                                   {"processor_frequency", std::to_string(machine.ProcessorMegahertz)},
                                   {"processor_count", std::to_string(machine.ProcessorCount)},
                                   {"operating_system", machine.OperatingSystem}};
    return Call(Calls::SettingsUpdate, {settings}, analyticsData);
}

std::string UserSettings::ValueOf(std::string_view key) const
{
    const auto pair = std::ranges::find(_settings, key, &SettingsKeyValuePair::key);
    // An absent key and an empty value look the same to the caller.
    return pair == _settings.end() ? std::string() : pair->value;
}

RpcCall UserSettings::Send(std::string_view key, std::string value, const RpcAnalyticsData& analyticsData)
{
    const SettingsKeyValuePair pair{std::string(key), std::move(value)};
    // Only the one pair is sent, and `_settings` is left alone.
    return Call(Calls::SettingsUpdate, {.settings = {pair}}, analyticsData);
}
}

/*
 * Keeps the player's settings and the claims on timed events in the device's preferences, each
 * value under its own prefixed key. The settings start from a set of defaults, which is also what
 * a reset and the check for changes go by. The claims are read back at construction, moved to
 * their present keys where needed and sorted by number; `ClaimEvent` relies on that order to find
 * the oldest and the latest.
 */
#include "Client/LocalStorage/LocalDataStorage.h"

#include "Client/LocalStorage/LocalDataStorageDefaultData.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"

#include <algorithm>

namespace Game
{
DESCRIBE(GraphicSettingsData, FIELD(SettingsType));
DESCRIBE(EventClaimData, FIELD(UserId), FIELD(EventId), FIELD(EventUUID), FIELD(Number));
DESCRIBE(EventScoreData, FIELD(UserId), FIELD(EventUUID), FIELD(Score));

namespace
{
std::string Key(const std::string& name)
{
    return "Quenlore.Settings." + name;
}

/// Each run has a key of its own, so that a second game on this folder never replaces it.
std::string ClaimKey(std::string_view eventUUID)
{
    return Key("EventClaim ") + std::string(eventUUID);
}

size_t IndexOf(ControlUIElementType type)
{
    // `None` has no slot, so type 1 is at index 0. For `None` itself the subtraction wraps to the
    // largest `size_t`, and `at` throws.
    return static_cast<size_t>(type) - 1;
}
}

LocalDataSettings::LocalDataSettings(const LocalDataStorageDefaultData& defaults)
    : MusicEnabled(Key("MusicEnabled"), defaults.MusicEnabled),
      AmbientEnabled(Key("AmbientEnabled"), defaults.AmbientEnabled),
      BikeSfxEnabled(Key("BikeSfxEnabled"), defaults.BikeSfxEnabled), Nickname(Key("Nickname")), Gender(Key("Gender")),
      GraphicSettings(Key("GraphicSettings")), EnableHighGraphicPreset(Key("EnableHighGraphicPreset"), true),
      ControlsType(Key("ControllsType"), defaults.ControllsType), _defaults(&defaults)
{
    // The entries must come in the order of their values and without gaps, since `IndexOf`
    // computes the position from the value alone.
    for (const EnumDesc::Entry& entry : DescOf(ControlUIElementType()).Entries)
    {
        const auto type = static_cast<ControlUIElementType>(entry.Value);
        if (type == ControlUIElementType::None)
            continue;
        const ControlSettingsData* layout = defaults.GetControlSetting(type);
        Controllers.emplace_back(Key(EnumText(type) + "_setting"),
                                 layout ? *layout : ControlSettingsData{.ControllerType = type});
    }
}

const SavableValue<ControlSettingsData>& LocalDataSettings::ControlSetting(ControlUIElementType type) const
{
    return Controllers.at(IndexOf(type));
}

void LocalDataSettings::SaveControlSetting(ControlUIElementType type, float anchoredX, float anchoredY, float size)
{
    Controllers.at(IndexOf(type)).SetValue({type, anchoredX, anchoredY, size});
}

void LocalDataSettings::LoadControlDefaultSettings()
{
    for (const ControlSettingsData& layout : _defaults->Controlers)
        Controllers.at(IndexOf(layout.ControllerType)).SetValue(layout);
}

bool LocalDataSettings::HaveControlsSettingsChanged() const
{
    // Only controls with a default layout are compared, and exactly: a control moved and then put
    // back almost in place still counts as changed.
    return std::ranges::any_of(_defaults->Controlers, [this](const ControlSettingsData& layout) {
        return ControlSetting(layout.ControllerType).Value() != layout;
    });
}

void LocalDataSettings::ReportChangesTo(Ref<IAnalytics> analytics, const UserNotifications& notifications)
{
    // A second call replaces the helper, and with it the settings noted at the start.
    _analyticHelper.emplace(analytics, *this, notifications);
}

void LocalDataSettings::SetStartAnalyticData()
{
    // Does nothing until `ReportChangesTo` has been called.
    if (_analyticHelper)
        _analyticHelper->SetStartAnalyticData();
}

void LocalDataSettings::TrySendSettingsChangedAnalytic(SettingsShowingPlace placeFrom) const
{
    if (_analyticHelper)
        _analyticHelper->TrySendSettingsChangedAnalytic(placeFrom);
}

GraphicSettingsType LocalDataSettings::GetGraphicSettingsType()
{
    const GraphicChoice choice = ChooseGraphics(_defaults->GraphicRulesGroup, Device::Machine(), Device::Display());
    EnableHighGraphicPreset.SetValue(choice.AllowsHigh);
    return choice.Preset;
}

RuntimeLocalData::RuntimeLocalData()
    : StartedMassDelivery(Key("StartedMassDelivery"), false), EventScore(Key("EventScore"))
{
    for (const std::string& key : Preferences::Keys())
    {
        // Tested without the space that `ClaimKey` puts after the name, so that the older keys are
        // found too.
        if (!key.starts_with(Key("EventClaim")))
            continue;
        const EventClaimData claim = SavableValue<EventClaimData>(key).Value();
        // Preferences from before each run had a key of its own hold up to four claims, under "EventClaim" and
        // "EventClaim2" to "EventClaim4".
        if (key != ClaimKey(claim.EventUUID))
            Preferences::Remove(key);
        // A claim from an older key is written again here under the key of its run, after the old
        // one was removed.
        if (!claim.EventUUID.empty())
            Keep(claim);
    }
    // The keys are sorted by the runs' ids, which tell nothing of their age.
    std::ranges::stable_sort(EventClaims, {}, &EventClaimData::Number);
}

void RuntimeLocalData::Keep(const EventClaimData& claim)
{
    SavableValue<EventClaimData>(ClaimKey(claim.EventUUID)).SetValue(claim);
    EventClaims.push_back(claim);
}

TaskHandle RuntimeLocalData::ClaimEvent(const EventClaimData& claim)
{
    constexpr size_t Most = 4;
    const auto isIt = [&claim](const EventClaimData& known) {
        return known.UserId == claim.UserId && known.EventUUID == claim.EventUUID;
    };
    // A claim that is already known is not added again and keeps its number, but the save below
    // still runs.
    if (std::ranges::none_of(EventClaims, isIt))
    {
        // The id is copied because `DropEventClaim` erases the claim that holds it and needs the
        // id once more afterwards, for the key.
        if (EventClaims.size() >= Most)
            DropEventClaim(std::string(EventClaims.front().EventUUID));
        // The number in the given claim is ignored. With 3, 4, 5 and 6 stored, 3 is dropped and
        // the new one gets 7; an empty list begins again at 1.
        const int latest = EventClaims.empty() ? 0 : EventClaims.back().Number;
        Keep({claim.UserId, claim.EventId, claim.EventUUID, latest + 1});
    }
    return Preferences::SaveInBackground();
}

void RuntimeLocalData::DropEventClaim(std::string_view eventUUID)
{
    // Goes by the run alone, whoever the user is. The key is removed only if the list held such a
    // claim.
    if (std::erase_if(EventClaims, [&](const EventClaimData& claim) { return claim.EventUUID == eventUUID; }) > 0)
        Preferences::Remove(ClaimKey(eventUUID));
}

LocalDataStorage::LocalDataStorage() : Settings(LocalDataStorageDefaultData::Load()) {}
}

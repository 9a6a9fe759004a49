#include "Client/LocalStorage/LocalDataStorage.h"

#include "Client/LocalStorage/LocalDataStorageDefaultData.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"

#include <algorithm>

namespace Game
{
DESCRIBE(GraphicSettingsData, FIELD(SettingsType));
DESCRIBE(EventClaimData, FIELD(UserId), FIELD(EventId), FIELD(EventUUID));
DESCRIBE(EventScoreData, FIELD(UserId), FIELD(EventUUID), FIELD(Score));

namespace
{
std::string Key(const std::string& name)
{
    return "Quenlore.Settings." + name;
}

size_t IndexOf(ControlUIElementType type)
{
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
    return std::ranges::any_of(_defaults->Controlers, [this](const ControlSettingsData& layout) {
        return ControlSetting(layout.ControllerType).Value() != layout;
    });
}

void LocalDataSettings::ReportChangesTo(Ref<IAnalytics> analytics, const UserNotifications& notifications)
{
    _analyticHelper.emplace(analytics, *this, notifications);
}

void LocalDataSettings::SetStartAnalyticData()
{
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
    for (const char* name : {"EventClaim", "EventClaim2", "EventClaim3", "EventClaim4"})
        EventClaims.emplace_back(Key(name));
}

TaskHandle RuntimeLocalData::ClaimEvent(EventClaimData claim)
{
    std::vector<EventClaimData> claims;
    for (const SavableValue<EventClaimData>& stored : EventClaims)
        if (!stored.Value().EventUUID.empty())
            claims.push_back(stored.Value());
    if (std::ranges::count(claims, claim) == 0)
    {
        if (claims.size() == EventClaims.size())
            claims.erase(claims.begin());
        claims.push_back(std::move(claim));
        claims.resize(EventClaims.size());
        for (size_t place = 0; place < claims.size(); ++place)
            EventClaims[place].SetValue(claims[place]);
    }
    return Preferences::SaveInBackground();
}

void RuntimeLocalData::DropEventClaim(std::string_view eventUUID)
{
    for (SavableValue<EventClaimData>& claim : EventClaims)
        if (claim.Value().EventUUID == eventUUID)
            claim.SetValue({});
}

LocalDataStorage::LocalDataStorage() : Settings(LocalDataStorageDefaultData::Load()) {}
}

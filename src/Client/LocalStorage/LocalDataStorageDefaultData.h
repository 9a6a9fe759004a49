#pragma once

#include "Client/LocalStorage/ControlSettingsData.h"
#include "Client/LocalStorage/GraphicRules.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
/// What the local settings are on a device that has stored none.
class LocalDataStorageDefaultData : public Asset
{
    OBJECT_TYPE(LocalDataStorageDefaultData)

    static constexpr const char* AssetPath = "settings/LocalDataStorageDefaultData";

    /// The shipped asset, or the values below if the build has none.
    static const LocalDataStorageDefaultData& Load();

    /// Null for a control without a default layout.
    const ControlSettingsData* GetControlSetting(ControlUIElementType type) const;

    bool MusicEnabled = true;
    bool AmbientEnabled = true;
    bool BikeSfxEnabled = true;
    ControlType ControllsType = ControlType::Buttons;
    std::vector<ControlSettingsData> Controlers;
    std::vector<GraphicSettingRuleGroup> GraphicRulesGroup;
};
}

/*
 * Supplies the settings for a device that has stored none. Load prefers the shipped asset and
 * otherwise takes the built-in one registered here, which is built from the class's own initial
 * field values.
 */
#include "Client/LocalStorage/LocalDataStorageDefaultData.h"

#include "Engine/Scene/Catalogue.h"

#include <algorithm>

namespace Game
{
DESCRIBE_TYPE(LocalDataStorageDefaultData, Asset, FIELD(MusicEnabled), FIELD(AmbientEnabled), FIELD(BikeSfxEnabled),
              FIELD(ControllsType), FIELD(Controlers), FIELD(GraphicRulesGroup));

namespace
{
constexpr const char* FallbackPath = "builtin/LocalDataStorageDefaultData";
const Catalogue::BuiltIn fallback(FallbackPath, [] { return std::make_unique<LocalDataStorageDefaultData>(); });
}

const LocalDataStorageDefaultData& LocalDataStorageDefaultData::Load()
{
    return *Catalogue::Get<LocalDataStorageDefaultData>(Catalogue::Contains(AssetPath) ? AssetPath : FallbackPath);
}

const ControlSettingsData* LocalDataStorageDefaultData::GetControlSetting(ControlUIElementType type) const
{
    // The first entry wins if a type is listed twice. The pointer leads into Controlers, so it is
    // good only while that list stays unchanged.
    const auto found = std::ranges::find(Controlers, type, &ControlSettingsData::ControllerType);
    return found == Controlers.end() ? nullptr : &*found;
}
}

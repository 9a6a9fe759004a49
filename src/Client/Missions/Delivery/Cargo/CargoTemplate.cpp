/*
 * Looks up what the game shows for a kind of cargo: its template, the icon and colour of its
 * fragility, and the phrase keys of its names. The first two search lists held by the asset
 * itself, while the keys come from a constant table and a switch, so they need no loaded asset. A
 * value that a lookup does not know still gets an answer: null, an empty record or the value's own
 * enum text.
 */
#include "Client/Missions/Delivery/Cargo/CargoTemplate.h"

#include "Client/Missions/Delivery/Cargo/Cargo.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Sprite.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE(CargoFragileInfo, FIELD(CargoDamageModifiers), FIELD(IconStrength), FIELD(Color));
DESCRIBE_TYPE(CargoTemplate, Asset, FIELD(_cargoTemplateData), FIELD(_cargoFragileInfos));

namespace
{
struct PackageKeys
{
    DeliveryMissionPackageTypes Type;
    const char* QuestName;
    const char* Name;
};

// A new kind needs a row here, or `KeyOf` gives its enum name in place of a phrase key.
constexpr PackageKeys Packages[] = {
    {DeliveryMissionPackageTypes::Box, "map_questtab_questname_box", "quest_delivery_title_type_box"},
    {DeliveryMissionPackageTypes::Food, "map_questtab_questname_food", "quest_delivery_title_type_food"},
    {DeliveryMissionPackageTypes::Documents, "map_questtab_questname_doc", "quest_delivery_title_type_docs"},
    {DeliveryMissionPackageTypes::Special, "map_questtab_questname_spec", "quest_delivery_title_type_spec"},
    {DeliveryMissionPackageTypes::Unknown, "map_questtab_questname_unknown", "quest_delivery_title_type_unknown"}};

// The member pointer picks the column, so both name lookups share one search: `Food` with
// `&PackageKeys::Name` gives "quest_delivery_title_type_food".
std::string KeyOf(DeliveryMissionPackageTypes type, const char* PackageKeys::* key)
{
    const PackageKeys* found = std::ranges::find(Packages, type, &PackageKeys::Type);
    return found == std::end(Packages) ? EnumText(type) : found->*key;
}
}

Ref<Cargo> CargoTemplate::GetCargo(DeliveryMissionPackageTypes type) const
{
    // If two templates have the same kind, the first in the list is used.
    for (const Ref<Cargo>& cargo : _cargoTemplateData)
        if (cargo->Type() == type)
            return cargo;
    Log::Error(Format("There's no template with {0} type in {1}", EnumText(type), "_cargoTemplateData"));
    return nullptr;
}

CargoFragileInfo CargoTemplate::GetInfoCargo(CargoDamageModifiers modifier) const
{
    const auto found = std::ranges::find(_cargoFragileInfos, modifier, &CargoFragileInfo::CargoDamageModifiers);
    // The empty record says `Regular` whatever was asked for, so its class does not tell a caller
    // that the entry is absent.
    return found == _cargoFragileInfos.end() ? CargoFragileInfo() : *found;
}

std::string CargoTemplate::GetLocalizationKeyForCargoTypeQuestName(DeliveryMissionPackageTypes type)
{
    return KeyOf(type, &PackageKeys::QuestName);
}

std::string CargoTemplate::GetLocalizationKeyForCargoType(DeliveryMissionPackageTypes type)
{
    return KeyOf(type, &PackageKeys::Name);
}

std::string CargoTemplate::GetLocalizationKeyForCargoFragilityType(CargoDamageModifiers modifier)
{
    switch (modifier)
    {
    case CargoDamageModifiers::Regular: return "quest_delivery_durability_mod0";
    case CargoDamageModifiers::Fragile: return "quest_delivery_durability_mod1";
    case CargoDamageModifiers::FragileHard: return "quest_delivery_durability_mod2";
    // The long-stay classes, such as `LongStayRegular`, end here.
    default: return EnumText(modifier);
    }
}
}

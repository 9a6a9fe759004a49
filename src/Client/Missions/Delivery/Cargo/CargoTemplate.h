#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Scene/Asset.h"
#include "Shared/Missions/DeliveryTerms.h"

namespace Engine
{
class Sprite;
}

namespace Game
{
class Cargo;

/// How windows and the map show a cargo's fragility.
struct CargoFragileInfo
{
    RECORD(CargoFragileInfo)

    Game::CargoDamageModifiers CargoDamageModifiers = Game::CargoDamageModifiers::Regular;
    Ref<Sprite> IconStrength;
    Engine::Color Color;
};

/// The looks and the names of the kinds of cargo: "settings/CargoTemplate".
class CargoTemplate final : public Asset
{
    OBJECT_TYPE(CargoTemplate)

    /// None, and an error, for a kind without a template.
    Ref<Cargo> GetCargo(DeliveryMissionPackageTypes type) const;
    /// An empty one for a class without an entry.
    CargoFragileInfo GetInfoCargo(CargoDamageModifiers modifier) const;

    // Phrase keys. A value that has none gives its own name.
    static std::string GetLocalizationKeyForCargoTypeQuestName(DeliveryMissionPackageTypes type);
    static std::string GetLocalizationKeyForCargoType(DeliveryMissionPackageTypes type);
    static std::string GetLocalizationKeyForCargoFragilityType(CargoDamageModifiers modifier);

private:
    std::vector<Ref<Cargo>> _cargoTemplateData;
    std::vector<CargoFragileInfo> _cargoFragileInfos;
};
}

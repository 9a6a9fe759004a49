#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/EnumDesc.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Engine
{
class Sprite;
}

namespace Game
{
enum class MapLegendElements
{
    Player,
    AnotherPlayer,
    MissionStartPoint,
    MissionEndPoint,
    MissionFollow,
    MissionStunt,
    MissionCheckpoint,
    GarageNotPurchased,
    GaragePurchased,
    EventDelivery,
    EventMastery,
    EventRaceCity,
    EventRaceTrack,
    SpeedCheck,
    JumpCheck,
    StuntCheck,
    BikeDelivery,
    EventTournament,
};
DESCRIBE_ENUM(MapLegendElements, Player, AnotherPlayer, MissionStartPoint, MissionEndPoint, MissionFollow, MissionStunt,
              MissionCheckpoint, GarageNotPurchased, GaragePurchased, EventDelivery, EventMastery, EventRaceCity,
              EventRaceTrack, SpeedCheck, JumpCheck, StuntCheck, BikeDelivery, EventTournament)

struct MapLegendData
{
    RECORD(MapLegendData)

    MapLegendElements Element = MapLegendElements::Player;
    std::string LocalizationKey;
    /// Either may be none.
    Ref<Sprite> IconSprite;
    Ref<Sprite> BackgroundSprite;
    /// A short text that stands on the icon.
    std::string SymbolOnIcon;
    Color IconColor;
    Color BackgroundColor;
};

/// What the signs on the map mean, in the order in which that is told: "settings/MapLegendSettings".
class MapLegendSettings final : public Asset
{
    OBJECT_TYPE(MapLegendSettings)

    std::vector<MapLegendData> Data;
};
}

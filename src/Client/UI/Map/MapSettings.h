/*
 * Keeps references to the marks that serve as templates, as one asset that carries data and no
 * logic. Some templates stand alone, while check marks and mission points are looked up by a key.
 */
#pragma once

#include "Client/UI/Map/MapCheckMark.h"
#include "Client/UI/Map/MapEventPointMark.h"
#include "Client/UI/Map/MapGaragePointMark.h"
#include "Client/UI/Map/MapMissionPointMark.h"
#include "Client/UI/Map/MapNavigationMark.h"
#include "Client/UI/Map/MapPlayerMark.h"
#include "Client/UI/Map/MapStuntZoneMark.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Scene/Asset.h"

namespace Game
{
/// The templates of the marks. One set serves the maps and the markers over the city.
class MapSettings final : public Asset
{
    OBJECT_TYPE(MapSettings)

    static constexpr const char* SettingsAssetPath = "settings/MapSettings";

    Ref<MapPlayerMark> PlayerMark;
    Ref<MapNavigationMark> NavigationMark;
    // The key is the kind of mark, so kinds that share the class MapCheckMark can still look
    // different.
    OrderedMap<MapMarkType, Ref<MapCheckMark>> CheckMarks;
    Ref<MapGaragePointMark> GaragePointMark;
    Ref<MapGaragePointMark> NotPurchasedGaragePointMark;
    Ref<MapGaragePointMark> GaragePointWithArrowMark;
    Ref<MapEventPointMark> EventPointMark;
    // Keyed by the kind of mission point rather than by MapMarkType.
    OrderedMap<MapMissionPoints, Ref<MapMissionPointMark>> MissionPointMarks;
    Ref<MapStuntZoneMark> StuntZoneMark;
};
}

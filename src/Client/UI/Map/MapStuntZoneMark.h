#pragma once

#include "Client/UI/Map/MapMarkBase.h"

namespace Game
{
class UIPolygon;

/// The ground on which a running stunt mission counts. It turns and grows with the map.
class MapStuntZoneMark final : public MapMark<MapStuntZoneMarkParams>
{
    GAME_COMPONENT(MapStuntZoneMark, MapStuntZoneMarkParams)

    MapMarkType Type() const override { return MapMarkType::StuntZoneMission; }
    Vector3 Position() const override { return InputParams().Center; }

private:
    void Init() override;
    void OnTrackedPointChanged() override {}

    Ref<UIPolygon> _uiPolygon;
};
}

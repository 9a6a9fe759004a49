#pragma once

#include "Client/UI/Map/MapBase.h"

namespace Engine
{
class UiRect;
}

namespace Game
{
class MapMarksPositionBounds;

/// The tracked marks over the city, "templates/hud/Markers". One stands on its place, with the distance, while that is
/// near the middle of the picture; else it is held on a circle around the middle, and points the way.
class UIMarkersView final : public MapBase
{
    GAME_COMPONENT(UIMarkersView, MapBaseParams)

    UIMarkersView() : MapBase(MapType::HUDMap) {}

private:
    void Init() override;
    void Update();
    MapMarks MarksToShow() const;
    void ChangeStateTrackedMark(MapMarkBase& mark) const;
    /// Called once all are placed: behind a nearer one, a mark steps back and tells no distance.
    void ShowDistance(MapMarkBase& mark) const;
    void UpdateMarkPosition(MapMarkBase& mark) const;

    /// The parent of those that are shown. Lengths are canvas units from its middle.
    Ref<UiRect> _anchor;
    Ref<MapMarksPositionBounds> _mapMarksPositionBounds;
    float _markScale = 1;
    /// How far a marker floats over its place.
    float _offsetY = 0;
    float _markersPositionRadiusBounds = 0;
    Vector2 _centerOfRadiusBoundsOffset;
    /// Metres; a nearer place needs no marker.
    int _minDistanceToTarget = 0;

    MapMarks _shown;
};
}

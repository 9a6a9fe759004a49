#pragma once

#include "Client/UI/Map/MapBase.h"
#include "Client/UI/Map/MiniMapFader.h"

namespace Engine
{
class CanvasGroup;
}

namespace Game
{
class MapView;

/// The map around the player, with the way he rides at the top. It zooms out as he gets faster, and stands still while
/// he lies in the road. While he is free it leads him to the nearest mission, by its mark at the edge.
class MiniMap final : public MapBase
{
    GAME_COMPONENT(MiniMap, MapBaseParams)

    MiniMap() : MapBase(MapType::MiniMap) {}

    Game::MapView& MapView() const { return *_mapView; }
    /// Degrees clockwise from north of what is at the top.
    const ReadOnlyProperty<float>& Heading() const { return _heading; }

private:
    void Init() override;
    void FollowBike();
    void PointOutNearestMission();

    Ref<Game::MapView> _mapView;
    Ref<Transform> _mapViewRotationAnchor;
    /// Km/h. The zoom goes from the view's first to its least between these.
    float _zoomMinSpeed = 120;
    float _zoomMaxSpeed = 250;
    MiniMapFaderSettings _fading;
    Ref<CanvasGroup> _canvasGroup;

    MiniMapFader _fader;
    ReactiveProperty<float> _heading;
};
}

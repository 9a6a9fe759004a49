#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Map/SimpleMapMarker.h"
#include "Engine/Base/OrderedMap.h"

namespace Engine
{
class UiRect;
}

namespace Game
{
class MapChunksSpawner;
class SimpleMapItem;

struct SimpleMapParams
{
    Vector3 Center;
    /// Metres that must be seen to either side of the centre, and above and below it.
    Vector2 Reach;
    /// The last lies uppermost.
    std::vector<SimpleMapMarker> Markers;
};

/// A still piece of the loaded world's map for a window, "templates/map/SimpleMap". It fills its parent.
class SimpleMap final : public ClientInitializableComponent<SimpleMapParams>
{
    GAME_COMPONENT(SimpleMap, SimpleMapParams)

private:
    void Init() override;
    void Arrange(Vector2 size);
    /// Moved towards the streets by as much of the sea as would be seen, while all that must be seen stays in the
    /// frame.
    Vector3 CenterFor(Vector2 metresToFrame, float metresToMargin) const;

    Ref<MapChunksSpawner> _mapChunksSpawner;
    /// Not scaled with the picture, so that markers keep their size.
    Ref<UiRect> _itemAnchor;
    OrderedMap<SimpleMapMarkerKind, Ref<SimpleMapItem>> _itemTemplates;
    /// Metres; closer than this the picture is blurred.
    float _minRadius = 120;
    /// Canvas units between the reach and the frame, so that a marker at the end of the reach is whole.
    float _margin = 40;

    std::vector<Ref<SimpleMapItem>> _items;
};
}

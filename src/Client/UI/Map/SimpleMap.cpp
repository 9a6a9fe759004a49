#include "Client/UI/Map/SimpleMap.h"

#include "Client/UI/Map/MapChunksSpawner.h"
#include "Client/UI/Map/SimpleMapItem.h"
#include "Engine/Canvas/UiRect.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(SimpleMap, Component, FIELD(_mapChunksSpawner), FIELD(_itemAnchor), FIELD(_itemTemplates),
              FIELD(_minRadius), FIELD(_margin));

void SimpleMap::Init()
{
    _mapChunksSpawner->Init(InfoMapChunks::OfLoadedWorld()).AddTo(Disposables());
    for (const SimpleMapMarker& marker : InputParams().Markers)
        if (const Ref<SimpleMapItem>* original = _itemTemplates.Find(marker.Kind))
            _items.emplace_back(
                &Client().TemplatePool->Get(*original, marker, &_itemAnchor->GetSceneObject()).AddTo(Disposables()));
    AtDispose([this] { _items.clear(); });

    Streams::Watch([this] {
        return UiRect::Of(*this).Size();
    }).Subscribe([this](Vector2 size) {
          Arrange(size);
      }).AddTo(Disposables());
}

void SimpleMap::Arrange(Vector2 size)
{
    const Vector3 center = InputParams().Center;
    const float room = std::max(std::min(size.X, size.Y) / 2 - _margin, 1.0f);
    const float unitsPerMetre = room / std::max(InputParams().Radius, _minRadius);

    Transform& picture = _mapChunksSpawner->GetTransform();
    picture.SetLocalScale(Vector3::One * unitsPerMetre);
    UiRect::Of(picture).SetAnchoredPosition(-_mapChunksSpawner->Info().WorldToMap(center) * unitsPerMetre);
    for (const Ref<SimpleMapItem>& item : _items)
        item->Place(center, unitsPerMetre);
}
}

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
    const float room = std::max(std::min(size.X, size.Y) / 2 - _margin, 1.0f);
    const float unitsPerMetre = room / std::max(InputParams().Radius, _minRadius);
    const Vector3 center = CenterFor(size / 2 / unitsPerMetre, _margin / unitsPerMetre);

    Transform& picture = _mapChunksSpawner->GetTransform();
    picture.SetLocalScale(Vector3::One * unitsPerMetre);
    UiRect::Of(picture).SetAnchoredPosition(-_mapChunksSpawner->Info().WorldToMap(center) * unitsPerMetre);
    for (const Ref<SimpleMapItem>& item : _items)
        item->Place(center, unitsPerMetre);
}

Vector3 SimpleMap::CenterFor(Vector2 metresToFrame, float metresToMargin) const
{
    const Vector3 center = InputParams().Center;
    const Rect& streets = _mapChunksSpawner->Info().Streets;
    const auto move = [&](float from, float lowest, float highest, float toFrame) {
        const float middle = (lowest + highest) / 2;
        const float wanted = Math::Clamp(from, std::min(lowest + toFrame, middle), std::max(highest - toFrame, middle));
        const float most = std::max(toFrame - metresToMargin - InputParams().Radius, 0.0f);
        return from + Math::Clamp(wanted - from, -most, most);
    };
    return {move(center.X, streets.Min().X, streets.Max().X, metresToFrame.X), center.Y,
            move(center.Z, streets.Min().Y, streets.Max().Y, metresToFrame.Y)};
}
}

/*
 * Shows a fixed piece of the map with its markers, scaled so that the wanted reach fits into the
 * frame. `Init` spawns the picture and one pooled item for each marker whose kind has a template.
 * After that each reported size runs `Arrange`, which gives picture and items the same centre and
 * scale, so that they stay aligned.
 */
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
    // At least 1, so that a frame smaller than its margins still gives a positive scale. A frame
    // of 400 by 300 with a margin of 40 leaves 110; a reach of 100 by 50 is raised to the least
    // radius of 120, which makes about 0.92 units per metre.
    const float room = std::max(std::min(size.X, size.Y) / 2 - _margin, 1.0f);
    const Vector2 reach = InputParams().Reach;
    const float unitsPerMetre = room / std::max({reach.X, reach.Y, _minRadius});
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
    const Vector2 reach = InputParams().Reach;
    // How far the streets go on to either side of the frame, and above and below it.
    Vector2 lowest = center.XZ();
    Vector2 highest = lowest;
    for (const Vector2 street : _mapChunksSpawner->Info().Streets)
    {
        const Vector2 way = street - center.XZ();
        // A street widens the extent along one axis only if it lies within the frame's strip on
        // the other. Otherwise the centre's own coordinate stands in and changes nothing.
        const Vector2 seen{std::abs(way.Y) < metresToFrame.Y ? street.X : center.X,
                           std::abs(way.X) < metresToFrame.X ? street.Y : center.Z};
        lowest = Min(lowest, seen);
        highest = Max(highest, seen);
    }

    const auto move = [&](float from, float least, float greatest, float toFrame, float toSeen) {
        const float middle = (least + greatest) / 2;
        // Where the streets are narrower than the frame, both limits fall on their middle, which
        // keeps the clamp's range valid and centres them.
        const float wanted = Math::Clamp(from, std::min(least + toFrame, middle), std::max(greatest - toFrame, middle));
        // The move may use up only the slack beyond reach and margin. With 150 metres to the
        // frame, 40 to the margin and a reach of 100, a centre at 50 that wants to go to 150 stops
        // at 60.
        const float most = std::max(toFrame - metresToMargin - toSeen, 0.0f);
        return from + Math::Clamp(wanted - from, -most, most);
    };
    return {move(center.X, lowest.X, highest.X, metresToFrame.X, reach.X), center.Y,
            move(center.Z, lowest.Y, highest.Y, metresToFrame.Y, reach.Y)};
}
}

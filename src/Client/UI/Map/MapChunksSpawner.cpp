/*
 * Lays the picture's chunks out as a square grid of child objects and decides which of them hold
 * textures. The grid is built again only when the picture differs from the one last built. After
 * that either all chunks are loaded at once, or the chunk nearest to the view's middle is watched
 * and those around it are loaded while the rest are unloaded. Chunks and addresses share one
 * index, row by row from the lower left.
 */
#include "Client/UI/Map/MapChunksSpawner.h"

#include "Client/UI/Map/ChunkMapView.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(MapChunksSpawner, Component, FIELD(_unloadChunks), FIELD(_borderCellsCount));

namespace
{
/// Metres that the land or the sea at the picture's edge goes on for, so that no view shows an end of the world.
constexpr float Beyond = 4000;
}

void MapChunksSpawner::Init()
{
    if (_built != Info())
        BuildGrid();
    if (!_unloadChunks)
    {
        for (size_t i = 0; i < _chunks.size(); ++i)
            _chunks[i]->LoadTexture(_built.NameChunks[i]);
        return;
    }

    Streams::Watch([this] {
        return NearestChunk();
    }).Subscribe([this](Vector2Int nearest) {
          LoadAround(nearest);
      }).AddTo(Disposables());
    AtDispose([this] {
        for (const Ref<ChunkMapView>& chunk : _chunks)
            if (chunk)
                chunk->UnloadTexture();
    });
}

void MapChunksSpawner::BuildGrid()
{
    // The list is emptied as the old chunks are destroyed, so none of them is left in it when the
    // new ones are added.
    for (const Ref<ChunkMapView>& chunk : std::exchange(_chunks, {}))
        chunk->GetSceneObject().DestroyImmediate();
    _built = Info();
    // 16 addresses give a side of 4. With no addresses the side is 1, since it is a divisor here
    // and in `IndexOf`.
    _side = std::max(static_cast<int>(std::sqrt(_built.NameChunks.size())), 1);

    const Vector2 size = _built.WorldRect.Size();
    const Vector2 chunkSize = size / static_cast<float>(_side);
    UiRect::Of(*this).SetSize(size);
    for (size_t i = 0; i < _built.NameChunks.size(); ++i)
    {
        SceneObject& object = SceneObject::Create("Chunk", &GetSceneObject());
        object.SetSiblingIndex(static_cast<int>(i));
        ChunkMapView& chunk = object.AddComponent<ChunkMapView>();
        chunk.SetTouchTarget(false);
        const Vector2Int index = IndexOf(i);
        // Only chunks on the rim are drawn on, and only outwards; a corner chunk goes on in two
        // directions.
        const auto beyond = [](bool isOuter) { return isOuter ? Beyond : 0; };
        chunk.ContinueBeyond({beyond(index.X == 0), beyond(index.Y == 0)},
                             {beyond(index.X == _side - 1), beyond(index.Y == _side - 1)});
        const Vector2 place{static_cast<float>(index.X), static_cast<float>(index.Y)};
        chunk.GetRect().SetAnchors(Anchors::At(Vector2::One / 2));
        chunk.GetRect().SetSize(chunkSize);
        // Offsets count from the middle of the plane: with a side of 4 and chunks of 500, column 0
        // lies at 250 - 1000 = -750.
        chunk.GetRect().SetAnchoredPosition(Scale(place + Vector2::One / 2, chunkSize) - size / 2);
        _chunks.emplace_back(&chunk);
    }
}

Vector2Int MapChunksSpawner::IndexOf(size_t chunk) const
{
    return {static_cast<int>(chunk) % _side, static_cast<int>(chunk) / _side};
}

Vector2Int MapChunksSpawner::NearestChunk() const
{
    // The plane is dragged under the view, so the point now in the view's middle is the plane's
    // own offset, negated.
    const Vector2 middle = -UiRect::Of(*this).AnchoredPosition();
    const auto nearest = std::ranges::min_element(_chunks, {}, [middle](const Ref<ChunkMapView>& chunk) {
        return (chunk->GetRect().AnchoredPosition() - middle).LengthSquared();
    });
    // With no chunks the search ends at the beginning, which gives index 0, and `LoadAround` then
    // has nothing to go through.
    return IndexOf(static_cast<size_t>(nearest - _chunks.begin()));
}

void MapChunksSpawner::LoadAround(Vector2Int center) const
{
    // The range is half open: with 2 it takes offsets -2 to 1, a block of 4 by 4 chunks away from
    // the rim.
    const auto isNear = [this](int offset) { return offset >= -_borderCellsCount && offset < _borderCellsCount; };
    for (size_t i = 0; i < _chunks.size(); ++i)
    {
        if (isNear(IndexOf(i).X - center.X) && isNear(IndexOf(i).Y - center.Y))
            _chunks[i]->LoadTexture(_built.NameChunks[i]);
        else
            _chunks[i]->UnloadTexture();
    }
}
}

#pragma once

#include "Client/UI/Map/InfoMapChunks.h"
#include "Engine/Base/VectorInt.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class ChunkMapView;

/// Lays a world's picture out below its own rectangle, which becomes the map's plane. The chunks stay for the next use.
class MapChunksSpawner final : public InitializableComponent<InfoMapChunks>
{
    GAME_COMPONENT(MapChunksSpawner, InfoMapChunks)

    const InfoMapChunks& Info() const { return InputParams(); }

private:
    void Init() override;
    void BuildGrid();
    Vector2Int IndexOf(size_t chunk) const;
    /// The chunk nearest to the middle of the parent, which is the middle of the view.
    Vector2Int NearestChunk() const;
    void LoadAround(Vector2Int center) const;

    /// Whether only the chunks near the view are kept: so many to its left and below it, and one less on the other
    /// sides.
    bool _unloadChunks = false;
    int _borderCellsCount = 2;

    InfoMapChunks _built;
    int _side = 1;
    std::vector<Ref<ChunkMapView>> _chunks;
};
}

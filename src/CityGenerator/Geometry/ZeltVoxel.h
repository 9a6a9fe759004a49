#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

namespace Game::CityGenerator
{
/// One cell of a flat grid whose filled cells are traced into an outline.
struct ZeltVoxel
{
    static constexpr float NoCrossing = std::numeric_limits<float>::lowest();
    static constexpr int NoIndex = -1;

    ZeltVoxel() = default;
    ZeltVoxel(int x, int y, float size)
        : Position{(x + 0.5f) * size, (y + 0.5f) * size, 0}, XEdge(NoCrossing), YEdge(NoCrossing)
    {
    }

    // A dummy stands in for a cell of the neighbouring grid, moved into this grid's coordinates.
    void BecomeXDummyOf(const ZeltVoxel& voxel, float offset) { BecomeDummyOf(voxel, {offset, 0}); }
    void BecomeYDummyOf(const ZeltVoxel& voxel, float offset) { BecomeDummyOf(voxel, {0, offset}); }
    void BecomeXYDummyOf(const ZeltVoxel& voxel, float offset) { BecomeDummyOf(voxel, {offset, offset}); }

    /// Whether it is filled.
    bool State = false;
    int VertexIndex = NoIndex;
    int PolyIndex = NoIndex;
    /// Where its centre is.
    Vector3 Position;
    /// Where the outline crosses its two edges.
    float XEdge = 0;
    float YEdge = 0;
    ZeltVoxel* UpperVoxel = nullptr;
    ZeltVoxel* RightVoxel = nullptr;

private:
    void BecomeDummyOf(const ZeltVoxel& voxel, Vector2 offset)
    {
        State = voxel.State;
        Position = voxel.Position + Vector3::FromXY(offset);
        XEdge = voxel.XEdge + offset.X;
        YEdge = voxel.YEdge + offset.Y;
    }
};
}

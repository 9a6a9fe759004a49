/*
 * Draws one textured rectangle of a map picture, and nothing while it has no texture. The load's
 * callback fills the texture that the mesh build reads, and unloading drops both load and texture
 * so that a later call can load again.
 */
#include "Client/UI/Map/ChunkMapView.h"

#include "Engine/Rendering/Texture.h"
#include "Engine/Scene/Catalogue.h"

namespace Game
{
DESCRIBE_TYPE(ChunkMapView, Graphic);

void ChunkMapView::LoadTexture(const std::string& address)
{
    if (!_load)
        _load =
            Catalogue::LoadInBackground(address, [this](AssetLoad& load) { Change(_texture, load.Get<Texture>()); });
}

void ChunkMapView::UnloadTexture()
{
    _load.reset();
    Change(_texture, {});
}

void ChunkMapView::ContinueBeyond(Vector2 lower, Vector2 upper)
{
    Change(_beyondLower, lower);
    Change(_beyondUpper, upper);
}

void ChunkMapView::BuildMesh(CanvasMesh& mesh, const Surface& surface)
{
    if (!_texture)
        return;
    // The canvas sets each chunk on whole pixels by itself, which would open seams between them.
    const Vector2 overlap = Vector2::One / surface.PixelsPerUnit / 2;
    const Vector2 unit{1 / surface.Area.Width, 1 / surface.Area.Height};
    // With 4000 beyond the left edge of a chunk 500 wide, the coordinates start at -8, so the
    // picture itself keeps its scale.
    mesh.AddRect(
        Rect::FromMinMax(surface.Area.Min() - overlap - _beyondLower, surface.Area.Max() + overlap + _beyondUpper),
        GetColor(), Rect::FromMinMax(-Scale(_beyondLower, unit), Vector2::One + Scale(_beyondUpper, unit)));
    mesh.Texture = _texture;
}
}

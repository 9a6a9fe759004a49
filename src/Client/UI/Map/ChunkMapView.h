#pragma once

#include "Engine/Canvas/Graphic.h"
#include "Runtime/Game.h"

namespace Engine
{
class AssetLoad;
}

namespace Game
{
/// One square of a map's picture. It is blank until its texture has arrived, and if that never does.
class ChunkMapView final : public Graphic
{
    OBJECT_TYPE(ChunkMapView)

    /// Each chunk holds a load of its own, so maps that show the same texture do not take it from each other.
    /// Loading what is loaded, or unloading what is not, does nothing.
    void LoadTexture(const std::string& address);
    void UnloadTexture();
    Ref<Texture> GetTexture() const { return _texture; }
    /// Draws the outermost line of the picture on and on: to the left and down, to the right and up.
    void ContinueBeyond(Vector2 lower, Vector2 upper);

private:
    void BuildMesh(CanvasMesh& mesh, const Surface& surface) override;

    Vector2 _beyondLower;
    Vector2 _beyondUpper;
    std::shared_ptr<AssetLoad> _load;
    Ref<Texture> _texture;
};
}

#pragma once

#include "Engine/Canvas/Graphic.h"
#include "Runtime/Game.h"

namespace Engine
{
class Mesh;
}

namespace Game
{
/// Draws the first section of a mesh as seen along z, stretched to fill the rectangle, in the graphic's colour.
class UiMeshGraphic final : public Graphic
{
    OBJECT_TYPE(UiMeshGraphic)

    Ref<Mesh> GetMesh() const { return _mesh; }
    void SetMesh(Ref<Mesh> mesh) { Change(_mesh, mesh); }

    void BuildMesh(CanvasMesh& out, const Surface& surface) override;

private:
    Ref<Mesh> _mesh;
    /// None for plain white.
    Ref<Texture> _texture;
    /// Whether the alpha of the mesh's own colours counts too.
    bool _useAlphaFromVertex = false;
};
}

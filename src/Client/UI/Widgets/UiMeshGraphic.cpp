#include "Client/UI/Widgets/UiMeshGraphic.h"

#include "Engine/Geometry/Mesh.h"
#include "Engine/Rendering/Texture.h"

namespace Game
{
DESCRIBE_TYPE(UiMeshGraphic, Graphic, FIELD(_mesh), FIELD(_texture), FIELD(_useAlphaFromVertex));

void UiMeshGraphic::BuildMesh(CanvasMesh& out, const Surface& surface)
{
    if (!_mesh)
        return;
    const MeshData& data = _mesh->Data();
    const Vector3 min = _mesh->GetBounds().Min();
    const Vector3 max = _mesh->GetBounds().Max();
    const bool hasAlpha = _useAlphaFromVertex && !data.Colors.empty();
    const bool hasUvs = _texture && !data.Uvs.empty();
    for (size_t index = 0; index < data.Positions.size(); ++index)
    {
        const Vector3 point = data.Positions[index];
        const Vector2 fraction{Math::InverseLerp(min.X, max.X, point.X), Math::InverseLerp(min.Y, max.Y, point.Y)};
        const Color tint = GetColor().WithAlpha(GetColor().A * (hasAlpha ? data.Colors[index].A : 1));
        out.AddVertex(surface.Area.PointAt(fraction), tint, hasUvs ? data.Uvs[index] : Vector2::Zero);
    }
    const std::span<const uint32_t> indices = _mesh->SectionIndices(0);
    out.Indices.assign(indices.begin(), indices.end());
    out.Texture = _texture;
}
}

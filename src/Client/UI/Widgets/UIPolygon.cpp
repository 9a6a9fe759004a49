#include "Client/UI/Widgets/UIPolygon.h"

namespace Game
{
DESCRIBE_TYPE(UIPolygon, Graphic);

void UIPolygon::SetPositions(std::span<const Vector2> points, std::span<const Triangle> triangles)
{
    _points.assign(points.begin(), points.end());
    _triangles.assign(triangles.begin(), triangles.end());
    Invalidate();
}

void UIPolygon::BuildMesh(CanvasMesh& mesh, const Surface& /*surface*/)
{
    for (const Vector2 point : _points)
        mesh.AddVertex(point, GetColor());

    if (_triangles.empty())
    {
        const uint32_t origin = mesh.AddVertex(Vector2::Zero, GetColor());
        for (uint32_t corner = 0; corner < origin; ++corner)
            mesh.AddTriangle(corner, (corner + 1) % origin, origin);
    }
    for (const Triangle& triangle : _triangles)
        if (std::ranges::all_of(triangle, [this](int index) { return index >= 0 && index < std::ssize(_points); }))
            mesh.Indices.insert(mesh.Indices.end(), triangle.begin(), triangle.end());
}
}

#include "Engine/Canvas/Drawing/Clipping.h"

namespace Engine
{
namespace
{
enum class Outside
{
    Drop,
    Keep,
};

/// The part of a triangle on one side of a line.
struct Piece
{
    void Add(uint32_t vertex) { Corners[Count++] = vertex; }
    void AddTo(CanvasMesh& mesh) const
    {
        for (int i = 2; i < Count; ++i)
            mesh.AddTriangle(Corners[0], Corners[i - 1], Corners[i]);
    }

    std::array<uint32_t, 4> Corners{};
    int Count = 0;
};

uint32_t AddBetween(CanvasMesh& mesh, uint32_t from, uint32_t to, float t)
{
    const CanvasMesh::Vertex a = mesh.Vertices[from];
    const CanvasMesh::Vertex b = mesh.Vertices[to];
    return mesh.AddVertex(LerpUnclamped(a.Position, b.Position, t), LerpUnclamped(a.Tint, b.Tint, t),
                          LerpUnclamped(a.Uv, b.Uv, t));
}

/// Splits the triangles along the line that is `level` inside the edge.
void Split(CanvasMesh& mesh, const ClipEdge& edge, float level, Outside outside)
{
    const auto heightOf = [&](uint32_t vertex) { return edge.DistanceTo(mesh.Vertices[vertex].Position) - level; };
    const std::vector<uint32_t> indices = std::exchange(mesh.Indices, {});
    mesh.Indices.reserve(indices.size());
    for (size_t first = 0; first + 2 < indices.size(); first += 3)
    {
        Piece inner, outer;
        for (size_t corner = 0; corner < 3; ++corner)
        {
            const uint32_t from = indices[first + corner];
            const uint32_t to = indices[first + (corner + 1) % 3];
            const float fromHeight = heightOf(from);
            const float toHeight = heightOf(to);
            (fromHeight >= 0 ? inner : outer).Add(from);
            if ((fromHeight >= 0) == (toHeight >= 0))
                continue;
            // Always from the inside out, so that two triangles cut their shared side at the very same point.
            const uint32_t cut = fromHeight >= 0 ? AddBetween(mesh, from, to, fromHeight / (fromHeight - toHeight))
                                                 : AddBetween(mesh, to, from, toHeight / (toHeight - fromHeight));
            inner.Add(cut);
            outer.Add(cut);
        }
        inner.AddTo(mesh);
        if (outside == Outside::Keep)
            outer.AddTo(mesh);
    }
}

void Clip(CanvasMesh& mesh, const ClipEdge& edge)
{
    float nearest = Math::Infinity;
    float farthest = -Math::Infinity;
    for (const CanvasMesh::Vertex& vertex : mesh.Vertices)
    {
        const float distance = edge.DistanceTo(vertex.Position);
        nearest = std::min(nearest, distance);
        farthest = std::max(farthest, distance);
    }

    const float reach = edge.Feather / 2;
    if (nearest >= reach)
        return;
    if (farthest <= -reach)
    {
        mesh.Vertices.clear();
        mesh.Indices.clear();
        return;
    }

    Split(mesh, edge, -reach, Outside::Drop);
    if (edge.Feather <= 0)
        return;
    Split(mesh, edge, reach, Outside::Keep);
    for (CanvasMesh::Vertex& vertex : mesh.Vertices)
        vertex.Tint.A *= Math::InverseLerp(-reach, reach, edge.DistanceTo(vertex.Position));
}
}

void ClipMesh(CanvasMesh& mesh, std::span<const ClipEdge> edges)
{
    for (const ClipEdge& edge : edges)
        Clip(mesh, edge);
}
}

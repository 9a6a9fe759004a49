#include "Engine/Canvas/Drawing/Clipping.h"

#include <numeric>
#include <utility>

namespace Engine
{
namespace
{
enum class Outside
{
    Drop,
    Keep,
};

/// What is left of a mesh's triangles, as convex polygons. Making triangles of them after every cut would have the
/// next cut split those again, and a round mask has so many cuts that their number would explode.
class Pieces
{
public:
    Pieces() = default;
    explicit Pieces(std::vector<uint32_t> triangles) : _corners(std::move(triangles))
    {
        for (size_t end = 3; end <= _corners.size(); end += 3)
            _ends.push_back(end);
    }

    std::span<const uint32_t> Corners() const { return _corners; }
    size_t Count() const { return _ends.size(); }
    std::span<const uint32_t> operator[](size_t index) const
    {
        const size_t begin = index == 0 ? 0 : _ends[index - 1];
        return std::span(_corners).subspan(begin, _ends[index] - begin);
    }

    /// For about as much as `other` holds.
    void Reserve(const Pieces& other)
    {
        _corners.reserve(other._corners.size() + other.Count());
        _ends.reserve(other.Count());
    }

    void Add(std::span<const uint32_t> corners)
    {
        if (corners.empty())
            return;
        _corners.insert(_corners.end(), corners.begin(), corners.end());
        _ends.push_back(_corners.size());
    }

    void AddTrianglesTo(CanvasMesh& mesh) const
    {
        for (size_t index = 0; index < Count(); ++index)
        {
            const std::span<const uint32_t> corners = (*this)[index];
            for (size_t i = 2; i < corners.size(); ++i)
                mesh.AddTriangle(corners[0], corners[i - 1], corners[i]);
        }
    }

private:
    std::vector<uint32_t> _corners;
    std::vector<size_t> _ends;
};

uint32_t AddBetween(CanvasMesh& mesh, uint32_t from, uint32_t to, float t)
{
    const CanvasMesh::Vertex a = mesh.Vertices[from];
    const CanvasMesh::Vertex b = mesh.Vertices[to];
    return mesh.AddVertex(LerpUnclamped(a.Position, b.Position, t), LerpUnclamped(a.Tint, b.Tint, t),
                          LerpUnclamped(a.Uv, b.Uv, t));
}

/// Splits the pieces along the line that is `level` inside the edge.
Pieces Split(CanvasMesh& mesh, const Pieces& pieces, const ClipEdge& edge, float level, Outside outside)
{
    const auto heightOf = [&](uint32_t vertex) { return edge.DistanceTo(mesh.Vertices[vertex].Position) - level; };
    Pieces result;
    result.Reserve(pieces);
    std::vector<uint32_t> inner, outer;
    for (size_t index = 0; index < pieces.Count(); ++index)
    {
        inner.clear();
        outer.clear();
        uint32_t from = pieces[index].back();
        float fromHeight = heightOf(from);
        for (const uint32_t to : pieces[index])
        {
            const float toHeight = heightOf(to);
            if ((fromHeight >= 0) != (toHeight >= 0))
            {
                // Always from the inside out, so that two pieces cut their shared side at the very same point.
                inner.push_back(fromHeight >= 0 ? AddBetween(mesh, from, to, fromHeight / (fromHeight - toHeight))
                                                : AddBetween(mesh, to, from, toHeight / (toHeight - fromHeight)));
                outer.push_back(inner.back());
            }
            (toHeight >= 0 ? inner : outer).push_back(to);
            from = to;
            fromHeight = toHeight;
        }
        result.Add(inner);
        if (outside == Outside::Keep)
            result.Add(outer);
    }
    return result;
}

/// The distances of the nearest of those vertices and of the farthest.
std::pair<float, float> DistancesTo(const ClipEdge& edge, const CanvasMesh& mesh, std::span<const uint32_t> corners)
{
    float nearest = Math::Infinity;
    float farthest = -Math::Infinity;
    for (const uint32_t corner : corners)
    {
        const float distance = edge.DistanceTo(mesh.Vertices[corner].Position);
        nearest = std::min(nearest, distance);
        farthest = std::max(farthest, distance);
    }
    return {nearest, farthest};
}

/// The centre and the radius of a circle around all vertices.
std::pair<Vector2, float> CircleAround(const CanvasMesh& mesh)
{
    Vector2 min = mesh.Vertices.front().Position;
    Vector2 max = min;
    for (const CanvasMesh::Vertex& vertex : mesh.Vertices)
    {
        min = Min(min, vertex.Position);
        max = Max(max, vertex.Position);
    }
    return {(min + max) / 2, Distance(min, max) / 2};
}
}

void ClipMesh(CanvasMesh& mesh, std::span<const ClipEdge> edges)
{
    if (edges.empty() || mesh.Vertices.empty())
        return;
    // Most meshes lie clear of most edges, which their circle tells without a look at each vertex.
    const auto [center, radius] = CircleAround(mesh);
    const auto dropAll = [&mesh] {
        mesh.Vertices.clear();
        mesh.Indices.clear();
    };
    for (const ClipEdge& edge : edges)
        if (edge.DistanceTo(center) + radius <= -edge.Feather / 2)
            return dropAll();

    // The edges of a round mask are taken across it and not around it, so that the first few cut off nearly all.
    size_t stride = edges.size() * 3 / 8 + 1;
    while (std::gcd(stride, edges.size()) > 1)
        ++stride;

    std::optional<Pieces> pieces;
    for (size_t turn = 0; turn < edges.size(); ++turn)
    {
        const ClipEdge& edge = edges[turn * stride % edges.size()];
        const float reach = edge.Feather / 2;
        if (edge.DistanceTo(center) - radius >= reach)
            continue;
        // Only what is left counts: a long line lies beyond most edges, but soon with nothing that has not been cut
        // off.
        const auto [nearest, farthest] = DistancesTo(edge, mesh, pieces ? pieces->Corners() : mesh.Indices);
        if (nearest >= reach)
            continue;
        if (farthest <= -reach)
            return dropAll();

        if (!pieces)
            pieces.emplace(std::exchange(mesh.Indices, {}));
        pieces = Split(mesh, *pieces, edge, -reach, Outside::Drop);
        if (edge.Feather <= 0)
            continue;
        pieces = Split(mesh, *pieces, edge, reach, Outside::Keep);
        for (CanvasMesh::Vertex& vertex : mesh.Vertices)
            vertex.Tint.A *= Math::InverseLerp(-reach, reach, edge.DistanceTo(vertex.Position));
    }
    if (pieces)
        pieces->AddTrianglesTo(mesh);
}
}

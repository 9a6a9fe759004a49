/*
 * Builds the indexed triangles of a graphic. Each shape appends its vertices first and then refers
 * to them by index, so several shapes can share one mesh. Lines are laid as strips of four
 * vertices per point, joined to the four of the point before.
 */
#include "Engine/Canvas/CanvasMesh.h"

namespace Engine
{
namespace
{
/// From the middle of a band of half width 1 to its left edge.
Vector2 MitreAt(std::span<const Vector2> points, size_t index)
{
    // At a right-angled turn both dot products are 0.707, so the mitre is 1.41 long, which keeps
    // the band's width. Sharper turns would let it grow without bound, hence the cap at 3. The
    // same term keeps the divisor above zero when neither neighbour gives a direction.
    constexpr float LongestMitre = 3;
    const Vector2 before = index > 0 ? (points[index] - points[index - 1]).Normalized() : Vector2::Zero;
    const Vector2 after = index + 1 < points.size() ? (points[index + 1] - points[index]).Normalized() : Vector2::Zero;
    const Vector2 along = (before + after).Normalized();
    return Perpendicular(along) / std::max({Dot(along, before), Dot(along, after), 1 / LongestMitre});
}
}

void CanvasMesh::Clear()
{
    // The vectors keep their memory, so a mesh that is rebuilt often seldom allocates.
    Vertices.clear();
    Indices.clear();
    Texture = nullptr;
}

uint32_t CanvasMesh::AddVertex(Vector2 position, Color tint, Vector2 uv)
{
    Vertices.push_back({position, tint, uv});
    return static_cast<uint32_t>(Vertices.size() - 1);
}

void CanvasMesh::AddTriangle(uint32_t a, uint32_t b, uint32_t c)
{
    Indices.insert(Indices.end(), {a, b, c});
}

void CanvasMesh::AddQuad(uint32_t a, uint32_t b, uint32_t c, uint32_t d)
{
    // Split along the diagonal from `a` to `c`, which is why the corners must come in order around
    // the quad.
    Indices.insert(Indices.end(), {a, b, c, a, c, d});
}

void CanvasMesh::AddRect(const Rect& rect, Color tint, const Rect& uv)
{
    const auto first = static_cast<uint32_t>(Vertices.size());
    for (const Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}})
        AddVertex(rect.PointAt(corner), tint, uv.PointAt(corner));
    AddQuad(first, first + 1, first + 2, first + 3);
}

void CanvasMesh::AddLine(std::span<const Vector2> points, float width, Color tint, float feather)
{
    // Width 4 with feather 1 gives 1.5 and 2.5: the fade is centred on the nominal edge at 2. A
    // line thinner than the feather has no solid core, and its fades meet in the middle.
    const float inner = std::max(width - feather, 0.0f) / 2;
    const float outer = inner + feather;
    for (size_t i = 0; i < points.size(); ++i)
    {
        const Vector2 mitre = MitreAt(points, i);
        const uint32_t first = AddVertex(points[i] + mitre * outer, tint.WithAlpha(0));
        AddVertex(points[i] + mitre * inner, tint);
        AddVertex(points[i] - mitre * inner, tint);
        AddVertex(points[i] - mitre * outer, tint.WithAlpha(0));
        // Three quads join this point's vertices to the previous four: a fade, the core, a fade.
        // For the second point `first` is 4, and the first quad is 0, 4, 5, 1. The first point has
        // nothing to join.
        for (uint32_t lane = first; i > 0 && lane < first + 3; ++lane)
            AddQuad(lane - 4, lane, lane + 1, lane - 3);
    }
}
}

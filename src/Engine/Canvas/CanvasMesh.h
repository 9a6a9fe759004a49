#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/Rect.h"
#include "Engine/Base/Ref.h"

#include <span>
#include <vector>

namespace Engine
{
class Texture;

/// The triangles of one graphic, in its local space. Their winding does not matter.
struct CanvasMesh
{
    struct Vertex
    {
        Vector2 Position;
        Color Tint;
        /// Without a texture, (0, 0) is plain white.
        Vector2 Uv;
    };

    void Clear();
    /// Gives the index of the vertex.
    uint32_t AddVertex(Vector2 position, Color tint, Vector2 uv = {});
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
    /// Adds a quad; the corners go round it.
    void AddQuad(uint32_t a, uint32_t b, uint32_t c, uint32_t d);
    void AddRect(const Rect& rect, Color tint, const Rect& uv = {});
    /// A band along `points` with mitred joints, whose edges fade over `feather` units; give it one pixel.
    void AddLine(std::span<const Vector2> points, float width, Color tint, float feather);

    std::vector<Vertex> Vertices;
    std::vector<uint32_t> Indices;
    /// None for the sheet that text and vector sprites share. Each change of texture costs a draw call.
    Ref<Engine::Texture> Texture;
};
}

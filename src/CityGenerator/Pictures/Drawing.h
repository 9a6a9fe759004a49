#pragma once

#include "CityGenerator/Geometry/Primitives.h"
#include "Engine/Base/Rect.h"
#include "Engine/Rendering/Texture.h"

namespace Game::CityGenerator
{
/// Flat shapes on a picture of the ground from above, north up. It needs no graphics device, and gives the same pixels
/// on every machine.
class Drawing
{
public:
    /// `area` is what the picture shows, in the world's x and z.
    Drawing(Texture& picture, Rect area);

    /// Three corners for each. Edges are smoothed against what was there before the call.
    void FillTriangles(PointSpan corners, Color color);
    /// A width in pixels.
    void DrawLine(PointSpan line, float width, Color color);
    void DrawDot(Vector3 center, float width, Color color);

private:
    void Cover(std::array<Vector2, 3> corners);

    Texture& _picture;
    Rect _area;
    /// For each pixel, a bit for each of its four quarters that the present shapes cover.
    std::vector<uint8_t> _covered;
    std::vector<int> _touched;
};
}

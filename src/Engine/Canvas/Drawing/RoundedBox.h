#pragma once

#include "Engine/Canvas/CanvasMesh.h"

namespace Engine
{
/// A rectangle with round corners as a polygon. All its outlines, however far inset, have the same number of points.
class RoundedBox
{
public:
    /// Nobody sees an edge that is off by so many pixels.
    static constexpr float SharpTolerance = 0.2f;

    RoundedBox(const Rect& area, float radius, float pixelsPerUnit, float tolerance = SharpTolerance);

    int PointCount() const { return 4 * (_cornerSteps + 1); }
    /// Anticlockwise, from the right side upwards.
    Vector2 PointAt(int index, float inset) const;

    // Edges fade over one pixel.

    void AddSolid(CanvasMesh& mesh, Color color, float inset = 0) const;
    /// Adds a band along the inside of the edge.
    void AddBand(CanvasMesh& mesh, Color color, float thickness) const;
    /// Fades out from `blur` inside the edge to as far outside it.
    void AddBlurred(CanvasMesh& mesh, Color color, float blur) const;

private:
    uint32_t AddOutline(CanvasMesh& mesh, float inset, Color color) const;
    /// Adds an outline and joins it to the one added before.
    uint32_t AddRing(CanvasMesh& mesh, float inset, Color color) const;
    void FillOutline(CanvasMesh& mesh, uint32_t first) const;

    Rect _area;
    float _deepestInset;
    float _radius;
    float _halfPixel;
    int _cornerSteps;
};
}

#pragma once

#include "Engine/Canvas/Graphic.h"
#include "Runtime/Game.h"

namespace Game
{
/// A filled area between points of its local plane.
class UIPolygon final : public Graphic
{
    OBJECT_TYPE(UIPolygon)

    /// Three indices of points.
    using Triangle = std::array<int, 3>;

    /// Without triangles the points are an outline, which is filled as a fan from the local origin: all of it must be
    /// in sight from there. A triangle that names a point which is not there is left out.
    void SetPositions(std::span<const Vector2> points, std::span<const Triangle> triangles = {});

    void BuildMesh(CanvasMesh& mesh, const Surface& surface) override;

private:
    std::vector<Vector2> _points;
    std::vector<Triangle> _triangles;
};
}

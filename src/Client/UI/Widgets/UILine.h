#pragma once

#include "Engine/Canvas/Graphic.h"
#include "Runtime/Game.h"

namespace Game
{
/// A line of even width through points of its local plane. Setting no more points than before allocates nothing.
class UILine final : public Graphic
{
    OBJECT_TYPE(UILine)

    /// Fewer than two draw nothing.
    void SetPositions(std::span<const Vector2> points);
    /// What is left of a path on the ground from the point `currentLineIndex` on, with x to the right and z up.
    void SetLinePosition(std::span<const Vector3> path, int currentLineIndex);

    void BuildMesh(CanvasMesh& mesh, const Surface& surface) override;

private:
    void Add(Vector2 point);

    float _widthLine = 2;
    /// A border on both sides, beyond the width.
    float _edgeWidth = 0;
    Color _edgeColor;

    std::vector<Vector2> _points;
};
}

#include "Client/UI/Widgets/UILine.h"

namespace Game
{
DESCRIBE_TYPE(UILine, Graphic, FIELD(_widthLine), FIELD(_edgeWidth), FIELD(_edgeColor));

void UILine::SetPositions(std::span<const Vector2> points)
{
    _points.clear();
    for (const Vector2 point : points)
        Add(point);
    Invalidate();
}

void UILine::SetLinePosition(std::span<const Vector3> path, int currentLineIndex)
{
    _points.clear();
    for (auto i = static_cast<size_t>(std::max(currentLineIndex, 0)); i < path.size(); ++i)
        Add(path[i].XZ());
    Invalidate();
}

void UILine::Add(Vector2 point)
{
    // A step of no length has no sides.
    if (!_points.empty() && Approximately(_points.back(), point))
        return;
    // A route has a point every few metres, also along a straight street. Those would only be more to cut and draw.
    constexpr float StraightDegrees = 0.5f;
    const size_t count = _points.size();
    if (count >= 2 && Angle(_points.back() - _points[count - 2], point - _points.back()) < StraightDegrees)
        _points.pop_back();
    _points.push_back(point);
}

void UILine::BuildMesh(CanvasMesh& mesh, const Surface& surface)
{
    if (_points.size() < 2)
        return;
    const float pixel = 1 / surface.PixelsPerUnit;
    if (_edgeWidth > 0)
        mesh.AddLine(_points, _widthLine + 2 * _edgeWidth, _edgeColor, pixel);
    mesh.AddLine(_points, _widthLine, GetColor(), pixel);
}
}

/*
 * Moves a Vector3 property through a row of points, measured by length, so that uneven spacing
 * between them does not change the speed. `Begin` puts the start value before the points, smooths
 * them if asked and sums up the length to each one. `Show` turns progress into such a length and
 * looks up the piece that holds it, so it depends on `Begin` having run.
 */
#include "Engine/Tween/Timeline.h"
#include "Engine/Tween/Tweens.h"

namespace Engine
{
namespace
{
/// Short straight pieces along the Catmull-Rom spline through `points`.
std::vector<Vector3> Smoothed(const std::vector<Vector3>& points)
{
    constexpr int PiecesPerLeg = 16;
    const int last = static_cast<int>(points.size()) - 1;
    const auto tangent = [&](int index) {
        return (points[std::min(index + 1, last)] - points[std::max(index - 1, 0)]) / 2;
    };

    std::vector<Vector3> pieces;
    for (int leg = 0; leg < last; ++leg)
        for (int piece = 0; piece < PiecesPerLeg; ++piece)
        {
            const float t = static_cast<float>(piece) / PiecesPerLeg;
            // The tangents' share of a cubic Hermite curve; the smoothed Lerp below is the points'
            // share. It vanishes at t = 0, so a leg starts exactly on its point.
            const Vector3 bend = (tangent(leg) * (1 - t) - tangent(leg + 1) * t) * (t * (1 - t));
            pieces.push_back(Lerp(points[leg], points[leg + 1], Math::SmoothStep(0, 1, t)) + bend);
        }
    pieces.push_back(points.back());
    return pieces;
}

class PathTrack final : public TweenTrack
{
public:
    PathTrack(TweenProperty<Vector3> property, std::vector<Vector3> points, PathShape shape)
        : _property(std::move(property)), _points(std::move(points)), _shape(shape)
    {
    }

    void Begin(bool isRelative) override
    {
        const Vector3 start = _property.Get();
        if (isRelative)
            for (Vector3& point : _points)
                point += start;
        // Comes after the relative offsets, or the start would be added to itself.
        _points.insert(_points.begin(), start);
        if (_shape == PathShape::Smooth)
            _points = Smoothed(_points);

        _distances = {0};
        for (size_t index = 1; index < _points.size(); ++index)
            _distances.push_back(_distances.back() + Distance(_points[index - 1], _points[index]));
    }

    void Show(float progress) override
    {
        const float distance = std::max(0.0f, progress) * _distances.back();
        // The first point strictly farther along, which skips pieces without length and keeps
        // InverseLerp from getting two equal distances. With distances {0, 3, 7}, progress 0.5
        // gives 3.5, so `next` is 2 and the fraction 0.125.
        const size_t next = std::ranges::upper_bound(_distances, distance) - _distances.begin();
        if (next == _points.size())
            return _property.Set(_points.back());
        _property.Set(Lerp(_points[next - 1], _points[next],
                           Math::InverseLerp(_distances[next - 1], _distances[next], distance)));
    }

private:
    TweenProperty<Vector3> _property;
    std::vector<Vector3> _points;
    /// Along the path, up to each point.
    std::vector<float> _distances;
    PathShape _shape;
};
}

Tween Tweens::Path(TweenProperty<Vector3> property, std::vector<Vector3> points, float seconds, PathShape shape)
{
    return StartTrack<PathTrack>(seconds, std::move(property), std::move(points), shape);
}
}

/*
 * Keeps a mark within a rounded rectangle. The mark's present position is taken into local space,
 * tested against a polygon and, if outside, replaced by the nearest border point, so the mark must
 * have been put at its true place before the call. The polygon is kept and rebuilt only when the
 * rectangle changes.
 */
#include "Client/UI/Map/MapMarksPositionBounds.h"

namespace Game
{
DESCRIBE_TYPE(MapMarksPositionBounds, UiElement, FIELD(_cornerRadius));

void MapMarksPositionBounds::UpdateMarkPositionAndDirection(MapMarkBase& mark, std::optional<Vector2> direction)
{
    const Vector2 place = GetTransform().PointToLocal(mark.GetTransform().Position()).XY();
    if (!MapUtilities::IsPointInsidePolygon(place, Outline()))
    {
        const Vector2 held = MapUtilities::GetClosestBorderPointTo(place, Outline());
        mark.GetTransform().SetPosition(GetTransform().PointToWorld(Vector3::FromXY(held)));
        direction = direction.value_or((place - held).Normalized());
    }
    mark.SetDirection(direction.value_or(Vector2::Zero));
    // By now a direction exists exactly when the mark is held, either by the caller or just above.
    mark.SetBounded(!direction);
}

const MapUtilities::Polygon& MapMarksPositionBounds::Outline()
{
    // Enough that a mark does not visibly rest on each corner of the polygon as it runs round a circle.
    constexpr int StepsInCorner = 16;
    const Rect rect = GetRect().LocalRect();
    if (std::exchange(_outlined, rect) == rect)
        return _outline;

    _outline.clear();
    const float radius = std::min({_cornerRadius, rect.Width / 2, rect.Height / 2});
    // Offset of the arc centres from the middle: 200 by 100 with radius 20 gives (80, 30), so the
    // first arc runs from (100, 30) to (80, 50).
    const Vector2 straight = rect.Size() / 2 - Vector2::One * radius;
    float degrees = 0;
    for (const Vector2 corner : {Vector2{1, 1}, Vector2{-1, 1}, Vector2{-1, -1}, Vector2{1, -1}})
    {
        for (int step = 0; step <= StepsInCorner; ++step)
        {
            const float angle = Math::Radians(degrees + 90.0f * static_cast<float>(step) / StepsInCorner);
            _outline.push_back(rect.Center() + Scale(straight, corner) +
                               Vector2{std::cos(angle), std::sin(angle)} * radius);
        }
        degrees += 90;
    }
    return _outline;
}
}

#pragma once

#include "Client/UI/Map/MapUtilities.h"
#include "Engine/Canvas/UiRect.h"

namespace Game
{
/// Holds marks inside its rectangle, whose corners may be round. It must not turn with the map.
class MapMarksPositionBounds final : public UiElement
{
    OBJECT_TYPE(MapMarksPositionBounds)

    /// Moves a mark that lies outside to the nearest point of the border, and turns its arrow to where it lay.
    /// A mark that comes with a direction is already held by someone else: it keeps that, and counts as outside.
    void UpdateMarkPositionAndDirection(MapMarkBase& mark, std::optional<Vector2> direction = std::nullopt);

private:
    const MapUtilities::Polygon& Outline();

    /// Half the shorter side or more gives a circle or a pill.
    float _cornerRadius = 0;

    Rect _outlined;
    MapUtilities::Polygon _outline;
};
}

/*
 * Gives a polygon widget the flat outline of a stunt zone.
 */
#include "Client/UI/Map/MapStuntZoneMark.h"

#include "Client/UI/Widgets/UIPolygon.h"

namespace Game
{
DESCRIBE_TYPE(MapStuntZoneMark, Component, FIELD(_uiPolygon));

void MapStuntZoneMark::Init()
{
    MapMarkBase::Init();
    std::vector<Vector2> outline;
    // Position() reports the centre, so corners are taken relative to it: x 110 with the centre at
    // 100 becomes 10.
    for (const Vector3 corner : InputParams().Corners)
        outline.push_back((corner - InputParams().Center).XZ());
    _uiPolygon->SetPositions(outline);
}
}

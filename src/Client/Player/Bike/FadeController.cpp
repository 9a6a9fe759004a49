/*
 * Compares grid cells rather than metres, each axis by itself: with a distance of 2, a target 2
 * cells off on both axes stays visible, and one 3 off on either is hidden.
 */
#include "Client/Player/Bike/FadeController.h"

#include "Client/City/CitySpacialMap.h"

namespace Game
{
bool FadeController::NeedHideView(Vector3 playerPosition, Vector3 targetPosition, const CitySpacialMap* spacialMap,
                                  int hideCellsDistance)
{
    if (!spacialMap)
        return true;
    const Vector2Int player = spacialMap->ToGridIndex(playerPosition);
    const Vector2Int target = spacialMap->ToGridIndex(targetPosition);
    return std::abs(player.X - target.X) > hideCellsDistance || std::abs(player.Y - target.Y) > hideCellsDistance;
}
}

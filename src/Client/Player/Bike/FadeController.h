#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

namespace Game
{
class CitySpacialMap;

namespace FadeController
{
/// Whether the two lie more than that many cells apart along x or along z. Without a map they always do.
bool NeedHideView(Vector3 playerPosition, Vector3 targetPosition, const CitySpacialMap* spacialMap,
                  int hideCellsDistance);
}
}

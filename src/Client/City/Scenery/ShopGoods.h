#pragma once

#include "Client/City/Scenery/Wing.h"
#include "Engine/Base/Rect.h"

namespace Game
{
/// Paints what a shop sells in one of its windows, which is seen from -z. `count` tells neighbouring windows apart.
void AddGoods(GoodsKind goods, Rect window, float z, int count, MeshBuilder& mesh);
}

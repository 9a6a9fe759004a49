#pragma once

#include "Client/City/Scenery/Wing.h"
#include "Engine/Base/Rect.h"

namespace Game
{
/// The four walls of a wing, with all that hangs on them.
void AddWalls(const Wing& wing, Nearness nearness, MeshBuilder& mesh);

/// A piece of wall at `z` that is seen from -z, divided into bays and storeys with a window each.
void AddWindowedWall(MeshBuilder& mesh, Rect area, float z, Color finish, WindowKind windows, int bays, int storeys);
}

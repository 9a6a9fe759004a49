#pragma once

#include "Client/City/Scenery/Wing.h"

namespace Game
{
/// All of a wing that is above its eaves.
void AddRoof(const Wing& wing, Nearness nearness, MeshBuilder& mesh);
}

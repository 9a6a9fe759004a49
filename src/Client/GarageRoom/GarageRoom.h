#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Game
{
/// The root of the garage scene, which is loaded beside every world. The room has no furniture and no way in yet.
class GarageRoom final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(GarageRoom, Unit)
};
}

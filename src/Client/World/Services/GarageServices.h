#pragma once

#include "Client/Garages/GaragesSystem.h"

namespace Game
{
/// The garages, and what is bought in them.
struct GarageServices
{
    Game::GaragesSystem GaragesSystem;
};
}

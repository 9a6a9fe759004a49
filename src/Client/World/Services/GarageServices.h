#pragma once

#include "Client/Garages/GaragesSystem.h"
#include "Client/Rewards/PreviewController.h"
#include "Client/Rewards/RewardsController.h"
#include "Runtime/Made.h"

namespace Game
{
/// The garages, and what is bought in them.
struct GarageServices
{
    Game::GaragesSystem GaragesSystem;

    PreviewController Previews;
    Game::RewardModelFactory RewardModelFactory;
    Made<Game::RewardsController> RewardsController;
};
}

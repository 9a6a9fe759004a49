#pragma once

#include "Client/Garages/GaragesSystem.h"
#include "Client/Rewards/PreviewController.h"
#include "Client/Rewards/RewardsController.h"

namespace Game
{
/// The garages, and what is bought in them.
struct GarageServices
{
    Game::GaragesSystem GaragesSystem;

    PreviewController Previews;
    Game::RewardModelFactory RewardModelFactory;
    std::optional<Game::RewardsController> RewardsController;
};
}

/*
 * Holds a reward as a plain value: one small struct per kind, joined in a variant, so that a mixed
 * list can be copied without a class tree. Views and controllers pick the kind apart with
 * `std::get_if`, and the factory builds the variant from loose codes and ids.
 */
#pragma once

#include "Client/Looks/CustomizationSlotType.h"
#include "Engine/Base/Ref.h"
#include "Runtime/Game.h"

#include <string>
#include <variant>

namespace Game
{
// Codes and ids are those of the game data.

struct MoneyRewardModel
{
    std::string MoneyCode;
    int MoneyAmount = 0;
    /// The green look instead of the blue.
    bool IsGreenState = false;
};

struct BikeStuntRewardModel
{
    std::string StuntCode;
};

struct BikeColorRewardModel
{
    int BikeId = 0;
    int ColorId = 0;
};

/// The bike itself.
struct BikeRewardModel
{
    int BikeId = 0;
};

struct BikeFlagRewardModel
{
    int FlagId = 0;
};

struct BikeNitroRewardModel
{
    int NitroId = 0;
    CustomizationSlotType NitroSlotType = CustomizationSlotType::NitroFireColor;
};

/// Something that can be won, for the `RewardsController` to show.
using RewardModelBase = std::variant<MoneyRewardModel, BikeStuntRewardModel, BikeColorRewardModel, BikeFlagRewardModel,
                                     BikeNitroRewardModel, BikeRewardModel>;

class RewardModelFactory final : public Object
{
public:
    // The code is taken by value and moved on, so a caller that passes a temporary pays for no
    // copy.
    RewardModelBase CreateRewardFromStunt(std::string stuntCode) const
    {
        return BikeStuntRewardModel{std::move(stuntCode)};
    }
    // Both ids are ints, so swapped arguments would still compile; the bike comes first, as in the
    // struct.
    RewardModelBase CreateRewardFromColor(int bikeId, int colorId) const
    {
        return BikeColorRewardModel{bikeId, colorId};
    }
    RewardModelBase CreateRewardFromFlag(int flagId) const { return BikeFlagRewardModel{flagId}; }
    RewardModelBase CreateRewardFromNitro(int nitroId, CustomizationSlotType nitroSlotType) const
    {
        return BikeNitroRewardModel{nitroId, nitroSlotType};
    }
    RewardModelBase CreateRewardFromMoney(std::string moneyCode, int moneyAmount, bool isGreenState = false) const
    {
        return MoneyRewardModel{std::move(moneyCode), moneyAmount, isGreenState};
    }
};
}

#pragma once

#include "Client/UI/Garage/BikeSlotModel.h"

namespace Game
{
/// One characteristic of a bike, and what it would be instead.
struct BikeSpecLine
{
    std::string SkillCode;
    float Current = 0;
    float Updated = 0;

    bool operator==(const BikeSpecLine&) const = default;
};

/// The figures that the garage's windows show. Speeds are those of the speedometer.
namespace BikeSpecLines
{
/// Six lines: the equipped bike against another, each with the player's upgrades.
std::vector<BikeSpecLine> OfChange(const User& user, const Content& content, int otherBikeId);
/// The slot's bike now and with the slot's next level: six lines, or three for the nitro.
std::vector<BikeSpecLine> OfUpgrade(const User& user, const Content& content, const BikeSlotModel& slot);
}
}

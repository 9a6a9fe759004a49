#pragma once

#include "Client/UI/Garage/BikeSlotModel.h"

namespace Game
{
namespace WebContent
{
struct Skills;
}

/// One characteristic of a bike, and what it would be instead.
struct BikeSpecLine
{
    std::string SkillCode;
    float Current = 0;
    float Updated = 0;

    /// Null if the game data lacks it.
    const WebContent::Skills* Skill(const Content& content) const;
    bool operator==(const BikeSpecLine&) const = default;
};

/// The figures that the garage's windows show. Speeds are those of the speedometer.
namespace BikeSpecLines
{
/// Six lines: the equipped bike against another, each with the player's upgrades, and held within the bars.
std::vector<BikeSpecLine> OfChange(const User& user, const Content& content, int otherBikeId);
/// The slot's bike now and with the slot's next level: six lines, or three for the nitro. They may exceed the
/// bars, so that what is paid for always shows.
std::vector<BikeSpecLine> OfUpgrade(const User& user, const Content& content, const BikeSlotModel& slot);
}
}

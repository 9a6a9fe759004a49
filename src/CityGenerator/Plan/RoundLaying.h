#pragma once

#include "CityGenerator/Plan/RoadLaying.h"

namespace Game
{
class CitySpots;
}

namespace Game::CityGenerator
{
/// A `RacePlan` with its places, as the realm reads it.
struct LaidRace
{
    RECORD(LaidRace)

    std::string Zone;
    Points Line;
    Points Grid;
    Points Gates;
    /// Its index in `Gates`.
    int Finish = 0;
};

// Rounds are closed lines on the road's surface, along the lanes next to the middle. One that leaves the roads or goes
// against a one-way road is added to `faults`.

std::vector<Points> LayRounds(const CityPlan& plan, std::span<const LaidRoad> roads, std::vector<PlanFault>& faults);
/// Lays the races without their places, which `PlaceRace` adds once the spots are on the ground.
std::vector<LaidRace> LayRaces(const CityPlan& plan, std::span<const LaidRoad> roads, std::vector<PlanFault>& faults);
void PlaceRace(const RacePlan& plan, const CitySpots& spots, LaidRace& race);
}

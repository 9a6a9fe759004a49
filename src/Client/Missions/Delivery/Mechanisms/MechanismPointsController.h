#pragma once

#include "Client/Missions/Delivery/Mechanisms/MechanismPointView.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismRoute.h"

#include <span>

namespace Game
{
/// Which of a city's points a side task is played on: those in a band on both sides of its route's line, except behind
/// the walls of the ride.
struct MechanismPointsBand
{
    MechanismRoute Route;
    // Metres from the line.
    int MinPointDistance = 0;
    int MaxPointDistance = 0;
    /// The band grows outwards, within limits, until it holds so many.
    int MinPointsCount = 0;
};
}

namespace Game::MechanismPointsController
{
/// Measured on the ground, and to the whole line, also beyond its two points.
float GetDistanceToLine(Vector3 start, Vector3 end, Vector3 target);
/// Gives indexes of `positions`.
std::vector<size_t> SelectPoints(std::span<const Vector3> positions, const MechanismPointsBand& band);

/// Shows the selected points until `owner` ends, and delivers whenever the player takes one.
Observable<> ShowPoints(std::span<const Ref<MechanismPointView>> points, MechanismPointType type,
                        const MechanismPointsBand& band, DisposableGroup& owner);
}

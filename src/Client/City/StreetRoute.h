#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <span>
#include <string>
#include <vector>

namespace Game
{
class CitySpots;

/// A way on the ground along streets that follow one another, so many metres to the right of their centre lines, with a
/// bend from each into the next. Each is taken in the direction that continues the way. Throws `std::invalid_argument`
/// for a street that the city lacks.
std::vector<Vector3> AlongStreets(const CitySpots& city, std::span<const std::string> streets, float right);
}

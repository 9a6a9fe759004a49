#pragma once

#include "CityGenerator/Checking/CityCheck.h"

namespace Game::CityGenerator
{
/// Checks that no edge in the land throws up who misses a bend of a closed course and rides straight on.
std::vector<Finding> CheckEdges(PointSpan course);
}

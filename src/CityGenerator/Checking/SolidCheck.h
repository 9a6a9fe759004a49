#pragma once

#include "CityGenerator/Checking/CityCheck.h"

namespace Game::CityGenerator
{
/// Checks a city whose sectors are all there: no two things stand in each other, and none hovers.
std::vector<Finding> CheckSolids(const SceneObject& root);
}

#pragma once

#include "CityGenerator/Checking/CityCheck.h"

namespace Game::CityGenerator
{
/// Checks a city whose sectors are all there for what is only seen: the land has no cliffs, and nothing that stands on
/// the ground leaves it where its coarser forms take over.
std::vector<Finding> CheckLooks(const SceneObject& root);
}

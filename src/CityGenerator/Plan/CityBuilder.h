#pragma once

#include "CityGenerator/Plan/CityPlan.h"
#include "Engine/Scene/AssetWriter.h"

namespace Game::CityGenerator
{
/// Hears of each stage as it begins: which of how many it is, and its name.
using StageReport = std::function<void(std::string_view stage)>;

/// Makes the city of a plan in the default scene, and leaves nothing there. Gives its files, of which
/// "worlds/<world>/City" is the template of the whole. The same plan gives the same bytes.
///
/// Throws `PlanError` with every fault of a bad plan, and `std::runtime_error` if an error was logged on the way.
AssetWriter BuildCity(const CityPlan& plan, const std::string& world, const StageReport& report = nullptr);
}

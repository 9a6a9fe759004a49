#pragma once

#include "CityGenerator/Geometry/Primitives.h"
#include "Engine/Base/Ref.h"
#include "Engine/Scene/Layers.h"

namespace Engine
{
class SceneObject;
}

namespace Game::CityGenerator
{
/// The name of the child that a floating building gets.
constexpr const char* FoundationName = "FoundationMesh";

/// Twice the farthest that a point is above the ground; none if no point is more than `threshold` above it.
std::optional<float> BuildingIsFloating(PointSpan poly, float threshold, LayerMask ground);

/// Hangs a block under a building that floats, or renews the one it has. That of a template building is as large as
/// its first visual; that of any other fills the lot.
void CheckFoundation(Ref<SceneObject> building, PointSpan buildingLot, float threshold, bool templateBuilding);
}

#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Scene/Layers.h"
#include "Runtime/Game.h"

namespace Game::CityGenerator
{
/// Metres above a point from which a ray is sure to start in the open.
constexpr float SkyHeight = 1000;
/// Metres above a point from which a ray finds the surface that the point belongs to, and not a bridge over it.
constexpr float HeadHeight = 3;
/// Metres by which things are set into the ground, or over it, so that the two never lie in one plane.
constexpr float GroundClearance = 0.1f;

/// The terrain and the helper planes that stand in for it.
LayerMask GroundLayers();
LayerMask RoadLayers();

/// The height of the first surface straight below a point.
std::optional<float> HeightBelow(Vector3 from, LayerMask layers);
}

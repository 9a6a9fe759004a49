#pragma once

#include "CityGenerator/Geometry/Primitives.h"

/// Cross-sections for `ExtrudeRail`, in metres.
namespace Game::CityGenerator::ZeltUtils
{
// The size of a guard rail's post.
constexpr float BeamHeight = 0.7342188f;
constexpr float BeamWidth = 0.2f;

/// Foot, web and a head with round corners.
Points GenerateTrainRailShape();
/// A sheet without thickness, traced there and back, that bulges to the left.
Points GenerateGuardRailShape();
/// An H that lies on the ground, for `ExtrudePrint`.
Points GenerateGuardPostShape();
/// 1 is the guard rail, 2 its post, and all else the train rail.
Points ReturnPresetShape(int shape);

Points GenerateCableShape(int numberOfPoints, float radius);
}

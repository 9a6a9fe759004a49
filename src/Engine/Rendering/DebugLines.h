#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/Vector3.h"

/// Thin lines in the world for finding faults. Each is shown for that many seconds of game time, and at least in the
/// picture of the frame that asks for it.
namespace Engine::DebugLines
{
void Line(Vector3 from, Vector3 to, Color color = Color::White, float seconds = 0);
/// Drawn as three circles.
void Sphere(Vector3 center, float radius, Color color = Color::White, float seconds = 0);
}

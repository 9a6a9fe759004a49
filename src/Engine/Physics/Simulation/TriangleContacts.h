#pragma once

#include "Engine/Physics/Simulation/Bullet.h"

namespace Engine::Simulation
{
/// Whether a point is over or under a triangle; `tolerance` widens it, in metres. `normal` is the cross product of the
/// triangle's first two edges, of any length.
bool IsOverTriangle(const btVector3& point, const btVector3* corners, const btVector3& normal, float tolerance);

/// Gives a box, hull or capsule all its contacts with the face of a triangle at once, exactly, however large the
/// triangle. The library's general search, still used at edges, finds one point in a step, so a flat impact would spin
/// the body.
void InstallFaceContacts(btCollisionDispatcher& dispatcher);

/// A contact with the edge of a triangle has a slanted normal, which would trip whatever slides over a flat mesh.
void SmoothSeam(btManifoldPoint& point, const btCollisionObjectWrapper& convex,
                const btCollisionObjectWrapper& triangle);
}

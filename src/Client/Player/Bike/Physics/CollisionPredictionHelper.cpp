/*
 * Casts one ray from the body along its velocity to tell whether something solid lies on its way.
 */
#include "Client/Player/Bike/Physics/CollisionPredictionHelper.h"

#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"

namespace Game::CollisionPredictionHelper
{
bool WillCollide(const RigidBody& body, float timeToCollision, float timeScale)
{
    static const LayerMask solid = LayerMask::FromStored({"Default", "Terrain", "Road", "Building", "Ramp"});
    if (timeScale <= 0)
        return false;
    // At a scale of 0.25, 5 m/s counts as 20 m/s, so half a second looks 10 m ahead.
    const Vector3 velocity = body.Velocity() / timeScale;
    return Physics::CastRay({body.Position(), velocity.Normalized()}, velocity.Length() * timeToCollision,
                            {.Layers = solid, .Ignored = &body})
        .has_value();
}
}

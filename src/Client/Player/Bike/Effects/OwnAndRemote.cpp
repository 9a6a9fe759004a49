/*
 * Tells effects whether a bike is moved by the physics here, what ground lies near a point, and
 * how its sounds rank.
 */
#include "Client/Player/Bike/Effects/OwnAndRemote.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Physics/RigidBody.h"

namespace Game
{
namespace
{
/// Metres.
constexpr float GroundReach = 0.4f;
/// More than any template gives a sound.
constexpr int RemotePriorityHandicap = 100;
}

bool IsOwnBike(const BikePhysics& bike)
{
    return !bike.Rigidbody().IsKinematic();
}

std::optional<CastHit> FindGroundUnder(const BikePhysics& bike, Vector3 point)
{
    const RigidBody& body = bike.Rigidbody();
    const CastFilter ground{.Layers = Physics::LayersMetBy(body.GetSceneObject().Layer()), .Ignored = &body};
    // The ray starts 0.4 m above the point and runs 0.8 m, so it also finds ground that the point
    // has sunk into.
    return Physics::CastRay({point + Vector3::Up * GroundReach, Vector3::Down}, 2 * GroundReach, ground);
}

AudioSettings RankedFor(const BikePhysics& bike, AudioSettings settings)
{
    if (!IsOwnBike(bike))
        settings.Priority -= RemotePriorityHandicap;
    return settings;
}
}

#pragma once

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Physics/RigidBody.h"

namespace Testing
{
/// As if it had got up to that speed, in m/s, on the way that it faces.
inline void SetSpeed(Game::BikePhysics& bike, float speed)
{
    constexpr float KilometersPerHour = 3.6f;
    bike.Rigidbody().SetVelocity(bike.Rigidbody().Rotation() * Engine::Vector3::Forward * speed);
    bike.Transmission().CatchUpWithRearWheel(bike.RearWheel().LinearSpeedToRpm(speed * KilometersPerHour));
}
}

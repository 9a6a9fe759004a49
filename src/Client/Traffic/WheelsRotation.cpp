/*
 * Turns speed into wheel spin: in each frame the body's speed times the frame's length gives the
 * metres rolled, which become an angle for every listed wheel.
 */
#include "Client/Traffic/WheelsRotation.h"

#include "Engine/Base/Time.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(WheelsRotation, Component, FIELD(_radiusWheel), FIELD(_wheels));

void RollWheels(std::span<const Ref<Transform>> wheels, float radius, float metres)
{
    if (metres <= 0)
        return;
    // Distance over radius is an angle in radians: 0.42 metres on a wheel of radius 0.42 is 1
    // radian, about 57.3 degrees.
    const Quaternion turn = Quaternion::FromAngleAxis(Math::Degrees(metres / radius), Vector3::Right);
    for (const Ref<Transform>& wheel : wheels)
        wheel->SetLocalRotation((wheel->LocalRotation() * turn).Normalized());
}

void WheelsRotation::OnCreated()
{
    _rigidbody = GetSceneObject().Find<RigidBody>();
}

void WheelsRotation::OnFrame()
{
    if (_rigidbody)
        RollWheels(_wheels, _radiusWheel, _rigidbody->Velocity().Length() * Time::Delta());
}
}

/*
 * Registers a wheel with the physics world while it is enabled, and works out the place of its hub
 * from the settings and the last known extension.
 */
#include "Engine/Physics/WheelCollider.h"

#include "Engine/Physics/Simulation/PhysicsWorld.h"
#include "Engine/Scene/SceneObject.h"

namespace Engine
{
using namespace Simulation;

DESCRIBE(WheelCollider::Settings, FIELD(Radius), FIELD(Center), FIELD(SuspensionDistance), FIELD(RestExtension),
         FIELD(Spring), FIELD(Damper));
DESCRIBE_TYPE(WheelCollider, Component, FIELD(_settings));

void WheelCollider::SetSubSteps(float speedThreshold, int below, int above)
{
    _subStepSpeed = speedThreshold;
    _slowSubSteps = below;
    _fastSubSteps = above;
}

RigidBody* WheelCollider::Body() const
{
    return GetSceneObject().FindAbove<RigidBody>();
}

float WheelCollider::Extension() const
{
    // Until the ground was looked for, the hub is at rest: 0.3 * 0.5 puts it 0.15 m down.
    return _extension.value_or(_settings.SuspensionDistance * _settings.RestExtension);
}

Vector3 WheelCollider::WorldPosition() const
{
    // The extension is subtracted in the world, so the object's scale affects only the centre.
    return GetTransform().PointToWorld(_settings.Center) - GetTransform().Up() * Extension();
}

void WheelCollider::OnEnabled()
{
    PhysicsWorld::Get().Add(*this);
}

void WheelCollider::OnDisabled()
{
    PhysicsWorld::Get().Remove(*this);
}

void WheelCollider::OnParentChanged()
{
    // Another parent can mean another body above.
    if (IsRunning())
        PhysicsWorld::Get().NoteWheelsChanged();
}
}

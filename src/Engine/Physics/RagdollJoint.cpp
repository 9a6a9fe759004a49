/*
 * Joins the object's body to a parent body while the component is enabled. The link is made at the
 * first enabling and then kept, so switching off and on again removes and adds the same link with
 * the same two bodies.
 */
#include "Engine/Physics/RagdollJoint.h"

#include "Engine/Physics/Simulation/JointLink.h"
#include "Engine/Physics/Simulation/PhysicsWorld.h"
#include "Engine/Scene/SceneObject.h"

namespace Engine
{
using namespace Simulation;

DESCRIBE(RagdollJoint::Settings, FIELD(Parent), FIELD(Anchor), FIELD(Axis), FIELD(MinBend), FIELD(MaxBend),
         FIELD(Swing), FIELD(Friction));
DESCRIBE_TYPE(RagdollJoint, Component, FIELD(_settings));

RagdollJoint::RagdollJoint() = default;
RagdollJoint::RagdollJoint(const Settings& settings) : _settings(settings) {}
RagdollJoint::~RagdollJoint() = default;

void RagdollJoint::OnEnabled()
{
    if (!_link)
    {
        const SceneObject& object = GetSceneObject();
        RigidBody* limb = object.Find<RigidBody>();
        RigidBody* parent = _settings.Parent.Get();
        // The search starts one object up, so that it does not find the limb itself.
        if (!parent && object.Parent())
            parent = object.Parent()->FindAbove<RigidBody>();
        // Throwing here leaves `_link` empty, so the next enabling looks for the bodies again, and
        // `OnDisabled` has nothing to remove.
        if (!limb || !parent || limb == parent)
            throw std::logic_error("Expected a body of its own and one to hang from for the joint of " + object.Path());
        _link = std::make_unique<JointLink>(*limb, *parent, _settings);
    }
    PhysicsWorld::Get().Add(*_link);
}

void RagdollJoint::OnDisabled()
{
    if (_link)
        PhysicsWorld::Get().Remove(*_link);
}
}

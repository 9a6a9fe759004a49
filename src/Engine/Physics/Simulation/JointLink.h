#pragma once

#include "Engine/Physics/RagdollJoint.h"
#include "Engine/Physics/Simulation/Pose.h"

namespace Engine::Simulation
{
class BodyState;

/// A ragdoll joint as the world has it. The constraint exists while both bodies are in the world and one is dynamic.
class JointLink
{
public:
    /// Takes the present pose of the two as the joint's rest pose.
    JointLink(RigidBody& limb, RigidBody& parent, const RagdollJoint::Settings& settings);

    bool Holds(const BodyState& body) const;
    void Connect(btDynamicsWorld& world);
    void Disconnect(btDynamicsWorld& world);

private:
    /// One side: the pivot, with x along the axis of the bend, from the object's origin.
    struct End
    {
        Ref<RigidBody> Body;
        Pose Frame;
    };

    End _limb;
    End _parent;
    RagdollJoint::Settings _settings;
    std::unique_ptr<btGeneric6DofSpring2Constraint> _constraint;
};
}

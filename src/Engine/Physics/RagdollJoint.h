#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Scene/Component.h"

namespace Engine::Simulation
{
class JointLink;
}

namespace Engine
{
class RigidBody;

/// Hangs the body on its object from another body, like a limb. The two do not collide with each other.
/// Angles are in degrees, and count from the pose the two had when the joint first ran.
class RagdollJoint final : public Component
{
    OBJECT_TYPE(RagdollJoint)

    struct Settings
    {
        RECORD(Settings)

        /// None for the nearest body above.
        Ref<RigidBody> Parent;
        /// The pivot, in the object's own space.
        Vector3 Anchor;
        /// The axis of the main bend, in the object's own space.
        Vector3 Axis = Vector3::Right;
        float MinBend = -45;
        float MaxBend = 45;
        /// How far it turns either way about the other two axes, below 90; 0 makes a hinge.
        float Swing = 20;
        /// The torque it takes to move the joint, in newton metres; it lets a fallen body come to rest.
        float Friction = 2;
    };

    RagdollJoint();
    explicit RagdollJoint(const Settings& settings);
    ~RagdollJoint() override;

private:
    void OnEnabled() override;
    void OnDisabled() override;

    Settings _settings;
    std::unique_ptr<Simulation::JointLink> _link;
};
}

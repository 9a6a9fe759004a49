#pragma once

#include "Engine/Scene/Transform.h"
#include "Runtime/Game.h"

#include <span>

namespace Engine
{
class RigidBody;
}

namespace Game
{
/// Turns each wheel about its own x axis by as much as it has rolled.
void RollWheels(std::span<const Ref<Transform>> wheels, float radius, float metres);

/// Rolls wheels by the speed of the body on its object, for a vehicle that wears no `CarSkin`.
class WheelsRotation final : public Component
{
    OBJECT_TYPE(WheelsRotation)

private:
    void OnCreated() override;
    void OnFrame() override;

    /// Metres.
    float _radiusWheel = 0.42f;
    std::vector<Ref<Transform>> _wheels;

    Ref<RigidBody> _rigidbody;
};
}

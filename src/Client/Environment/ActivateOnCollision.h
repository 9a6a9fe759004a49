#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Engine
{
class AudioClip;
class RigidBody;
}

namespace Game
{
/// A thing in the street that stands until it is first hit, then falls, and is gone a little later.
class ActivateOnCollision final : public Component
{
    OBJECT_TYPE(ActivateOnCollision)

private:
    void OnCreated() override;
    void OnEnabled() override;
    void Fall();

    /// If none, that of its object, which is added if it has none.
    Ref<RigidBody> _body;
    /// One of them is heard at the hit.
    std::vector<Ref<AudioClip>> _hitClips;
    /// What goes at the end; its own object if none.
    Ref<SceneObject> _holder;

    DisposableGroup _waits;
};
}

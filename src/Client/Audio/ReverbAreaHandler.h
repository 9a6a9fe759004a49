#pragma once

#include "Client/ClientComponent.h"

namespace Engine
{
class Collider;
}

namespace Game
{
/// Keeps an object with a `ReverbZone` switched on while anything is inside a trigger.
class ReverbAreaHandler final : public ClientComponent
{
    OBJECT_TYPE(ReverbAreaHandler)

protected:
    void OnEnabled() override;

private:
    void Note(Ref<Collider> collider, bool isInside);

    Ref<SceneObject> _reverbArea;
    Ref<Collider> _trigger;

    std::vector<Ref<Collider>> _inside;
};
}

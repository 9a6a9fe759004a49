#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Label;
}

namespace Game
{
class BikePhysics;

/// The readings of the local bike's physics, for those who tune it. Its object is switched off until they ask.
class BikeMonitor final : public InitializableComponent<Ref<BikePhysics>>
{
    GAME_COMPONENT(BikeMonitor, Ref<BikePhysics>)

private:
    void OnLateFrame() override;

    Ref<Label> _readings;
};
}

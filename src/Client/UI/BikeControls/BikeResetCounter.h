#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Label;
}

namespace Game
{
class TweenAnimation;

/// Counts the whole seconds until the bike is put back at the roadside.
class BikeResetCounter final : public InitializableComponent<>
{
    GAME_COMPONENT(BikeResetCounter, Unit)

    /// From 3 it shows 3, 2, 1 and goes blank after three seconds. It replaces a running count.
    void StartCounter(float counter);
    void StopCounter();

private:
    void Init() override;

    Ref<TweenAnimation> _tweenAnimation;
    Ref<Label> _counterText;

    DisposableSlot _nextTick;
};
}

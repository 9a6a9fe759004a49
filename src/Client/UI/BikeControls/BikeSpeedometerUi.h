#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class BikePhysics;
class TweenAnimation;

struct BikeSpeedometerUiParams
{
    Ref<BikePhysics> Bike;
    /// Silent where there is no nitro.
    Observable<bool> IsNitroActive;
};

/// Speed, gear, a ring of the engine's rpm, and a glow while nitro burns.
class BikeSpeedometerUi final : public InitializableComponent<BikeSpeedometerUiParams>
{
    GAME_COMPONENT(BikeSpeedometerUi, BikeSpeedometerUiParams)

private:
    void Init() override;
    void OnLateFrame() override;

    Ref<Label> _speed;
    Ref<Label> _gear;
    Ref<Image> _rpmRing;
    /// The ring's fill at the maximum rpm.
    float _fullFill = 0.75f;
    Ref<TweenAnimation> _activeNitro;
    Ref<TweenAnimation> _deactiveNitro;
};
}

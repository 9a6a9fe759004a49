#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class IPlayer;

struct BikeSpeedometerParams
{
    Ref<IPlayer> LocalPlayer;
};

/// Speed, gear and a ring of the engine's rpm.
class BikeSpeedometer final : public InitializableComponent<BikeSpeedometerParams>
{
    GAME_COMPONENT(BikeSpeedometer, BikeSpeedometerParams)

private:
    void OnLateFrame() override;

    Ref<Label> _speed;
    Ref<Label> _gear;
    Ref<Image> _rpmRing;
    /// The ring's fill at the maximum rpm.
    float _fullFill = 0.75f;
};
}

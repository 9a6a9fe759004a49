/*
 * Holds one wind loop that is tuned by speed every frame and cleared when the component is
 * disabled.
 */
#pragma once

#include "Client/Audio/AudioSlot.h"
#include "Client/Player/Bike/Effects/BikeFx.h"

namespace Game
{
/// The wind in the rider's ears.
class BikeWindSound final : public BikeFx
{
    GAME_COMPONENT(BikeWindSound, BikeFxParams)

protected:
    // Nothing has to restart it on enabling, as `OnFrame` does.
    void OnDisabled() override { _loop.Clear(); }

private:
    void OnFrame() override;

    Ref<AudioClip> _clip;
    AudioSettings _settings = AudioSettings::Default2D();
    /// Over km/h.
    Curve _volumeBySpeed;
    Curve _pitchBySpeed;

    AudioSlot _loop;
};
}

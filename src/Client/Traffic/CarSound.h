#pragma once

#include "Client/Audio/AudioSlot.h"
#include "Client/ClientComponent.h"

namespace Game
{
/// A car's engine and tyres, heard as it passes. It takes one of the few sources of traffic only while the listener is
/// near, so that a street full of cars costs little.
class CarSound final : public ClientComponent
{
    OBJECT_TYPE(CarSound)

protected:
    void OnDisabled() override;

private:
    void OnFrame() override;

    Ref<AudioClip> _clip;
    AudioSettings _settings;
    /// Over metres a second.
    Curve _volumeBySpeed;
    Curve _pitchBySpeed;

    Vector3 _prevPosition;
    /// Metres a second, eased.
    float _speed = 0;
    AudioSlot _loop;
};
}

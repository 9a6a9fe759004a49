/*
 * Keeps a wind loop playing and sets its volume and pitch from the bike's speed.
 */
#include "Client/Player/Bike/Sounds/BikeWindSound.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Audio/AudioClip.h"

namespace Game
{
DESCRIBE_TYPE(BikeWindSound, Component, FIELD(_clip), FIELD(_settings), FIELD(_volumeBySpeed), FIELD(_pitchBySpeed));

void BikeWindSound::OnFrame()
{
    // Checked every frame, so the loop starts again after `OnDisabled` has cleared it.
    if (!_loop.Find())
        _loop.Play(AudioTypes::Wind, _clip, _settings);
    const float speed = InputParams().BikePhysics->SpeedKilometersPerHour();
    _loop.Tune(_volumeBySpeed.Evaluate(speed), _pitchBySpeed.Evaluate(speed));
}
}

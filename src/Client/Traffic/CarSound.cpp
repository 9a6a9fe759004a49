/*
 * Plays a car's loop while the listener is in range, tuned by a speed taken from how far the car
 * has moved since the last frame. That speed is eased even out of range, so the loop starts with a
 * current value.
 */
#include "Client/Traffic/CarSound.h"

#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioListener.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/Transform.h"

#include <utility>

namespace Game
{
DESCRIBE_TYPE(CarSound, Component, FIELD(_clip), FIELD(_settings), FIELD(_volumeBySpeed), FIELD(_pitchBySpeed));

void CarSound::OnDisabled()
{
    _loop.Clear();
    ClientComponent::OnDisabled();
}

void CarSound::OnFrame()
{
    constexpr float EasedPerSecond = 3;
    /// No car drives so fast; it was put somewhere else.
    constexpr float Leap = 50;
    const Vector3 position = GetTransform().Position();
    // The floor avoids a division by zero when no time has passed.
    const float speed = Distance(position, std::exchange(_prevPosition, position)) / std::max(Time::Delta(), 1e-3f);
    // A frame of 0.02 seconds closes 6% of the gap; the cap at 1 keeps long frames from
    // overshooting.
    if (speed < Leap)
        _speed = Math::Lerp(_speed, speed, std::min(EasedPerSecond * Time::Delta(), 1.0f));

    const AudioListener* const ear = AudioListener::Current();
    if (!ear || Distance(ear->GetTransform().Position(), position) > _settings.Sound3DSettings.MaxDistance)
        return _loop.Clear();
    if (!_loop.Find())
        _loop.Play(AudioTypes::CarTrafficAmbience, _clip, _settings, {.Parent = &GetTransform()});
    _loop.Tune(_volumeBySpeed.Evaluate(_speed), _pitchBySpeed.Evaluate(_speed));
}
}

#pragma once

#include "Client/Audio/AudioSlot.h"
#include "Client/Player/Bike/Effects/Skidmarks.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class ParticleEmitter;
}

namespace Game
{
class BikePhysics;

struct WheelSkidParams
{
    /// For the own bike and for those of others; a bike whose marks are none only smokes.
    Ref<Skidmarks> LocalSkidmarks;
    Ref<Skidmarks> NetworkSkidmarks;
    Ref<BikePhysics> Physics;
};

/// While the bike drifts, its rear tyre leaves marks, smokes and squeals. Its object is where that tyre meets the road.
class WheelSkid final : public InitializableComponent<WheelSkidParams>
{
    GAME_COMPONENT(WheelSkid, WheelSkidParams)

protected:
    void OnDisabled() override { StopSkidding(); }

private:
    void OnLateFrame() override;
    void StopSkidding();

    /// May be none.
    Ref<ParticleEmitter> _smokeParticleSystem;
    Ref<AudioClip> _audioClip;
    AudioTypes _audioChannel = AudioTypes::CharacterSounds;
    AudioSettings _audioSettings;
    /// Metres.
    float _markWidth = 0.22f;

    int _lastSkid = Skidmarks::NoSection;
    AudioSlot _sound;
};
}

#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Base/RecordDesc.h"
#include "Runtime/Game.h"

namespace Game
{
/// What a sound is part of. Each type has its own sources and its own group of the mixer.
enum class AudioTypes
{
    Music,
    CharacterSounds,
    Ambience,
    UISound,
    TownMusic,
    GarageMusic,
    CollisionSound,
    EngineSound,
    Wind,
    Sea,
    Birds,
    Seagulls,
    CafeAmbience,
    Workers,
    IndustrialAmbience,
    CommonAmbience,
    SilenceAmbience,
    CarTrafficAmbience,
    GarageUI,
    TownUI,
};
DESCRIBE_ENUM(AudioTypes, Music, CharacterSounds, Ambience, UISound, TownMusic, GarageMusic, CollisionSound,
              EngineSound, Wind, Sea, Birds, Seagulls, CafeAmbience, Workers, IndustrialAmbience, CommonAmbience,
              SilenceAmbience, CarTrafficAmbience, GarageUI, TownUI)

struct Sound3DSettings
{
    RECORD(Sound3DSettings)

    /// 0 is flat, 1 comes from the sound's place.
    float SpatialBlend = 1;
    /// Metres.
    float MaxDistance = 500;
    /// The volume over the distance, where 1 is the maximum distance.
    Curve VolumeRolloffCurve = Curve::Ease(0, 1, 1, 0);
};

/// How one sound is played. Values outside their range count as its nearest end.
struct AudioSettings
{
    RECORD(AudioSettings)

    static constexpr float HighestPitch = 3;

    static AudioSettings Default2D() { return {.Sound3DSettings = {.SpatialBlend = 0}}; }

    /// 0..1
    float Volume = 1;
    float Pitch = 1;
    /// When all sources of a type play, a higher one takes the source of a lower one.
    int Priority = 0;
    /// From -1 (left) to 1 (right).
    float StereoPan = 0;
    bool Mute = false;
    /// Real seconds.
    float FadeInSeconds = 0;
    float FadeOutSeconds = 0;
    bool Loop = false;
    Game::Sound3DSettings Sound3DSettings;
};
}

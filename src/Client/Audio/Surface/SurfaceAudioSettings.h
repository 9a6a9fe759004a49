#pragma once

#include "Engine/Scene/Asset.h"
#include "Engine/Scene/Component.h"
#include "Engine/Scene/Layers.h"
#include "Runtime/Game.h"

namespace Engine
{
class AudioClip;
}

namespace Game
{
/// How a surface sounds. Of several clips one is drawn.
class AudioMaterial final : public Asset
{
    OBJECT_TYPE(AudioMaterial)

    std::vector<Ref<AudioClip>> HitSounds;
    /// The sounds of tyres that roll on it.
    std::vector<Ref<AudioClip>> MovementLoopSounds;
};

/// Gives the colliders of its object their own sound, or with no material none at all.
class ColliderAudioMaterial final : public Component
{
    OBJECT_TYPE(ColliderAudioMaterial)

    Ref<Game::AudioMaterial> AudioMaterial;
};

struct SurfaceAudioPair
{
    RECORD(SurfaceAudioPair)

    std::string Tag;
    /// Layers whose objects sound so, if their tag is in no pair.
    LayerMask Layers;
    Ref<AudioMaterial> Audio;
};

/// The sounds of the surfaces that have none of their own.
class SurfaceAudioSettings final : public Asset
{
    OBJECT_TYPE(SurfaceAudioSettings)

    // Each gives none if no pair fits.
    Ref<AudioMaterial> TryGetAudioMaterial(std::string_view tag) const;
    Ref<AudioMaterial> TryGetAudioMaterialOfLayer(int layer) const;

    /// Throws `std::invalid_argument` if a tag stands twice.
    void OnLoaded();

private:
    std::vector<SurfaceAudioPair> _surfaceAudioPairs;
};

namespace SurfaceAudioProvider
{
/// Goes by the object's own component, else its tag, else its layer. `settings` and the result may be none.
Ref<AudioMaterial> TryFindAudioMaterial(const SceneObject& object, Ref<SurfaceAudioSettings> settings);
}
}

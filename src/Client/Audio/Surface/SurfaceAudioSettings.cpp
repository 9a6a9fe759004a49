/*
 * Chooses the audio material of a scene object, going from the most specific source to the most
 * general. The check at loading keeps the lookup by tag unambiguous, since that lookup takes the
 * first match.
 */
#include "Client/Audio/Surface/SurfaceAudioSettings.h"

#include "Engine/Audio/AudioClip.h"
#include "Engine/Base/Format.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(AudioMaterial, Asset, FIELD(HitSounds), FIELD(MovementLoopSounds));
DESCRIBE_TYPE(ColliderAudioMaterial, Component, FIELD(AudioMaterial));
DESCRIBE(SurfaceAudioPair, FIELD(Tag), FIELD(Layers), FIELD(Audio));
DESCRIBE_TYPE(SurfaceAudioSettings, Asset, FIELD(_surfaceAudioPairs));

void SurfaceAudioSettings::OnLoaded()
{
    // Pairs without a tag are exempt, so several can go by their layers alone.
    for (const SurfaceAudioPair& pair : _surfaceAudioPairs)
        if (!pair.Tag.empty() && std::ranges::count(_surfaceAudioPairs, pair.Tag, &SurfaceAudioPair::Tag) > 1)
            throw std::invalid_argument(Format("expected each tag once, found \"{0}\" again", pair.Tag));
}

Ref<AudioMaterial> SurfaceAudioSettings::TryGetAudioMaterial(std::string_view tag) const
{
    const auto found = std::ranges::find(_surfaceAudioPairs, tag, &SurfaceAudioPair::Tag);
    // Without the check for an empty tag, an untagged object would match the first pair that has
    // no tag.
    return tag.empty() || found == _surfaceAudioPairs.end() ? nullptr : found->Audio;
}

Ref<AudioMaterial> SurfaceAudioSettings::TryGetAudioMaterialOfLayer(int layer) const
{
    // Masks of several pairs may overlap; the earlier pair wins.
    for (const SurfaceAudioPair& pair : _surfaceAudioPairs)
        if (pair.Layers.Contains(layer))
            return pair.Audio;
    return nullptr;
}

Ref<AudioMaterial> SurfaceAudioProvider::TryFindAudioMaterial(const SceneObject& object,
                                                              Ref<SurfaceAudioSettings> settings)
{
    // Returned even if it is none, so that an empty component silences the object instead of
    // falling back to the settings.
    if (const auto* own = object.Find<ColliderAudioMaterial>())
        return own->AudioMaterial;
    if (!settings)
        return nullptr;
    const Ref<AudioMaterial> tagged = settings->TryGetAudioMaterial(object.Tag());
    return tagged ? tagged : settings->TryGetAudioMaterialOfLayer(object.Layer());
}
}

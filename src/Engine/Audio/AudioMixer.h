#pragma once

#include "Engine/Scene/Asset.h"

namespace Engine
{
/// Groups that sources play into, each with a volume that is addressed by the group's name.
class AudioMixer : public Asset
{
    OBJECT_TYPE(AudioMixer)

    /// At this volume and below a group is silent.
    static constexpr float SilentDecibels = -80;

    struct Group
    {
        RECORD(Group)

        std::string Name;
        float Decibels = 0;
        /// An earlier group whose volume applies as well; empty for none.
        std::string Parent;
    };

    AudioMixer() = default;
    explicit AudioMixer(std::vector<Group> groups);

    /// Decibels; none if there is no such group.
    std::optional<float> Volume(std::string_view group) const;
    /// False if there is no such group.
    bool SetVolume(std::string_view group, float decibels);
    /// The factor for what plays into the group, its parents included; 1 if there is no such group.
    float Gain(std::string_view group) const;

    void OnLoaded();

private:
    const Group* Find(std::string_view name) const;

    std::vector<Group> _groups;
};

/// Where a source plays into; without a mixer, straight to the output.
struct MixerInput
{
    RECORD(MixerInput)

    Ref<AudioMixer> Mixer;
    std::string Name;
};
}

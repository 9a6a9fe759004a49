/*
 * Looks up volume groups by name and turns their decibels into gain factors. `OnLoaded` enforces
 * an order of the groups on which the recursion in `Gain` relies.
 */
#include "Engine/Audio/AudioMixer.h"

#include "Engine/Base/Format.h"

#include <algorithm>
#include <cmath>

namespace Engine
{
DESCRIBE(AudioMixer::Group, FIELD(Name), FIELD(Decibels), FIELD(Parent));
DESCRIBE_TYPE(AudioMixer, Asset, FIELD(_groups));
DESCRIBE(MixerInput, FIELD(Mixer), FIELD(Name));

AudioMixer::AudioMixer(std::vector<Group> groups) : _groups(std::move(groups))
{
    OnLoaded();
}

void AudioMixer::OnLoaded()
{
    for (const Group& group : _groups)
    {
        if (group.Name.empty())
            throw std::invalid_argument("expected a name for every group, found one without");
        // A parent must stand earlier in the vector, which rules out cycles, so that `Gain` comes
        // to an end.
        if (const Group* parent = Find(group.Parent); !group.Parent.empty() && (!parent || parent >= &group))
            throw std::invalid_argument(
                Format("expected an earlier group as the parent of {0}, found \"{1}\"", group.Name, group.Parent));
    }
}

const AudioMixer::Group* AudioMixer::Find(std::string_view name) const
{
    const auto found = std::ranges::find(_groups, name, &Group::Name);
    return found == _groups.end() ? nullptr : &*found;
}

std::optional<float> AudioMixer::Volume(std::string_view group) const
{
    const Group* found = Find(group);
    return found ? std::optional(found->Decibels) : std::nullopt;
}

bool AudioMixer::SetVolume(std::string_view group, float decibels)
{
    auto* found = const_cast<Group*>(Find(group));
    if (found)
        found->Decibels = decibels;
    return found != nullptr;
}

float AudioMixer::Gain(std::string_view group) const
{
    const Group* found = Find(group);
    if (!found)
        return 1;
    // -20 dB is a factor of 0.1, so below a parent also at -20 dB the gain is 0.01. The chain ends
    // at an empty parent, which yields 1 because no group may have an empty name.
    return found->Decibels > SilentDecibels ? std::pow(10.0f, found->Decibels / 20) * Gain(found->Parent) : 0;
}
}

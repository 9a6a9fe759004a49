/*
 * Keeps the enabled listeners in the order of enabling, so that disabling the last gives way to
 * the one before.
 */
#include "Engine/Audio/AudioListener.h"

namespace Engine
{
DESCRIBE_TYPE(AudioListener, Component);

namespace
{
constinit std::vector<AudioListener*> running;
}

AudioListener* AudioListener::Current()
{
    return running.empty() ? nullptr : running.back();
}
void AudioListener::OnEnabled()
{
    running.push_back(this);
}
void AudioListener::OnDisabled()
{
    std::erase(running, this);
}
}

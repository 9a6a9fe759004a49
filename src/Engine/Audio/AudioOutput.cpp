/*
 * Opens the sound device, live or at a fixed rate for offline mixing, and passes on its mix, empty
 * without a device.
 */
#include "Engine/Audio/AudioOutput.h"

#include "Engine/Audio/SoundDevice.h"

namespace Engine::AudioOutput
{
bool OpenDevice()
{
    return SoundDevice::Open(std::nullopt);
}
bool OpenOffline()
{
    return SoundDevice::Open(OfflineSampleRate);
}

std::vector<float> TakeMix()
{
    SoundDevice* device = SoundDevice::Current();
    return device ? device->TakeMix() : std::vector<float>();
}
}

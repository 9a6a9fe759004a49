#pragma once

#include "Engine/Audio/AudioClip.h"

namespace Engine::SoundFiles
{
/// Throws `std::invalid_argument` unless the bytes are a whole, uncompressed WAV file.
SoundData ReadWav(std::string_view file);
/// Writes 16 bits a sample; what lies beyond -1..1 is cut off.
std::string WriteWav(const SoundData& data);
}

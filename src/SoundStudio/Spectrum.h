#pragma once

#include "Engine/Audio/AudioClip.h"

namespace Game::SoundStudio
{
/// How strong each frequency is in about a tenth of a second of a sound.
class Spectrum
{
public:
    /// The spectrum around that second, of all channels together.
    Spectrum(const Engine::SoundData& sound, float second);

    /// 0 for a sine of full height.
    float DecibelsAt(float frequency) const;
    /// The frequency of the strongest sine between the two.
    float StrongestBetween(float lowest, float highest) const;

private:
    std::vector<float> _decibels;
    float _hertzPerBin;
};

/// A PNG file. Time runs to the right, with a mark for each second. Above are the frequencies from 30 Hz to 16 kHz,
/// with marks at 100, 1,000 and 10,000, brighter where louder; below is the wave, red where it clips.
std::string DrawSpectrogram(const Engine::SoundData& sound);
}

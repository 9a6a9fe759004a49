#pragma once

#include "Engine/Audio/AudioClip.h"

namespace Game::SoundStudio
{
/// How loud a sound is to the ear, as ITU-R BS.1770 and EBU R 128 measure it. A sound of half the loudness is 10 LU
/// lower.
struct Loudness
{
    /// The loudness of the whole sound without its pauses, in LUFS.
    float Whole;
    /// The loudness of the loudest 0.4 seconds, in LUFS: what a hit or a click stands out by.
    float Loudest;
    /// The highest point of the wave between the samples too, in dBFS.
    float TruePeak;
};

/// The first of them alone, without the long search for the highest point.
float MeasureWhole(const Engine::SoundData& sound);
/// Silence counts as -70 LUFS.
Loudness MeasureLoudness(const Engine::SoundData& sound);
}

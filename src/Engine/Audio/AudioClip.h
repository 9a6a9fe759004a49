#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Scene/Asset.h"

#include <span>
#include <vector>

namespace Engine
{
struct SoundData
{
    /// -1..1; with two channels left and right alternate.
    std::vector<float> Samples;
    int Channels = 1;
    int SampleRate = 44100;
};

/// A sound as clips keep it, in 16 bits.
struct ClipData
{
    ClipData() = default;
    /// Throws `std::invalid_argument` unless there are one or two channels at a usable rate.
    explicit ClipData(const SoundData& sound);

    std::vector<int16_t> Samples;
    int Channels = 1;
    int SampleRate = 0;
};

/// A sound to play. The catalogue reads ".wav" and ".ogg" files as clips.
class AudioClip : public Asset
{
    RECORD(AudioClip)

    explicit AudioClip(ClipData data) : _data(std::move(data)) {}
    explicit AudioClip(const SoundData& sound) : _data(sound) {}

    std::span<const int16_t> Samples() const { return _data.Samples; }
    int Channels() const { return _data.Channels; }
    int SampleRate() const { return _data.SampleRate; }
    /// Seconds at pitch 1.
    float Length() const;

protected:
    AudioClip() = default;

    ClipData _data;
};

/// A clip that is computed from a few numbers. Without an envelope or a sweep it loops without a seam.
class ToneClip : public AudioClip
{
    OBJECT_TYPE(ToneClip)

    struct Params
    {
        float Seconds = 1;
        /// Hertz; moved just enough that whole periods fit into the clip.
        float Frequency = 440;
        /// The amplitudes of the fundamental and its overtones.
        std::vector<float> Harmonics = {0.5f};
        /// The amplitude of hiss, and the frequency above which it is damped.
        float Noise = 0;
        float NoiseCutoff = 4000;
        /// Factors over seconds, for the amplitude and for the frequency; 1 without keys.
        Curve Envelope;
        Curve Sweep;
    };

    ToneClip() = default;
    explicit ToneClip(Params params);

    void OnLoaded();

private:
    Params _params;
};
}

#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Base/OpenFile.h"
#include "Engine/Scene/Asset.h"

#include <vector>

namespace Engine
{
template <class T>
class Task;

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

    /// Some seconds of sound.
    static constexpr size_t PieceLength = 1 << 17;

    size_t SampleCount() const { return File ? FileSamples : Samples.size(); }
    /// From the sample `first` on, at most a piece of them. Those that the disk fails to give are silent.
    std::vector<int16_t> PieceFrom(size_t first) const;

    /// Empty if they stay in a file.
    std::vector<int16_t> Samples;
    int Channels = 1;
    int SampleRate = 0;

    /// Where a long clip has its samples.
    std::shared_ptr<const OpenFile> File;
    size_t FileStart = 0;   ///< The byte of the file at which they begin.
    size_t FileSamples = 0; ///< How many samples the file has.
};

/// A sound to play. The catalogue reads ".wav" and ".ogg" files as clips.
class AudioClip : public Asset
{
    RECORD(AudioClip)

    explicit AudioClip(ClipData data) : _data(std::move(data)) {}
    explicit AudioClip(const SoundData& sound) : _data(sound) {}

    size_t SampleCount() const { return _data.SampleCount(); }
    /// What is longer than a piece is heard piece by piece, and that of a ".wav" file stays on the disk until then.
    bool IsLong() const { return SampleCount() > ClipData::PieceLength; }
    std::vector<int16_t> PieceFrom(size_t first) const { return _data.PieceFrom(first); }
    /// The same, but a slow disk holds up nobody.
    Task<std::vector<int16_t>> ReadPieceFrom(size_t first) const;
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
        /// The amplitude of hiss.
        float Noise = 0;
        float NoiseCutoff = 4000; ///< Hertz, above which the hiss is damped.
        /// A factor for the amplitude, over seconds; 1 without keys.
        Curve Envelope;
        Curve Sweep; ///< The same for the frequency.
    };

    ToneClip() = default;
    explicit ToneClip(Params params);

    void OnLoaded();

private:
    Params _params;
};
}

/*
 * Converts sound to 16-bit clips, hands them out in pieces and computes tones from parameters.
 * `ClipData` checks and converts float samples, and its `PieceFrom` serves them from memory or
 * from the file. `ToneClip::OnLoaded` lays down the noise first, adds the harmonics, shapes both
 * by the envelope and stores the result through `ClipData`.
 */
#include "Engine/Audio/AudioClip.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Random.h"
#include "Engine/Tasks/Waits.h"

namespace Engine
{
DESCRIBE_DERIVED(AudioClip, Asset);
DESCRIBE_TYPE(ToneClip, AudioClip, FIELD_AS(_params.Seconds, "Seconds"), FIELD_AS(_params.Frequency, "Frequency"),
              FIELD_AS(_params.Harmonics, "Harmonics"), FIELD_AS(_params.Noise, "Noise"),
              FIELD_AS(_params.NoiseCutoff, "NoiseCutoff"), FIELD_AS(_params.Envelope, "Envelope"),
              FIELD_AS(_params.Sweep, "Sweep"));

namespace
{
constexpr int LowestRate = 1000;
constexpr int HighestRate = 192'000;
constexpr float LongestTone = 60;
constexpr double FullTurn = 2 * M_PI;

int16_t ToShort(float sample)
{
    // 1 scales to 32768, one more than 16 bits hold, so it is clamped to 32767; -1 fits exactly.
    constexpr float Range = 1 << 15;
    return static_cast<int16_t>(std::clamp(sample * Range, -Range, Range - 1));
}

float FactorAt(const Curve& curve, float seconds)
{
    return curve.IsEmpty() ? 1 : curve.Evaluate(seconds);
}

/// Filtered twice round the same draws, so that the filter's state at the end is also the one at the start.
void FillWithNoise(SoundData& data, float amplitude, float cutoff)
{
    // A one-pole low-pass: 4000 Hz at a rate of 44100 gives a smoothing of about 0.43. The floor
    // of 1 Hz keeps it above 0 for the division below. `makeUp`, here about 1.9, restores the
    // loudness that the filter takes.
    const float smoothing = 1 - std::exp(-2 * Math::Pi * std::max(cutoff, 1.0f) / data.SampleRate);
    const float makeUp = std::sqrt((2 - smoothing) / smoothing);
    float level = 0;
    for (int round = 0; round < 2; ++round)
    {
        Random random(data.Samples.size());
        for (float& sample : data.Samples)
        {
            level = Math::LerpUnclamped(level, random.Range(-1.0f, 1.0f), smoothing);
            sample = level * makeUp * amplitude;
        }
    }
}
}

ClipData::ClipData(const SoundData& sound) : Channels(sound.Channels), SampleRate(sound.SampleRate)
{
    if (Channels < 1 || Channels > 2 || SampleRate < LowestRate || SampleRate > HighestRate)
        throw std::invalid_argument(Format("expected 1 or 2 channels at {0} to {1} Hz, found {2} at {3} Hz", LowestRate,
                                           HighestRate, Channels, SampleRate));
    // Drops an incomplete last frame: 5 samples in two channels become 4.
    Samples.resize(sound.Samples.size() / Channels * Channels);
    std::transform(sound.Samples.begin(), sound.Samples.begin() + Samples.size(), Samples.begin(), ToShort);
}

std::vector<int16_t> ClipData::PieceFrom(size_t first) const
{
    // `first` must not exceed `SampleCount()`, as the subtraction is unsigned. The piece starts as
    // zeros, so whatever a read leaves unfilled is silence.
    std::vector<int16_t> piece(std::min(SampleCount() - first, PieceLength));
    if (File)
        File->Read(FileStart + first * sizeof(int16_t), std::as_writable_bytes(std::span(piece)));
    else
        std::copy_n(Samples.begin() + first, piece.size(), piece.begin());
    return piece;
}

Task<std::vector<int16_t>> AudioClip::ReadPieceFrom(size_t first) const
{
    if (!_data.File)
        return Task<std::vector<int16_t>>::FromResult(PieceFrom(first));
    // The copied data shares ownership of the file, so the task does not need the clip to stay
    // alive.
    return RunInBackground([data = _data, first] { return data.PieceFrom(first); });
}

float AudioClip::Length() const
{
    return static_cast<float>(SampleCount() / _data.Channels) / _data.SampleRate;
}

ToneClip::ToneClip(Params params) : _params(std::move(params))
{
    OnLoaded();
}

void ToneClip::OnLoaded()
{
    // Negating the whole range check refuses NaN as well.
    if (!(_params.Seconds > 0 && _params.Seconds <= LongestTone))
        throw std::invalid_argument(
            Format("expected a tone of up to {0} seconds, found {1}", LongestTone, _params.Seconds));

    SoundData data;
    const int count = std::max(1, Math::RoundToInt(_params.Seconds * data.SampleRate));
    data.Samples.assign(count, 0);
    if (_params.Noise != 0)
        FillWithNoise(data, _params.Noise, _params.NoiseCutoff);

    // Rounds to whole periods: 440.4 Hz over 0.5 seconds is 220.2 periods, played as 220. Less
    // than half a period rounds to 0, which silences the harmonics.
    const double step = FullTurn * Math::Round(_params.Frequency * _params.Seconds) / count;
    double phase = 0;
    for (int index = 0; index < count; ++index)
    {
        const float seconds = static_cast<float>(index) / data.SampleRate;
        double sample = data.Samples[index];
        for (size_t overtone = 0; overtone < _params.Harmonics.size(); ++overtone)
            sample += _params.Harmonics[overtone] * std::sin(phase * (overtone + 1));
        data.Samples[index] = Math::Clamp<float>(sample * FactorAt(_params.Envelope, seconds), -1, 1);
        // Summing the phase lets a sweep change the frequency without a jump in the wave.
        phase += step * FactorAt(_params.Sweep, seconds);
    }
    _data = ClipData(data);
}
}

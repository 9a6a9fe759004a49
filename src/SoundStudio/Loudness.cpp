/*
 * Measures how loud a sound is heard to be, and how high its wave rises. Each channel runs through
 * two filters that imitate hearing, and its squared samples are gathered into overlapping blocks
 * of 0.4 seconds. The loudness of the whole is an average over the blocks that pass two gates; the
 * loudest block is reported by itself. The peak search works on the unfiltered samples instead,
 * and estimates the wave at points between them.
 */
#include "SoundStudio/Loudness.h"

#include "Engine/Base/Math.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <utility>

namespace Game::SoundStudio
{
using namespace Engine;

namespace
{
constexpr float Silence = -70;
/// What is so much quieter than the rest is a pause.
constexpr float PauseBelowRest = 10;
constexpr float BlockSeconds = 0.4f;
constexpr int BlocksPerLength = 4;

/// A filter of the second order.
class Biquad
{
public:
    // Both arrays begin with the factor for the newest value, followed by those for one and two
    // steps back.
    Biquad(std::array<double, 3> ahead, std::array<double, 3> back) : _ahead(ahead), _back(back) {}

    double Step(double input)
    {
        // One pair of remembered states serves both halves of the filter. Dividing by the first
        // back factor in both lines lets callers pass factors that are not normalised.
        const double state = input - (_back[1] * _first + _back[2] * _second) / _back[0];
        const double output = (_ahead[0] * state + _ahead[1] * _first + _ahead[2] * _second) / _back[0];
        _second = std::exchange(_first, state);
        return output;
    }

private:
    std::array<double, 3> _ahead;
    std::array<double, 3> _back;
    double _first = 0;
    double _second = 0;
};

/// The head throws treble back to the ear. The constants are the standard's filters, for any sample rate.
Biquad HeadFilter(int rate)
{
    // The tangent makes up for the way a digital filter bends frequencies, so the corner stays
    // near 1682 Hz at any sample rate.
    const double k = std::tan(M_PI * 1681.974450955533 / rate);
    constexpr double Sharpness = 0.7071752369554196;
    const double high = std::pow(10, 3.999843853973347 / 20);
    const double middle = std::pow(high, 0.4996667741545416);
    return {{high + middle * k / Sharpness + k * k, 2 * (k * k - high), high - middle * k / Sharpness + k * k},
            {1 + k / Sharpness + k * k, 2 * (k * k - 1), 1 - k / Sharpness + k * k}};
}

/// Deep bass is hardly heard.
Biquad BassFilter(int rate)
{
    const double k = std::tan(M_PI * 38.13547087602444 / rate);
    constexpr double Sharpness = 0.5003270373238773;
    const double scale = 1 + k / Sharpness + k * k;
    // After the division in `Step` the ahead factors are 1, -2 and 1. Their sum is zero, so a
    // constant offset in the samples fades out of the measurement.
    return {{scale, -2 * scale, scale}, {scale, 2 * (k * k - 1), 1 - k / Sharpness + k * k}};
}

float LoudnessOf(double power)
{
    // The logarithm of zero is minus infinity, so zero power is caught first; very small powers
    // are raised to the same floor.
    return power > 0 ? std::max<float>(-0.691 + 10 * std::log10(power), Silence) : Silence;
}

/// The power of each block, all channels together; a sound that is shorter than a block counts as one.
std::vector<double> PowersOfBlocks(const SoundData& sound)
{
    const size_t frames = sound.Samples.size() / sound.Channels;
    const size_t step = std::lround(BlockSeconds * sound.SampleRate / BlocksPerLength);
    // At 48000 Hz a step is 4800 frames. A sound of one second has 10 steps and so 7 blocks. One
    // of 0.25 seconds still gets 4 steps, the missing ones silent, and so one block.
    std::vector<double> steps(std::max<size_t>(frames / step, BlocksPerLength));
    for (int channel = 0; channel < sound.Channels; ++channel)
    {
        // The filters remember earlier samples, so each channel needs a fresh pair.
        Biquad head = HeadFilter(sound.SampleRate);
        Biquad bass = BassFilter(sound.SampleRate);
        for (size_t frame = 0; frame < frames; ++frame)
        {
            const double heard = bass.Step(head.Step(sound.Samples[frame * sound.Channels + channel]));
            // Frames after the last full step are left out once there are four full steps.
            // Dividing by the length of a block here makes the plain sum of four steps a mean.
            if (frame / step < steps.size())
                steps[frame / step] += heard * heard / (step * BlocksPerLength);
        }
    }
    std::vector<double> blocks;
    // Moves on by one step at a time, so neighbouring blocks share three quarters of their frames.
    for (auto first = steps.begin(); first + BlocksPerLength <= steps.end(); ++first)
        blocks.push_back(std::accumulate(first, first + BlocksPerLength, 0.0));
    return blocks;
}

// Averages the powers, not the decibels. The gate itself does not pass, so blocks at the floor are
// left out even when the gate is `Silence`.
float LoudnessAbove(float gate, const std::vector<double>& blocks)
{
    double sum = 0;
    int count = 0;
    for (const double power : blocks)
        if (LoudnessOf(power) > gate)
        {
            sum += power;
            ++count;
        }
    return count > 0 ? LoudnessOf(sum / count) : Silence;
}

float LoudnessOfWhole(const std::vector<double>& blocks)
{
    // The inner pass drops silence and sets the gate for the outer one. With as many blocks at -20
    // as at -50, the first mean is about -23 and the gate -33, so the result is -20.
    return LoudnessAbove(LoudnessAbove(Silence, blocks) - PauseBelowRest, blocks);
}

float TruePeakOf(const SoundData& sound)
{
    constexpr int PointsPerSample = 4;
    constexpr int Reach = 12;
    // What each of the samples around adds to the points between two of them.
    std::array<std::array<float, 2 * Reach>, PointsPerSample> shares;
    for (int point = 0; point < PointsPerSample; ++point)
        for (int index = 0; index < 2 * Reach; ++index)
        {
            // The distance from the point to the sample, in samples. For point 0, index 11 gives 0
            // and the other indexes whole numbers, so that point is the sample itself.
            const double distance = index - Reach + 1 - static_cast<double>(point) / PointsPerSample;
            const double wave = distance == 0 ? 1 : std::sin(M_PI * distance) / (M_PI * distance);
            // The cosine fades the endless sine wave out towards the edge of the reach, where
            // cutting it off would distort the heights.
            shares[point][index] = wave * (0.5 + 0.5 * std::cos(M_PI * distance / Reach));
        }

    float peak = 0;
    const long frames = sound.Samples.size() / sound.Channels;
    for (int channel = 0; channel < sound.Channels; ++channel)
        for (long frame = 0; frame < frames; ++frame)
            for (const auto& share : shares)
            {
                float height = 0;
                const long first = frame - Reach + 1;
                // Samples beyond either end of the sound count as zero.
                for (long at = std::max(first, 0L); at < std::min(first + 2 * Reach, frames); ++at)
                    height += share[at - first] * sound.Samples[at * sound.Channels + channel];
                peak = std::max(peak, std::abs(height));
            }
    // The lower bound keeps the logarithm finite: total silence gives -100 dBFS.
    return 20 * std::log10(std::max(peak, 1e-5f));
}
}

float MeasureWhole(const SoundData& sound)
{
    return LoudnessOfWhole(PowersOfBlocks(sound));
}

Loudness MeasureLoudness(const SoundData& sound)
{
    // Computed once for both figures. There is at least one block even for an empty sound, which
    // the search for the maximum relies on.
    const std::vector<double> blocks = PowersOfBlocks(sound);
    return {.Whole = LoudnessOfWhole(blocks),
            .Loudest = LoudnessOf(std::ranges::max(blocks)),
            .TruePeak = TruePeakOf(sound)};
}
}

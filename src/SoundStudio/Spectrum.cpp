/*
 * Measures how strong the frequencies around a moment are, and paints a whole sound from many such
 * measurements. The constructor cuts out a window of samples, weights it, runs it through the
 * recursive Transform and keeps the decibels, which the queries then look up by the nearest bin.
 * DrawSpectrogram builds a new Spectrum for each pixel column, and draws the wave from the samples
 * themselves.
 */
#include "SoundStudio/Spectrum.h"

#include "Engine/Base/Math.h"
#include "Engine/Rendering/Texture.h"

#include <algorithm>

namespace Game::SoundStudio
{
using namespace Engine;

namespace
{
// Must be a power of two, as Transform halves it down to 1. At 44100 Hz it spans about 93 ms and
// puts the bins about 10.8 Hz apart.
constexpr int WindowLength = 4096;

constexpr int Width = 1400;
constexpr int WaveHeight = 160;
constexpr int SpectrumHeight = 540;
constexpr int MarkLength = 10;
constexpr float LowestFrequency = 30;
constexpr float HighestFrequency = 16000;
/// Decibels that are drawn black, and white.
constexpr float Darkest = -90;
constexpr float Brightest = -15;

struct Phasor
{
    float Real = 0;
    float Imaginary = 0;
};

/// The Fourier transform of `count` samples that lie `stride` apart; `count` is a power of two.
void Transform(const float* samples, int stride, int count, Phasor* bins)
{
    if (count == 1)
    {
        *bins = {*samples, 0};
        return;
    }
    // Samples at even places go to the first half of the bins, those at odd places to the second,
    // and the loop then joins both halves in place.
    const int half = count / 2;
    Transform(samples, 2 * stride, half, bins);
    Transform(samples + stride, 2 * stride, half, bins + half);
    for (int bin = 0; bin < half; ++bin)
    {
        const float cosine = cosf(Math::Pi * bin / half);
        const float sine = sinf(Math::Pi * bin / half);
        const Phasor even = bins[bin];
        const Phasor odd = bins[bin + half];
        const Phasor turned{odd.Real * cosine + odd.Imaginary * sine, odd.Imaginary * cosine - odd.Real * sine};
        bins[bin] = {even.Real + turned.Real, even.Imaginary + turned.Imaginary};
        bins[bin + half] = {even.Real - turned.Real, even.Imaginary - turned.Imaginary};
    }
}

/// From black over purple, red and yellow to white.
Color HeatOf(float decibels)
{
    const float heat = Math::InverseLerp(Darkest, Brightest, decibels);
    // At a heat of 0.3 blue peaks at 0.5 beside a red of 0.3, which is the purple; the second term
    // brings blue back above 0.8, for white.
    const float blue = std::max(0.5f - std::abs(heat - 0.3f) * 1.7f, heat * 5 - 4);
    return {Math::Clamp01(heat * 2 - 0.3f), Math::Clamp01(heat * 2.4f - 1.25f), Math::Clamp01(blue), 1};
}

void DrawWave(Texture& picture, int x, std::span<const float> samples)
{
    // A sound with fewer samples than the picture has columns leaves this empty, and minmax must
    // not be given an empty range.
    const auto [lowest, highest] = samples.empty() ? std::ranges::minmax_result<float>() : std::ranges::minmax(samples);
    const Color ink = std::max(-lowest, highest) > 0.999f ? Color{1, 0, 0, 1} : Color{0.4f, 0.8f, 1, 1};
    for (int y = 0; y < WaveHeight; ++y)
    {
        const float level = 2.0f * y / WaveHeight - 1;
        picture.SetPixel(x, y, level >= lowest && level <= highest ? ink : Color{0.12f, 0.12f, 0.15f, 1});
    }
}
}

Spectrum::Spectrum(const SoundData& sound, float second)
    : _hertzPerBin(static_cast<float>(sound.SampleRate) / WindowLength)
{
    std::vector<float> window(WindowLength);
    const long first = std::lround(second * sound.SampleRate) - WindowLength / 2;
    for (int index = 0; index < WindowLength; ++index)
    {
        // The weight runs from 0 at the edge to 2 in the middle and averages 1, so a sine of full
        // height still comes out at about 0 dB. The division averages the channels.
        const float weight = (1 - std::cos(2 * Math::Pi * index / WindowLength)) / sound.Channels;
        // Near the ends of the sound the window reaches beyond it; those places stay 0.
        for (int channel = 0; channel < sound.Channels; ++channel)
            if (const long at = (first + index) * sound.Channels + channel; at >= 0 && at < std::ssize(sound.Samples))
                window[index] += weight * sound.Samples[at];
    }
    std::vector<Phasor> bins(WindowLength);
    Transform(window.data(), 1, WindowLength, bins.data());
    // For real samples the upper half mirrors the lower. The floor of 1e-9, or -180 dB, keeps
    // silence from the logarithm of 0.
    for (const Phasor bin : std::span(bins).first(WindowLength / 2))
        _decibels.push_back(20 * std::log10(std::max(2 * std::hypot(bin.Real, bin.Imaginary) / WindowLength, 1e-9f)));
}

float Spectrum::DecibelsAt(float frequency) const
{
    return _decibels[std::clamp<long>(std::lround(frequency / _hertzPerBin), 0, _decibels.size() - 1)];
}

float Spectrum::StrongestBetween(float lowest, float highest) const
{
    float strongest = lowest;
    for (float frequency = std::ceil(lowest / _hertzPerBin) * _hertzPerBin; frequency <= highest;
         frequency += _hertzPerBin)
        if (DecibelsAt(frequency) >= DecibelsAt(strongest))
            strongest = frequency;
    return strongest;
}

std::string DrawSpectrogram(const SoundData& sound)
{
    const Color mark{1, 1, 1, 1};
    const float seconds = static_cast<float>(sound.Samples.size()) / sound.Channels / sound.SampleRate;
    const auto secondAt = [&](int x) { return seconds * x / Width; };
    const auto frequencyAt = [](int y) {
        return LowestFrequency * std::pow(HighestFrequency / LowestFrequency, static_cast<float>(y) / SpectrumHeight);
    };
    const auto decadeAt = [&](int y) { return std::floor(std::log10(frequencyAt(y))); };

    Texture picture(Width, WaveHeight + SpectrumHeight);
    for (int x = 0; x < Width; ++x)
    {
        const size_t count = sound.Samples.size();
        DrawWave(picture, x, std::span(sound.Samples).subspan(count * x / Width, count / Width));
        const Spectrum spectrum(sound, secondAt(x));
        // Column 0 is compared with a time below 0, so second 0 gets its mark too.
        const bool beginsSecond = std::floor(secondAt(x)) != std::floor(secondAt(x - 1));
        for (int y = 0; y < SpectrumHeight; ++y)
        {
            const bool isMark = (beginsSecond && y < MarkLength) || (x < MarkLength && decadeAt(y) != decadeAt(y - 1));
            picture.SetPixel(x, WaveHeight + y, isMark ? mark : HeatOf(spectrum.DecibelsAt(frequencyAt(y))));
        }
    }
    return picture.EncodePng();
}
}

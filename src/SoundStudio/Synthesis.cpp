/*
 * Sums the strikes of a recipe's layers into one mono wave. Each strike gets a buffer of its own
 * that is filled, filtered and brought to a common power before its level, swell and fade are
 * applied and it is added to the sum. Distortion and the fades at the ends then work on the sum. A
 * looping clip is treated as a circle: strikes wrap, filters hear the wave's end first, and tones
 * as long as the clip fit in whole cycles. One random generator serves the whole clip, so the
 * order of the draws is part of the sound.
 */
#include "SoundStudio/Synthesis.h"

#include "Engine/Base/Random.h"

namespace Game::SoundStudio
{
namespace
{
using Samples = std::vector<float>;

constexpr double FullTurn = 2 * M_PI;
/// After so many times its decay a strike is 60 dB down.
constexpr float DecaysToSilence = 7;
/// A clip that does not loop begins and ends at nothing.
constexpr float FadeInSeconds = 0.001f;
constexpr float FadeOutSeconds = 0.03f;
/// Any filter has forgotten what came before that.
constexpr float FilterMemorySeconds = 0.25f;

/// A filter of the second order that gives its three outputs at once.
class StateFilter
{
public:
    struct Output
    {
        float Low;
        float Band;
        float High;
    };

    // The frequency is capped below half the sample rate, where the tangent would grow without
    // bound.
    StateFilter(float cyclesPerSample, float sharpness)
        : _gain(std::tan(Math::Pi * std::min(cyclesPerSample, 0.49f))), _damping(1 / sharpness)
    {
    }

    Output Step(float input)
    {
        const float high = (input - (_damping + _gain) * _band - _low) / (1 + _gain * (_damping + _gain));
        const float band = _gain * high + _band;
        const float low = _gain * band + _low;
        _band = _gain * high + band;
        _low = _gain * band + low;
        // Scaled by the damping, the band passes its centre at a gain of 1 however sharp it is.
        return {low, band * _damping, high};
    }

private:
    float _gain;
    float _damping;
    float _band = 0;
    float _low = 0;
};

/// It hears the end first, so that a wave that loops still does.
Samples Filtered(Samples wave, int rate, float frequency, float sharpness, float StateFilter::Output::* output)
{
    StateFilter filter(frequency / rate, sharpness);
    for (const float sample : std::span(wave).last(std::min<size_t>(wave.size(), FilterMemorySeconds * rate)))
        filter.Step(sample);
    for (float& sample : wave)
        sample = filter.Step(sample).*output;
    return wave;
}

void Filter(Samples& wave, const Filters& filters, int rate)
{
    constexpr float Flat = 0.707f;
    // The resonances ring from this copy, so that one does not feed the next and their order does
    // not matter.
    const Samples dry = wave;
    for (const Vector3 resonance : filters.Resonances)
    {
        const Samples ringing = Filtered(dry, rate, resonance.X, resonance.Y, &StateFilter::Output::Band);
        for (size_t index = 0; index < wave.size(); ++index)
            wave[index] += resonance.Z * ringing[index];
    }
    if (filters.LowPass > 0)
        wave = Filtered(std::move(wave), rate, filters.LowPass, Flat, &StateFilter::Output::Low);
    if (filters.HighPass > 0)
        wave = Filtered(std::move(wave), rate, filters.HighPass, Flat, &StateFilter::Output::High);
}

// Scales to a root mean square of 1: four samples of 0.5 have an energy of 1 and get a gain of 2.
// Silence has no energy and stays silent instead of causing a division by 0.
void NormalizePower(Samples& wave)
{
    double energy = 0;
    for (const float sample : wave)
        energy += sample * sample;
    const float gain = energy > 0 ? std::sqrt(wave.size() / energy) : 0;
    for (float& sample : wave)
        sample *= gain;
}

float FactorAt(const Curve& curve, float seconds)
{
    return curve.IsEmpty() ? 1 : curve.Evaluate(seconds);
}

class Synthesizer
{
public:
    // The generator starts from the clip's length and not from a clock, so that a recipe repeats
    // exactly. The fields are initialised in the order of their declaration, which _sum and
    // _random rely on.
    explicit Synthesizer(const Recipe& recipe)
        : _recipe(recipe), _rate(recipe.SampleRate), _sum(std::max(Math::RoundToInt(recipe.Seconds * _rate), 1)),
          _random(_sum.size())
    {
    }

    // Moves the sum out, so it is good for one call. The fades come last, as distortion scales and
    // filters the ends anew.
    Samples Run()
    {
        for (const Layer& layer : _recipe.Layers)
            for (const Vector3 strike : layer.Strikes)
                AddStrike(layer, strike.X, layer.Frequency * std::exp2(strike.Y / 12), layer.Level * strike.Z);
        if (_recipe.Drive > 0)
            Distort();
        if (!_recipe.Loop)
            FadeEnds();
        return std::move(_sum);
    }

private:
    void AddStrike(const Layer& layer, float second, float frequency, float level)
    {
        // An Attack of 0.01 and a Decay of 0.1 end the strike after 0.71 seconds, unless the
        // envelope, or without one the clip's length, is shorter.
        float seconds = layer.Envelope.IsEmpty() ? _recipe.Seconds : layer.Envelope.EndTime();
        if (layer.Decay > 0)
            seconds = std::min(seconds, layer.Attack + layer.Decay * DecaysToSilence);
        Samples wave(std::max(Math::RoundToInt(seconds * _rate), 1));
        Fill(wave, layer, frequency);
        Filter(wave, layer.Filters, _rate);
        NormalizePower(wave);

        const size_t start = second * _rate;
        // In a loop of 1 second, a strike at 0.9 that lasts 0.3 lays its last 0.2 over the start;
        // without a loop it is cut at the clip's end.
        for (size_t index = 0; index < wave.size() && (_recipe.Loop || start + index < _sum.size()); ++index)
        {
            const float time = static_cast<float>(index) / _rate;
            const float swell = time < layer.Attack ? time / layer.Attack : 1;
            const float fade =
                layer.Decay > 0 && time > layer.Attack ? std::exp((layer.Attack - time) / layer.Decay) : 1;
            _sum[(start + index) % _sum.size()] += wave[index] * level * swell * fade * FactorAt(layer.Envelope, time);
        }
    }

    void Fill(Samples& wave, const Layer& layer, float frequency)
    {
        const double cycles = static_cast<double>(frequency) * wave.size() / _rate;
        switch (layer.Wave)
        {
        case Wave::Tone: return AddTone(wave, layer, cycles);
        // Whole cycles, at least one, so that the puffs wrap evenly around the wave.
        case Wave::Engine: return AddPuffs(wave, layer, std::max(Math::RoundToInt(cycles), 1));
        case Wave::Noise:
            for (float& sample : wave)
                sample = Hiss();
            return;
        case Wave::Crackle:
            // A frequency of 20 over 2 seconds makes 40 ticks; ticks that fall on one sample add
            // up.
            for (int tick = 0; tick < cycles; ++tick)
                wave[_random.Range(0, static_cast<int>(wave.size()))] += Hiss();
        }
    }

    void AddTone(Samples& wave, const Layer& layer, double cycles) const
    {
        // A strike as long as the loop meets its own start, so its partials are rounded to whole
        // cycles: 440.4 become 440. A strike of another length keeps its exact pitch.
        const bool mustClose = _recipe.Loop && wave.size() == _sum.size();
        for (const Vector2 partial : layer.Partials)
        {
            const double step =
                FullTurn * (mustClose ? std::round(cycles * partial.X) : cycles * partial.X) / wave.size();
            // Summed step by step, because the sweep changes the frequency on the way; multiplying
            // the index by the current step would make the phase jump.
            double phase = 0;
            for (size_t index = 0; index < wave.size(); ++index)
            {
                wave[index] += partial.Y * std::sin(phase);
                phase += step * FactorAt(layer.Sweep, static_cast<float>(index) / _rate);
            }
        }
    }

    void AddPuffs(Samples& wave, const Layer& layer, int cycles)
    {
        // A valve opens much faster than the pressure behind it falls.
        constexpr float RisesPerFall = 6;
        const double cycleLength = static_cast<double>(wave.size()) / cycles;
        const double puffLength = layer.PuffLength * cycleLength;
        for (int cycle = 0; cycle < cycles; ++cycle)
            for (const float firing : layer.Firings)
            {
                const double start = (cycle + firing) * cycleLength;
                // Drawn once for the puff, while the hiss below is drawn anew for each sample.
                const float strength = 1 + layer.Roughness * Hiss();
                for (size_t index = std::ceil(start); index < start + puffLength * DecaysToSilence; ++index)
                {
                    const float age = (index - start) / puffLength;
                    // The two exponentials cancel at age 0, so a puff starts without a click. The
                    // modulo below carries the last tail round to the start.
                    const float pressure = strength * (std::exp(-age) - std::exp(-age * RisesPerFall));
                    wave[index % wave.size()] += pressure * (1 + layer.Roughness * Hiss());
                }
            }
    }

    void Distort()
    {
        // Bending a lopsided wave shifts its middle.
        constexpr float LowestHeard = 25;
        // The power is evened out first, so that the same Drive bends as much whatever the levels
        // of the layers add up to.
        NormalizePower(_sum);
        for (float& sample : _sum)
            sample = std::tanh(sample * _recipe.Drive);
        Filter(_sum, {.HighPass = LowestHeard}, _rate);
    }

    void FadeEnds()
    {
        // At 44100 Hz the rise takes about 44 samples and the fall 1323; the first and the last
        // sample become exactly 0.
        for (size_t index = 0; index < _sum.size(); ++index)
            _sum[index] *=
                std::min({1.0f, index / (FadeInSeconds * _rate), (_sum.size() - 1 - index) / (FadeOutSeconds * _rate)});
    }

    // Adding or dropping a draw changes the random parts of what is made after it.
    float Hiss() { return _random.Range(-1.0f, 1.0f); }

    const Recipe& _recipe;
    int _rate;
    Samples _sum;
    Random _random;
};
}

SoundData Synthesize(const Recipe& recipe)
{
    return {Synthesizer(recipe).Run(), 1, recipe.SampleRate};
}
}

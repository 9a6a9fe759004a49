/*
 * Turns a recipe into finished samples: a score is performed, layers are synthesized, and one gain
 * then brings the result to the wanted peak or loudness. The raw level of either source therefore
 * does not matter.
 */
#include "SoundStudio/Recipe.h"

#include "SoundStudio/Loudness.h"
#include "SoundStudio/Music.h"
#include "SoundStudio/Synthesis.h"

namespace Game::SoundStudio
{
DESCRIBE(Filters, FIELD(LowPass), FIELD(HighPass), FIELD(Resonances));
DESCRIBE(Layer, FIELD(Wave), FIELD(Frequency), FIELD(Partials), FIELD(Sweep), FIELD(Firings), FIELD(PuffLength),
         FIELD(Roughness), FIELD(Filters), FIELD(Level), FIELD(Attack), FIELD(Decay), FIELD(Envelope), FIELD(Strikes));
DESCRIBE(Part, FIELD(Instrument), FIELD(Velocity), FIELD(Pan), FIELD(Bars), FIELD(StepsPerBar), FIELD(Notes));
DESCRIBE(Score, FIELD(Tempo), FIELD(Bars), FIELD(Parts));
DESCRIBE(Recipe, FIELD(Seconds), FIELD(Loop), FIELD(Layers), FIELD(Drive), FIELD(Score), FIELD(Peak), FIELD(Loudness),
         FIELD(SampleRate));

SoundData Make(const Recipe& recipe)
{
    SoundData sound = recipe.Score ? Perform(*recipe.Score, recipe.SampleRate) : Synthesize(recipe);
    float peak = 0;
    for (const float sample : sound.Samples)
        peak = std::max(peak, std::abs(sample));
    // An infinite peak is refused along with silence, since the logarithm below would yield no
    // usable gain.
    if (!(peak > 0 && std::isfinite(peak)))
        throw std::invalid_argument("expected a recipe that makes a sound, found silence");
    // A peak of 0.25 is about -12 dB, so a wanted -6 dB needs a change of 6 and a gain of about 2.
    const float change = recipe.Loudness ? *recipe.Loudness - MeasureWhole(sound) : recipe.Peak - 20 * std::log10(peak);
    const float gain = std::pow(10.0f, change / 20);
    if (peak * gain > 1)
        throw std::invalid_argument("expected a recipe that can be so loud, found one that would clip");
    for (float& sample : sound.Samples)
        sample *= gain;
    return sound;
}
}

#include "SoundStudio/Recipe.h"

#include "SoundStudio/Music.h"
#include "SoundStudio/Synthesis.h"

namespace Game::SoundStudio
{
DESCRIBE(Filters, FIELD(LowPass), FIELD(HighPass), FIELD(Resonances));
DESCRIBE(Layer, FIELD(Wave), FIELD(Frequency), FIELD(Partials), FIELD(Sweep), FIELD(Firings), FIELD(PuffLength),
         FIELD(Roughness), FIELD(Filters), FIELD(Level), FIELD(Attack), FIELD(Decay), FIELD(Envelope), FIELD(Strikes));
DESCRIBE(Part, FIELD(Instrument), FIELD(Velocity), FIELD(Pan), FIELD(StepsPerBar), FIELD(Notes));
DESCRIBE(Score, FIELD(Tempo), FIELD(Bars), FIELD(Parts));
DESCRIBE(Recipe, FIELD(Seconds), FIELD(Loop), FIELD(Layers), FIELD(Drive), FIELD(Score), FIELD(Peak),
         FIELD(SampleRate));

SoundData Make(const Recipe& recipe)
{
    SoundData sound = recipe.Score ? Perform(*recipe.Score, recipe.SampleRate) : Synthesize(recipe);
    float peak = 0;
    for (const float sample : sound.Samples)
        peak = std::max(peak, std::abs(sample));
    if (!(peak > 0 && std::isfinite(peak)))
        throw std::invalid_argument("expected a recipe that makes a sound, found silence");
    const float gain = std::pow(10.0f, recipe.Peak / 20) / peak;
    for (float& sample : sound.Samples)
        sample *= gain;
    return sound;
}
}

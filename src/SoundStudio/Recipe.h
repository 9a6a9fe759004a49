#pragma once

#include "Engine/Audio/AudioClip.h"
#include "Engine/Base/Vector3.h"

/// Makes the game's clips ahead of time, from the recipes in assets/sounds; see docs/sound.md.
namespace Game::SoundStudio
{
using namespace Engine;

enum class Wave
{
    Tone,    ///< sines
    Noise,   ///< even hiss
    Crackle, ///< single ticks at random, so many a second as the frequency says
    Engine,  ///< the puffs of an exhaust; the frequency is that of the engine's whole cycle
};
DESCRIBE_ENUM(Wave, Tone, Noise, Crackle, Engine)

/// What shapes a layer's wave. Frequencies are in hertz; 0 leaves a filter out.
struct Filters
{
    RECORD(Filters)

    float LowPass = 0;
    float HighPass = 0;
    /// Each is [frequency, sharpness, level], and rings on top of the wave as a pipe or a body does.
    std::vector<Vector3> Resonances;
};

/// One ingredient of a clip.
struct Layer
{
    RECORD(Layer)

    SoundStudio::Wave Wave = SoundStudio::Wave::Tone;
    float Frequency = 440;
    /// The partials of a tone: each is [multiple of the frequency, level].
    std::vector<Vector2> Partials = {{1, 1}};
    /// How a tone slides: a factor for the frequency, over the seconds of a strike.
    Curve Sweep;
    /// Where in an engine's cycle the cylinders fire, 0..1.
    std::vector<float> Firings = {0};
    /// In an engine: the share of the cycle in which a puff fades, and how much puffs differ and hiss, 0..1.
    float PuffLength = 0.05f;
    float Roughness = 0.2f;
    SoundStudio::Filters Filters;

    /// Its loudness beside the other layers, whatever the wave and the filters.
    float Level = 1;
    /// Seconds in which a strike swells, and in which it fades to about a third; 0 for none.
    float Attack = 0;
    float Decay = 0;
    /// A factor over the seconds of a strike, which ends with it.
    Curve Envelope;
    /// Each is [second, semitones up, level].
    std::vector<Vector3> Strikes = {{0, 0, 1}};
};

/// One instrument's notes. They repeat until the piece ends, also unheard outside its bars.
struct Part
{
    RECORD(Part)

    /// The instrument's number in General MIDI, from 1; 0 is the drum kit.
    int Instrument = 1;
    /// 1..127
    int Velocity = 80;
    /// From -1 (left) to 1 (right).
    float Pan = 0;
    /// Where it plays, each as [first bar, bar after the last], counted from 0; everywhere without any.
    std::vector<Vector2> Bars;
    int StepsPerBar = 8;
    /// A word a step: a note ("F#3"; "C4" is the middle one), a chord ("C4+E4"), "-" to hold on and "." to rest.
    /// "|" is for the eye.
    std::vector<std::string> Notes;
};

/// Bars of four beats, played by a General MIDI synthesiser.
struct Score
{
    RECORD(Score)

    /// Beats a minute.
    float Tempo = 100;
    int Bars = 4;
    std::vector<Part> Parts;
};

/// One clip: either layers, in mono, or a score, in stereo and always as a loop.
struct Recipe
{
    RECORD(Recipe)

    float Seconds = 1;
    /// Its end leads into its start. A steady tone and an engine are tuned just enough for that.
    bool Loop = false;
    std::vector<Layer> Layers;
    /// How hard the sum is pressed into distortion; 0 for not at all.
    float Drive = 0;
    std::optional<SoundStudio::Score> Score;
    /// Decibels of the highest sample, below 0.
    float Peak = -6;
    /// LUFS, in place of a peak: for clips that shall be equally loud to the ear.
    std::optional<float> Loudness;
    int SampleRate = 44100;
};

/// The same recipe always gives the same sound. Throws if it gives none.
SoundData Make(const Recipe& recipe);
}

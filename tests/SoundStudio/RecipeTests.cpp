/*
 * Makes clips from recipes and checks that loops keep their pitch and join smoothly, and that
 * senseless recipes throw.
 */
#include "SoundStudio/Recipe.h"
#include "SoundStudio/Spectrum.h"

#include <gtest/gtest.h>

using namespace Game::SoundStudio;

namespace
{
/// How sharply the first channel bends at that frame, counted round the clip.
float BendAt(const SoundData& sound, size_t frame)
{
    // The index wraps, so a frame past the end reads the clip's start.
    const auto at = [&](size_t index) { return sound.Samples[index * sound.Channels % sound.Samples.size()]; };
    // A straight slope gives 0; the values 0, 1, 0 give 2.
    return std::abs(at(frame) - 2 * at(frame + 1) + at(frame + 2));
}

Recipe Tune(const std::string& notes)
{
    return {.Score = Score{.Tempo = 240, .Bars = 1, .Parts = {{.Instrument = 74, .StepsPerBar = 2, .Notes = {notes}}}}};
}

TEST(Recipes, ALoopHasItsPitchAndNoSeam)
{
    const Filters muffled{.LowPass = 600, .Resonances = {{220, 8, 8}}};
    // 220.3 and 110.2 Hz don't fit whole cycles into one second, so looping them unadjusted would
    // leave a jump.
    const Recipe loops[] = {
        {.Loop = true, .Layers = {{.Frequency = 220.3f}}},
        {.Loop = true,
         .Layers = {{.Wave = Wave::Engine, .Frequency = 110.2f, .Firings = {0, 0.5f}, .Filters = muffled}}},
        Tune("A3 -")};
    for (const Recipe& recipe : loops)
    {
        const SoundData sound = Make(recipe);
        EXPECT_NEAR(Spectrum(sound, 0.5f).StrongestBetween(50, 400), 220, 8);
        const size_t frames = sound.Samples.size() / sound.Channels;
        ASSERT_EQ(frames, recipe.SampleRate);
        float sharpest = 0;
        for (size_t frame = 0; frame + 2 < frames; ++frame)
            sharpest = std::max(sharpest, BendAt(sound, frame));
        // Just these two bends span the join; the loop above stops before it.
        EXPECT_LE(std::max(BendAt(sound, frames - 2), BendAt(sound, frames - 1)), sharpest);
    }
}

TEST(Recipes, OneThatMakesNoSenseIsRefused)
{
    // After the default recipe: an unknown note, a missing octave, three notes for two steps.
    for (const Recipe& recipe : {Recipe(), Tune("H3 -"), Tune("C -"), Tune("C4 D4 E4")})
        EXPECT_THROW(Make(recipe), std::invalid_argument);
}
}

/*
 * Feeds synthetic sine tones of known level to the loudness meter and compares its readings,
 * within tolerances.
 */
#include "SoundStudio/Loudness.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace Game::SoundStudio;

namespace
{
/// In stereo. For each stretch of a second its height in dBFS.
Engine::SoundData Sine(float frequency, std::initializer_list<float> decibels, float phase = 0)
{
    Engine::SoundData sound{.Channels = 2, .SampleRate = 48000};
    for (const float level : decibels)
        for (int index = 0; index < sound.SampleRate; ++index)
        {
            const double angle = 2 * M_PI * frequency * index / sound.SampleRate + phase;
            // Both channels get the same value; -20 dB gives a peak of 0.1.
            sound.Samples.insert(sound.Samples.end(), 2, std::pow(10, level / 20) * std::sin(angle));
        }
    return sound;
}

TEST(LoudnessMeter, GivesTheStandardsValues)
{
    EXPECT_NEAR(MeasureLoudness(Sine(997, {-23, -23, -23})).Whole, -23, 0.1f);
    const Loudness withPauses = MeasureLoudness(Sine(997, {-26, -26, -60, -20, -90, -60}));
    // The power of the -26, -26 and -20 seconds averages about -23; counting the three quiet ones
    // too would give -26 and fail.
    EXPECT_NEAR(withPauses.Whole, -23.6f, 1);
    EXPECT_NEAR(withPauses.Loudest, -20, 0.2f);
    EXPECT_LT(MeasureLoudness(Sine(30, {-23, -23})).Whole, -27);
    // No sample falls on a peak of this one.
    EXPECT_NEAR(MeasureLoudness(Sine(12000, {-6, -6}, M_PI / 4)).TruePeak, -6, 0.3f);
    // Near silence reads as the floor of -70, not as minus infinity.
    EXPECT_EQ(MeasureLoudness(Sine(997, {-200})).Whole, -70);
}
}

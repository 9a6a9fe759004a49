/*
 * Checks the arithmetic of stunt scores on plain values, without a scene: rounding, the deductions
 * for an incomplete loop, the choice of rank and money, and the adding up of turns. The settings
 * come from the test itself, so that each expected number can be worked out from them.
 */
#include "Client/Stunts/StuntScoring.h"
#include "Client/Stunts/StuntWatchers.h"
#include "WebContent/TestContent.h"

#include <gtest/gtest.h>

namespace
{
using namespace Game;
using namespace StuntScoring;

TEST(StuntScoring, HalvesRoundToEven)
{
    // 37.5 goes up to 38, but 22.5 down to 22. RoundNumber does the same with tenths.
    EXPECT_EQ(JumpPoints(25, 1.5f), 38);
    EXPECT_EQ(JumpPoints(15, 1.5f), 22);
    for (const auto& [number, rounded] : {std::pair(0.25f, 0.2f), {0.35f, 0.4f}, {0.05f, 0.0f}})
        EXPECT_EQ(RoundNumber(number), rounded) << number;
}

TEST(StuntScoring, APartOfALoopEarnsLessWithEachStepThatIsMissing)
{
    WebContent::StuntSettings settings;
    settings.RespectForCompletedCircle = 10;
    settings.LostPointsForIncompleteCircle = 4;
    settings.StuntCirclePenaltyDegrees = 45;
    settings.StuntCircleMultiplier = 1;
    settings.StuntCirclePenaltyMultiplier = 0.2f;

    const struct
    {
        float Pitch;
        int Points;
        // Points fall by whole steps, the multiplier by fractions of a step. A pitch of -290 lacks
        // 70 degrees: one whole step leaves 10 - 4 = 6 points, while 70 / 45 * 0.2 = 0.31 leaves a
        // multiplier of 0.7. At 200 the loss exceeds the ten points, yet one remains.
        float Multiplier;
    } cases[] = {{1, 0, 0}, {200, 1, 0.3f}, {-290, 6, 0.7f}, {316, 10, 0.8f}, {360, 10, 1}};
    for (const auto& [pitch, points, multiplier] : cases)
    {
        EXPECT_EQ(RotationPoints(settings, pitch), points) << pitch;
        EXPECT_EQ(IncompleteRotationMultiplier(settings, pitch), multiplier) << pitch;
    }
}

TEST(StuntScoring, OfEqualRanksAndOfEqualWeightsTheLaterCounts)
{
    const auto content = Testing::ContentWith(R"({"styleRanks": [
        {"Id": 1, "Threshold": 90, "MoneyWeight1": 2, "MoneyCode1": "soft", "MoneyWeight2": 1, "MoneyCode2": "like"},
        {"Id": 2, "Threshold": 50, "MoneyWeight1": 1, "MoneyCode1": "soft", "MoneyWeight2": 1, "MoneyCode2": "like"},
        {"Id": 3, "Threshold": 50, "MoneyWeight1": 1, "MoneyCode1": "soft", "MoneyWeight2": 1, "MoneyCode2": "hard"}]})");
    EXPECT_EQ(CalculateStuntRank(*content, 49), nullptr);
    // Ranks 2 and 3 share the threshold, and rank 3 lists "hard" after "soft" at equal weight. At
    // 500 the higher threshold wins, though it is listed first.
    EXPECT_EQ(GetShowedStuntMoney(*CalculateStuntRank(*content, 50)).Code, "hard");
    EXPECT_EQ(GetShowedStuntMoney(*CalculateStuntRank(*content, 500)).Code, "soft");
}

TEST(TurnMeter, CountsAboutTheBikesOwnAxesThroughALoop)
{
    const Quaternion heading = Quaternion::FromEuler(0, 130, 0);
    TurnMeter meter;
    meter.Start(heading);
    float pitch = 0;
    AngleSweep yaw;
    for (int degrees = 8; degrees <= 400; degrees += 8)
    {
        // Multiplied on the right, the turn is about the bike's own axis and not the world's. The
        // sum of the small turns can pass 360, which a single orientation cannot tell.
        const TurnMeter::Turn turn = meter.Step(heading * Quaternion::FromAngleAxis(-degrees, Vector3::Right));
        pitch += turn.Pitch;
        yaw.Add(turn.Yaw);
    }
    EXPECT_NEAR(pitch, -400, 0.1f);
    EXPECT_LT(yaw.Range(), 0.1f);
}
}

/*
 * Checks the rules of a pursuit, the drawing of pursuit offers and the sending of those offers to
 * the server. The first tests feed PursuitRules a time and a distance per update and read back
 * failure, win, detection share and bonus; their clock is a frame count that restarts with each
 * new set of rules. The generator is drawn from many times with numbers that leave one start point
 * and one reward possible. The last test puts it into ServerFollowMissionSystem and answers the
 * calls one by one.
 */
#include "Engine/Base/Random.h"
#include "Shared/Missions/FollowMissionGenerator.h"
#include "Shared/Missions/PursuitRules.h"
#include "Shared/Missions/ServerFollowMissionSystem.h"
#include "Shared/PartsTest.h"
#include "Shared/User/Parts/UserFollowMissions.h"
#include "WebContent/Records/CampaignRecords.h"

#include <gmock/gmock.h>

using namespace Game;
using namespace testing;
using enum FollowMissionFailureReason;

namespace
{
using Settings = WebContent::FollowMissonsSettings;

constexpr double StartTime = 1000;
constexpr float Close = 5;
constexpr float Right = 30;
constexpr float Far = 80;

class PursuitTest : public Test
{
protected:
    // Ten steps of 10 fill the scale of 100, which at 500 ms a step takes 5 s, or 2.5 s for a
    // careful target. The first bonus comes after 3000 + 1000 ms of good riding.
    PursuitTest()
    {
        Numbers.DetectionScaleSize = 100;
        Numbers.TimeToUpdateScale = {500};
        Numbers.ScaleIncrement = 10;
        Numbers.CarefullTargetTimeMultiplier = 2;
        Numbers.MinBonusTimeMs = {3000};
        Numbers.BonusTimer = {1000};
        Numbers.BonusSoft = 2;
    }

    // Restarts the shared frame count, so only the rules begun last agree with Elapsed().
    PursuitRules Begin(float duration, bool isCareful = false)
    {
        Frame = 0;
        return {Numbers,
                {.Duration = duration, .DetectionDistance = 10, .FollowDistance = 50, .IsCarefulTarget = isCareful},
                StartTime};
    }

    /// At 60 frames a second, for so long or until it is over.
    void Ride(PursuitRules& rules, float distance, double seconds = 1000)
    {
        // The end is reckoned from the shared clock, so rides on the same rules follow on from
        // each other. A span shorter than a frame, such as 0.01 s, still makes one update.
        for (const double end = Elapsed() + seconds; Elapsed() < end && !rules.IsOver();)
        {
            ++Frame;
            rules.Update(StartTime + Elapsed(), distance);
        }
    }

    double Elapsed() const { return Frame / 60.0; }

    Settings Numbers;
    int Frame = 0;
};

TEST_F(PursuitTest, ItEndsByTheDistanceThatIsKept)
{
    // Both limits belong to the outer side: 10 is not yet detected and 50 is already lost. A
    // careful target ends the ride 2.5 s sooner either way, 7 instead of 9.5 and 12 instead of
    // 14.5.
    const struct
    {
        float Distance;
        bool IsCareful;
        std::optional<FollowMissionFailureReason> Failure;
        double Earliest;
    } cases[] = {{Close, false, DetectedByFollowTarget, 9.5},
                 {Close, true, DetectedByFollowTarget, 7},
                 {10, false, std::nullopt, 60},
                 {50, false, FollowTargetLost, 14.5},
                 {Far, true, FollowTargetLost, 12}};
    for (const auto& [distance, isCareful, failure, earliest] : cases)
    {
        PursuitRules rules = Begin(60, isCareful);
        Ride(rules, distance);
        EXPECT_EQ(rules.Failure(), failure) << distance;
        EXPECT_EQ(rules.IsWon(), !failure) << distance;
        EXPECT_THAT(Elapsed(), AllOf(Ge(earliest), Le(earliest + 0.2))) << distance;
    }
}

TEST_F(PursuitTest, TheTimeCountsBeforeAScaleThatFillsWithItAndAnEndIsFinal)
{
    // A single step now fills the scale, so it is full at the update at 6 s. With a duration of 6
    // the time wins in that same update; with 7 the ride has failed, and the update at 8 s cannot
    // turn it into a win.
    Numbers.ScaleIncrement = 100;
    for (const float duration : {6.0f, 7.0f})
    {
        PursuitRules rules = Begin(duration);
        rules.Update(StartTime, Close);
        rules.Update(StartTime + 6, Close);
        rules.Update(StartTime + 8, Right);
        EXPECT_EQ(rules.DetectionShare(), 1);
        EXPECT_EQ(rules.IsWon(), duration == 6);
        EXPECT_EQ(rules.Failure().has_value(), duration == 7);
    }
}

TEST_F(PursuitTest, TheBonusWaitsAnewAfterEachSlipAndTheLastOneCounts)
{
    PursuitRules rules = Begin(20);
    Ride(rules, Right, 3.9);
    EXPECT_EQ(rules.BonusAmount(), 0);
    Ride(rules, Right, 1.5);
    // After 5.4 s there have been bonuses at 4 s and at 5 s, 2 each.
    EXPECT_EQ(rules.BonusAmount(), 4);
    Ride(rules, Far, 0.01);
    Ride(rules, Right, 3.9);
    EXPECT_EQ(rules.BonusAmount(), 4);

    // One update that jumps more than ten seconds adds a single bonus, and it is still counted
    // although the same update ends the ride.
    rules.Update(StartTime + 20, Right);
    EXPECT_TRUE(rules.IsWon());
    EXPECT_EQ(rules.BonusAmount(), 6);
}

TEST_F(PursuitTest, AnOfferTakesAFreePointAwayFromThePlayer)
{
    const Settings::DectectionDistancesStruct detection[] = {{8}};
    const Settings::FollowDistancesStruct follow[] = {{50}};
    Numbers.DectectionDistances = {detection};
    Numbers.FollowDistances = {follow};
    Numbers.DistanceToStartPoint = 100;
    Numbers.MinTimer = Numbers.MaxTimer = 45;
    Numbers.RewardTimer = 10;
    Numbers.RewardSoft = 25;
    Numbers.TargetChanceCar = 3;
    Numbers.TargetChanceBike = 1;
    Numbers.CarefullTargetChance = 10;
    Random random(3);
    const FollowMissionGenerator generator(Numbers, {{{100, 0, 0}}, {{200, 0, 0}}, {{200, 0, 0}}, {{300, 0, 0}}},
                                           random);

    std::vector<FollowMissionGeneratedData> offered{{.StartPoint = {{200, 0, 0}}}};
    int bikes = 0;
    int careful = 0;
    for (int draw = 0; draw < 400; ++draw)
    {
        const FollowMissionGeneratedData mission = generator.TryGenerate({}, 0, offered).value();
        // The point at 100 is no farther than DistanceToStartPoint, and the offer at 200 takes
        // both points that share its place, so 300 is left.
        ASSERT_EQ(mission.StartPoint.Position.X, 300);
        // 45 / 10 * 25 = 112.5, rounded up. Whole tens of seconds would give only 100.
        ASSERT_EQ(mission.BaseReward, 113);
        bikes += mission.TargetType == FollowMissionTargetType::Bike;
        careful += mission.IsCarefulTarget;
    }
    // Weights of 3 to 1 make a quarter of 400 draws bikes, and a chance of 10 percent makes 40
    // careful.
    EXPECT_NEAR(bikes, 100, 25);
    EXPECT_NEAR(careful, 40, 20);

    offered.push_back({.StartPoint = {{300, 0, 0}}});
    EXPECT_FALSE(generator.TryGenerate({}, 0, offered));
    EXPECT_FALSE(FollowMissionGenerator(Numbers, {}, random).TryGenerate({}, 0, {}));
}

using PursuitOffers = Testing::PartsTest;

TEST_F(PursuitOffers, WaitForTheAnswerToTheLast)
{
    const Settings::DectectionDistancesStruct detection[] = {{8}};
    const Settings::FollowDistancesStruct follow[] = {{50}};
    Settings numbers;
    numbers.DectectionDistances = {detection};
    numbers.FollowDistances = {follow};
    numbers.MaxMissionsCount = 2;
    Random random(3);
    ServerFollowMissionSystem offers(FollowMissionGenerator(numbers, {{{100, 0, 0}}, {{200, 0, 0}}}, random),
                                     Me.FollowMissions());
    // The time must differ on each call and be already reached, so that every diff makes a new
    // generation due.
    const auto tellTime = [this] {
        Apply(R"("followMissions":{"nextGenerationTime":)" + std::to_string(++ServerTime.Now) + "}");
        RunFrames(2);
    };
    tellTime();
    Disposable generation = offers.GenerateAutomatically(Front, [] { return Vector3::Zero; });
    RunFrames(2);
    tellTime();
    EXPECT_THAT(Link.Calls, SizeIs(1)) << "its place may be taken";

    EXPECT_THAT(Link.Answer(std::nullopt), StartsWith("follow_mission_add "));
    EXPECT_THAT(Link.Answer(), StartsWith("follow_mission_set_time "));
    EXPECT_EQ(Link.Answer(), "get_time {}") << "has the server dealt with it?";
    RunSeconds(4);
    EXPECT_THAT(Link.Answer(), StartsWith("follow_mission_add ")) << "it has not, so it is offered again";
    generation.Dispose();
}
}

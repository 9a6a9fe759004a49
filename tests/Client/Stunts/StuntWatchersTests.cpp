/*
 * Moves a real bike through the air and checks what the watchers report of jumps, turns and
 * landings. The constructor mounts the rider first, since Bike() needs a bike to be there. Poses
 * are set directly and frames are run after each, as the watchers follow the bike from frame to
 * frame.
 */
#include "Client/Player/PlayerTest.h"
#include "Client/Stunts/StuntWatchers.h"
#include "Engine/Physics/RigidBody.h"
#include "Shared/User/Parts/UserStunts.h"

namespace Testing
{
namespace
{
using namespace Game;

class StuntWatchersTest : public PlayerTest
{
public:
    StuntWatchersTest()
    {
        Ride();
        RunFrames(30);
    }

    BikePhysics& Bike() const { return Own.Bike().Value()->Physics(); }

    /// Turns the bike where it is, in steps that the watchers can follow.
    void TurnTo(Vector3 degrees)
    {
        constexpr int Steps = 10;
        // Remembers the angles reached, so that the next turn goes on from there.
        const Vector3 from = std::exchange(_turned, degrees);
        for (int step = 1; step <= Steps; ++step)
        {
            // The product is formed before the division, so no step is lost to whole numbers. From
            // 0 to -365 each step turns 36.5 degrees. The fixed height keeps the bike off the
            // ground.
            Bike().ResetState({0, 30, 0}, Quaternion::FromEuler(from + (degrees - from) * step / Steps));
            RunFrames(2);
        }
    }

private:
    Vector3 _turned;
};

TEST_F(StuntWatchersTest, OnlyAFlightThatIsLongEnoughForEveryEquippedStuntCounts)
{
    const StuntConditionWatcher watcher(Me().Stunts(), *GameData, Own);
    int jumps = 0;
    std::ignore = watcher.StuntsAvailable().When(true).Subscribe([&] { ++jumps; });
    // Lifts the bike, lets it fall and settle, and returns the jumps counted since the last call.
    const auto hop = [&](float metres) {
        Bike().Rigidbody().SetPose(Bike().Rigidbody().Position() + Vector3::Up * metres, {});
        RunFrames(240);
        EXPECT_FALSE(watcher.StuntsAvailable().Value());
        return std::exchange(jumps, 0);
    };

    Own.Reset({5, 0, 5}, {}, "test");
    EXPECT_EQ(hop(0), 0) << "a bike that is stood up";
    EXPECT_EQ(hop(0.8f), 1);
    SetSection("stunts",
               R"({"availableStunts": [{"code": "swallow"}], "equippedStunts": [{"code": "swallow", "button": 0}]})");
    // The same height counted before; with a stunt equipped the flight has become too short for
    // it.
    EXPECT_EQ(hop(0.8f), 0);
    EXPECT_EQ(hop(4), 1);
    Bike().Rigidbody().SetPose({5, 30, 5}, {});
    RunFrames(120);
    EXPECT_TRUE(watcher.StuntsAvailable().Value());
    Own.Reset({5, 20, 5}, {}, "the reset key");
    EXPECT_FALSE(watcher.StuntsAvailable().Value()) << "that is no landing, but the jump's end";
    RunFrames(240);
    // Drops the count of the long flight, which was no hop.
    jumps = 0;
    SetSection("stunts", R"({"availableStunts": [], "equippedStunts": []})");
    // Even a high flight counts for nothing when the player has no stunts at all.
    EXPECT_EQ(hop(4), 0);
}

TEST_F(StuntWatchersTest, ASwingCountsFromItsOneEndToTheOtherAndTheRestOfALoopAtTheStop)
{
    StuntRotationWatcher watcher(Own);
    int wideTurns = 0;
    std::vector<float> pitches;
    std::ignore = watcher.HorizontalStunt().Subscribe([&] { ++wideTurns; });
    std::ignore = watcher.CurrentVerticalRotationEnded().Subscribe([&](float pitch) { pitches.push_back(pitch); });

    watcher.ResetWatch();
    TurnTo({0, -50, 0});
    // From -50 to 38 the swing is 88 degrees and not yet wide; at 43 it is 93.
    TurnTo({0, 38, 0});
    EXPECT_EQ(wideTurns, 0);
    TurnTo({0, 43, 0});
    EXPECT_EQ(wideTurns, 1);

    // The loop is reported once it is complete. The remaining 100 degrees come at the first stop,
    // and the second stop adds nothing.
    TurnTo({-365, 43, 0});
    TurnTo({-465, 43, 0});
    watcher.StopWatch();
    watcher.StopWatch();
    EXPECT_THAT(pitches, testing::ElementsAre(testing::FloatNear(-365, 3), testing::FloatNear(-100, 3)));
}

TEST_F(StuntWatchersTest, TheLandingAfterAFlipIsRatedByItsAngleToTheGround)
{
    const StuntFlipWatcher flips(Own, 45);
    const StuntLandingWatcher watcher(flips, Own, 10, 25);
    std::vector<LandingResult> ratings;
    std::ignore = watcher.Landing().Subscribe([&](LandingResult rating) { ratings.push_back(rating); });

    const struct
    {
        float PitchInAir;
        float PitchAtLanding;
        // A flip needs 45 degrees in the air. Then up to 10 at the landing are ideal and up to 25
        // good; 32 earn no rating, and neither does a perfect landing after only 30 in the air.
        std::vector<LandingResult> Ratings;
    } cases[] = {{-60, -5, {LandingResult::Ideal}}, {60, -18, {LandingResult::Good}}, {-60, -32, {}}, {-30, 0, {}}};
    for (const auto& [inAir, atLanding, expected] : cases)
    {
        Own.Reset({0, 2, 0}, {}, "test");
        RunFrames(3);
        for (const float pitch : {inAir, atLanding})
        {
            // Only the rotation changes; the bike keeps its place in the fall.
            Bike().Rigidbody().SetPose(Bike().Rigidbody().Position(), Quaternion::FromEuler(pitch, 0, 0));
            RunFrames(4);
        }
        RunFrames(120);
        EXPECT_EQ(std::exchange(ratings, {}), expected) << inAir << ", " << atLanding;
    }
}
}
}

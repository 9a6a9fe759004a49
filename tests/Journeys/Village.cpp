/*
 * Rides the bike through the village world and fails on resets, vertical jolts or lost ground
 * contact. The long ride leaves the steering to the script; the full-speed tests put the bike down
 * themselves, let it settle and then overwrite its velocity after each physics update. Handlers on
 * the bike's signals gather the worst value in locals, which the test compares with a limit once
 * the stretch is done.
 */
#include "Client/City/CitySpots.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Physics/RigidBody.h"
#include "Journeys/Fixture/Journey.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;

namespace
{
class Village : public Testing::Journey
{
protected:
    Village() { World = "Village"; }
};

TEST_F(Village, ARiderFindsEveryStreetAndSpotWithoutAResetOrAJolt)
{
    Start();
    Play("hold Up 4; shot avenue.png");
    const RigidBody& body = OwnBike().Rigidbody();
    int resets = 0;
    float climb = 0;
    float jolt = 0;
    // Declared after the counters that the handlers capture by reference, so the slots are
    // destroyed before them.
    DisposableSlot counting, feeling;
    counting = OwnBike().OnReset().Subscribe([&] { ++resets; }); // a crash ends in one too
    // The jolt is the change of vertical speed from one update to the next: with 0.1 before and
    // 0.25 now it is 0.15. The exchange stores the new speed for the next update.
    feeling = OwnBike().OnPhysicsUpdated().Subscribe(
        [&] { jolt = std::max(jolt, std::abs(body.Velocity().Y - std::exchange(climb, body.Velocity().Y))); });
    const auto rideTo = [&](const std::string& name, Vector3 place) {
        Play(Format("ride to {0} {1} {2} within 45", place.X, place.Y, place.Z));
        // Reading also clears the count, so a reset is blamed on the ride in which it happened.
        EXPECT_EQ(std::exchange(resets, 0), 0) << name;
        EXPECT_NEAR(body.Position().Y, place.Y, 1) << name;
    };

    // In the long bend it has to turn round, where the road is narrow and curved.
    const CitySpots& city = The<CitySpots>();
    for (const char* street : {"EastAvenue", "PondRoad", "Bridge", "SouthRoad", "FarmRoad", "LongBend", "HillRoad",
                               "WestAvenue", "ChurchStreet", "NorthRoad", "MillLane", "HighStreet"})
    {
        rideTo(street, city.OnStreet(street, 45).value().Position);
        // Only the streets are held to this limit; the rides to the spots below check resets and
        // height.
        EXPECT_LT(std::exchange(jolt, 0), 0.2f) << street;
    }
    // The kerb is behind a lamp, so it is reached with the traffic, as from the straight, and not by a turn before it.
    for (const char* spot : {"Yard", "Straight", "Kerb", "Square"})
        rideTo(spot, city.Spots.At(spot).Position);
    Play("shot square.png");
}

TEST_F(Village, ARiderDoesNotGoRoundItsGoalForGood)
{
    Start();
    // The goal is only about 4.6 away over the ground, and the bike is already turning when the
    // ride begins.
    Play("put at -77.1 -1.5 -121.8; press Up; hold Left 1.3; release Up; ride to -74.3 -1.9 -125.4 within 45");
    Play("put at -54.5 -1.5 -121.1; press Up; hold Right 1.4; release Up; ride to -54.8 -1.9 -125.8 within 45");
}

TEST_F(Village, ABikeCrossesEverySeamAtFullSpeedWithoutAJolt)
{
    constexpr float Speed = 55;
    constexpr float RunUp = 8;
    Start();
    for (const auto& [street, line] : The<CitySpots>().Streets)
        for (const float along : {RunUp, -RunUp})
        {
            CityPose pose = The<CitySpots>().OnStreet(street, along).value();
            // One of the two starts is turned about, so the seams are met in both directions.
            pose.Heading += along > 0 ? 180 : 0;
            OwnBike().ResetState(pose.Position + Vector3::Up * 0.6f, pose.Rotation());
            Play("pass 2");

            RigidBody& body = OwnBike().Rigidbody();
            float worst = 0;
            // After the bike's own step, which would bring it back to the speed of its gear.
            DisposableSlot pushing;
            // Subscribed only after the bike has settled, or the drop from 0.6 would count as a
            // jolt.
            pushing = OwnBike().OnPhysicsUpdated().Subscribe([&] {
                worst = std::max(worst, std::abs(body.Velocity().Y));
                body.SetVelocity(pose.Rotation() * Vector3{0, body.Velocity().Y, Speed});
            });
            // 2 * 8 - 1 = 15, so the bike goes 8 to the seam and 7 beyond it.
            WaitUntil("the bike is past the seam",
                      [&] { return Distance(body.GetTransform().Position(), pose.Position) > 2 * RunUp - 1; });
            EXPECT_LT(worst, 0.3f) << street << " " << along;
            EXPECT_TRUE(OwnBike().IsAllWheelsGrounded().Value()) << street << " " << along;
        }
}

TEST_F(Village, ABikeTakesTheCurbOfTheSquareAtFullSpeed)
{
    constexpr float Speed = 55;
    Start();
    // From the middle of the crossing over the square's corner, where no lamp stands; then from the avenue, aslant.
    for (const auto& [x, heading, metres] : {std::array{2.0f, 42.0f, 24.0f}, {-22, 76, 48}})
    {
        const CityPose pose{{x, 0.6f, 0}, heading};
        OwnBike().ResetState(pose.Position, pose.Rotation());
        Play("pass 2");

        RigidBody& body = OwnBike().Rigidbody();
        // Taken after settling, so the climb is measured from the resting height.
        const Vector3 start = body.GetTransform().Position();
        float highest = 0;
        DisposableSlot pushing;
        pushing = OwnBike().OnPhysicsUpdated().Subscribe([&] {
            highest = std::max(highest, body.GetTransform().Position().Y - start.Y);
            body.SetVelocity(pose.Rotation() * Vector3{0, body.Velocity().Y, Speed});
        });
        WaitUntil("the bike is on the square",
                  [&] { return Distance(body.GetTransform().Position(), start) > metres; });
        const Vector3 end = body.GetTransform().Position();
        // Heading 42 from x 2 leads after 24 metres to about x 18, z 18; heading 76 from x -22
        // leads after 48 to about x 25, z 12.
        EXPECT_TRUE(end.X > 6 && end.Z > 9) << "not on the sidewalk at " << end.X << ", " << end.Z;
        EXPECT_LT(highest, 0.3f) << heading;
        EXPECT_FALSE(OwnBike().IsCrashed().Value()) << heading;
    }
}
}

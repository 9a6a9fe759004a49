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

TEST_F(Village, ARiderFindsTheWayRoundIt)
{
    Start();
    Play("hold Up 4; shot avenue.png; ride to SmallRamp; shot square.png");
    const Vector3 bridge = The<CitySpots>().OnStreet("Bridge", 80).value().Position;
    Play(Format("ride to {0} {1} {2}; shot bridge.png", bridge.X, bridge.Y, bridge.Z));
    EXPECT_FALSE(OwnBike().IsCrashed().Value());
    EXPECT_NEAR(OwnBike().Rigidbody().GetTransform().Position().Y, bridge.Y, 1.5f);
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
            pose.Heading += along > 0 ? 180 : 0;
            OwnBike().ResetState(pose.Position + Vector3::Up * 0.6f, pose.Rotation());
            Play("pass 2");

            RigidBody& body = OwnBike().Rigidbody();
            float worst = 0;
            // After the bike's own step, which would bring it back to the speed of its gear.
            DisposableSlot pushing;
            pushing = OwnBike().OnPhysicsUpdated().Subscribe([&] {
                worst = std::max(worst, std::abs(body.Velocity().Y));
                body.SetVelocity(pose.Rotation() * Vector3{0, body.Velocity().Y, Speed});
            });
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
        EXPECT_TRUE(end.X > 6 && end.Z > 9) << "not on the sidewalk at " << end.X << ", " << end.Z;
        EXPECT_LT(highest, 0.3f) << heading;
        EXPECT_FALSE(OwnBike().IsCrashed().Value()) << heading;
    }
}
}

/*
 * Rides a two-wheeled body over floors, seams, kerbs, ramps and into a wall, checking height,
 * grounding and penetration after single steps. A bike is built first, then a simple rider
 * overwrites its velocities before a step is run, and the assertions read the wheels' ground hits.
 * The fixture's pointers refer to the latest bike, so tests with several cases destroy one before
 * adding the next. The scrape counter belongs to the fixture and carries over between bikes.
 */
#include "Engine/Physics/PhysicsTest.h"
#include "Engine/Physics/WheelCollider.h"

namespace Testing
{
namespace
{
// Both wheels together carry 1962 N at rest, so one of them carries 981 N.
constexpr float Weight = 200 * 9.81f;

/// A bike of 200 kg whose origin and centre of mass are on the ground between its wheels.
class WheelTest : public PhysicsTest
{
protected:
    // The box spans heights 0.5 to 1.2, which leaves the wheels to meet the ground before the
    // frame does.
    void AddBike(Vector3 position, Quaternion rotation = {})
    {
        SceneObject& bike = Place("Bike", position, rotation);
        bike.AddComponent<BoxCollider>(Vector3{0.3f, 0.7f, 1.7f}, Vector3{0, 0.85f, 0});
        _body = &bike.AddComponent<RigidBody>(200.0f);
        // With the centre of mass at ground level, leaning and turning pivot there and do not
        // shift the bike's position.
        _body->SetCenterOfMass({});
        _front = &Place("Front", {0, 0.45f, 0.7f}, {}, &bike).AddComponent<WheelCollider>();
        _rear = &Place("Rear", {0, 0.45f, -0.7f}, {}, &bike).AddComponent<WheelCollider>();
        // Wheels standing on the ground do not raise this event, so the count tells of the frame
        // touching something.
        _body->OnContactBegun().Subscribe([this] { ++_scrapes; }).AddTo(_subscriptions);
    }

    /// One step like a rider's: keeps the speed along the ground, the heading and the lean, and leaves the rest.
    void Ride(Vector3 heading, float speed, float lean = 0)
    {
        const Vector3 normal = _rear->IsGrounded() ? _rear->Ground()->Normal : Vector3::Up;
        // In the air the velocity is left to gravity. On the ground the part along the normal is
        // kept, so the suspension can still push and settle.
        if (_rear->IsGrounded())
            _body->SetVelocity(ProjectOnPlane(heading, normal).Normalized() * speed +
                               Project(_body->Velocity(), normal));

        const Transform& bike = _body->GetTransform();
        // Removing the forward part of world up first makes the lean independent of how steeply
        // the bike points up or down.
        const Vector3 wantedUp =
            Quaternion::FromAngleAxis(lean, bike.Forward()) * ProjectOnPlane(Vector3::Up, bike.Forward());
        const float roll = Math::Radians(SignedAngle(bike.Up(), wantedUp, bike.Forward()));
        const float yaw = Math::Radians(SignedAngle(bike.Forward().WithY(0), heading, Vector3::Up));
        const Vector3 pitch = Project(_body->AngularVelocity(), Cross(Vector3::Up, heading));
        // Dividing the angle by the step closes the whole error in one step: 1 degree is 0.0175
        // rad, which over 0.02 s asks for 0.87 rad/s. Pitch is passed through, so the ground
        // decides it.
        _body->SetAngularVelocity(pitch + (bike.Forward() * roll + Vector3::Up * yaw) / Time::PhysicsStep);
        RunFrames();
    }

    // How far the wheel's lowest point lies below the ground it found, measured along the ground's
    // normal. Positive means sunk in; a wheel in the air gives 0.
    static float Depth(const WheelCollider& wheel)
    {
        const Vector3 bottom = wheel.WorldPosition() - wheel.GetTransform().Up() * wheel.Radius();
        return wheel.IsGrounded() ? Dot(wheel.Ground()->Point - bottom, wheel.Ground()->Normal) : 0;
    }

    RigidBody* _body = nullptr;
    WheelCollider* _front = nullptr;
    WheelCollider* _rear = nullptr;
    int _scrapes = 0;
};

TEST_F(WheelTest, AWrittenVelocityIsCoveredExactlyAtTheRestingHeight)
{
    MeshCollider& floor = AddFloor();
    // The quarter turn points the bike along X, which puts the front wheel at -5 + 0.7 = -4.3.
    AddBike({-5, 0.1f, 0}, Quaternion::FromEuler(0, 90, 0));
    RunSeconds(3);
    EXPECT_THAT(_body->Position(), IsNear(Vector3{-5, 0, 0}));
    EXPECT_THAT(_front->WorldPosition(), IsNear(Vector3{-4.3f, 0.3f, 0}));
    EXPECT_NEAR(_front->Ground().value().Force, Weight / 2, 1);
    EXPECT_EQ(_front->Ground()->Collider.Get(), &floor);

    // 50 steps of 0.02 s at 10 m/s cover 10 m, from -5 to 5, with no loss to friction or
    // suspension.
    for (int step = 0; step < 50; ++step)
    {
        _body->SetVelocity({10, 0, 0});
        RunFrames();
        ASSERT_NEAR(_body->Position().Y, 0, 1e-4f);
    }
    EXPECT_NEAR(_body->Position().X, 5, 1e-3f);

    // Without its front wheel the bike must tip forward, which shows that the wheel was carrying
    // it.
    _front->SetEnabled(false);
    RunFrames(10);
    EXPECT_FALSE(_front->IsGrounded());
    EXPECT_LT(_body->GetTransform().Forward().Y, -0.05f);
}

TEST_F(WheelTest, AtTopSpeedAndAnyLeanItIsSteadyOverSeamsFarFromTheOrigin)
{
    // The pieces stand 60 apart, matching 50 * 1.2, so the ride also crosses joints between
    // separate meshes.
    for (int piece = 0; piece < 4; ++piece)
        AddMesh(Tiles(4, 50, 1.2f), {2000, 40, 2000 + piece * 60.0f});
    for (const float lean : {0.0f, 30.0f, -60.0f})
    {
        SCOPED_TRACE(lean);
        AddBike({2000, 40, 1976}, Quaternion::FromEuler(0, 0, lean));
        for (int step = 0; step < 180; ++step)
        {
            Ride(Vector3::Forward, 60, lean);
            ASSERT_TRUE(_front->IsGrounded() && _rear->IsGrounded());
            ASSERT_THAT(_body->Position().XY(), IsNear(Vector2{2000, 40}));
        }
        // 180 steps of 1.2 m lead from 1976 to 2192, so losing little more than a step's travel
        // would fail.
        EXPECT_GT(_body->Position().Z, 2190);
        EXPECT_EQ(_scrapes, 0);
        _body->GetSceneObject().DestroyImmediate();
    }
}

TEST_F(WheelTest, AKerbLiftsItWithoutAKickOrLossOfSpeed)
{
    AddBlock({0, -1, 0}, {1000, 2, 1000});
    // The kerb's top is at 0.15 and its edge at z = 0. At heading 85 the bike meets that edge at a
    // shallow 5 degrees.
    AddBlock({0, 0, 200}, {1000, 0.3f, 400});
    struct Case
    {
        float Speed, Heading, Lean;
    };
    for (const auto [speed, angle, lean] : {Case{3, 0, 0}, Case{60, 0, 0}, Case{20, 85, -55}, Case{20, 85, 55}})
    {
        SCOPED_TRACE(testing::Message() << speed << " m/s, lean " << lean);
        const Vector3 heading = Quaternion::FromEuler(0, angle, 0) * Vector3::Forward;
        // Starting one second before the origin, 150 steps or 3 s must end two seconds beyond it,
        // at 2 * speed.
        AddBike(heading * -speed, Quaternion::FromEuler(0, angle, lean));
        for (int step = 0; step < 150; ++step)
        {
            Ride(heading, speed, lean);
            ASSERT_TRUE(_front->IsGrounded() || _rear->IsGrounded());
            // A rear wheel in the air passes as if on level ground; one on the ground must not
            // take the kerb's side or edge for its normal.
            ASSERT_GT(_rear->Ground().value_or(GroundHit{.Normal = Vector3::Up}).Normal.Y, 0.99f);
            ASSERT_LT(_body->Position().Y, 0.19f);
        }
        EXPECT_NEAR(_body->Position().Y, 0.15f, 0.002f);
        EXPECT_NEAR(Dot(_body->Position(), heading), 2 * speed, 0.03f * speed);
        _body->GetSceneObject().DestroyImmediate();
    }
}

TEST_F(WheelTest, ALandingNeitherSinksNorBounces)
{
    AddMesh(Tiles(4, 100, 6), {0, 0, 280});
    struct Case
    {
        float Height, Speed, Pitch;
    };
    for (const auto [height, speed, pitch] : {Case{3, 0, 0}, Case{3, 60, -10}, Case{3, 30, 15}, Case{20, 30, 0}})
    {
        SCOPED_TRACE(testing::Message() << height << " m, " << speed << " m/s");
        AddBike({0, height, 0}, Quaternion::FromEuler(pitch, 0, 0));
        // The rider does not write velocity in the air, so the forward speed has to be given here.
        _body->SetVelocity({0, 0, speed});
        while (!_front->IsGrounded() || !_rear->IsGrounded())
        {
            Ride(Vector3::Forward, speed);
            // Also ends the loop if the bike falls through the floor, where the wheels would find
            // no ground.
            ASSERT_GT(_body->Position().Y, -1);
        }
        for (int step = 0; step < 50; ++step)
        {
            // Checked before riding on, so the very step of the landing is judged too.
            ASSERT_LT(std::max(Depth(*_front), Depth(*_rear)), 0.005f);
            ASSERT_LT(_body->Position().Y, 0.15f);
            Ride(Vector3::Forward, speed);
        }
        EXPECT_NEAR(_body->Position().Y, 0, 0.002f);
        EXPECT_EQ(_scrapes, 0);
        _body->GetSceneObject().DestroyImmediate();
    }
}

TEST_F(WheelTest, ARampIsFollowedAtAnySpeed)
{
    const Quaternion slope = Quaternion::FromEuler(-15, 0, 0);
    AddMesh(Tiles(4, 40, 4));
    AddMesh(Tiles(4, 40, 4)).GetTransform().SetRotation(slope);
    for (const float speed : {5.0f, 20.0f, 41.0f, 55.0f, 60.0f})
    {
        SCOPED_TRACE(speed);
        // Half a second before the foot of the ramp: at 60 m/s that is z = -30, and 80 steps of
        // 1.2 m lead well up the slope.
        AddBike({0, 0, -speed / 2});
        for (int step = 0; step < 80; ++step)
        {
            Ride(Vector3::Forward, speed);
            ASSERT_LT(std::max(Depth(*_front), Depth(*_rear)), 0.005f);
            ASSERT_TRUE(_front->IsGrounded() || _rear->IsGrounded()) << step;
        }
        EXPECT_THAT(_body->Rotation(), IsNear(slope, 0.5f));
        EXPECT_EQ(_scrapes, 0);
        _body->GetSceneObject().DestroyImmediate();
    }
}

TEST_F(WheelTest, AWallStopsItAtTopSpeed)
{
    AddMesh(Tiles(4, 40, 4));
    AddMesh(Tiles(4, 4, 4)).GetTransform().SetRotation(Quaternion::FromEuler(-90, 0, 0));
    // A step covers 1.2 m, so starts 0.3 apart meet the wall at four different phases of a step.
    for (const float start : {-10.0f, -10.3f, -10.6f, -10.9f})
    {
        AddBike({0.2f, 0, start});
        for (int step = 0; step < 15; ++step)
        {
            Ride(Vector3::Forward, 60);
            ASSERT_LT(_body->GetSceneObject().Find<Collider>()->WorldBounds().Center.Z, -0.2f);
        }
        // A scrape proves that the frame did reach the wall; resetting the count keeps one start
        // from vouching for the next.
        EXPECT_GT(std::exchange(_scrapes, 0), 0);
        _body->GetSceneObject().DestroyImmediate();
    }
}
}
}

/*
 * Tests how rigid bodies and ragdoll joints move over many frames, mostly against values worked
 * out by hand from mass, speed and the physics step of 0.02 seconds. Forces and poses are set
 * between frames, RunFrames or RunSeconds lets the simulation act on them, and the result is read
 * from the body or its transform. The two can differ: the body has the simulated pose, and the
 * transform may show an interpolated one. The ragdoll tests build chains of limbs from parent to
 * child, with a joint at each limb's origin.
 */
#include "Engine/Physics/PhysicsTest.h"
#include "Engine/Physics/RagdollJoint.h"

namespace Testing
{
namespace
{
using RigidBodyTest = PhysicsTest;

TEST_F(RigidBodyTest, GravityAndAccelerationAreAddedOnceBeforeTheMove)
{
    RigidBody& body = AddCrate({});
    body.SetVelocity({10, 0, 0});
    body.AddAcceleration({0, 0, 20});
    body.AddAcceleration({0, 0, 30});
    body.AddImpulse({10, 0, 0});
    RunFrames();
    // The impulse of 10 on mass 10 adds 1 along x, gravity adds -9.81 * 0.02 = -0.1962, and the
    // two accelerations together add 50 * 0.02 = 1 along z. The position uses this new velocity,
    // not the one before the step.
    EXPECT_THAT(body.Velocity(), IsNear(Vector3{11, -0.1962f, 1}, 1e-6f));
    EXPECT_THAT(body.GetTransform().Position(), IsNear(body.Velocity() * Time::PhysicsStep, 1e-6f));

    body.SetUsesGravity(false);
    body.SetLocalAngularVelocity({1, 2, 3});
    // Over five seconds nothing may change, so accelerations last for one step only and neither
    // velocity is damped by default.
    RunSeconds(5);
    EXPECT_THAT(body.Velocity(), IsNear(Vector3{11, -0.1962f, 1}, 1e-6f));
    EXPECT_THAT(body.LocalAngularVelocity(), IsNear(Vector3{1, 2, 3}));
}

TEST_F(RigidBodyTest, MovingTheCenterOfMassDoesNotMoveTheObject)
{
    RigidBody& body = AddCrate({0, 10, 0});
    body.SetUsesGravity(false);
    body.SetPose({0, 10, 0}, Quaternion::FromEuler(0, 90, 0));
    body.SetVelocity({5, 0, 0});
    RunFrames(10);
    // The body is turned by 90 degrees, so its z axis points along world x and the centre of mass
    // now lies 0.5 ahead of the origin.
    body.SetCenterOfMass({0, 0, 0.5f});
    EXPECT_THAT(body.Position(), IsNear(Vector3{1, 10, 0}));
    RunFrames(10);
    EXPECT_THAT(body.GetTransform().Position(), IsNear(Vector3{2, 10, 0}));

    body.SetVelocity({});
    body.SetAngularVelocity({0, Math::Pi, 0});
    // The origin is at 2 and the centre at 2.5, so half a turn carries the origin round to 3.
    RunSeconds(1);
    EXPECT_THAT(body.Position(), IsNear(Vector3{3, 10, 0})) << "half a turn about the new centre";
}

TEST_F(RigidBodyTest, ABoxComesToRestSleepsAndFallsWhenItsSupportGoes)
{
    MeshCollider& floor = AddFloor();
    RigidBody& body = AddCrate({0.3f, 3, 0.2f});
    RunSeconds(5);
    EXPECT_NEAR(body.Position().Y, 0.5f, 0.01f);
    EXPECT_TRUE(body.IsSleeping());

    // The body is asleep by now, so losing its support has to wake it. A second of free fall is
    // almost 5 metres.
    floor.SetEnabled(false);
    RunSeconds(1);
    EXPECT_LT(body.Position().Y, -3);
}

TEST_F(RigidBodyTest, MaterialsDecideSlidingAndBouncingAndSeamsDoNotTrip)
{
    PhysicsMaterial ice;
    ice.Friction = 0;
    // Taking the minimum lets the zero win whatever friction the floor has; the rubber takes the
    // maximum for the same reason.
    ice.FrictionMix = SurfaceMix::Minimum;
    PhysicsMaterial rubber;
    rubber.Bounciness = 0.8f;
    rubber.BouncinessMix = SurfaceMix::Maximum;

    AddFloor();
    RigidBody& plain = AddCrate({-15, 0.5f, -5});
    RigidBody& icy = AddCrate({-15, 0.5f, 0.3f});
    icy.GetSceneObject().Find<Collider>()->SetMaterial(&ice);
    // Lets both crates settle first, so that only friction acts on the slide.
    RunSeconds(1);
    SceneObject& ball = Place("Ball", {0, 5.5f, 10});
    ball.AddComponent<SphereCollider>().SetMaterial(&rubber);
    ball.AddComponent<RigidBody>();
    plain.SetVelocity({5, 0, 0});
    icy.SetVelocity({15, 0, 0});

    // The ball falls 5 metres in about 1 second and rises for about 0.8, so it is near the top of
    // its bounce now.
    RunSeconds(1.8f);
    // The braking distance is v * v / (2 * friction * g), here 25 / 11.77, or about 2.1 metres
    // with friction 0.6.
    EXPECT_NEAR(plain.Position().X, -15 + 25 / (2 * 0.6f * 9.81f), 0.2f);
    // The icy crate has crossed 27 metres of tiles by now, and catching on a seam between
    // triangles would have cost it speed.
    EXPECT_THAT(icy.Velocity(), IsNear(Vector3{15, 0, 0}, 0.1f));
    // A bounciness of 0.8 returns 0.8 of the speed and so 0.64 of the height.
    EXPECT_NEAR(ball.GetTransform().Position().Y, 0.5f + 5 * 0.64f, 0.25f);
}

TEST_F(RigidBodyTest, AFastBodyStopsAtAThinWallAndReportsItsFullSpeed)
{
    // Turned on its side, the flat mesh becomes a wall without thickness at x = 10 whose front
    // faces the body.
    AddMesh(Tiles(4, 4, 2), {10, 0, 0}).GetTransform().SetRotation(Quaternion::FromEuler(0, 0, 90));
    RigidBody& body = AddCrate({0, 1, 0.3f}, Vector3::One * 0.2f);
    body.SetUsesGravity(false);
    // This is 1.2 metres in a step for a cube 0.2 wide, so testing only the end of each step would
    // miss the wall.
    body.SetVelocity({60, 0, 0});
    std::vector<Contact> contacts;
    body.OnContactBegun().Subscribe([&](const Contact& contact) { contacts.push_back(contact); }).AddTo(_subscriptions);
    RunSeconds(0.5f);
    EXPECT_THAT(body.Position(), IsNear(Vector3{9.9f, 1, 0.3f}, 0.1f));
    ASSERT_FALSE(contacts.empty());
    // The contact must give the speed from before the impact, not what is left of it.
    EXPECT_THAT(contacts[0].RelativeVelocity, IsNear(Vector3{-60, 0, 0}));
}

TEST_F(RigidBodyTest, AKinematicBodyPushesASleepingOne)
{
    AddFloor();
    RigidBody& crate = AddCrate({0, 0.5f, 0});
    crate.Sleep();
    // The car's underside is 0.2 above the floor, so it touches only the crate.
    RigidBody& car = AddCrate({-5, 0.7f, 0}, {2, 1, 2});
    car.SetKinematic(true);
    for (int step = 1; step <= 100; ++step)
    {
        car.GetTransform().SetPosition({-5 + step * 0.1f, 0.7f, 0});
        RunFrames();
    }
    EXPECT_THAT(car.Velocity(), IsNear(Vector3{5, 0, 0}));
    // The car stops at 5 with its front at 6, and half a crate more makes 6.5.
    EXPECT_NEAR(crate.Position().X, 6.5f, 0.3f);
}

TEST_F(RigidBodyTest, AKinematicBodyIsAsFastAsItIsMovedAtAnyFrameRate)
{
    constexpr float Speed = 5;
    for (const Phase mover : {Phase::Frame, Phase::PhysicsStep})
        for (const float frameRate : {20, 30, 60, 144})
        {
            SCOPED_TRACE(frameRate);
            RigidBody& car = AddCrate({});
            car.SetKinematic(true);
            // Lives for one round, so the callbacks end before the next car is made.
            DisposableGroup hooks;
            Loop::Subscribe(mover, [&] {
                car.GetTransform().SetPosition(car.GetTransform().Position() + Vector3{Speed * Time::Delta(), 0, 0});
            }).AddTo(hooks);
            // The speed is recorded only after these frames, once the car is under way.
            RunFrames(5, 1 / frameRate);
            std::vector<float> speeds;
            Loop::Subscribe(Phase::PhysicsStepEnd, [&] { speeds.push_back(car.Velocity().X); }).AddTo(hooks);
            RunFrames(30, 1 / frameRate);
            EXPECT_THAT(speeds, testing::Each(testing::FloatNear(Speed, 0.01f)));
        }
}

TEST_F(RigidBodyTest, InterpolationIsSeenByFramesOnly)
{
    RigidBody& body = AddCrate({});
    body.SetUsesGravity(false);
    body.SetInterpolates(true);
    body.SetVelocity({50, 0, 0});
    float seenInStep = 0;
    Loop::Subscribe(Phase::PhysicsStep, [&] { seenInStep = body.GetTransform().Position().X; }).AddTo(_subscriptions);

    RunFrames(1, 0.025f);
    // One step of 0.02 has moved the body from 0 to 1. The 0.005 left over are a quarter of a
    // step, so the transform shows 0.25.
    EXPECT_NEAR(body.GetTransform().Position().X, 0.25f, 1e-4f);
    EXPECT_NEAR(body.Position().X, 1, 1e-4f);
    RunFrames(1, 0.025f);
    // The second step must start from the simulated 1, not from the 0.25 that was on show.
    // Afterwards half a step is left over, which gives 1.5 between 1 and 2.
    EXPECT_NEAR(seenInStep, 1, 1e-4f);
    EXPECT_NEAR(body.GetTransform().Position().X, 1.5f, 1e-4f);

    body.GetTransform().SetPosition({100, 0, 0});
    // Too short for another step, so the frame only shows the pose again and must not blend it
    // with the old one.
    RunFrames(1, 0.005f);
    EXPECT_EQ(body.GetTransform().Position().X, 100) << "a jump is not smeared";
}

TEST_F(RigidBodyTest, ABodyThatStartsAtNoPlaceGoesWhereItIsPutNext)
{
    RigidBody& body = AddCrate({NAN, 0, 0});
    body.SetKinematic(true);
    RunFrames();
    body.GetTransform().SetPosition({10, 0, 0});
    // The bad first position must not stick: once the transform is finite, queries find the body
    // there.
    EXPECT_TRUE(Physics::CastRay({{10, 5, 0}, Vector3::Down}));
}

TEST_F(RigidBodyTest, ABodyThatAStepLosesIsStoppedAndCanGoOn)
{
    AddFloor();
    RigidBody& body = AddCrate({0, 0.5f, 0});
    RunFrames();
    // Spoils the result of the next step from within, past the checks on velocity and position.
    body.SetDamping(NAN, 0);
    RunFrames(3);
    // One message for three frames: the loss is reported once and not again at each step.
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Block was stopped")));
    body.SetDamping(0, 0);
    RunSeconds(1);
    EXPECT_THAT(body.GetTransform().Position(), IsNear(Vector3{0, 0.5f, 0}, 0.01f));
}

TEST_F(RigidBodyTest, NumbersThatAreNotFiniteAreRefused)
{
    RigidBody& body = AddCrate({});
    RunFrames();
    body.SetVelocity({NAN, 0, 0});
    body.GetTransform().SetPosition({0, Math::Infinity, 0});
    RunFrames();
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("finite velocity")));
    // Both values were turned away, so the body just fell for two steps: 0.0039 and then 0.0078.
    // Only the velocity leaves an error.
    EXPECT_THAT(body.GetTransform().Position(), IsNear(Vector3{0, -0.0118f, 0}));
}

class RagdollTest : public PhysicsTest
{
protected:
    RigidBody& AddLimb(RigidBody* parent, Vector3 position, float length, float radius, float mass,
                       RagdollJoint::Settings joint = {})
    {
        // The object's origin is the pivot. A negative length makes the capsule hang down from it,
        // and a positive one makes it stand up.
        SceneObject& object = Place("Limb", position, {}, parent ? &parent->GetSceneObject() : nullptr);
        object.AddComponent<CapsuleCollider>(radius, std::abs(length), Vector3{0, length / 2, 0});
        RigidBody& body = object.AddComponent<RigidBody>(mass);
        // The root has no parent and so no joint; for the others the joint comes after the body.
        if (parent)
            object.AddComponent<RagdollJoint>(joint);
        _limbs.push_back(&body);
        return body;
    }

    void AddRagdoll(Vector3 position, Quaternion rotation)
    {
        RigidBody& hips = AddLimb(nullptr, position, 0.28f, 0.13f, 12);
        RigidBody& chest = AddLimb(&hips, {0, 0.28f, 0}, 0.32f, 0.14f, 16);
        AddLimb(&chest, {0, 0.36f, 0}, 0.22f, 0.1f, 5);
        for (const float side : {-1.0f, 1.0f})
        {
            RigidBody& thigh = AddLimb(&hips, {side * 0.1f, 0, 0}, -0.44f, 0.08f, 8, {.MinBend = -90, .MaxBend = 20});
            // Bend limits that start at 0 and no swing make a hinge that gives way to one side
            // only. The lower arm below bends the other way.
            AddLimb(&thigh, {0, -0.44f, 0}, -0.46f, 0.06f, 5, {.MinBend = 0, .MaxBend = 120, .Swing = 0});
            RigidBody& arm = AddLimb(&chest, {side * 0.23f, 0.28f, 0}, -0.3f, 0.05f, 3, {.Swing = 60});
            AddLimb(&arm, {0, -0.3f, 0}, -0.32f, 0.04f, 2, {.MinBend = -120, .MaxBend = 0, .Swing = 0});
        }
        // Comes last, when all limbs are children of the hips, so the whole figure turns in one
        // piece.
        hips.GetTransform().SetRotation(rotation);
    }

    std::vector<RigidBody*> _limbs;
};

TEST_F(RagdollTest, DroppedFromTenMetresItStaysWholeAboveTheMeshAndComesToRest)
{
    AddFloor();
    for (int i = 0; i < 4; ++i)
        AddRagdoll({i * 5 - 7.0f, 10, 0}, Quaternion::FromEuler(i * 55.0f, i * 20.0f, i * 35.0f));
    // A limb's local position is its pivot seen from the parent, so it stays the same for as long
    // as the joint holds.
    std::vector<Vector3> pivots;
    for (const RigidBody* limb : _limbs)
        pivots.push_back(limb->GetTransform().LocalPosition());

    for (int step = 0; step < 450; ++step)
    {
        RunFrames();
        // Checked after every step, because a limb that slipped through the floor and was pulled
        // back would look right at the end.
        for (const RigidBody* limb : _limbs)
            ASSERT_GT(limb->GetSceneObject().Find<Collider>()->WorldBounds().Center.Y, 0) << "step " << step;
    }
    for (size_t i = 0; i < _limbs.size(); ++i)
    {
        EXPECT_TRUE(_limbs[i]->IsSleeping()) << i;
        if (_limbs[i]->GetTransform().Parent())
        {
            EXPECT_THAT(_limbs[i]->GetTransform().LocalPosition(), IsNear(pivots[i], 0.02f));
        }
    }
}

TEST_F(RagdollTest, AKneeBendsOneWayFromItsFirstPoseAfterBeingAnimated)
{
    RigidBody& thigh = AddLimb(nullptr, {}, 0.4f, 0.08f, 8);
    RigidBody& shin =
        AddLimb(&thigh, {}, -0.4f, 0.06f, 4, {.MinBend = -5, .MaxBend = 60, .Swing = 0, .Friction = 0.1f});
    thigh.SetKinematic(true);
    shin.SetKinematic(true);
    shin.SetDetectsCollisions(false);
    shin.SetUsesGravity(false);
    RunFrames();
    // Bends the knee to 30 degrees before it is let go. The limits must still count from the
    // straight first pose: measured from here they would end at 90 and 25 instead of 60 and -5.
    shin.GetTransform().SetLocalRotation(Quaternion::FromEuler(30, 0, 0));
    RunFrames();
    shin.SetKinematic(false);
    shin.SetDetectsCollisions(true);

    for (const auto& [push, bend] : {std::pair(-20.0f, 60.0f), std::pair(20.0f, -5.0f)})
    {
        for (int step = 0; step < 75; ++step)
        {
            // Added anew in each step, as an acceleration lasts for only one. Pushing the hanging
            // shin towards -z bends it by a positive angle, up to 60, and the other way it stops
            // at -5.
            shin.AddAcceleration({0, 0, push});
            RunFrames();
        }
        EXPECT_THAT(shin.Rotation(), IsNear(Quaternion::FromEuler(bend, 0, 0), 2));
    }
}

TEST_F(RagdollTest, TheSameInputsGiveTheSameBits)
{
    // Kept outside the run, so the second run allocates with the first one's blocks still in
    // place. A result that depended on the order of addresses would then differ.
    std::vector<std::unique_ptr<char[]>> clutter;
    const auto run = [&] {
        // The pointers of an earlier run lead to bodies that its reset has removed.
        _limbs.clear();
        AddFloor();
        AddRagdoll({0, 4, 0}, Quaternion::FromEuler(70, 10, 0));
        for (int i = 0; i < 12; ++i)
        {
            _limbs.push_back(&AddCrate({i % 3 * 0.4f, 1 + i * 0.7f, i % 2 * 0.3f}, Vector3::One * 0.6f));
            clutter.emplace_back(new char[clutter.size() * 37 % 900 + 1]); // other addresses in the second run
        }
        RunSeconds(3);
        std::vector<Vector3> positions;
        for (const RigidBody* body : _limbs)
            positions.push_back(body->Position());
        // Clears the scene only after the positions have been copied, so the second run starts
        // from nothing.
        Loop::Reset();
        return positions;
    };
    const std::vector<Vector3> first = run();
    // Compared without a tolerance, since even the smallest difference would grow with each
    // further contact.
    EXPECT_EQ(run(), first);
}
}
}

/*
 * Checks the rider on and off the bike: hands and feet on their holds, values passed to the
 * animator, stunts, the ragdoll after a crash and running on foot. Seat puts a bike skin and a
 * rider together, and the tests then set the staged bike's readings, run frames and measure where
 * the joints end up. InitRider is separate because some tests dispose the rider and start him
 * again. A crash follows a fixed order: the bike is crushed, the rider is taken off it, and force
 * is then added.
 */
#include "Client/Looks/LooksTest.h"
#include "Client/Player/Bike/Skin/AnimatorParameters.h"
#include "Client/Player/Bike/Skin/BikeAnimationController.h"
#include "Client/Player/Bike/Stunts/StuntsSettings.h"
#include "Client/Player/Character/CharacterMotor.h"
#include "Client/Player/Character/PlayerCharacterSkin.h"
#include "Engine/Animation/AnimationClip.h"
#include "Engine/Physics/CharacterController.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Rendering/Camera.h"
#include "WebContent/TestContent.h"

namespace Testing
{
namespace
{
class RiderSkinTest : public LooksTest
{
public:
    RiderSkinTest()
    {
        // The box is one metre thick and sunk by half of that, so its top lies at height 0.
        SceneObject::Create("Ground").AddComponent<BoxCollider>(Vector3{200, 1, 200}, Vector3::Down / 2);
    }

    // The rider is initialised with the bike skin first, then gets the animations made for that
    // bike, and is seated last.
    void Seat(const std::string& bike = "Courier", const std::string& gender = "Male")
    {
        Model = &AddBikeSkin(NetworkType::Local, bike);
        Rider = &Instantiate(*Catalogue::Get<PlayerCharacterSkin>("templates/riders/" + gender));
        InitRider();
        Animation().SetAnimatorOverrideController(Catalogue::Get<AnimatorController>("animations/rider/" + bike));
        Rider->SetOnBike(true);
    }

    void InitRider()
    {
        // Motor is empty unless a test has set it before this call; Anchor is the transform the
        // rider hangs from when seated.
        Rider->Init({NetworkType::Local, &Bike, Streams::Return(Model), Motor, &Anchor.GetTransform()}).AddTo(Skins);
    }

    BikeAnimationController& Animation() const { return Rider->GetBikeAnimationController(); }
    // The path continues from the hips, so an empty one gives the hips themselves.
    Vector3 Joint(const std::string& path) const
    {
        return Ref(Rider->GetSceneObject().FindChild("Body/Seat/Hips" + path))->GetTransform().Position();
    }
    Vector3 Hand(const std::string& side) const
    {
        return Joint("/Chest/" + side + "Arm/" + side + "Forearm/" + side + "Hand");
    }
    Vector3 Foot(const std::string& side) const
    {
        return Joint("/" + side + "Thigh/" + side + "Shin/" + side + "Foot");
    }

    SceneObject& Anchor = SceneObject::Create("Anchor");
    Ref<CharacterMotor> Motor;
    Ref<PlayerBikeSkin> Model;
    Ref<PlayerCharacterSkin> Rider;
};

TEST_F(RiderSkinTest, BothRidersHoldEveryBikeInEveryPosture)
{
    struct Ride
    {
        const char* Name;
        float Speed, Lean, Steering, Lift;
        bool IsInAir = false;
    };
    // The values are speed, lean, steering and lift. A negative lift is a wheelie and a positive
    // one a stoppie, and only the jump takes the wheels off the ground.
    const Ride rides[] = {{"halt", 0, 0, 0, 0},        {"full lock", 8, 3, 30, 0}, {"turn", 50, -40, -5, 0},
                          {"flat out", 120, 40, 2, 0}, {"wheelie", 25, 0, 0, -40}, {"stoppie", 25, 0, 0, 30},
                          {"jump", 60, 0, 0, 0, true}};
    // Hands and feet may be up to three centimetres from their holds.
    constexpr float Slack = 0.03f;
    for (const WebContent::Bikes& bike : ShippedContent().Bikes)
        for (const std::string gender : {"Male", "Female"})
        {
            // Ends the use of the previous bike and rider before the next pair is seated.
            Skins.Clear();
            Seat(bike.Title, gender);
            const BikeIkSettings& holds = Model->IkSettings();
            for (const Ride& ride : rides)
            {
                SCOPED_TRACE(gender + " on " + std::string(bike.Title) + ", " + ride.Name);
                Bike.SetSpeed(ride.Speed);
                Bike.SetGrounded(!ride.IsInAir);
                Bike._leanAngle = ride.Lean;
                Bike._steerAngle = ride.Steering;
                Bike._wheeleeVisualAngle = ride.Lift;
                // The model has to turn its handlebar too, since the hands are measured against
                // handles that move with it.
                Model->ShowPosture({.Steering = ride.Steering});
                // Several long frames give the pose time to settle after the jump from the
                // previous posture.
                RunFrames(8, 0.1f);
                EXPECT_LT(Distance(Hand("Left"), holds.LeftHandle->Position()), Slack);
                EXPECT_LT(Distance(Hand("Right"), holds.RightHandle->Position()), Slack);
                // At a standstill the left foot leaves its rest and stands on the ground, while
                // the right one stays up.
                EXPECT_LT(Distance(Foot("Left"), (ride.Speed == 0 ? holds.Ground : holds.LeftFoot)->Position()), Slack);
                EXPECT_LT(Distance(Foot("Right"), holds.RightFoot->Position()), Slack);
            }
        }
}

TEST_F(RiderSkinTest, TheAnimatorHearsSignedSpeedAndClampedLean)
{
    Seat();
    Settings.BikeCharacterLeanRelationCoefficient = 2;
    // Each row gives speed, lean angle, expected speed and expected lean. The lean is the angle
    // times the coefficient over the maximum of 40: 28 gives 1.4 and is clamped to 1, and 12 gives
    // 0.6. A speed of 2.4 is shown as a halt and 2.6 as it is, while reversing keeps its sign.
    const std::array<float, 4> cases[] = {{2.4f, 28, 0, 1}, {2.6f, -28, 2.6f, -1}, {-10, 12, -10, 0.6f}};
    for (const auto& [speed, leanAngle, animatedSpeed, lean] : cases)
    {
        Bike.SetSpeed(speed);
        Bike._leanAngle = leanAngle;
        RunFrames();
        EXPECT_NEAR(Rider->CharacterAnimator().GetFloat(AnimatorParameters::Speed), animatedSpeed, 1e-3f);
        EXPECT_NEAR(Rider->CharacterAnimator().GetFloat(AnimatorParameters::Lean), lean, 1e-3f);
    }
}

TEST_F(RiderSkinTest, AFarRiderOfAnotherPlayerIsPosedSeldomButLosesNoTime)
{
    // The distance to this camera, 40 metres, is what makes the rider far.
    SceneObject::Create("Camera").AddComponent<Camera>().GetTransform().SetPosition({0, 0, -40});
    Seat();
    // Takes the seated rider over as that of another player, who has neither motor nor anchor.
    Rider->Init({NetworkType::Remote, &Bike, Streams::Return(Model)}).AddTo(Skins);
    Bike.SetSpeed(25);
    RunFrames(30);
    int poses = 0;
    for (int frame = 0; frame < 50; ++frame)
    {
        RunFrames();
        // The animator waits in frames where the rider is not posed, so this counts the poses:
        // about one frame in ten.
        poses += !Rider->CharacterAnimator().IsWaiting();
    }
    EXPECT_NEAR(poses, 5, 1);
    // The clip has to advance by the time of the skipped frames as well, or it would lag far
    // behind this value.
    EXPECT_NEAR(Rider->CharacterAnimator().CurrentState(1).NormalizedTime, 1.5f, 0.11f);
    EXPECT_LT(Distance(Hand("Left"), Model->IkSettings().LeftHandle->Position()), 0.01f);
}

TEST_F(RiderSkinTest, AStuntPlaysItsOwnersClipAndNotForTheNextOwner)
{
    Seat();
    // Holds the weight of the left hand at 0, so the hand lets go of the handle while this clip
    // plays.
    AnimationClip letGo({.Parameters = {{"IKWeightHandL", Curve::Constant(0, 0.2f, 0)}}});
    int finished = 0;
    const Disposable listening = Rider->StuntFinished().Subscribe([&] { ++finished; });
    // Starts a stunt, measures the gap between left hand and handle while it plays, then ends it
    // and waits so that the next call starts from rest. More than five centimetres counts as
    // letting go.
    const auto letsGo = [&] {
        Animation().SetStuntButton(3);
        RunSeconds(1.5f);
        const float gap = Distance(Hand("Left"), Model->IkSettings().LeftHandle->Position());
        Animation().SetStuntButton(1);
        RunSeconds(1.5f);
        return gap > 0.05f;
    };
    Animation().CreateWrapper();
    // A name that the controller does not know is ignored and does not stop the other override.
    Animation().OverrideClips({{"button_1_loop", &letGo}, {"no such clip", &letGo}});
    // Nothing is playing yet, so this must not count as a finished stunt; the count below stays at
    // 1.
    Animation().InterruptStunt();
    EXPECT_TRUE(letsGo());
    EXPECT_EQ(finished, 1);

    Rider->Dispose();
    InitRider();
    // The clip given by the previous owner is gone and the hand stays on. The count still rises to
    // 2, so the stunt itself was played and the first subscription still hears it.
    EXPECT_FALSE(letsGo());
    EXPECT_EQ(finished, 2);
}

TEST_F(RiderSkinTest, ACrashThrowsARagdollThatComesToRestInOnePieceAndIsSeatedAgain)
{
    Seat("Wasp");
    Bike.SetSpeed(40);
    RunSeconds(1);
    // Taken after a second of riding, so it is the settled pose that the rider has to return to
    // after each crash.
    const Vector3 seated = Joint("/Chest/Head");
    // The first pass seats the same rider again directly; the second disposes and initialises him
    // in between, while he is still a ragdoll.
    for (const bool isReused : {false, true})
    {
        Bike.CrushBike();
        Rider->SetOnBike(false);
        Rider->AddForceToRagdoll({1, 5, 0});
        RunSeconds(6);
        // Compared with the position half a second later, which may differ by two centimetres at
        // most if the body has come to rest.
        const Vector3 lying = Rider->CameraTarget().Position();
        RunSeconds(0.5f);
        EXPECT_THAT(Rider->CameraTarget().Position(), IsNear(lying, 0.02f));
        EXPECT_GT(lying.Z, 8);
        EXPECT_NEAR(lying.Y, 0.15f, 0.12f);
        // The length of the shin and the distance from chest to head have to survive the fall,
        // which shows that the joints did not come apart.
        EXPECT_NEAR(Distance(Joint("/LeftThigh/LeftShin"), Foot("Left")), 0.42f, 0.01f);
        EXPECT_NEAR(Distance(Joint("/Chest"), Joint("/Chest/Head")), 0.47f, 0.03f);

        // The bike has to be whole again before the rider is put back on it.
        Bike.ResetState({}, {});
        if (isReused)
        {
            Rider->Dispose();
            InitRider();
            EXPECT_FALSE(Rider->IsRagdoll());
        }
        Rider->SetOnBike(true);
        RunSeconds(1);
        // As a ragdoll he may lie far from the anchor, so being seated has to hang him below it
        // again.
        EXPECT_EQ(Rider->GetSceneObject().Parent(), &Anchor);
        EXPECT_THAT(Joint("/Chest/Head"), IsNear(seated, 0.005f));
    }
}

TEST_F(RiderSkinTest, ARiderWhoIsThrownOffInHisFirstFrameFallsBesideTheBike)
{
    Seat();
    // Moved far from the origin so that a rider who falls where he was created, and not at his
    // place, is noticed.
    for (SceneObject* place : {&Anchor, &Model->GetSceneObject()})
        place->GetTransform().SetPosition({50, 0, 0});
    // This fresh rider replaces the seated one and has not lived through a frame when he is thrown
    // off.
    Rider = &Instantiate(*Catalogue::Get<PlayerCharacterSkin>("templates/riders/Male"));
    InitRider();
    Rider->GetSceneObject().SetParent(&Anchor, Keep::LocalPlacement); // as a view does
    Bike.CrushBike();
    Rider->SetOnBike(false);
    RunFrames();
    EXPECT_THAT(Joint(""), IsNear(Anchor.GetTransform().Position(), 2));
}

TEST_F(RiderSkinTest, ARiderThrownOverAnObstacleIsNoFasterThanTheRide)
{
    Seat();
    Bike.SetSpeed(72);
    // One frame at 72 lets the rider see the speed of the ride before the crash changes it.
    RunFrames();
    Bike.SetSpeed(110); // the crash kicks the bike on
    Bike.CrushBike();
    Rider->SetOnBike(false);
    Rider->AddForceToRagdoll({0, 5, 20});
    const Vector3 start = Joint("");
    RunSeconds(0.5f);
    // The ride was 20 metres per second, so half a second carries him about 10 metres. Taking the
    // kicked speed of 110, about 30.6 metres per second, would give over 15 and fall outside the
    // range of 9 to 13.
    EXPECT_NEAR(Joint("").Z - start.Z, 11, 2);
}

TEST_F(RiderSkinTest, OffASoundBikeTheRiderRunsWhereTheCameraLooks)
{
    SceneObject& camera = SceneObject::Create("Camera");
    camera.AddComponent<Camera>();
    // Turned by 190 degrees, the camera looks almost backwards and slightly to the left, so the
    // turn to the left is 170 degrees and the one to the right 190.
    camera.GetTransform().SetRotation(Quaternion::FromEuler(0, 190, 0));
    Anchor.GetTransform().SetPosition({0, 0.05f, 0});
    Anchor.AddComponent<RigidBody>();
    Anchor.AddComponent<CharacterController>(0.3f, 1.8f, Vector3{0, 0.9f, 0});
    // Has to be set before Seat, which hands the motor to the rider.
    Motor = &Anchor.AddComponent<CharacterMotor>();
    Seat();
    Rider->SetOnBike(false);
    RunSeconds(1);
    EXPECT_TRUE(Motor->IsGrounded());
    EXPECT_NEAR(Foot("Left").Y, 0.1f, 0.05f);
    // Without input the rider keeps facing forwards, wherever the camera looks.
    EXPECT_THAT(Anchor.GetTransform().Forward(), IsNear(Vector3::Forward));

    // Only the direction of the input matters: a push of 0.01 still leads to the full 5 metres per
    // second.
    Motor->SetInput({0, 0, 0.01f});
    RunFrames(10);
    EXPECT_LT(Anchor.GetTransform().Forward().X, -0.5f) << "the short way round is to the left";
    RunSeconds(2);
    EXPECT_THAT(Motor->Velocity(), IsNear(camera.GetTransform().Forward() * 5, 0.1f));
    EXPECT_EQ(Rider->CharacterAnimator().CurrentState().Name, NameHash("Run"));
}

TEST(StuntsSettingsTest, AStanceIsFoundByTheControlThatStartsIt)
{
    using enum BikeControlsTypes;
    StuntsSettings settings;
    EXPECT_EQ(settings.GetStuntIKSettingsByType(StuntTypes::Stance), StuntIKSettings());
    // The stance lists Wheelie and then StuntOne, and the lookup goes by the second of them, so
    // Wheelie alone finds None.
    settings.Stunts = {{StuntTypes::Stance, {.UseLeftHandIK = false}, {true, true, Wheelie, StuntOne}}};
    EXPECT_EQ(settings.GetStuntTypeByControl(StuntOne), StuntTypes::Stance);
    EXPECT_EQ(settings.GetStuntTypeByControl(Wheelie), StuntTypes::None);
    EXPECT_FALSE(settings.GetStuntIKSettingsByType(StuntTypes::Stance).UseLeftHandIK);
}
}
}

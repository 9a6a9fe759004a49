/*
 * Plays one small controller, written as JSON, on a figure of two joints and compares joint
 * positions and rotations with values worked out by hand. Time moves through RunFrames() or
 * Advance() alone, so each result follows from the clip keys, the speed and the fade lengths.
 * Besides states, layers and overrides, the tests cover signals, rebinding, refused controllers
 * and the two-bone IK that works on top of the animated pose.
 */
#include "Engine/Animation/Animator.h"
#include "Engine/Animation/TwoBoneIk.h"
#include "Engine/Base/Text.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/SceneObject.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Engine;
using testing::ElementsAre;
using Testing::IsNear;

namespace
{
// Keys start with their time. Spin turns from 330 to 30 degrees by way of 0, so 60 degrees a
// second, and also names a joint that the figure lacks, which must do no harm. The additive layer
// has weight 0 and stays out of the results until a test raises it.
// AFaultyControllerIsRefusedWithWhatIsWrong replaces pieces of this text, so their spelling has to
// match there.
constexpr const char* Rider = R"({
    "Type": "AnimatorController",
    "Clips": {
        "Idle": {"Type": "AnimationClip", "Joints": [{"Joint": "Hips", "Position": [[0, 0, 0, 0]]}]},
        "Stunt": {"Type": "AnimationClip", "Joints": [{"Joint": "Hips", "Position": [[0, 10, 0, 0], [1, 20, 0, 0]]}],
                  "Parameters": [{"Parameter": "Grip", "Value": [[0, 1], [1, 0]]}]},
        "Spin": {"Type": "AnimationClip", "Loop": true,
                 "Joints": [{"Joint": "Arm", "Rotation": [[0, 0, 330, 0], [1, 0, 30, 0]]}, {"Joint": "Missing", "Scale": [[0, 1, 1, 1]]}]},
        "Left": {"Type": "AnimationClip", "Joints": [{"Joint": "Hips/Arm", "Rotation": [[0, 0, -40, 0]]}]},
        "Right": {"Type": "AnimationClip", "Joints": [{"Joint": "Hips/Arm", "Rotation": [[0, 0, 40, 0]]}]}},
    "Parameters": [{"Name": "Stunt", "Kind": "Int"}, {"Name": "Drop", "Kind": "Trigger"}, {"Name": "InAir", "Kind": "Bool"},
                   {"Name": "Lean"}, {"Name": "Grip"}],
    "Layers": [
        {"States": [
            {"Name": "Idle", "Clip": "Idle", "Transitions": [{"To": "Stunt", "When": ["Stunt == 1", "!InAir"], "Duration": 0}]},
            {"Name": "Stunt", "Clip": "Stunt", "Signals": [{"Type": "StateSignals"}],
             "Transitions": [{"To": "Idle", "ExitTime": 1, "Duration": 1}]},
            {"Name": "Spin", "Clip": "Spin"}],
         "FromAnyState": [{"To": "Spin", "When": ["Drop"], "Duration": 1}]},
        {"Additive": true, "Weight": 0,
         "States": [{"BlendBy": "Lean", "Blend": [{"Clip": "Left", "At": -1}, {"Clip": "Right", "At": 1}]}]}]
})";

Transform& AddJoint(const char* name, Transform& parent, Vector3 position = {})
{
    Transform& joint = SceneObject::Create(name, &parent.GetSceneObject()).GetTransform();
    joint.SetLocalPosition(position);
    return joint;
}

struct AnimatorTest : Testing::EngineTest
{
    AnimatorTest()
    {
        WriteAsset("Rider.json", Rider);
        Figure.SetController(Catalogue::Get<AnimatorController>("Rider"));
    }

    // Leaves Stunt at time 0, where the hips are at 10, since the transition has no duration. The
    // parameter goes back to 0 so that the state does not start again after its return to Idle.
    void StartStunt()
    {
        Figure.SetInt("Stunt", 1);
        RunFrames();
        Figure.SetInt(NameHash("Stunt"), 0);
    }

    float HipsX() const { return Hips.LocalPosition().X; }

    // The joints hang below Figure and so are declared after it; the constructor body sets the
    // controller when all three exist.
    Animator& Figure = SceneObject::Create("Figure").AddComponent<Animator>();
    Transform& Hips = AddJoint("Hips", Figure.GetTransform());
    Transform& Arm = AddJoint("Arm", Hips);
};
}

TEST_F(AnimatorTest, TransitionsWaitForAllConditionsAndTheExitTime)
{
    Figure.SetBool("InAir", true);
    StartStunt();
    EXPECT_EQ(HipsX(), 0);

    Figure.SetBool("InAir", false);
    Figure.SetSpeed(2);
    StartStunt();
    // At speed 2 this is 0.25 s of the clip: 10 + 0.25 * 10 = 12.5, and Grip has gone from 1 to
    // 0.75.
    RunFrames(1, 0.125f);
    EXPECT_FLOAT_EQ(HipsX(), 12.5f);
    EXPECT_FLOAT_EQ(Figure.GetFloat("Grip"), 0.75f);
    // Another second of clip time: 0.75 s reach the exit time and 0.25 s go into the fade, so 20 *
    // 0.75 = 15. CurrentState() names the target as soon as the fade begins.
    RunFrames(4, 0.125f);
    EXPECT_EQ(Figure.CurrentState().Name, NameHash("Idle"));
    EXPECT_FLOAT_EQ(HipsX(), 15);
}

TEST_F(AnimatorTest, ATriggerIsUsedOnceAndInterruptsAFadeWithoutAJump)
{
    StartStunt();
    // One second to the end of the clip and half of the fade to Idle: 20 * 0.5 = 10.
    RunFrames(3, 0.5f);
    ASSERT_FLOAT_EQ(HipsX(), 10);
    Figure.SetTrigger("Drop");
    // A frame of no length uses up the trigger but must not move the hips. The new fade starts
    // from the mixed pose of 10, and as Spin has no curve for the hips, they go to 0 by way of 5.
    RunFrames(1, 0);
    EXPECT_FALSE(Figure.GetBool("Drop"));
    EXPECT_FLOAT_EQ(HipsX(), 10);
    RunFrames(1, 0.5f);
    EXPECT_FLOAT_EQ(HipsX(), 5);
    RunFrames(1, 1);
    EXPECT_EQ(HipsX(), 0);
    EXPECT_THAT(Arm.LocalRotation(), IsNear(Quaternion::Identity));
}

TEST_F(AnimatorTest, AnOverrideWhileTheStatePlaysKeepsItsPlace)
{
    WriteAsset("Woman.json", R"({"Type": "AnimatorController", "Base": "Rider", "Clips":
        {"Stunt": {"Type": "AnimationClip", "Joints": [{"Joint": "Hips", "Position": [[0, 0, 0, 0], [1, -8, 0, 0]]}]}}})");
    AnimationClip slower({.Joints = {{.Joint = "Hips", .Position = {{0, 100, 0, 0}, {2, 200, 0, 0}}}}});
    StartStunt();
    RunFrames(1, 0.25f);
    Figure.OverrideClip("Stunt", &slower);
    Figure.OverrideClip("Unknown", &slower);
    // The place is kept as a share of the clip: 0.25 of the two-second clip is 0.5 s, and 0.5 s
    // more gives 150. The change of controller then carries the half over, so 0.75 s gives -6.
    RunFrames(1, 0.5f);
    EXPECT_FLOAT_EQ(HipsX(), 150);

    Figure.SetController(Catalogue::Get<AnimatorController>("Woman"));
    RunFrames(1, 0.25f);
    EXPECT_FLOAT_EQ(HipsX(), -6);
}

TEST_F(AnimatorTest, ALoopIsAsSmoothAfterDays)
{
    // Floats near 300,000 are 0.03125 apart, so a plain float clock would lose a step of 0.01
    // altogether. At 60 degrees a second each step has to turn the arm by 0.6.
    constexpr float Days = 300'000;
    Figure.Play("Spin");
    Figure.Advance(Days);
    for (int step = 1; step <= 5; ++step)
    {
        const Quaternion before = Arm.LocalRotation();
        Figure.Advance(0.01f);
        EXPECT_NEAR(Angle(before, Arm.LocalRotation()), 0.6f, 0.05f) << step;
    }
}

TEST_F(AnimatorTest, APoseMadeByCodeIsAClip)
{
    Arm.SetLocalPose({1, 2, 3}, Quaternion::FromEuler(10, 120, 30));
    const auto pose = AnimationClip::FromPose(Figure.GetSceneObject());
    Arm.SetLocalPose({}, {});
    Figure.OverrideClip("Idle", pose.get());
    RunFrames();
    EXPECT_THAT(Arm.LocalPosition(), IsNear(Vector3{1, 2, 3}));
    EXPECT_THAT(Arm.LocalRotation(), IsNear(Quaternion::FromEuler(10, 120, 30)));
}

TEST_F(AnimatorTest, ALayerAddsItsBlendByItsWeight)
{
    Figure.Play("Spin");
    Figure.SetFloat("Lean", 5);
    Figure.SetLayerWeight(1, 0.5f);
    // Lean 5 is held at the last blend point, so Right adds 40 * 0.5 = 20 to the -30 at the start
    // of the loop.
    RunFrames(1, 2);
    EXPECT_THAT(Arm.LocalRotation(), IsNear(Quaternion::FromEuler(0, -10, 0)));
    Figure.SetLayerWeight(1, 1);
    Figure.SetFloat("Lean", -0.5f);
    // Lean -0.5 mixes three quarters of Left with one quarter of Right: -30 + 10 = -20, on top of
    // -30.
    RunFrames(1, 1);
    EXPECT_THAT(Arm.LocalRotation(), IsNear(Quaternion::FromEuler(0, -50, 0), 1));
}

TEST_F(AnimatorTest, SignalsBelongToOneAnimatorAndOutliveARebind)
{
    auto& other = SceneObject::Create("Other").AddComponent<Animator>();
    other.SetController(Figure.Controller());
    other.SetInt("Stunt", 1);
    std::vector<std::string> heard;
    DisposableGroup group;
    const Ref<StateSignals> signals = Figure.FindSignals().at(0);
    signals->Entered().Subscribe([&](StateMoment) { heard.push_back("entered"); }).AddTo(group);
    signals->Updated().Subscribe([&](StateMoment) { heard.push_back("updated"); }).AddTo(group);
    // Heard when the fade begins, as the three frames below end before it is over. Taking the
    // controller away inside the handler must not break the update that is raising the signal.
    signals->Left()
        .Subscribe([&](StateMoment) {
            heard.push_back("left");
            Figure.SetController(nullptr);
            Figure.Rebind();
        })
        .AddTo(group);

    Figure.SetEnabled(false);
    // Rebind() has to forget this trigger, or the figure would go to Spin and never enter Stunt.
    Figure.SetTrigger("Drop");
    Figure.SetFloat("Unknown", 1);
    RunFrames();
    Figure.Rebind();
    Figure.SetEnabled(true);
    StartStunt();
    RunFrames(3, 0.5f);
    EXPECT_THAT(heard, ElementsAre("entered", "updated", "left"));
}

TEST_F(AnimatorTest, ARebindLetsGoOfJointsThatHaveLeft)
{
    // Binds to the old hips first, so that the rebind has something to let go of.
    RunFrames();
    Hips.GetSceneObject().SetParent(nullptr);
    Hips.SetLocalPosition({5, 0, 0});
    const Transform& newHips = AddJoint("Hips", Figure.GetTransform());
    Figure.Rebind();
    StartStunt();
    EXPECT_EQ(newHips.LocalPosition().X, 10);
    EXPECT_EQ(HipsX(), 5);
}

TEST_F(AnimatorTest, AFaultyControllerIsRefusedWithWhatIsWrong)
{
    const std::array<const char*, 3> cases[] = {{R"("To": "Spin")", R"("To": "Spun")", "Spun"},
                                                {"Stunt == 1", "Stunt == one", "Stunt == one"},
                                                {"!InAir", "!Flying", "Flying"},
                                                {R"("Clip": "Left")", R"("Clip": "Gone")", "Gone"},
                                                {"[1, 20,", "[-1, 20,", "order of time"}};
    for (const auto& [good, bad, named] : cases)
    {
        WriteAsset("Faulty.json", Text::Replace(Rider, good, bad));
        EXPECT_THAT([] { Catalogue::Get<AnimatorController>("Faulty"); },
                    testing::ThrowsMessage<AssetError>(testing::HasSubstr(named)));
    }
}

TEST_F(AnimatorTest, AHandHoldsItsTargetAndLetsGo)
{
    Transform& elbow = AddJoint("Elbow", Arm, {0, -0.3f, 0});
    Transform& hand = AddJoint("Hand", elbow, {0, -0.4f, 0});
    Transform& grip = AddJoint("Grip", Figure.GetTransform());
    auto& ik = Arm.GetSceneObject().AddComponent<TwoBoneIk>();
    ik.SetTip(&hand);
    ik.SetTarget(&grip);
    ik.SetHint(&AddJoint("Hint", Hips, {-5, 0, 0}));
    grip.SetRotation(Quaternion::FromEuler(0, 0, 70));

    // The bones are 0.3 and 0.4 long, so the hand reaches from 0.1 to 0.7: a target at 3 is met at
    // 0.7 and one at 0.05 at 0.1.
    const std::pair<Vector3, Vector3> cases[] = {
        {{0, 3, 0}, {0, 0.7f, 0}}, {{0, 0, 0.05f}, {0, 0, 0.1f}}, {{0, 0, 0.5f}, {0, 0, 0.5f}}};
    for (const auto& [target, reached] : cases)
    {
        grip.SetPosition(target);
        RunFrames();
        EXPECT_THAT(hand.Position(), IsNear(reached));
        EXPECT_THAT(hand.Rotation(), IsNear(grip.Rotation()));
    }
    // Sides of 0.3, 0.4 and 0.5 make a right angle at the elbow: 0.09 / 0.5 = 0.18 along the line
    // and 0.12 / 0.5 = 0.24 off it, towards the hint.
    EXPECT_THAT(elbow.Position(), IsNear(Vector3{-0.24f, 0, 0.18f}));

    ik.SetWeight(0.5f);
    RunFrames();
    const Vector3 halfway = hand.Position();
    // More frames must not pull the hand closer: half the weight applies to the animated pose, not
    // to the last result.
    RunFrames(10);
    EXPECT_THAT(hand.Position(), IsNear(halfway));
    ik.SetWeight(0);
    RunFrames();
    EXPECT_THAT(hand.Position(), IsNear(Vector3{0, -0.7f, 0}));
}

/*
 * Plays tweens on plain variables, a transform, a body, a light and canvas elements, and compares
 * the values at chosen moments with ones worked out by hand. Most tests use NumberTo, whose even
 * ease over one second makes the value proportional to the time, and count its stops. Time passes
 * through RunSeconds and RunFrames, while GoTo and Complete jump without a frame. Later tests turn
 * to lifetime, where a target, a group, a listener or the setter itself ends a tween, and then to
 * the special kinds.
 */
#include "Engine/Base/Curve.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Tween/Tweens.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Engine;
using Testing::IsNear;

namespace
{
// Reads and writes the variable by reference, so it has to outlive any tween that still plays.
template <class T>
TweenProperty<T> Variable(T& value)
{
    return {[&value] { return value; }, [&value](T next) { value = next; }};
}

struct TweenTest : Testing::EngineTest
{
    /// Even, over one second, counting its stops.
    Tween NumberTo(float goal)
    {
        return Tweens::To(Variable(Number), goal, 1).SetEase(Ease::Linear).OnStopped([this] { ++Stops; });
    }

    float Number = 0;
    int Stops = 0;
};
}

TEST(Ease, EveryOneRunsFromZeroToOneWithoutAJump)
{
    for (int number = 0; number < static_cast<int>(Ease::Zero); ++number)
    {
        SCOPED_TRACE(EnumText(Ease{number}));
        const EaseFunction ease = FunctionOf(Ease{number});
        EXPECT_EQ(ease(0), 0);
        EXPECT_EQ(ease(1), 1);
        // Neighbours a thousandth apart may differ by 0.05 at most, which lets steep eases pass
        // but not a jump.
        for (int step = 0; step < 1000; ++step)
            ASSERT_NEAR(ease(step / 1000.0f), ease((step + 1) / 1000.0f), 0.05f);
    }
    // Goes by number, so a change in the order of the enum fails here. 0.875 is 1 - 0.5 cubed, and
    // the second ease must overshoot its goal.
    EXPECT_EQ(FunctionOf(Ease{9})(0.5f), 0.875f);
    EXPECT_GT(FunctionOf(Ease{27})(0.7f), 1);
}

TEST_F(TweenTest, ReadsItsStartAfterTheDelayAndNeedsNoHandle)
{
    NumberTo(10).SetDelay(1).SetRelative().SetEase(Curve::Ease(0, 0, 1, 1));
    RunSeconds(0.5f);
    // Changed during the delay, so a start read too early would give about 1.56 instead of 101.56.
    Number = 100;
    RunFrames(1, 0.75f);
    // After 1.25 s the tween is a quarter through. The curve gives 3 * 0.0625 - 2 * 0.015625 =
    // 0.15625, a tenth of the way from 1 to 2 in neither case but 1.5625 of the 10 to add.
    EXPECT_NEAR(Number, 101.5625f, 1e-3f);
    RunSeconds(1);
    EXPECT_EQ(Number, 110);
    EXPECT_EQ(Stops, 1);
}

TEST_F(TweenTest, LoopsOfEachType)
{
    // 3.25 s is a quarter into the fourth run: 2.5 from the start again, 7.5 on the way back, or
    // 2.5 on top of three finished runs of 10.
    for (const auto& [type, expected] :
         {std::pair{LoopType::Restart, 2.5f}, {LoopType::Yoyo, 7.5f}, {LoopType::Incremental, 32.5f}})
        for (const bool isWrapped : {false, true})
        {
            Number = 0;
            const Tween tween = isWrapped ? TweenSequence().Append(NumberTo(10)) : NumberTo(10);
            tween.SetLoops(Tween::Endless, type);
            RunFrames(1, 3.25f);
            EXPECT_FLOAT_EQ(Number, expected) << EnumText(type) << isWrapped;
            // Endless loops have no last run, so completing ends at the goal of a single one,
            // whatever the type.
            tween.Complete();
            EXPECT_EQ(Number, 10);
        }
}

TEST_F(TweenTest, ADelayedYoyoPlayedBackwardsFromItsMiddleEndsWhereItBegan)
{
    for (const bool waitsEveryRun : {false, true})
    {
        Number = 3;
        // An interval inside the sequence is repeated with each run, whereas SetDelay waits only
        // once. Both must lead back to the start.
        const Tween tween =
            waitsEveryRun ? TweenSequence().AppendInterval(0.5f).Append(NumberTo(10)) : NumberTo(10).SetDelay(0.5f);
        tween.SetLoops(4, LoopType::Yoyo);
        RunSeconds(2.2f);
        // In both cases 2.2 s falls into the second run, on its way back with 0.3 s left to its
        // start: 3 + 0.3 * 7 = 5.1.
        EXPECT_GT(Number, 4);
        tween.PlayBackwards();
        RunSeconds(2.2f);
        EXPECT_EQ(Number, 3);
        EXPECT_FALSE(tween.IsPlaying());
    }
}

TEST_F(TweenTest, CompletingOneOfTwoOnTheSameNumberEndsAtItsGoal)
{
    const Tween up = NumberTo(0.7f);
    const Tween down = NumberTo(-1e6f);
    RunSeconds(2);
    // Both have run out by now, yet Complete must write the goal once more. The exact comparison
    // rules out a goal reached by adding differences, as floats near a million lie 0.0625 apart.
    up.Complete();
    EXPECT_EQ(Number, 0.7f);
    down.Complete();
    EXPECT_EQ(Number, -1e6f);
}

TEST_F(TweenTest, StopsAreHeardOnPauseEndAndCompleteOnly)
{
    const Tween tween = NumberTo(10);
    RunSeconds(0.5f);
    tween.Restart();
    tween.GoTo(0.2f, true);
    tween.Rewind();
    tween.Pause();
    // Restarting and jumping are no stops, and Rewind has already halted the tween, so the Pause
    // after it changes nothing.
    EXPECT_EQ(Stops, 0);
    EXPECT_EQ(Number, 0);

    tween.TogglePause();
    // The first toggle sets it playing and the second pauses it, which is the one stop counted.
    tween.TogglePause();
    EXPECT_EQ(Stops, 1);
    tween.Complete();
    EXPECT_EQ(Stops, 2);
    tween.PlayBackwards();
    RunSeconds(1);
    EXPECT_EQ(Stops, 3);

    tween.Restart();
    tween.Kill();
    // A killed tween ignores this: no further stop, and the number stays where Restart put it.
    tween.Complete();
    EXPECT_EQ(Stops, 3);
    EXPECT_EQ(Number, 0);
}

TEST_F(TweenTest, AFromTweenLeavesItsTargetUntilItPlays)
{
    Number = 4;
    // A relative From starts at 4 + 10 and returns to 4. Once it plays, the start shows at once,
    // even during the delay.
    const Tween tween = NumberTo(10).From(true).SetDelay(1);
    tween.Pause();
    RunFrames();
    EXPECT_EQ(Number, 4);
    tween.Play();
    RunFrames();
    EXPECT_EQ(Number, 14);
    RunSeconds(2);
    EXPECT_EQ(Number, 4);
}

TEST_F(TweenTest, ASequenceShowsTheSameWhicheverWayAMomentIsReached)
{
    float other = 0;
    const Tween sequence = TweenSequence()
                               .Append(NumberTo(10))
                               .AppendInterval(1)
                               .Append(NumberTo(30))
                               .Insert(0.5f, Tweens::To(Variable(other), 1, 0))
                               .SetLoops(2);
    // The length of one run, not of both loops.
    EXPECT_EQ(sequence.Duration(), 3);
    // The times jump forwards and backwards and across the loop. 3.25 is 0.25 into the second run,
    // so the number is 2.5 and the flag set at 0.5 must be off again.
    for (const auto& [time, number, flag] :
         {std::tuple{3.25f, 2.5f, 0}, {2.5f, 20, 1}, {0.25f, 2.5f, 0}, {6, 30, 1}, {1.5f, 10, 1}})
    {
        sequence.GoTo(time);
        EXPECT_FLOAT_EQ(Number, number) << time;
        EXPECT_EQ(other, flag) << time;
    }
}

TEST_F(TweenTest, OnlyUnscaledTweensMoveWhileTimeStandsStill)
{
    Time::SetScale(0);
    const Tween scaled = Tweens::Between(0, 1, 1, [](float) {});
    NumberTo(10).SetUnscaledTime();
    RunSeconds(1);
    EXPECT_EQ(scaled.Position(), 0);
    EXPECT_EQ(Number, 10);
}

TEST_F(TweenTest, EndsWithItsTargetItsGroupOrItsOwnFailure)
{
    SceneObject& object = SceneObject::Create("Coin");
    DisposableGroup group;
    int kills = 0;
    // The moved object belongs to a tween inside the sequence, and its end must take the sequence
    // with it.
    const Tween tweens[] = {TweenSequence().Append(Tweens::Move(object.GetTransform(), Vector3::One, 1)),
                            NumberTo(1).AddTo(group),
                            Tweens::Between(0, 1, 1, [](float) { throw std::runtime_error("broken"); })};
    for (const Tween& tween : tweens)
        tween.OnKilled([&] { ++kills; });
    object.DestroyImmediate();
    group.Clear();
    RunFrames(3);
    EXPECT_EQ(kills, 3);
    // Only the throwing setter is an error. Losing the target or the group is a normal end.
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(TweenTest, AListenerMayReplaceTheTweenThatCallsIt)
{
    Tween tween = NumberTo(10);
    // Kills the tween and overwrites its handle while that tween is still calling. The new one
    // then has half a second to come down from 10 to 5.
    tween.OnCompleted([&] {
        tween.Kill();
        tween = NumberTo(0);
    });
    RunSeconds(1.5f);
    EXPECT_NEAR(Number, 5, 1e-3f);
}

TEST_F(TweenTest, OneThatItsSetterKillsDuringAJumpStaysDead)
{
    int shown = 0;
    // Declared before it is assigned, because the setter needs the handle to kill its own tween.
    Tween tween;
    tween = Tweens::Between(0, 1, 1, [&](float) {
        ++shown;
        tween.Kill();
    });
    // The true asks it to go on playing after the jump, which must not bring back a tween killed
    // by its setter on the way.
    tween.GoTo(0.5f, true);
    RunFrames();
    EXPECT_EQ(shown, 1);
}

TEST_F(TweenTest, RotationModesAtHalfTime)
{
    const Quaternion start = Quaternion::FromEuler(30, 0, 0);
    const Quaternion turn = Quaternion::FromEuler(0, 135, 0);
    // Fast takes the short way to 270, which is -90, so half is -45. FastBeyond360 turns the full
    // 630, half 315. The other two add half of 270 to the start, in front of it for world axes and
    // behind it for local ones.
    const std::tuple<RotateMode, Vector3, Quaternion> cases[] = {
        {RotateMode::Fast, {30, 270, 0}, Quaternion::FromEuler(30, -45, 0)},
        {RotateMode::FastBeyond360, {30, 630, 0}, Quaternion::FromEuler(30, 315, 0)},
        {RotateMode::WorldAxisAdd, {0, 270, 0}, turn * start},
        {RotateMode::LocalAxisAdd, {0, 270, 0}, start * turn}};
    for (const auto& [mode, degrees, expected] : cases)
    {
        Quaternion rotation = start;
        Tweens::To(Variable(rotation), degrees, 1, mode).SetEase(Ease::Linear).GoTo(0.5f);
        EXPECT_THAT(rotation, IsNear(expected)) << EnumText(mode);
    }
}

TEST_F(TweenTest, TextIsWrittenWithoutCuttingLettersOrTags)
{
    // Tags do not count, so é, ü, x and y make four letters and half time shows two. After them
    // comes what is left of "bold" from its third letter, or one mark for each letter still
    // hidden.
    const std::pair<TextTweenOptions, const char*> cases[] = {{{true}, "é<b>üld"},
                                                              {{true, ScrambleMode::Custom, "•"}, "é<b>ü•</b>•"}};
    for (const auto& [options, halfway] : cases)
    {
        std::string text = "bold";
        const Tween tween = Tweens::To(Variable(text), "é<b>üx</b>y", 1, options).SetEase(Ease::Linear);
        tween.GoTo(0.5f);
        EXPECT_EQ(text, halfway);
        tween.Complete();
        EXPECT_EQ(text, "é<b>üx</b>y");
    }
}

TEST_F(TweenTest, PunchAndShakeKeepTheirStrengthAndComeToRest)
{
    Vector3 punched = Vector3::One;
    Vector3 shaken = Vector3::One;
    Tweens::Punch(Variable(punched), {2, 0, 0}, 1, {.Vibrato = 4});
    Tweens::Shake(Variable(shaken), 1, {.Strength = 2, .Vibrato = 4});
    Vector2 farthest;
    // Fifty frames play both to their end. The largest distance from the start is kept for each,
    // and afterwards both must be back on it exactly.
    for (int frame = 0; frame < 50; ++frame)
    {
        RunFrames();
        farthest = Max(farthest, {punched.X - 1, Distance(shaken, Vector3::One)});
    }
    EXPECT_THAT(farthest, IsNear(Vector2{2, 2}));
    EXPECT_EQ(punched, Vector3::One);
    EXPECT_EQ(shaken, Vector3::One);
}

TEST_F(TweenTest, APathIsFollowedAtEvenSpeed)
{
    Vector3 point;
    // The legs are 1 and 3 long, so half of the 4 is the first leg and 1 up the second.
    Tweens::Path(Variable(point), {{}, {1, 0, 0}, {1, 3, 0}}, 1).SetEase(Ease::Linear).GoTo(0.5f);
    EXPECT_THAT(point, IsNear(Vector3{1, 1, 0}));

    point = {};
    // Starts from the present value, the origin, and passes (1, 1, 0) halfway. On straight legs X
    // and Y would be equal before that, so a larger Y shows the bend.
    const Tween arch =
        Tweens::Path(Variable(point), {{1, 1, 0}, {2, 0, 0}}, 1, PathShape::Smooth).SetEase(Ease::Linear);
    arch.GoTo(0.5f);
    EXPECT_THAT(point, IsNear(Vector3{1, 1, 0}));
    arch.GoTo(0.4f);
    EXPECT_GT(point.Y, point.X + 0.05f);
}

TEST_F(TweenTest, ReachesCanvasElementsBodiesAndLights)
{
    auto& label = SceneObject::Create("Label").AddComponent<Label>();
    auto& group = label.GetSceneObject().AddComponent<CanvasGroup>();
    UiRect& rect = UiRect::Of(label.GetSceneObject());
    auto& body = SceneObject::Create("Crate").AddComponent<RigidBody>();
    auto& light = body.GetSceneObject().AddComponent<Light>();
    // Completing the sequence must apply the steps in their order without a frame. The fade of the
    // label follows its colour, which would otherwise set the alpha again.
    TweenSequence()
        .Append(Tweens::To(Tweens::AnchoredPositionOf(rect), {4, 5}, 1))
        .Append(Tweens::To(Tweens::TextOf(label), "Won", 1))
        .Append(Tweens::To(Tweens::ColorOf(label), Color::Red, 1))
        .Append(Tweens::Fade(label, 0.5f, 1))
        .Append(Tweens::Fade(group, 0.25f, 1))
        .Append(Tweens::To(Tweens::BodyPositionOf(body), {1, 2, 3}, 1))
        .Append(Tweens::To(Tweens::BodyRotationOf(body), {0, 90, 0}, 1))
        .Append(Tweens::To(Tweens::ColorOf(light), Color::Blue, 1))
        .Complete();

    EXPECT_EQ(rect.AnchoredPosition(), Vector2(4, 5));
    EXPECT_EQ(label.GetText(), "Won");
    EXPECT_EQ(label.GetColor(), Color::Red.WithAlpha(0.5f));
    EXPECT_EQ(group.Alpha(), 0.25f);
    // Turned by 90 degrees about Y, forward points along X, so the point lies 1 beyond the body's
    // (1, 2, 3).
    EXPECT_THAT(body.GetTransform().PointToWorld(Vector3::Forward), IsNear(Vector3{2, 2, 3}));
    EXPECT_EQ(light.Color, Color::Blue);
}

/*
 * Runs tween components on objects built from JSON text and checks the position, scale, colour,
 * text, stop signals and errors they leave behind. The fixture shows an object "A" and hands back
 * its first tween; a test then starts it with Restart or Play, lets simulated time pass and reads
 * the object again. Expected values follow from elapsed time over duration, so the default
 * duration of one second and the linear default ease matter throughout. Later tests combine single
 * steps into groups, lists, templates, show and hide pairs and looks chosen by state.
 */
#include "Client/Audio/SoundTest.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Client/UI/TweenKit/TweenGroup.h"
#include "Client/UI/TweenKit/TweenShowHideAnimation.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/CanvasTest.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "Support/Matchers.h"

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;
using Testing::IsNear;

namespace
{
// Keys for the looks in the last test, where Off is left without a tween on purpose.
enum class Lamp
{
    Off,
    Dim,
    Bright,
};
DESCRIBE_ENUM(Lamp, Off, Dim, Bright)

class LampView final : public Component
{
    OBJECT_TYPE(LampView)
    StateLooks<Lamp> Looks;
};
DESCRIBE_TYPE(LampView, Component, FIELD(Looks));

class TweenKit : public Testing::CanvasTest
{
protected:
    /// An object "A" with an image and these components; gives its first animation.
    TweenAnimation& Make(const std::string& components, const std::string& children = "")
    {
        // The text ends in a comma, so components must hold at least one entry and must not begin
        // with a comma.
        Show(R"({"Name": "A", "Components": [{"Type": "UiRect", "Size": [10, 10]}, {"Type": "Image"}, )" + components +
             R"(], "Children": [)" + children + "]}");
        return At<TweenAnimation>("A");
    }

    // The group is listed ahead of its steps because Make returns the first tween on the object;
    // the other way round, tests would drive a single step.
    TweenAnimation& MakeGroup(const std::string& steps) { return Make(R"({"Type": "TweenGroup"}, )" + steps); }

    // The settings follow a comma, so they can't be empty.
    static std::string MoveTo(int x, const std::string& settings)
    {
        return R"({"Type": "TweenUiMove", "EndValueV3": [)" + std::to_string(x) + ", 0, 0], " + settings + "}";
    }

    float X() const { return At("A").AnchoredPosition().X; }
    Transform& Placed(const char* path = "A") const { return At(path).GetTransform(); }
};
}

TEST_F(TweenKit, TheCommonSettingsShapeARun)
{
    // At 0.5 s of 2 the move is at 25. A From run goes 100 to 0, so 0.2 s gives 80. Instant
    // ignores even its delay. With a 0.5 s delay one endless run takes 1.5 s, so 1.8 s is 0.3 s
    // into the second wait, back at 0. Two yoyo runs end where they began after 2 s. A custom
    // curve may overshoot: its value 2 puts X at 200.
    const struct
    {
        const char* Settings;
        // Duration covers one run with its delay but not its loops: the yoyo row plays for 2 s and
        // still reports 1.
        float Seconds, X, Duration;
        bool IsPlaying;
    } runs[] = {
        {R"("Duration": 2)", 0.5f, 25, 2, true},
        {R"("IsFrom": true)", 0.2f, 80, 1, true},
        {R"("Instant": true, "Delay": 1)", 0, 100, 0, false},
        {R"("Delay": 0.5, "Loops": 0)", 1.8f, 0, 1.5f, true}, // the second run waits again
        {R"("Loops": 2, "TypeLoop": "Yoyo")", 2.1f, 0, 1, false},
        {R"("EaseType": "CustomCurve", "EaseCurve": [[0, 0], [0.5, 2], [1, 1]])", 0.5f, 200, 1, true},
    };
    for (const auto& run : runs)
    {
        SCOPED_TRACE(run.Settings);
        TweenAnimation& move = Make(MoveTo(100, run.Settings));
        // Frames pass before Restart to show that a tween doesn't start by merely being shown.
        RunFrames(2);
        EXPECT_EQ(X(), 0);
        move.Restart();
        RunSeconds(run.Seconds);
        EXPECT_NEAR(X(), run.X, 0.1f);
        EXPECT_EQ(move.Duration(), run.Duration);
        EXPECT_EQ(move.IsPlaying(), run.IsPlaying);
    }
}

TEST_F(TweenKit, FromLeavesEveryKindOfValueAloneUntilItPlaysAndThenRunsBackToIt)
{
    // Puts the six animated values into one string, rounded to whole numbers, so a single
    // comparison covers all kinds of step.
    const auto values = [this] {
        return Format("{0:0} {1:0} {2:0} {3:0} {4:0} {5}", X(), Placed().LocalScale().X,
                      Placed().LocalRotation().ToEuler().Z, At<Image>("A").GetColor().R, At<CanvasGroup>("A").Alpha(),
                      At<Label>("A/B").GetText());
    };
    // With IsFrom the end value is where a run starts. The colour and alpha steps name none and
    // start from 0.
    TweenAnimation& group = Make(R"({"Type": "TweenGroup"}, {"Type": "CanvasGroup"},
        {"Type": "TweenUiMove", "IsFrom": true, "EndValueV3": [100, 0, 0], "Delay": 0.5},
        {"Type": "TweenScale", "IsFrom": true, "EndValueFloat": 3},
        {"Type": "TweenRotate", "IsFrom": true, "EndValueV3": [0, 0, 90]},
        {"Type": "TweenColor", "IsFrom": true}, {"Type": "TweenCanvasAlpha", "IsFrom": true},
        {"Type": "TweenScrambleText", "IsFrom": true, "Target": "./B", "EndValueString": "from"})",
                                 R"({"Name": "B", "Components": [{"Type": "Label", "Text": "here"}]})");
    RunFrames(2);
    EXPECT_EQ(values(), "0 1 0 1 1 here");
    group.Restart();
    // No frame has run yet, and the move still has its 0.5 s delay ahead, but it already stands at
    // 100: From values are applied by Restart itself.
    EXPECT_EQ(values(), "100 3 90 0 0 from");
    // The delayed move is the last to finish, at 0.5 + 1 s.
    RunSeconds(1.5f);
    EXPECT_EQ(values(), "0 1 0 1 1 here");
}

TEST_F(TweenKit, AStepKeepsItsEndsUntilItIsKilled)
{
    TweenAnimation& move = Make(MoveTo(100, R"("Duration": 1)"));
    move.Restart();
    RunSeconds(0.5f);
    move.Halt();
    // Halt keeps the remembered ends, so this run begins at 0 again and not at the 50 where the
    // last one stopped.
    move.Restart();
    EXPECT_EQ(X(), 0);
    RunSeconds(0.5f);
    move.Kill();
    // Kill forgot the ends, so this run takes the current 50 as its start; halfway from 50 to 100
    // is 75.
    move.Restart();
    RunSeconds(0.5f);
    EXPECT_NEAR(X(), 75, 0.1f);
}

TEST_F(TweenKit, AStepThatIsDestroyedBeforeItWasEverActiveStopsMoving)
{
    // The tween sits on an inactive object and moves a different one, so its target outlives it
    // and can show whether the motion went on.
    Show(R"({"Name": "A", "Components": [{"Type": "UiRect"}]},
            {"Name": "Off", "Active": false, "Components": [)" +
         MoveTo(100, R"("Target": "../A")") + "]}");
    At<TweenAnimation>("Off").Play();
    RunSeconds(0.5f);
    At<TweenAnimation>("Off").DestroyImmediate();
    RunSeconds(0.5f);
    // Without the stop on destruction the second half second would have carried A to 100.
    EXPECT_NEAR(X(), 50, 0.1f);
}

TEST_F(TweenKit, CurvesPerComponentMoveEachChannelByItself)
{
    // Scale X and Z go linearly from 1 to 3 and reach 2 at half time, while the constant curve 1
    // puts Y at 3 at once. Red reaches 0.5 on its way from 1 to 0, which InExpo would not give, so
    // EaseType has no say here. The constant curve 0 keeps blue at 1.
    MakeGroup(R"({"Type": "TweenScale", "CurvePerComponent": true, "EndValueV3": [3, 3, 3], "EaseCurveY": [[0, 1]]},
                 {"Type": "TweenColor", "CurvePerComponent": true, "EaseType": "InExpo", "EaseCurveBlue": [[0, 0]]})")
        .Restart();
    RunSeconds(0.5f);
    EXPECT_THAT(Placed().LocalScale(), IsNear(Vector3{2, 3, 2}));
    EXPECT_NEAR(At<Image>("A").GetColor().R, 0.5f, 0.001f);
    EXPECT_EQ(At<Image>("A").GetColor().B, 1);
}

TEST_F(TweenKit, PicturesTakeTurns)
{
    Make(R"({"Type": "TweenSpriteSequence", "Duration": 3, "Sprites": ["icons/Pin", "icons/Star", "icons/Coin"]})")
        .Play();
    std::vector<std::string> shown;
    // The readings fall at 0.9, 1.1, 1.9, 2.1 and 4.1 s, on both sides of each change, as three
    // sprites share 3 s. The last sprite stays after the end.
    for (const float seconds : {0.9f, 0.2f, 0.8f, 0.2f, 2.0f})
    {
        RunSeconds(seconds);
        shown.push_back(At<Image>("A").GetSprite()->Address());
    }
    EXPECT_THAT(shown, ElementsAre("icons/Pin", "icons/Star", "icons/Star", "icons/Coin", "icons/Coin"));

    Make(R"({"Type": "TweenFrameAnimation"})", R"({"Name": "1", "Components": [{"Type": "Image"}]},
                                                  {"Name": "2", "Active": false, "Components": [{"Type": "Image"}]})")
        .Play();
    std::vector<int> frames;
    for (const float seconds : {0.2f, 0.6f, 0.4f})
    {
        RunSeconds(seconds);
        // Child 1 counts as 1 and child 2 as 2, so a sum of 3 would mean both are shown. The
        // readings at 0.2, 0.8 and 1.2 s expect one child per half second and neither after the
        // end.
        frames.push_back(At<Image>("A/1").IsRunning() + 2 * At<Image>("A/2").IsRunning());
    }
    EXPECT_THAT(frames, ElementsAre(1, 2, 0));
}

TEST_F(TweenKit, ASwitchWaitsWhenPlayedAndLeavesNothingPendingWhenCompleted)
{
    TweenAnimation& off =
        Make(R"({"Type": "TweenDeactivateObject", "Target": "./B", "Delay": 0.5})", R"({"Name": "B"})");
    SceneObject& target = *off.GetSceneObject().FindChild("B");
    off.Play();
    RunSeconds(0.4f);
    EXPECT_TRUE(target.IsActive());
    RunSeconds(0.1f);
    EXPECT_FALSE(target.IsActive());

    off.Play();
    off.Complete();
    // Undoes the switch by hand; a delayed switch left over from Play would hide the target again
    // within the next second.
    target.SetActive(true);
    RunSeconds(1);
    EXPECT_TRUE(target.IsActive());
}

TEST_F(TweenKit, ASoundStartsAfterItsDelayAndOutlastsItsObjectsHiding)
{
    Testing::AddAudioSystem();
    TweenAnimation& sound = Make(R"({"Type": "TweenAudio", "Delay": 0.5, "AudioClip": {"Type": "ToneClip"}})");
    // The 0.5 s delay plus a tone of about 1 s.
    EXPECT_NEAR(sound.Duration(), 1.5f, 0.01f);
    sound.Restart();
    // Unlike a move, which counts as playing while it waits, a sound does so only once it is
    // heard.
    EXPECT_FALSE(sound.IsPlaying());
    RunSeconds(0.6f);
    sound.GetSceneObject().SetActive(false);
    RunFrames();
    EXPECT_TRUE(sound.IsPlaying());
    sound.Complete();
    // The object is still hidden. A sound already under way survives that, but this new run has
    // none playing even after its delay.
    sound.Restart();
    RunSeconds(0.6f);
    EXPECT_FALSE(sound.IsPlaying());
}

TEST_F(TweenKit, AStepThatCannotRunSaysWhyAndKeepsNobodyWaiting)
{
    const std::pair<const char*, const char*> steps[] = {
        {R"({"Type": "TweenSpriteSequence"})", "A's TweenSpriteSequence has empty _sprites list"},
        {R"({"Type": "TweenFrameAnimation"})", "A's TweenFrameAnimation not child object"},
        {R"({"Type": "TweenScrambleText"})", "TweenScrambleText needs a Engine::Label"},
        {R"({"Type": "TweenColor", "IsFrom": true, "CurvePerComponent": true})", "is not supported in TweenColor"},
        {R"({"Type": "TweenTemplateReference"})", "Not tween in object: "},
        {R"({"Type": "TweenUiMove", "TakeEndPosFromTransform": true, "Instant": true})", "has null _endValueTransform"},
    };
    for (const auto& [step, error] : steps)
    {
        bool hasStopped = false;
        // No frame runs between the restart and the check, so the stop has to arrive during
        // Subscribe. Otherwise whoever waits for a broken step would wait forever.
        std::ignore = RestartAsObservable(&Make(step)).Subscribe([&] { hasStopped = true; });
        EXPECT_TRUE(hasStopped) << step;
        // One matcher means exactly one error per step.
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(error)));
    }
}

TEST_F(TweenKit, AGroupPlaysTheLongestDelayFirstAndEndsAsItsLongestStep)
{
    TweenAnimation& group =
        MakeGroup(MoveTo(1, R"("Delay": 0)") + "," + MoveTo(2, R"("Delay": 0.5)") + "," + MoveTo(3, R"("Delay": 0.2)"));
    std::vector<float> delays;
    // Pausing stops the steps one after another, so the order of these notes reveals the order the
    // group keeps them in.
    for (const Ref<TweenGroupElement>& step : group.GetSceneObject().FindAll<TweenGroupElement>())
        std::ignore = step->OnStopped().Subscribe([&delays, step] { delays.push_back(step->Delay()); });
    group.Play();
    group.Pause();
    EXPECT_THAT(delays, ElementsAre(0.5f, 0.2f, 0));
    EXPECT_EQ(group.Duration(), 1.5f);

    // Both moves write the same position. The 2 s step is listed first but has the last word on
    // Complete.
    MakeGroup(MoveTo(200, R"("Duration": 2)") + "," + MoveTo(100, R"("Duration": 1)")).Complete();
    EXPECT_EQ(X(), 200);
}

TEST_F(TweenKit, AGroupStopsWhenAllItsStepsHave)
{
    const std::string steps = MoveTo(1, R"("Duration": 0.2)") + "," + MoveTo(2, R"("Duration": 1)");
    for (const bool hasSwitch : {false, true})
    {
        TweenAnimation& group = MakeGroup(steps + (hasSwitch ? R"(, {"Type": "TweenActivateObject"})" : ""));
        int stops = 0;
        int lateStops = 0;
        bool isCompleted = false;
        // With a switch among the steps this stream completes after the first run, so the second
        // run adds no stop.
        std::ignore = group.OnStopped().Subscribe([&] { ++stops; }, [&] { isCompleted = true; });
        for (int run = 0; run < 2; ++run)
        {
            group.Restart();
            RunSeconds(0.9f);
            EXPECT_EQ(stops, run);
            // Subscribed at 0.9 s, long after the 0.2 s step ended, and still told at 1 s. It
            // fires in both runs, even where OnStopped has completed.
            std::ignore = group.WhenStopped().Subscribe([&] { ++lateStops; });
            RunSeconds(0.1f);
        }
        EXPECT_EQ(stops, hasSwitch ? 1 : 2);
        EXPECT_EQ(isCompleted, hasSwitch);
        EXPECT_EQ(lateStops, 2);
    }
}

TEST_F(TweenKit, AListPlaysATemplateOnItsObjectAndItsNamesakes)
{
    // The list's object has no child "Absent", so that 9 s step is left out and can't hold up the
    // end.
    WriteAsset("Grow.json", R"({"Components": [{"Type": "TweenTemplate"}, {"Type": "TweenScale", "EndValueFloat": 2}],
        "Children": [{"Name": "B", "Components": [{"Type": "TweenScale", "EndValueFloat": 3, "Instant": true}]},
                     {"Name": "Absent", "Components": [{"Type": "TweenScale", "Duration": 9}]}]})");
    TweenAnimation& list = Make(R"({"Type": "TweenList", "Tweens": [".:TweenTemplateReference", null, ".:TweenUiMove"]},
                                   {"Type": "TweenTemplateReference", "TweenTemplate": "Grow"},)" +
                                    MoveTo(100, R"("Duration": 0.5)"),
                                R"({"Name": "B", "Components": [{"Type": "UiRect"}]})");
    bool hasStopped = false;
    std::ignore = RestartAsObservable(&list).Subscribe([&] { hasStopped = true; });
    EXPECT_EQ(Placed("A/B").LocalScale().X, 3);
    EXPECT_FALSE(hasStopped);
    // One second is enough for the template's 1 s and the move's 0.5 s only because the entries
    // run together; in turn they would need 1.5 s. The null entry is skipped.
    RunSeconds(1);
    EXPECT_TRUE(hasStopped);
    EXPECT_EQ(Placed().LocalScale().X, 2);
    EXPECT_EQ(X(), 100);
}

TEST_F(TweenKit, HidingDuringTheShowRunCompletesItAndPlaysTheHide)
{
    const auto steps = Make(MoveTo(100, R"("Duration": 1)") + "," + MoveTo(0, R"("Duration": 1)"))
                           .GetSceneObject()
                           .FindAll<TweenAnimation>();
    TweenShowHideAnimation pair(steps[0], steps[1]);
    const Task<> shown = pair.SetVisible(true);
    RunSeconds(0.5f);
    // Asking for the state already on its way neither restarts the run nor ends it: X stays at 50
    // and the new task waits with the first.
    const Task<> shownAgain = pair.SetVisible(true);
    EXPECT_NEAR(X(), 50, 0.1f);
    EXPECT_FALSE(shownAgain.IsDone());

    const Task<> hidden = pair.SetVisible(false);
    EXPECT_TRUE(shown.IsSucceeded() && shownAgain.IsSucceeded());
    // The show run was completed first, so hiding starts from 100 and reaches 80; from 50 it would
    // be at 40.
    RunSeconds(0.2f);
    EXPECT_NEAR(X(), 80, 0.1f);

    pair.Dispose();
    EXPECT_TRUE(hidden.IsCancelled());
    // The second argument ends the animation at once, and the pair can still be used after
    // Dispose.
    EXPECT_TRUE(pair.SetVisible(true, true).IsSucceeded());
    EXPECT_EQ(X(), 100);
}

TEST_F(TweenKit, ShowingByAnInstantAnimationEndsAtOnce)
{
    // There is no hide animation, so hiding succeeds at once.
    TweenShowHideAnimation pair(&MakeGroup(MoveTo(100, R"("Instant": true)")), nullptr);
    EXPECT_TRUE(pair.SetVisible(true).IsSucceeded());
    EXPECT_EQ(X(), 100);
    EXPECT_TRUE(pair.SetVisible(false).IsSucceeded());
}

TEST_F(TweenKit, TheLatestStateHasTheLastWordAndAnUnsetLookDoesNothing)
{
    Make(MoveTo(100, R"("Duration": 2)") + "," + MoveTo(30, R"("Duration": 0.2)") +
         R"(, {"Type": "LampView", "Looks": {"Bright": ".:TweenUiMove[0]", "Dim": ".:TweenUiMove[1]"}})");
    const StateLooks<Lamp>& looks = At<LampView>("A").Looks;
    looks.Show(Lamp::Bright);
    // Off has no tween: Show reports false and leaves the Bright run going, which is at 50 after 1
    // of its 2 s.
    EXPECT_FALSE(looks.Show(Lamp::Off));
    RunSeconds(1);
    EXPECT_NEAR(X(), 50, 0.1f);
    looks.Show(Lamp::Dim);
    // Long enough for the Bright run to have reached 100 had Dim not stopped it.
    RunSeconds(2);
    EXPECT_EQ(X(), 30);
    looks.ShowAtOnce(Lamp::Bright);
    EXPECT_EQ(X(), 100);
}

/*
 * Covers the small helpers used across the game: fades, number ranges, scene object trees, curves,
 * rotations, texts, time stamps and asset loading. Many of the tests probe limits, such as a zero
 * duration, an empty range or a missing asset. Where work finishes later, the test runs frames by
 * hand and then looks at the outcome.
 */
#include "Engine/Base/Time.h"
#include "Runtime/AssetLoadExtensions.h"
#include "Runtime/ComponentReference.h"
#include "Runtime/Extensions/MathExtensions.h"
#include "Runtime/Extensions/SceneObjectExtensions.h"
#include "Runtime/Extensions/StringExtensions.h"
#include "Runtime/Extensions/TimeExtensions.h"
#include "Runtime/TrajectoryDebugDrawer.h"
#include "Runtime/Utils.h"
#include "Support/EngineTest.h"

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;
using Helpers = Testing::EngineTest;

TEST_F(Helpers, AFadeFollowsRealTimeAndEndsOnItsGoal)
{
    // With game time stopped, the fade can advance on real time alone.
    Time::SetScale(0);
    std::vector<float> heard;
    const auto listen = [&](const Observable<float>& fade) {
        std::ignore = fade.Subscribe([&](float value) { heard.push_back(value); }, [&] { heard.push_back(-1); });
    };
    // Half a second out of two moves the value by 0.25, so four frames reach 1 and the end is
    // noted as -1. The two spare frames must add nothing.
    listen(Utils::Fade(0, 1, 2, 0.0001f));
    RunFrames(6, 0.5f);
    // A fade of no duration jumps to its goal and completes, even when the frames have no length.
    listen(Utils::Fade(0, 3, 0, 0.0001f));
    RunFrames(2, 0);
    EXPECT_THAT(heard, ElementsAre(0.25f, 0.5f, 0.75f, 1, -1, 3, -1));
}

TEST_F(Helpers, LevelsAndRangesHoldTheirLimits)
{
    // Zero has no logarithm, so the level stops at -80; a level of 2 is held at 0.
    EXPECT_FLOAT_EQ(Utils::GetLogValueForMixer(0), -80);
    EXPECT_FLOAT_EQ(Utils::GetLogValueForMixer(2), 0);
    // An empty range counts as fully reached at its limit. In the reversed range, (15 - 10) / (0 -
    // 10) gives -0.5, which is held at 0.
    const float cases[][4] = {{5, 0, 10, 0.5f}, {-1, 0, 10, 0}, {15, 0, 10, 1}, {3, 3, 3, 1}, {15, 10, 0, 0}};
    for (const auto& [x, min, max, expected] : cases)
        EXPECT_EQ(Utils::GetNormalizedPercentFromRange(x, min, max), expected);
}

TEST_F(Helpers, AnActionChecksTheTypesOfItsArguments)
{
    // The plus sign turns the lambda into a function pointer, whose parameter types a template can
    // deduce. The action accepts plain Objects and casts them to those types when called, so
    // passing a SceneObject as the Component throws.
    const auto adopt = +[](SceneObject& parent, Component& child) { child.GetSceneObject().SetParent(&parent); };
    const auto action = Utils::CreateAction<Object, Object>(adopt);
    SceneObject& parent = SceneObject::Create("Parent");
    action(parent, SceneObject::Create("Child").GetTransform());
    EXPECT_TRUE(parent.FindChild("Child"));
    EXPECT_THROW(action(parent, parent), std::bad_cast);
}

TEST_F(Helpers, ChildrenAreWalkedDepthFirstAndDestroyedLaterOrNow)
{
    SceneObject& root = SceneObject::Create("Root");
    SceneObject::Create("a", &SceneObject::Create("A", &root));
    SceneObject::Create("B", &root);
    std::string names;
    ForEachChild(root, [&](SceneObject& child) { names += child.Name(); }, true);
    EXPECT_EQ(names, "AaB");

    DestroyAllChildren(root);
    // The children stay attached until a frame has run, so code that needs an empty parent at once
    // must use the immediate form.
    EXPECT_EQ(EnumerateChildren(root).size(), 2u);
    RunFrames();
    SceneObject::Create("C", &root);
    EXPECT_EQ(root.Children().size(), 1u);
    DestroyAllChildrenImmediate(root);
    EXPECT_TRUE(root.Children().empty());
}

TEST_F(Helpers, AnInverseCurveUndoesItsSource)
{
    const Curve inverse = Inverse(Curve::Linear(0, 0, 1, 10), true, 11);
    for (const float value : {0.0f, 0.5f, 4.2f, 10.0f})
        EXPECT_NEAR(inverse.Evaluate(value), value / 10, 1e-5);
    // A flat curve has no single inverse; its value 2 maps to the start time, 0.
    EXPECT_EQ(Inverse(Curve::Constant(0, 1, 2), true, 5).Evaluate(2), 0);
    EXPECT_THROW(Inverse(Curve(), true, 5), std::out_of_range);
}

TEST_F(Helpers, ARotationIsSmoothedTheShortWayAndNotWhileTimeStands)
{
    const Quaternion target = Quaternion::FromEuler({0, 90, 0});
    // Negating all four parts describes the same rotation. Damping towards these raw numbers would
    // take the long way round, so the result must end near the target's own sign, with a dot
    // product of 1.
    const Quaternion negated{-target.X, -target.Y, -target.Z, -target.W};
    Vector4 rate;
    Quaternion rotation = SmoothDampTo({}, negated, rate, 0.1f);
    // No frame has run yet, so no time has passed and the rate must stay zero.
    EXPECT_EQ(rate, Vector4::Zero);
    for (int frame = 0; frame < 50; ++frame)
    {
        RunFrames();
        rotation = SmoothDampTo(rotation, negated, rate, 0.1f);
    }
    EXPECT_NEAR(Dot(rotation, target), 1, 1e-5);
}

TEST_F(Helpers, TextsAndTimeStampsKeepTheirForms)
{
    // Half of 255 is 127.5, which is cut down to 127, or 7F, and not rounded up.
    EXPECT_EQ(ToHexString({1, 0.5f, 0, 1}, true), "#FF7F00FF");
    EXPECT_EQ(TrimEnd("BikeView", "view"), "BikeView");
    EXPECT_EQ(TrimEnd("BikeView", "view", Case::Ignored), "Bike");
    EXPECT_EQ(SafeFormat(std::nullopt), "NULL");
    // Index 1 does not exist when one value is given, so the text comes back unformatted and an
    // error is logged.
    EXPECT_EQ(SafeFormat("{1}", 0), "{1}");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Failed to format string 'null'"), HasSubstr("string '{1}'\n")));

    using namespace std::chrono_literals;
    // Results are held between 0 and 2147483647, and part seconds are dropped: 1900 ms gives 1.
    EXPECT_EQ(ToTimestamp(EpochTime - 5s), 0);
    EXPECT_EQ(ToTimestamp(EpochTime + 1900ms), 1);
    EXPECT_EQ(ToTimestamp(MaxUnixDateTime + 1h), 2147483647);
}

TEST_F(Helpers, ALoadCallsBackOnlyIfItSucceedsAndIsStillWanted)
{
    WriteAsset("Cone.json", R"({"Name": "Cone"})");
    std::string loaded;
    const auto load = [&](const std::string& address) {
        return AssetLoadExtensions::Subscribe<SceneObject>(address,
                                                           [&](Ref<SceneObject> cone) { loaded += cone->Name(); });
    };
    DisposableGroup owner;
    load("Cone").AddTo(owner);
    // This load is cancelled before it can finish, and the next one fails, so the name is added
    // once.
    load("Cone").AddTo(owner).Dispose();
    load("Missing").AddTo(owner);
    RunFrames(2);
    EXPECT_EQ(loaded, "Cone");
}

TEST_F(Helpers, AComponentReferenceGivesTheComponentOnTheRootOfANewCopy)
{
    const std::string drawer = R"({"Components": [{"Type": "TrajectoryDebugDrawer", "Duration": 3}]})";
    WriteAsset("OnRoot.json", drawer);
    WriteAsset("OnChild.json", R"({"Children": [)" + drawer + "]}");
    SceneObject& parent = SceneObject::Create("Windows");
    const auto instantiate = [&](std::string address) {
        const auto task = ComponentReference<TrajectoryDebugDrawer>{address}.InstantiateAsync(&parent);
        RunFrames();
        return task.Result();
    };
    EXPECT_EQ(instantiate("OnRoot")->Duration(), 3);
    EXPECT_FALSE(instantiate("OnChild"));
    EXPECT_THROW(instantiate("Missing"), AssetError);
    // The copy of OnChild stays under the parent although its result was empty; the missing asset
    // adds no child.
    EXPECT_EQ(parent.Children().size(), 2u);
}

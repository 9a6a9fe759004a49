/*
 * Checks the pieces that dress the city: a view that loads listed assets, a prop that falls when
 * struck, billboards and canvases that turn to the camera, and a timer. Objects are placed at
 * chosen coordinates, simulated time is run forward, and transforms or signal counts are read
 * back. Since little happens inside the calls themselves, most expectations stand after a
 * RunFrames, RunSeconds or RunUntil.
 */
#include "Client/Environment/ActivateOnCollision.h"
#include "Client/Environment/EnvironmentView.h"
#include "Client/Environment/FaceAligner.h"
#include "Client/Environment/GamePlayTargetBillboardsManager.h"
#include "Client/Tools/Timer.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Game;
using testing::HasSubstr;
using Testing::IsNear;

namespace
{
struct Environment : Testing::EngineTest
{
    static SceneObject& Place(Vector3 position)
    {
        SceneObject& object = SceneObject::Create("Thing");
        object.GetTransform().SetPosition(position);
        return object;
    }
};

TEST_F(Environment, IsLoadedOnceAlsoIfPartsOfItCannotBe)
{
    WriteAsset("Tower.json", R"({"Position": [1, 2, 3]})");
    WriteAsset("Broken.json", "{");
    // The good address comes last, so loading has to get past one without an asset and one whose
    // JSON ends after the brace.
    WriteAsset("View.json", R"({"Position": [50, 0, 0], "Components": [{"Type": "EnvironmentView",
        "EnvironmentAddresses": ["Lost", "Broken", "Tower"]}]})");
    EnvironmentView& view = Instantiate(*Catalogue::Get<EnvironmentView>("View"));
    int signals = 0;
    // Subscribing before Init means that a signal sent during Init would be counted too. The
    // returned handle is dropped, yet the subscription stays in force.
    std::ignore = view.Loaded().Subscribe([&] { ++signals; });
    view.Init({});
    EXPECT_FALSE(view.IsLoaded());
    ASSERT_TRUE(RunUntil([&] { return view.IsLoaded(); }));
    RunFrames(3);
    EXPECT_EQ(signals, 1);
    // The expected value is the one in Tower.json, without the view's own 50 in X.
    EXPECT_EQ(view.GetSceneObject().FindChild("Tower")->GetTransform().Position(), (Vector3{1, 2, 3}));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("Lost"), HasSubstr("Broken")));
}

TEST_F(Environment, APropStandsUntilItIsHitAndGoesFiveSecondsLater)
{
    // Held by Ref because the prop is destroyed during the test; the last expectation reads the
    // Ref as empty.
    const Ref<SceneObject> prop = &Place({0, 3, 0});
    prop->AddComponent<BoxCollider>();
    prop->AddComponent<ActivateOnCollision>();
    Place({0, 2, 0}).AddComponent<BoxCollider>();
    RunSeconds(1);
    prop->SetActive(false);
    RunFrames();
    prop->SetActive(true);
    // Six seconds outlast the five-second delay, so a countdown wrongly begun by the box below or
    // by switching off and on would show here.
    RunSeconds(6);
    EXPECT_EQ(prop->GetTransform().Position().Y, 3);

    // From 2 to the left at 20 per second the ball arrives after about 0.1 s. The prop must
    // therefore still exist at 4.9 s, already fallen below zero, and be gone at 5.3 s.
    auto& ball = Place({-2, 3, 0}).AddComponent<SphereCollider>().GetSceneObject().AddComponent<RigidBody>();
    ball.SetVelocity({20, 0, 0});
    RunSeconds(4.9f);
    EXPECT_LT(prop->GetTransform().Position().Y, 0);
    RunSeconds(0.4f);
    EXPECT_FALSE(prop);
}

TEST_F(Environment, NearBillboardsTurnAboutTheVerticalWhileThePlayerIsInTheCity)
{
    GamePlayTargetBillboardsManager manager;
    const Transform& near = Place({10, 0, 0}).AddComponent<GamePlayTargetBillboard>().GetTransform();
    const Transform& far = Place({500, 0, 0}).AddComponent<GamePlayTargetBillboard>().GetTransform();
    RunFrames();
    ReactiveProperty<Ref<Transform>> camera(&Place({0, 30, 0}).GetTransform());
    ReactiveProperty<UserActiveState> state(UserActiveState::InGarage);
    manager.Init({state, camera});
    // This billboard appears after Init and the other two before it, so both ways of becoming
    // known to the manager are covered.
    SceneObject& gone = Place({5, 0, 0}).AddComponent<GamePlayTargetBillboard>().GetSceneObject();
    RunFrames();
    EXPECT_THAT(near.Forward(), IsNear(Vector3::Forward));

    state.SetValue(UserActiveState::InCity);
    RunFrames();
    // Destroyed between two updates: the next one must cope with a billboard that has gone.
    gone.DestroyImmediate();
    RunFrames();
    // From the camera at height 30 the way to this billboard is (10, -30, 0); with the height left
    // out, Right remains.
    EXPECT_THAT(near.Forward(), IsNear(Vector3::Right));
    EXPECT_THAT(far.Forward(), IsNear(Vector3::Forward));
    camera.Value()->SetPosition({490, 0, 0});
    RunFrames();
    EXPECT_THAT(far.Forward(), IsNear(Vector3::Right));
    camera.SetValue(nullptr);
    // No frame runs in between: losing the camera itself puts the billboard back.
    EXPECT_THAT(far.Forward(), IsNear(Vector3::Forward));
}

TEST_F(Environment, ACanvasSeenFromBehindTurnsItsContentRound)
{
    Transform& content = Place({}).GetTransform();
    Transform& camera = Place({}).GetTransform();
    Place({}).AddComponent<FaceAligner>().Init({&Place({}).GetTransform(), &content, &camera});
    // The camera stands 9 to the side and only 1 in front or behind, so the sign of Z decides and
    // not the larger sideways offset.
    for (const auto& [place, facing] : {std::pair(Vector3(9, 0, 1), -1.0f), {{9, 0, -1}, 1}})
    {
        camera.SetPosition(place);
        RunFrames();
        EXPECT_THAT(content.Forward(), IsNear(Vector3::Forward * facing));
    }
}

TEST_F(Environment, ATimerEndsAboveOneAndOnlyItsLatestWait)
{
    auto& timer = Place({}).AddComponent<Tools::Timer>();
    timer.Init({});
    std::string ended;
    float ratio = 0;
    // The second Fire replaces this wait, whose signal must not arrive although its 0.1 s pass.
    std::ignore = timer.Fire(0.1f).Subscribe([&] { ended += "replaced "; });
    std::ignore = timer.Fire(2, [&](float now) { ratio = now; }).Subscribe([&] { ended += "latest"; });
    RunSeconds(1);
    EXPECT_NEAR(ratio, 0.5f, 0.02f);
    RunSeconds(2);
    // The last ratio is not cut to 1: it comes from the frame that passes the end, at most 0.04 s
    // late for a wait of 2 s.
    EXPECT_THAT(ratio, testing::AllOf(testing::Gt(1), testing::Lt(1.02f)));
    EXPECT_EQ(ended, "latest");
}
}

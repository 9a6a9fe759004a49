/*
 * Checks what leads up to a picture without sampling one: which draw calls a camera gets, how
 * virtual cameras move it, how particles come and go, and which properties a material takes. Views
 * builds its DrawList from Eye and returns the instance counts, while List keeps the calls
 * themselves for a closer look until the next build. Tests of movement depend on the frame time,
 * which is 0.02 seconds: 25 frames are half a second.
 */
#include "Engine/Rendering/DrawList.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Stage.h"
#include "Engine/Rendering/VirtualCamera.h"
#include "Engine/Rendering/Visuals/DetailLevels.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"
#include "Engine/Rendering/Visuals/StaticBatch.h"
#include "Support/Matchers.h"

using namespace Engine;
using namespace Testing;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;
using testing::UnorderedElementsAre;

namespace
{
class Views : public Stage
{
protected:
    /// How many instances each call draws.
    std::vector<int> Calls(float coarseness = 1)
    {
        // Without a shadow map only the calls for the visible picture matter. A higher coarseness
        // makes coarser detail levels come sooner.
        List.Build(Eye, {.ShadowMapSize = 0, .Coarseness = coarseness});
        std::vector<int> counts;
        for (const DrawList::Call& call : List.OpaqueCalls())
            counts.push_back(call.InstanceCount);
        return counts;
    }

    DrawList List;
};
}

TEST_F(Views, WorldAndScreenConvertBothWaysWithASignedDepth)
{
    Eye.FieldOfView = 90;
    Eye.GetTransform().SetPose({1, 2, 3}, Quaternion::FromEuler(0, 90, 0));
    // The eye looks along +X with -Z to its right, so the point is 10 ahead, 5 right and 10 up. At
    // 90 degrees, 10 units at that depth are 60 pixels: (80 + 30, 60 + 60).
    EXPECT_THAT(Eye.WorldToScreen({11, 12, -2}), IsNear(Vector3{110, 120, 10}));
    EXPECT_THAT(Eye.ScreenToWorld({110, 120, 10}), IsNear(Vector3{11, 12, -2}));
    EXPECT_THAT(Eye.ScreenToRay({80, 60}).Direction, IsNear(Vector3::Right));
    EXPECT_NEAR(Eye.WorldToScreen({-4, 2, 3}).Z, -5, 1e-4f);
    // This is the eye's own position, where the depth is 0 and a plain division would not be
    // finite.
    EXPECT_TRUE(Eye.WorldToScreen({1, 2, 3}).IsFinite());
}

TEST_F(Views, TheVirtualCameraOfHighestPriorityDrivesThePicture)
{
    Eye.GetSceneObject().AddComponent<CameraDirector>();
    Transform& bike = SceneObject::Create("Bike").GetTransform();
    bike.SetPose({10, 0, 0}, Quaternion::FromEuler(20, 90, 45));
    VirtualCamera& chase = Add<VirtualCamera>();
    chase.Priority = 1;
    chase.Follow = &bike;
    chase.MoveLag = 0.5f;
    VirtualCamera& above = Add<VirtualCamera>({5, 22, 0});
    above.FieldOfView = 30;
    above.BlendSeconds = 1;
    RunFrames();
    // Only the heading of 90 degrees counts, not the pitch of 20 or the roll of 45: 5 back along X
    // and 2 up. The first frame is there at once, in spite of MoveLag.
    EXPECT_THAT(Eye.GetTransform().Position(), IsNear(Vector3{5, 2, 0})) << "behind it, whatever its lean";

    bike.SetPosition({10, 0, 500});
    // Without this the lag would leave the eye far behind after a jump of 500 units.
    chase.Snap();
    RunFrames();
    EXPECT_THAT(Eye.GetTransform().Position(), IsNear(Vector3{5, 2, 500}));

    chase.GetSceneObject().DestroyImmediate();
    RunFrames(25);
    // Half of the one-second blend has passed, so the angle is halfway from 60 to 30. The 26
    // frames that follow take it just past the end.
    EXPECT_NEAR(Eye.FieldOfView, 45, 0.1f);
    RunFrames(26);
    EXPECT_THAT(Eye.GetTransform().Position(), IsNear(Vector3{5, 22, 0}));
}

TEST_F(Views, EqualVisualsAreOneCallAndUnseenOnesNone)
{
    for (const Color tint : {Color::Red, Color::Green, Color::Blue})
        Show("Box", {}, tint);
    Show("Sphere", {});
    Show("Box", {0, 0, -20});
    Show("Box", {40, 0, 0});
    Show("Box", {NAN, 0, 0});
    Show("Box", {}).MaxDistance = 5;
    Show("Box", {}).SetEnabled(false);
    Show("Box", {}).GetSceneObject().DestroyImmediate();
    Show("Box", {}).GetSceneObject().SetLayer(1);
    Eye.VisibleLayers = ~LayerMask::Of(1);
    // Its first instance joins the three tinted boxes, which makes 4; the second is out of view.
    // The sphere is the other call.
    Show<InstancedVisual>("Box", {}).Instances = {{}, {Matrix4::FromPose({40, 0, 0})}};
    EXPECT_THAT(Calls(), UnorderedElementsAre(4, 1));
}

TEST_F(Views, DetailFollowsTheSizeOnTheScreen)
{
    MeshVisual& fine = Show("Sphere", {});
    MeshVisual& coarse = Show("Box", {});
    DetailLevels& levels = Add<DetailLevels>();
    levels.SetLevels({{0.05f, {&fine}}, {0.01f, {&coarse}}});
    levels.Reach = 1;
    for (const bool isStatic : {false, true})
    {
        for (const Visual* visual : std::initializer_list<Visual*>{&fine, &coarse, &levels})
            visual->GetSceneObject().SetStatic(isStatic);
        fine.Refile();
        // Four times the coarseness has the same effect as four times the distance: both take the
        // share of the screen below 0.05 but not below 0.01.
        for (const auto& [distance, coarseness, shown] :
             {std::tuple{10.0f, 1.0f, &fine}, {10.0f, 4.0f, &coarse}, {40.0f, 1.0f, &coarse}})
        {
            Eye.GetTransform().SetPosition({0, 0, -distance});
            ASSERT_THAT(Calls(coarseness), ElementsAre(1));
            EXPECT_EQ(List.OpaqueCalls()[0].Mesh, shown->Mesh.Get());
        }
        Eye.GetTransform().SetPosition({0, 0, -200});
        EXPECT_THAT(Calls(), IsEmpty());
    }
    // Without the levels both visuals are drawn again, even from 200 units away, where the levels
    // had hidden them.
    levels.SetEnabled(false);
    EXPECT_THAT(Calls(), ElementsAre(1, 1));
}

TEST_F(Views, AFineMeshThrowsACoarseShadowWhereNobodyCanTell)
{
    MeshVisual& fine = Show("Sphere", {});
    MeshVisual& coarse = Show("Box", {});
    DetailLevels& levels = Add<DetailLevels>();
    levels.SetLevels({{0.05f, {&fine}}, {0.03f, {&Show("Cylinder", {})}}, {0.01f, {&coarse}}});
    Add<Light>();
    // The eye sees the fine mesh at both sizes. Only the shadow changes: the small object uses the
    // coarsest level, past the cylinder, and the large one keeps the fine mesh.
    for (const auto& [size, shadow] : {std::pair{2.0f, &coarse}, {20.0f, &fine}})
    {
        levels.Size = size;
        List.Build(Eye, {.ShadowMapSize = 1024});
        ASSERT_EQ(List.OpaqueCalls().size(), 1);
        EXPECT_EQ(List.OpaqueCalls()[0].Mesh, fine.Mesh.Get());
        ASSERT_EQ(List.ShadowCalls().size(), 1);
        EXPECT_EQ(List.ShadowCalls()[0].Mesh, shadow->Mesh.Get());
    }
}

TEST_F(Views, ABatchMergesWhatIsStaticAndGivesItBack)
{
    StaticBatch& batch = Add<StaticBatch>();
    for (const std::string shape : {"SharpBox", "Quad", "Sphere"})
    {
        SceneObject& object = Show(shape, {1, 0, 1}).GetSceneObject();
        object.SetParent(&batch.GetSceneObject());
        object.SetStatic(shape != "Sphere");
    }
    ASSERT_THAT(Calls(), ElementsAre(1, 1));
    // The box has 12 triangles and the quad 2, merged into 14. The sphere is not static and keeps
    // its own call; the order of the two is left open.
    EXPECT_THAT((std::array{List.OpaqueCalls()[0].Mesh->TriangleCount(), List.OpaqueCalls()[1].Mesh->TriangleCount()}),
                testing::Contains(14));
    batch.DestroyImmediate();
    EXPECT_THAT(Calls(), ElementsAre(1, 1, 1));
}

TEST_F(Views, ParticlesComeByTimeAndDistanceAndOutliveTheStop)
{
    ParticleEmitter& emitter = Add<ParticleEmitter>();
    emitter.RateOverTime = 21;
    emitter.RateOverDistance = 2;
    RunFrames(25);
    // 25 frames at a rate of 21 make 10.5 particles, of which 10 are whole. The next frame brings
    // that to 10.92, and 3 units at 2 each add 6, hence 16.
    EXPECT_EQ(emitter.ParticleCount(), 10);
    emitter.GetTransform().SetPosition({3, 0, 0});
    RunFrames();
    EXPECT_EQ(emitter.ParticleCount(), 16);
    // Such a jump asks for two billion particles, so the limit has to hold.
    emitter.GetTransform().SetPosition({1e9f, 0, 0});
    RunFrames();
    EXPECT_EQ(emitter.ParticleCount(), emitter.MaxParticles);

    emitter.Stop();
    EXPECT_TRUE(emitter.IsPlaying());
    RunSeconds(1.1f);
    EXPECT_FALSE(emitter.IsPlaying());
}

TEST_F(Views, ParticlesTakeAlongTheirShareOfTheSourcesSpeed)
{
    ParticleEmitter& emitter = Add<ParticleEmitter>();
    emitter.GetTransform().SetRotation(Quaternion::FromEuler(0, 180, 0));
    emitter.SourceVelocity = {20, 0, 0};
    emitter.InheritedShare = 0.5f;
    emitter.Spread = 0;
    emitter.Emit(1);
    RunFrames(25);
    // Half of the source's 20 carries it 5 units along X in half a second, not turned with the
    // emitter. Its own speed of 1 follows the turned emitter to z = -0.5.
    EXPECT_THAT(emitter.LookOf(0).Position, IsNear(Vector3{5, 0, -0.5f}, 0.01f));
}

TEST_F(Views, OneFrameWithoutAPositionSpoilsNoneAfterIt)
{
    Eye.GetSceneObject().AddComponent<CameraDirector>();
    ParticleEmitter& exhaust = Add<ParticleEmitter>();
    VirtualCamera& chase = Add<VirtualCamera>();
    chase.Follow = &exhaust.GetTransform();
    chase.MoveLag = 0.5f;
    // Lag builds each position on the last, so a single NaN that got in would stay for good.
    for (const float value : {0.0f, NAN, 0.0f})
    {
        exhaust.GetTransform().SetPose({value, 0, 0}, Quaternion::FromEuler(0, value, 0));
        RunFrames();
    }
    RunSeconds(2);
    EXPECT_THAT(Eye.GetTransform().Position(), IsNear(chase.Offset));
    EXPECT_GT(exhaust.ParticleCount(), 0);
}

TEST_F(Views, AMaterialKnowsItsShadersPropertiesAndRefusesOthers)
{
    const Material& metal = *Catalogue::Get<Material>("materials/Metal");
    EXPECT_TRUE(metal.HasProperty("Gloss"));
    EXPECT_FALSE(metal.HasProperty("Sparkle"));
    EXPECT_EQ(metal.Values.GetFloat("Metal"), 0.9f);
    EXPECT_EQ(metal.Values.GetVector("Tiling"), (Vector4{1, 1, 0, 0}));

    WriteAsset("materials/Typo.json", R"({ "Type": "Material", "Properties": { "Colour": "#ffffff" } })");
    EXPECT_THAT(
        [] { Catalogue::Get<Material>("materials/Typo"); },
        ThrowsMessage<AssetError>(testing::AllOf(HasSubstr("materials/Typo"), HasSubstr("no property \"Colour\""))));
}

/*
 * Exercises the loading of city sectors around a moving target. SectorManager shows and hides
 * sub-sectors by distance, while their meshes are fetched by name from MeshDB through
 * ResourceManager, which counts references. Each test adds its sectors first, calls Start, then
 * moves Target and lets time pass. Visibility, colliders, reference counts and reported errors
 * tell what was loaded.
 */
#include "Client/Sectors/ResourceManager.h"
#include "Client/Sectors/SectorManager.h"
#include "Client/Sectors/TextureChanger.h"
#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/AssetWriter.h"
#include "Support/EngineTest.h"

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
struct Sectors : Testing::EngineTest
{
    // Builds one real box, takes its serialized bytes from the writer and stores them under MeshDB
    // twice: whole as Box, and cut to the first 100 bytes as a damaged file.
    Sectors()
    {
        MeshBuilder box;
        box.AddBox(Vector3::One);
        AssetWriter writer;
        writer.WriteAsset("Box", Mesh(box.Take()));
        const std::string& bytes = writer.Files().at("Box.mesh");
        WriteAsset("MeshDB/Box.mesh", bytes);
        WriteAsset("MeshDB/Cut.mesh", bytes.substr(0, 100));
    }
    // Runs before the fields and the engine fixture are torn down. The manager holds pointers to
    // Settings and Meshes and a callback that reads Target, which is destroyed before it.
    ~Sectors() override { Manager.Dispose(); }

    /// With a load radius of exactly 100 m.
    static SubSector& AddSector(float x, std::initializer_list<const char*> meshes = {})
    {
        SceneObject& root = SceneObject::Create("Sector");
        root.GetTransform().SetPosition({x, 0, 0});
        root.AddComponent<Sector>().RadiusSector = 100;
        auto& part = SceneObject::Create("Part", &root).AddComponent<SubSector>();
        // The two radii add up, so zero here leaves exactly the sector's 100.
        part.AdditionalLoadRadius = 0;
        for (const char* name : meshes)
        {
            SceneObject& holder = SceneObject::Create(name, &part.GetSceneObject());
            holder.AddComponent<MeshVisual>();
            holder.AddComponent<MeshCollider>();
            // The name serves both as the object's name and as the key of the mesh below MeshDB.
            holder.AddComponent<TextureChanger>().MeshNameFromDB = name;
        }
        return part;
    }

    void Start(GraphicSettingsType preset = GraphicSettingsType::Medium)
    {
        Manager.Init({preset, &Meshes, &Settings});
        // The target is given as a callback, so a later assignment to Target moves it without
        // telling the manager.
        Manager.SwitchTarget([this] { return Target; });
    }

    void StayAt(float x, float seconds)
    {
        // The height of 500 exceeds the radii used here: it must not count towards the distance.
        Target = {x, 500, 0};
        RunSeconds(seconds);
    }

    static bool IsShown(const SubSector& part) { return part.GetSceneObject().IsActive(); }
    // Casts from 5 above the ground straight down. It hits only once a collider has received its
    // mesh, which can be later than the sector being shown.
    static bool IsSolid(float x) { return Physics::CastRay({{x, 5, 0}, -Vector3::Up}).has_value(); }

    SectorLoadSettings Settings;
    ResourceManager Meshes;
    SectorManager Manager;
    Vector3 Target;
};

TEST_F(Sectors, ComeInsideTheirRadiusAndGoThreeSecondsAfterItIsLeft)
{
    const SubSector& part = AddSector(0, {"Box", "Box"});
    Start();
    // Exactly 100 is still outside; 99.9 below is inside.
    StayAt(100, 1);
    EXPECT_FALSE(IsShown(part));
    StayAt(99.9f, 0.02f);
    ASSERT_TRUE(RunUntil([&] { return IsSolid(0); }));
    EXPECT_EQ(Meshes.CountReferences("Box"), 2);

    // The two absences add up to 5.8 s, but the return between them restarts the wait. Only the
    // further 0.2 s makes one absence of 3.1 s.
    StayAt(100, 2.9f);
    StayAt(0, 1);
    StayAt(100, 2.9f);
    EXPECT_TRUE(IsShown(part));
    RunSeconds(0.2f);
    EXPECT_FALSE(IsShown(part));
    EXPECT_EQ(Meshes.CountReferences("Box"), 0);

    StayAt(0, 0.02f);
    EXPECT_TRUE(part.GetSceneObject().FindBelow<MeshVisual>()->Mesh) << "from the cache";
}

TEST_F(Sectors, AMissingOrCutFileIsNamedOnceAndTheRestArrives)
{
    SubSector& part = AddSector(0, {"Cut", "Lost", "Cut", "Lost", "Box"});
    // With this set, the loaded state is expected to wait for the box to be solid. Failed meshes
    // must count as settled, or the wait would not end.
    part.AwaitObjectLoading = true;
    Start();
    for (int visit = 0; visit < 2; ++visit)
    {
        Target = {};
        ASSERT_TRUE(RunUntil([&] { return part.IsSectorLoaded().Value(); }));
        EXPECT_TRUE(IsSolid(0));
        // Four seconds away exceed the three-second wait, so the second visit loads afresh. Each
        // bad name is thus asked for four times, by two holders on two visits, and reported once.
        StayAt(500, 4);
    }
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("MeshDB/Cut"), HasSubstr("MeshDB/Lost")));
}

TEST_F(Sectors, AMeshThatArrivesAfterItsSectorWasDroppedIsNotShown)
{
    SubSector& part = AddSector(0, {"Box"});
    const SubSector& witness = AddSector(50, {"Box"});
    Start();
    RunFrames();
    // At 140 the target is out of reach of the sector at 0 but 90 from the witness at 50. The
    // witness waits for the same mesh, so once it has it, the mesh has arrived for the dropped
    // sector too.
    Target.X = 140;
    part.ClearMeshes();
    ASSERT_TRUE(RunUntil([&] { return witness.GetSceneObject().FindBelow<MeshVisual>()->Mesh.Get(); }));
    EXPECT_FALSE(part.GetSceneObject().FindBelow<MeshVisual>()->Mesh);
    EXPECT_EQ(Meshes.CountReferences("Box"), 1);
}

TEST_F(Sectors, ThatWerePassedWhileTheCityWasOffAreLoadedWhenItIsBack)
{
    const SubSector& part = AddSector(0, {"Box"});
    SceneObject& city = *part.GetSceneObject().Parent();
    Start();
    city.SetActive(false);
    StayAt(0, 0.1f);
    // The target enters and leaves the radius while the root is inactive. What was begun or
    // skipped then must not block the load on the next visit.
    StayAt(500, 0.1f);
    city.SetActive(true);
    Target = {};
    EXPECT_TRUE(RunUntil([&] { return IsSolid(0); }));
}

TEST_F(Sectors, TheLowPresetLeavesOutWhatIsMarkedAndReachesLessFar)
{
    SubSector& marked = AddSector(0);
    marked.DisableForWeakDevices = true;
    SubSector& near = AddSector(169);
    SubSector& far = AddSector(171);
    // The full reach would be 100 + 100 = 200 and take in both; under the Low preset it has to end
    // between 169 and 171.
    near.AdditionalLoadRadius = far.AdditionalLoadRadius = 100;
    Start(GraphicSettingsType::Low);
    RunFrames();
    EXPECT_THAT((std::array{IsShown(marked), IsShown(near), IsShown(far)}), ElementsAre(false, true, false));
}

TEST_F(Sectors, LoadingEndsAfterOneSweepOrWhenItsTimeIsUp)
{
    for (int i = 0; i < 200; ++i)
        AddSector(i * 200);
    Start();
    int ends = 0;
    std::vector<float> progress;
    std::ignore = Manager.LoadProgress().Subscribe([&](float share) { progress.push_back(share); });
    std::ignore = Manager.Loaded().Subscribe([&] { ++ends; });
    RunFrames(3);
    EXPECT_EQ(ends, 0);
    RunFrames(3);
    // Quarter steps for 200 sectors mean that 50 are handled at a time, so no single frame carries
    // the whole sweep.
    EXPECT_THAT(progress, ElementsAre(0, 0.25f, 0.5f, 0.75f, 1));
    EXPECT_EQ(ends, 1);

    Manager.SwitchTarget(nullptr);
    // Without a target no sweep can finish, so the signal comes from the three-second limit. Both
    // subscriptions raise the same counter, yet it grows by one: the first has already run its
    // course.
    std::ignore = Manager.Loaded().Subscribe([&] { ++ends; });
    RunSeconds(2.9f);
    EXPECT_EQ(ends, 1);
    RunSeconds(0.2f);
    EXPECT_EQ(ends, 2);
}
}

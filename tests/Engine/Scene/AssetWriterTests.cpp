/*
 * Builds objects, a mesh and references in memory, has an AssetWriter turn them into files, and
 * compares what loads back with what was written. The writer only gathers files; Ship, or SaveTo
 * followed by a read from the folder, must hand them on before the catalogue or the scene loader
 * can find them. The other tests take the failing paths: trees that must be refused without
 * leaving a file, and background loads of which one is damaged and one is dropped.
 */
#include "Engine/Base/Files.h"
#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/AssetWriter.h"
#include "Engine/Scene/Layers.h"
#include "Engine/Scene/Probe.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using Testing::Probe;

namespace
{
struct AssetWriting : Testing::EngineTest
{
    AssetWriting()
    {
        MeshBuilder builder;
        builder.Colored(Color::Red).AddBox({1, 2, 3}, 0.1f);
        MeshData data = builder.Take();
        data.Skeleton = {{.Name = "Hip"}, {.Name = "Knee", .Parent = 0, .Position = {0, -1, 0}}};
        Made.SetData(data);
    }

    // Call after the last Write and before the first load, since a load finds only what has been
    // handed on here.
    void Ship()
    {
        for (const auto& [path, bytes] : Writer.Files())
            WriteAsset(path, bytes);
    }

    Mesh Made;
    AssetWriter Writer;
};

TEST_F(AssetWriting, ATreeReadsBackEqual)
{
    WriteAsset("templates/Other.json", R"({"Children": [{"Name": "Part", "Components": [{"Type": "Probe"}]}]})");
    SceneObject& root = SceneObject::Create("Root");
    root.SetLayer(Layers::Named("Road"));
    root.SetStatic(true);
    // Compared with == after loading, so numbers as small as 1e-7 and as long as 1234.5678 must
    // survive unrounded.
    root.GetTransform().SetLocalPose({0.1f, 1e-7f, 1234.5678f}, Quaternion::FromEuler(89.99f, 12.3f, -45.6f));
    // Two siblings share a name and the second has two probes, so neither a name nor a type is
    // enough to find the partner again.
    SceneObject::Create("Twin", &root).AddComponent<Probe>().Number = 1;
    SceneObject& twin = SceneObject::Create("Twin", &root);
    twin.SetActive(false);
    twin.AddComponent<Probe>().Number = 2;
    Probe& second = twin.AddComponent<Probe>();
    second.Number = 3;
    // Points into another template. The copy read back must refer to that same probe, not to a
    // duplicate.
    second.Partner = Catalogue::Get<SceneObject>("templates/Other")->FindBelow<Probe>();
    root.AddComponent<Probe>().Partner = &second;
    // The slash is also what separates names in a FindChild path, so a reference written as a path
    // of names could go astray here.
    for (const char* name : {"a/b", "Shown"})
    {
        MeshVisual& visual = SceneObject::Create(name, &root).AddComponent<MeshVisual>();
        visual.Mesh = &Made;
        visual.Material = Catalogue::Get<Material>("materials/Grass");
        visual.Tint = {2.5f, 0.123f, 0};
    }
    root.Find<Probe>()->Others = {&root.Children()[2]->AddComponent<Probe>(), nullptr};

    Writer.WriteTemplate("templates/Tree", root);
    Writer.WriteScene("Tree", Scene::Default().Roots());
    Ship();

    for (const SceneObject* read :
         {Catalogue::Get<SceneObject>("templates/Tree").Get(), Scene::LoadNow("Tree").Roots()[0]})
    {
        EXPECT_EQ(read->GetTransform().Position(), root.GetTransform().Position());
        // The rotation comes back at unit length, so the original is normalized before the
        // comparison.
        EXPECT_EQ(read->GetTransform().Rotation(), root.GetTransform().Rotation().Normalized());
        ASSERT_EQ(read->Children().size(), 4);
        const SceneObject& readTwin = *read->Children()[1];
        EXPECT_TRUE(read->IsStatic() && !readTwin.IsStatic() && !readTwin.IsActive());
        EXPECT_EQ(readTwin.Layer(), twin.Layer());
        const Probe& probe = *read->Find<Probe>();
        EXPECT_EQ(probe.Partner, readTwin.FindAll<Probe>()[1]);
        EXPECT_EQ(probe.Partner->Partner, second.Partner);
        EXPECT_EQ(probe.Others[0].Get(), read->Children()[2]->Find<Probe>());

        const auto visuals = read->FindAllBelow<MeshVisual>();
        // Both visuals were given one mesh and must share one again after loading.
        EXPECT_EQ(visuals[0]->Mesh, visuals[1]->Mesh);
        EXPECT_EQ(visuals[0]->Mesh->Positions(), Made.Positions());
        EXPECT_EQ(visuals[0]->Mesh->Indices(), Made.Indices());
        EXPECT_EQ(visuals[0]->Mesh->Data().Skeleton.at(1).Parent, 0);
        EXPECT_EQ(visuals[0]->Material->Address(), "materials/Grass");
        EXPECT_EQ(visuals[0]->Tint, (Color{2.5f, 0.123f, 0}));
    }
}

TEST_F(AssetWriting, RefusesWhatCouldNotBeReadBack)
{
    // The message has to name the root, so that a refusal tells which tree could not be written.
    const auto refusal = [&](const SceneObject& root) {
        return testing::ThrowsMessage<AssetError>(HasSubstr(root.Name()));
    };
    SceneObject& stray = SceneObject::Create("Stray");
    SceneObject& pointing = SceneObject::Create("Pointing");
    // The partner lies outside the tree being written, so a file of "Pointing" alone could not
    // restore it.
    pointing.AddComponent<Probe>().Partner = &stray.AddComponent<Probe>();
    EXPECT_THAT([&] { Writer.WriteTemplate("A", pointing); }, refusal(pointing));
    stray.GetTransform().SetLocalPosition({0, std::nanf(""), 0});
    EXPECT_THAT([&] { Writer.WriteTemplate("A", stray); }, refusal(stray));
    EXPECT_TRUE(Writer.Files().empty());
}

TEST_F(AssetWriting, BackgroundLoadsEndInOrderAndNameADamagedFile)
{
    Writer.WriteAsset("Whole", Made);
    Writer.SaveTo(Folder());
    const std::string bytes = *Files::Read(Folder() + "/Whole.mesh");
    WriteAsset("Whole.mesh", bytes);
    WriteAsset("Cut.mesh", bytes.substr(0, bytes.size() / 2));

    std::vector<std::string> ended;
    std::vector<std::shared_ptr<AssetLoad>> loads;
    for (const std::string address : {"Cut", "materials/Sand", "materials/Grass", "Whole"})
        loads.push_back(Catalogue::LoadInBackground(address, [&ended, address](auto&) { ended.push_back(address); }));
    // A disposed load never calls back, which leaves three to wait for. Those end in the order
    // they were asked for, the failed one included.
    loads[1]->Dispose();
    ASSERT_TRUE(RunUntil([&] { return ended.size() == 3; }));

    EXPECT_THAT(ended, ElementsAre("Cut", "materials/Grass", "Whole"));
    EXPECT_EQ(loads[0]->GetStatus(), AssetLoad::Status::Failed);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Cut.mesh")));
    EXPECT_TRUE(loads[2]->Get<Material>());
    EXPECT_EQ(loads[3]->Get<Mesh>()->Positions(), Made.Positions());

    // Another load is asked for first, yet "Whole", loaded above, must be ready within one
    // RunFrames.
    const auto busy = Catalogue::LoadInBackground("materials/Asphalt");
    const auto atHand = Catalogue::LoadInBackground("Whole");
    RunFrames();
    EXPECT_EQ(atHand->GetStatus(), AssetLoad::Status::Loaded) << "it is in memory";
}
}

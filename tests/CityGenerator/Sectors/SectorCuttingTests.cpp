/*
 * Builds a sloping city, cuts it into sectors, sends it through written assets and back, and
 * compares the loaded copy with what was there before. `Shown` measures the running meshes below a
 * root, so the same measure serves for the city before the cut, after loading, and with its
 * sectors switched off. House centres and the first measurement are taken early, because the
 * original is destroyed before the copy is made.
 */
#include "../MadeUpCity.h"
#include "../Meshes.h"
#include "CityGenerator/Checking/OpenWorld.h"
#include "CityGenerator/Geometry/Surfaces.h"
#include "CityGenerator/Sectors/SectorCutting.h"
#include "Client/Sectors/Sector.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/AssetWriter.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Support/EngineTest.h"

using namespace Game;
using namespace Game::CityGenerator;

namespace
{
using SectorCutting = Testing::EngineTest;

struct Shown
{
    explicit Shown(const SceneObject& root)
    {
        for (const Ref<MeshVisual>& visual : root.FindAllBelow<MeshVisual>())
        {
            // Visuals that are not running are left out, which is why switching a sector off
            // lowers the count.
            if (!visual->Mesh || !visual->IsRunning())
                continue;
            Triangles += visual->Mesh->TriangleCount();
            // Half the length of the cross product of two edges is a triangle's area.
            SquareMetres += Testing::SumOverTriangles(
                visual->Mesh->Data(), [](auto a, auto b, auto c) { return Cross(b - a, c - a).Length() / 2; });
        }
    }

    // These start at zero before the constructor's body runs, so it can add to them straight away.
    int Triangles = 0;
    double SquareMetres = 0;
};

TEST_F(SectorCutting, LosesNoLookAndLeavesTheHousesSolid)
{
    SceneObject& made = CreateObject("City", nullptr);
    const PavedCity paved = Testing::MakeGridCity({.Size = 400, .Slope = {0.05f, 0}}, 2, 1, made);
    SavedTerrains terrains;
    terrains.GrabActiveTerrains();
    BlendTerrains(terrains, paved);
    Points houses;
    for (const Ref<ZeltCell>& cell : paved.Cells)
        std::ranges::copy(ZeltCell::LineBuildingCenters(cell->Made().Buildings), std::back_inserter(houses));
    const Shown before(made);

    AssetWriter writer;
    CutIntoSectors(made, "Test", writer);
    writer.WriteTemplate("TestCity", made);
    made.DestroyImmediate();
    for (const auto& [path, bytes] : writer.Files())
        WriteAsset(path, bytes);
    SceneObject& city = Instantiate(*Catalogue::Get<SceneObject>("TestCity"));
    // `Shown` skips whatever is not running, so the sectors have to be shown before the copy is
    // measured.
    ShowAllSectors(city);
    const Shown after(city);
    // The area must match to one part in ten thousand, although fewer triangles make it up.
    EXPECT_NEAR(after.SquareMetres / before.SquareMetres, 1, 1e-4);
    EXPECT_LT(after.Triangles, before.Triangles);

    const std::vector<Ref<Sector>> sectors = city.FindAllBelow<Sector>();
    EXPECT_EQ(sectors.size(), 4u);
    for (const Ref<Sector>& sector : sectors)
    {
        for (const Ref<MeshVisual>& visual : sector->GetSceneObject().FindAllBelow<MeshVisual>())
            EXPECT_LT(Distance(visual->WorldBounds().Center.XZ(), sector->CenterPoint), 150);
        sector->GetSceneObject().SetActive(false);
    }
    EXPECT_LT(Shown(city).Triangles, before.Triangles / 10);
    // The sectors are off by now, yet a small sphere 2 m above each house's centre must still
    // touch exactly one collider: the houses' solidity does not depend on their sector being
    // shown.
    for (const Vector3 house : houses)
        EXPECT_EQ(Physics::OverlapSphere(house + Vector3::Up * 2, 0.1f, {LayerMask::FromStored({"Building"})}).size(),
                  1u);
}
}

/*
 * Moves the rider and then the streaming target away from the houses and back, and counts the
 * loaded meshes to see that they go and return in the same number.
 */
#include "Client/Sectors/TextureChanger.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Scene.h"
#include "Journeys/Fixture/Journey.h"

using namespace Game;

namespace
{
using Sectors = Testing::Journey;

TEST_F(Sectors, ComeAndGoWithTheRider)
{
    World = "Village";
    Start();
    // Inactive holders are included, and one counts as streamed in while its mesh is set.
    const auto streamedMeshes = [] {
        return std::ranges::count_if(Scene::FindAllAnywhere<TextureChanger>(Inactive::Include), [](const auto& holder) {
            return static_cast<bool>(holder->GetSceneObject().template Find<MeshVisual>()->Mesh);
        });
    };
    Play("put at -215 2 -190; wait no Sector_0_0/Props; expect Sector_0_0/Houses; expect Sector_-1_-1/Props");
    const auto all = streamedMeshes();
    EXPECT_GT(all, 0);

    // The Village is too small for its houses ever to be out of range.
    Services().City.Sectors.SwitchTarget([] { return Vector3{2000, 0, 0}; });
    // The houses must be gone before the count, as unloading may take a while.
    Play("wait no Sectors/Houses");
    EXPECT_EQ(streamedMeshes(), 0);

    Play("put at Start; wait Sector_0_0/Props; pass 1; shot back.png");
    EXPECT_EQ(streamedMeshes(), all);
}
}

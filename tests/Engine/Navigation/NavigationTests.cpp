#include "Engine/Navigation/NavigationArea.h"
#include "Engine/Physics/PhysicsTest.h"
#include "Engine/Scene/Scene.h"

namespace Testing
{
namespace
{
/// A floor over several tiles, a wall across it with a way round at z = 10, and a platform out of reach.
class NavigationTest : public PhysicsTest
{
protected:
    NavigationTest()
    {
        AddMesh(Tiles(8, 2, 20));
        AddBlock({0, 1.5f, -5}, {1, 3, 30});
        AddBlock({50, 5, 0}, {10, 0.5f, 10});
        AddBlock({-20, 1, 0}, {1, 2, 40}).SetTrigger(true);
        AddCrate({20, 1, 0}, {1, 2, 40});
        Place("Ways", {}).AddComponent<NavigationArea>();
    }

    void ExpectWayRoundTheWall(const NavigationMesh& mesh)
    {
        const PathResult path = mesh.FindPath({-70, 0, -10}, {70, 0, -10}, _corners);
        ASSERT_EQ(path.Status, PathStatus::Complete);
        EXPECT_THAT(_corners[path.CornerCount - 1], IsNear(Vector3{70, 0, -10}, 0.15f));
        float length = 0;
        for (int i = 1; i < path.CornerCount; ++i)
        {
            const Vector3 leg = _corners[i] - _corners[i - 1];
            length += leg.Length();
            EXPECT_FALSE(Physics::CastSphere({_corners[i - 1].WithY(1), leg}, 0.3f, leg.Length(),
                                             {.Ignored = Scene::FindAnywhere<RigidBody>()}));
        }
        EXPECT_NEAR(length, 146, 2);
    }

    std::array<Vector3, 32> _corners;
};

TEST_F(NavigationTest, WaysGoRoundTheSceneryAndSayWhenTheyFallShort)
{
    const NavigationMesh& mesh = *NavigationArea::CurrentMesh();
    ExpectWayRoundTheWall(mesh);
    EXPECT_THAT(mesh.NearestPoint({0, 0, 30}, 55).value(), IsNear(Vector3{0, 0, 19.3f}, 0.4f));
    EXPECT_FALSE(mesh.NearestPoint({88, 0, 28}, 10));

    const PathResult upwards = mesh.FindPath({30, 0, 0}, {50, 5.25f, 0}, _corners);
    ASSERT_EQ(upwards.Status, PathStatus::Partial);
    EXPECT_NEAR(_corners[upwards.CornerCount - 1].Y, 0, 0.15f);
    EXPECT_EQ(mesh.FindPath({-70, 0, -10}, {70, 0, -10}, std::span(_corners).first(2)).Status, PathStatus::Partial);
    EXPECT_EQ(mesh.FindPath({30, 0, 0}, {30, 0, 0}, _corners).Status, PathStatus::Complete);
    EXPECT_EQ(mesh.FindPath({30, 0, 0}, {0, 0, 30}, _corners).Status, PathStatus::Invalid);
    EXPECT_EQ(mesh.FindPath({NAN, 0, 0}, {30, 0, 0}, _corners).Status, PathStatus::Invalid);
}

TEST_F(NavigationTest, AStoredMeshServesASceneAndADamagedOneIsRefused)
{
    std::string bytes = NavigationArea::CurrentMesh()->ToBytes();
    WriteAsset("ways/Town.nav", bytes);
    WriteAsset("scenes/Town.json",
               R"({"Objects": [{"Components": [{"Type": "NavigationArea", "Stored": "ways/Town"}]}]})");
    Scene::LoadNow("Town").Activate();
    EXPECT_EQ(NavigationArea::CurrentMesh()->Address(), "ways/Town");
    ExpectWayRoundTheWall(*NavigationArea::CurrentMesh());

    EXPECT_THROW(NavigationMesh::FromBytes(bytes.substr(0, 20)), std::invalid_argument);
    bytes[bytes.size() / 2] ^= 1;
    EXPECT_THROW(NavigationMesh::FromBytes(bytes), std::invalid_argument);
}
}
}

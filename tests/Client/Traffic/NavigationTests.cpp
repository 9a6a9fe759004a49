/*
 * Cuts a path of four points with a modifier made from a written asset, whose box collider serves
 * as the ground, and compares the seven points that result.
 */
#include "Client/Navigation/NavigationPath.h"
#include "Client/Navigation/NavigatorSettings.h"
#include "Client/Navigation/SubdividePathModifier.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Scene/SceneObject.h"
#include "Support/EngineTest.h"

using namespace Game;

namespace
{
using Route = Testing::EngineTest;

TEST_F(Route, LongSegmentsAreCutAndTheNewPointsPutOnTheGround)
{
    // The ground is 2 m high, and ends at z = 50.
    WriteAsset("Cutter.json", R"({ "Layer": "Road", "Components": [
        { "Type": "SubdividePathModifier", "NavigationSettings": { "Type": "NavigatorSettings" } },
        { "Type": "BoxCollider", "Size": [10, 4, 100] }
    ] })");
    PathModifier& cutter = Instantiate(*Catalogue::Get<SubdividePathModifier>("Cutter"));
    NavigationPath path(4);
    std::ranges::copy(std::array{Vector3{1, 0, 0}, Vector3{1, 0, 25}, Vector3{1, 0, 37}, Vector3{1, 0, 67}},
                      path.Storage().begin());
    path.UpdatePath(4, PathStatus::Partial);
    cutter.Process(path);

    // 25 m become two pieces and 30 m become three, while 12 m stay whole. New points stand 0.1 m
    // above the ground, or keep their height where there is none, as at z = 57; the old points are
    // not moved.
    const std::vector<Vector3> expected{{1, 0, 0},     {1, 2.1f, 12.5f}, {1, 0, 25}, {1, 0, 37},
                                        {1, 2.1f, 47}, {1, 0, 57},       {1, 0, 67}};
    ASSERT_EQ(path.Count(), expected.size());
    for (int index = 0; index < path.Count(); ++index)
        EXPECT_LT(Distance(path.PointAt(index), expected[index]), 0.001f) << index;
    EXPECT_EQ(path.Status(), PathStatus::Partial);
}
}

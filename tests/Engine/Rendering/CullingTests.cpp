/*
 * Counts what a draw list holds for the camera and checks that filing visuals as static changes
 * nothing in the result. The first test compares both ways of filing over a large field; the
 * second moves, switches and limits one static visual while a watcher records its visibility.
 */
#include "Engine/Rendering/DrawList.h"
#include "Engine/Rendering/Stage.h"
#include "Engine/Rendering/Visuals/Visibility.h"

using namespace Engine;

namespace
{
struct Culling : Testing::Stage
{
    size_t Drawn()
    {
        DrawList list;
        list.Build(Eye, {.ShadowMapSize = 0});
        return list.Instances().size();
    }
};

TEST_F(Culling, ByCellsShowsWhatAskingEachVisualShows)
{
    std::vector<MeshVisual*> visuals;
    for (int i = 0; i < 400; ++i)
    {
        // The field spans about 700 by 780 around the origin. Some boxes have a distance limit,
        // and a few are 400 wide.
        visuals.push_back(&Show("Box", {i % 20 * 37.0f - 350, 0, i / 20 * 41.0f - 400}));
        visuals.back()->MaxDistance = i % 3 == 0 ? 150 : Math::Infinity;
        visuals.back()->GetTransform().SetLocalScale({i % 50 == 0 ? 400.0f : 2, 2, 2});
    }
    for (const float heading : {0.0f, 100.0f, 225.0f})
    {
        Eye.GetTransform().SetRotation(Quaternion::FromEuler(0, heading, 0));
        std::vector<size_t> counts;
        for (const bool isStatic : {false, true})
        {
            for (MeshVisual* visual : visuals)
            {
                visual->GetSceneObject().SetStatic(isStatic);
                visual->Refile();
            }
            counts.push_back(Drawn());
        }
        // Without this, two empty results would pass as equal.
        EXPECT_GT(counts[0], 10);
        EXPECT_EQ(counts[1], counts[0]);
    }
}

TEST_F(Culling, FollowsAStaticVisualThatIsMovedOrSwitched)
{
    MeshVisual& visual = Show("Box", {0, 0, -500});
    visual.GetSceneObject().SetStatic(true);
    std::vector<bool> told;
    Disposable watching = ObserveVisible(&visual).Subscribe([&](bool isVisible) { told.push_back(isVisible); });
    EXPECT_EQ(Drawn(), 0);
    visual.GetTransform().SetPosition({0, 0, 90});
    RunFrames(2);
    EXPECT_EQ(Drawn(), 1);
    // Switching off and on shows in the next list without a frame in between, which is why the
    // watcher hears nothing of it.
    visual.SetEnabled(false);
    EXPECT_EQ(Drawn(), 0);
    visual.SetEnabled(true);
    EXPECT_EQ(Drawn(), 1);
    visual.GetSceneObject().AddComponent<DistanceLimit>(95.0f);
    RunFrames();
    EXPECT_EQ(Drawn(), 0);
    EXPECT_THAT(told, testing::ElementsAre(false, true, false));
    watching.Dispose();
}
}

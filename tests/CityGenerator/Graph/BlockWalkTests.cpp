/*
 * Walks round a block that was stored before more roads were laid, and checks that the walk reads
 * the roads as they are now.
 */
#include "CityGenerator/Graph/BlockWalk.h"
#include "GraphTest.h"

using namespace Game::CityGenerator;
using testing::HasSubstr;

namespace
{
using BlockWalks = Testing::GraphTest;

TEST_F(BlockWalks, FindDeadEndsThatCameLaterAndStopWhereARoadIsGone)
{
    ZeltRoad& first = Lay({{0, 0}, {200, 0}});
    Lay({{200, 0}, {200, 200}, {0, 200}, {0, 0}});
    Graph.UpdateCells(Graph.FindCycles().Cycles, false);
    const auto walk = [&] {
        std::string names;
        for (const Engine::Ref<ZeltNode>& node : BlockWalk::CheckForFilaments(Graph.Blocks().at(0)))
            names += node->Name();
        return names;
    };
    EXPECT_EQ(walk(), "V0V1V2V3");

    Lay({{0, 0}, {60, 60}});
    Lay({{200, 0}, {140, 60}});
    Lay({{200, 0}, {300, 0}});
    // V4 and V5 lie inside and are visited, V4 last, on the return to V0. V6 lies outside and is
    // left out.
    EXPECT_EQ(walk(), "V0V1V5V1V2V3V0V4");

    Graph.DestroyRoad(first);
    // The nodes found before the gap are still returned.
    EXPECT_EQ(walk(), "V0V1");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("No next node at a branching node")));
}
}

#include "Client/City/DynamicViewGrid.h"
#include "Engine/Scene/SceneObject.h"
#include "Support/EngineTest.h"

using namespace Game;
using testing::ElementsAre;

namespace
{
using ViewGrid = Testing::EngineTest;

struct Spot
{
    Vector3 Position() const { return Place; }
    bool operator==(const Spot&) const = default;

    Vector3 Place;
};

TEST_F(ViewGrid, SearchesRingByRing)
{
    DynamicViewGrid<Spot> grid(1, 0);
    for (int i = 0; i < 49; ++i)
        grid.AddView({{7.0f + i % 7, 0, 7.0f + i / 7}});
    const auto offsets = [&](int border, int gap) {
        std::string text;
        for (const Spot& spot : grid.GetViewsInNeighbourCells({10, 10}, border, gap))
            text += std::to_string(int(spot.Place.X) - 10) + "," + std::to_string(int(spot.Place.Z) - 10) + " ";
        return text;
    };
    EXPECT_EQ(offsets(1, 0), "0,0 1,0 1,1 0,1 -1,1 -1,0 -1,-1 0,-1 1,-1 ");
    EXPECT_EQ(offsets(2, 2), "2,-1 2,0 2,1 2,2 1,2 0,2 -1,2 -2,2 -2,1 -2,0 -2,-1 -2,-2 -1,-2 0,-2 1,-2 2,-2 ");
    EXPECT_EQ(offsets(-1, 0), "");
}

TEST_F(ViewGrid, SortsInsideEachCellAndRemovesOneOfTwo)
{
    const Spot spots[] = {{{-99, 0, 0}}, {{50, 0, 0}}, {{101, 0, 0}}, {{50, 0, 0}}, {{50, 0, 0}}, {{-100, 0, 0}}};
    DynamicViewGrid<Spot> grid(100, 1, 0, spots);
    grid.RemoveView(spots[1]);
    grid.RemoveView(spots[5]);
    std::vector<std::vector<float>> cells;
    for (const auto& cell : grid.SortByDistanceInNeighbourCells({99, 0, 0}))
    {
        cells.emplace_back();
        for (const Spot& spot : cell.DynamicViews)
            cells.back().push_back(spot.Place.X);
    }
    EXPECT_THAT(cells, ElementsAre(ElementsAre(50, 50, -99), ElementsAre(101), ElementsAre()));
}

TEST_F(ViewGrid, KnowsWhereAViewWasFiledAfterItMovedOrEnded)
{
    DynamicViewGrid<Ref<Transform>> grid(10, 0);
    const auto countIn = [&](int x) {
        int count = 0;
        for (const auto& cell : grid.DynamicCells())
            count += cell.CellIndex.X == x ? cell.DynamicViews.size() : 0;
        return count;
    };
    const Ref<Transform> view = &SceneObject::Create("View").GetTransform();
    std::vector<int> entered;
    const Disposable watching =
        grid.ObserveCellIndexChanged(view).Subscribe([&](Vector2Int cell) { entered.push_back(cell.X); });
    grid.AddView(view);
    for (const float x : {5.0f, 25.0f})
    {
        view->SetPosition({x, 0, 0});
        RunFrames(2);
    }
    grid.Refile(view);
    EXPECT_EQ(countIn(0), 0);
    EXPECT_EQ(countIn(2), 1);

    view->SetPosition({95, 0, 0});
    view->GetSceneObject().DestroyImmediate();
    RunFrames();
    EXPECT_TRUE(grid.RemoveView(view));
    EXPECT_EQ(countIn(2), 0);
    EXPECT_THAT(entered, ElementsAre(0, 2));
    EXPECT_FALSE(watching.IsActive());
}
}

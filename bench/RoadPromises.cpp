#include "CityGenerator/Baking/LaneLinks.h"
#include "CityGenerator/Graph/RoadGraph.h"
#include "CityGenerator/Plan/RoadLaying.h"
#include "Engine/Base/Loop.h"
#include "Promise.h"

#include <malloc.h>

using namespace Game;
using namespace Game::CityGenerator;

namespace
{
CityPlan Grid(int columns, int rows)
{
    constexpr float Spacing = 100;
    CityPlan plan;
    const auto addRoad = [&plan](int from, int to) {
        RoadPlan& road = plan.Roads.emplace_back();
        road.From = std::to_string(from);
        road.To = std::to_string(to);
    };
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
        {
            const int node = row * columns + column;
            plan.Nodes.Add(std::to_string(node),
                           {{Vector2{static_cast<float>(column), static_cast<float>(row)} * Spacing}});
            if (column > 0)
                addRoad(node - 1, node);
            if (row > 0)
                addRoad(node - columns, node);
        }
    return plan;
}

/// What one city frees, the next takes again. Otherwise only the large one would be given back to the system each time
/// and paged in anew.
void KeepFreedMemory()
{
    constexpr int Plenty = 1 << 30;
    mallopt(M_TRIM_THRESHOLD, Plenty);
    mallopt(M_MMAP_THRESHOLD, Plenty);
}

template <int Columns, int Rows>
void LayAndBake(benchmark::State& state)
{
    KeepFreedMemory();
    const CityPlan plan = Grid(Columns, Rows);
    for (auto _ : state)
    {
        {
            RoadGraph graph(CreateObject("City", nullptr));
            std::vector<PlanFault> faults;
            LayRoads(plan, graph, faults);
            if (!faults.empty())
                throw PlanError("Grid", faults);
            benchmark::DoNotOptimize(graph.FindCycles());
            BuildTrafficData(graph);
            benchmark::DoNotOptimize(BakeTraffic(graph, plan.Traffic));
        }
        Loop::Reset();
    }
}

/// The work lies in the roads and the crossings of four. A grid's rim has none of those, so a quarter of the 760 and
/// 324 is found in 110 nodes, which have 199 and 72.
const Bench::Promise scaling =
    Bench::Promise::Ratio("Roads: a grid of 400 nodes / one with a quarter of its roads and crossings",
                          LayAndBake<20, 20>, LayAndBake<10, 11>, 5);
}

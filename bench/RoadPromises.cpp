#include "CityGenerator/Baking/LaneLinks.h"
#include "CityGenerator/Graph/RoadGraph.h"
#include "CityGenerator/Plan/RoadLaying.h"
#include "Engine/Base/Loop.h"
#include "Promise.h"

using namespace Game;
using namespace Game::CityGenerator;

namespace
{
CityPlan Grid(int side)
{
    constexpr float Spacing = 100;
    CityPlan plan;
    const auto addRoad = [&plan](int from, int to) {
        RoadPlan& road = plan.Roads.emplace_back();
        road.From = std::to_string(from);
        road.To = std::to_string(to);
    };
    for (int row = 0; row < side; ++row)
        for (int column = 0; column < side; ++column)
        {
            const int node = row * side + column;
            plan.Nodes.Add(std::to_string(node),
                           {{Vector2{static_cast<float>(column), static_cast<float>(row)} * Spacing}});
            if (column > 0)
                addRoad(node - 1, node);
            if (row > 0)
                addRoad(node - side, node);
        }
    return plan;
}

template <int Side>
void LayAndBake(benchmark::State& state)
{
    const CityPlan plan = Grid(Side);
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

const Bench::Promise scaling =
    Bench::Promise::Ratio("Roads: a grid of 400 nodes / one of 100", LayAndBake<20>, LayAndBake<10>, 5);
}

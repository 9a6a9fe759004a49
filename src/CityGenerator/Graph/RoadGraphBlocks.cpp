/*
 * Keeps the blocks of the city in step with its roads. `FindCycles` reads the closed cycles out of
 * the graph, and `UpdateCells` matches such a list against `_blocks`, so that unchanged blocks
 * survive. After other edits, blocks are chosen by the nodes in their cycle and given a fresh
 * description. `Describe` copies names, edges and corners out of nodes and roads, so these must be
 * rebuilt before it is called.
 */
#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Graph/RoadGraph.h"
#include "Client/City/GeneratorSupport.h"
#include "Engine/Base/Random.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Scene/Instantiate.h"

namespace Game::CityGenerator
{
namespace
{
bool Holds(const NodeList& cycle, const ZeltNode& node)
{
    return std::ranges::any_of(cycle, [&](const Ref<ZeltNode>& other) { return other.Get() == &node; });
}

/// A side whose road or node is gone has no edges, which the block reports.
CellCycle Describe(const NodeList& cycle)
{
    CellCycle described;
    // Side k runs from node k to the next, and the last leads back to the first: with 4 nodes,
    // side 3 goes from 3 to 0. Both lists get an entry even for a missing node or road, so their
    // indices stay matched.
    for (size_t k = 0; k < cycle.size(); ++k)
    {
        const Ref<ZeltNode>& from = cycle[k];
        const Ref<ZeltNode>& to = cycle[(k + 1) % cycle.size()];
        described.Nodes.push_back(from ? CycleNode{from->Name(), from->Position()} : CycleNode{});
        CycleSide& side = described.Sides.emplace_back();
        const ZeltRoad* road = from && to ? RoadGraph::RoadBetween(*from, *to) : nullptr;
        if (!road)
            continue;

        // The corner at `to` starts at the right edge of the road back to `from`, as seen from
        // `to`. `value()` counts on the two nodes listing each other, which `AddRoad` sees to.
        const std::vector<Points>& corners = to->Shape().CornerPoints;
        side = {.RoadName = road->Name(),
                .LeftEdge = road->LeftEdge(),
                .RightEdge = road->RightEdge(),
                .RunsForward = &road->NodeA() == from.Get(),
                .Corner = corners.empty() ? Points() : corners[to->IndexOf(*from).value()],
                .IsDeadEnd = to->AdjacentNodes().size() == 1};
        for (const Ref<ZeltRoad>& meeting : to->ConnectedRoads())
            if (const Ref<SceneObject> sign = meeting->SignAt(*to))
                described.Signs.push_back(sign->GetTransform().Position());
    }
    return described;
}
}

ZeltMCB RoadGraph::FindCycles() const
{
    NodeList nodes;
    for (const auto& node : _masterGraph)
        nodes.emplace_back(node.get());
    return ZeltMCB::ExtractCells(nodes);
}

void RoadGraph::UpdateCells(const std::vector<NodeList>& cycles, bool isCreateDistrict)
{
    std::vector<Block> blocks;
    for (const NodeList& cycle : cycles)
    {
        // Taking a block over leaves an empty entry behind, which `ClearCells` passes over. A new
        // block has no cell yet, and the loop below knows it by that.
        const auto kept =
            std::ranges::find_if(_blocks, [&](const Block& old) { return IsSameCycle(old.Cycle, cycle); });
        blocks.push_back(kept == _blocks.end() ? Block{cycle} : std::exchange(*kept, {}));
    }
    ClearCells(); // before the new ones look for free ground
    _blocks = std::move(blocks);

    for (size_t index = 0; index < _blocks.size(); ++index)
        if (auto& [cycle, cell] = _blocks[index]; !cell)
        {
            cell = &ZeltCell::Create(*_cellsHolder, _districts);
            cell->UpdateCellCycle(static_cast<int>(index), Describe(cycle), isCreateDistrict);
        }
}

void RoadGraph::UpdateBlocks(bool updateBuilding, const std::function<bool(const NodeList&)>& isChosen)
{
    for (const Block& block : _blocks)
        if (isChosen(block.Cycle))
            block.Cell->UpdateCell(Describe(block.Cycle), updateBuilding);
}

void RoadGraph::UpdateRoadCell(const ZeltRoad& movedRoad, bool updateBuilding)
{
    // Asks for both nodes, not for the road as a side, so a block that merely touches both ends is
    // built again too.
    UpdateBlocks(updateBuilding, [&](const NodeList& cycle) {
        return Holds(cycle, movedRoad.NodeA()) && Holds(cycle, movedRoad.NodeB());
    });
}

void RoadGraph::UpdateNodesCell(const ZeltNode& movedNode)
{
    UpdateBlocks(true, [&](const NodeList& cycle) { return Holds(cycle, movedNode); });
}

void RoadGraph::RegenerateCells()
{
    UpdateBlocks(true, [](const NodeList&) { return true; });
}

void RoadGraph::ClearCells()
{
    for (const Block& block : std::exchange(_blocks, {}))
        if (block.Cell)
            DestroyObject(&block.Cell->GetSceneObject());
}

void RoadGraph::UpdateBoundaryCells(std::span<const Points> roadEdge)
{
    const std::vector<Ref<SceneObject>> templates = Zelt::Resources::LoadAll<SceneObject>("DownTownTemplates");
    if (templates.empty())
        return;
    for (const Points& line : roadEdge)
        for (const Vector3 point : line)
        {
            // A point where the ray from above meets something other than terrain is skipped. The
            // template stands at the point itself, not where the ray hit.
            const std::optional<CastHit> hit = Physics::CastRay({point + Vector3::Up * SkyHeight, Vector3::Down});
            if (hit && hit->Collider->GetSceneObject().Layer() == Layers::Named("Terrain"))
                Instantiate(*Random::Shared().Pick(templates),
                            {.Parent = _boundaryHolder.Get(), .Position = point, .Rotation = Quaternion::Identity});
        }
}

std::string RoadGraph::Theme() const
{
    // A negative index such as -1 would turn into a huge number here, so the one comparison covers
    // it too and the theme is empty.
    const auto index = static_cast<size_t>(_districts->Index);
    return index < _districts->DistrictTheme.size() ? _districts->DistrictTheme[index] : "";
}
}

/*
 * Answers questions about the roads at a node and the cycles they belong to, and updates stored
 * cycles. The queries for a way sort a node's neighbours by their turn from a given direction and
 * take the first or the last. Cycles are closed lists of nodes, in which the last leads to the
 * first.
 */
#include "CityGenerator/Graph/CycleQueries.h"

#include "Engine/Base/LogSink.h"

namespace Game::CityGenerator::CycleQueries
{
namespace
{
/// The neighbours of `at` but one, by their turn from the way between two nodes.
NodeList WaysByTurn(const ZeltNode& at, const ZeltNode& ignored, const ZeltNode& srcNode, const ZeltNode& fwdNode)
{
    NodeList ways = at.AdjacentNodes();
    std::erase_if(ways, [&](const Ref<ZeltNode>& way) { return way.Get() == &ignored; });
    // Smallest turn first; neighbours with equal turns keep the order of the adjacency list.
    std::ranges::stable_sort(ways, {}, [&](const Ref<ZeltNode>& way) {
        return ZeltUtils::ClockwiseTurn(fwdNode.Position() - srcNode.Position(), way->Position() - at.Position());
    });
    return ways;
}

NodeList CycleWays(const ZeltNode& srcNode, const ZeltNode& fwdNode, CycleList cycles)
{
    // Looks at the roads of srcNode itself, whereas GetLeftMost looks at those of fwdNode.
    NodeList ways = WaysByTurn(srcNode, fwdNode, srcNode, fwdNode);
    std::erase_if(ways, [&](const Ref<ZeltNode>& way) { return !IsCycleEdge(srcNode, *way, cycles); });
    return ways;
}

Ref<ZeltNode> NoWayAt(const ZeltNode& node)
{
    LogSink::Info("No Counter ClockWise Found for " + node.Name());
    return nullptr;
}

bool Leads(const NodeList& cycle, const ZeltNode& from, const ZeltNode& to)
{
    // The direction counts, and the remainder closes the ring: in A, B, C, node C leads to A but A
    // does not lead to C.
    for (size_t k = 0; k < cycle.size(); ++k)
        if (cycle[k].Get() == &from && cycle[(k + 1) % cycle.size()].Get() == &to)
            return true;
    return false;
}
}

bool IsCycleEdge(const ZeltNode& a, const ZeltNode& b, CycleList cycles)
{
    return std::ranges::any_of(cycles, [&](const NodeList& cycle) { return Leads(cycle, a, b) || Leads(cycle, b, a); });
}

Ref<ZeltNode> GetLeftMost(const ZeltNode& srcNode, const ZeltNode& fwdNode)
{
    const NodeList ways = WaysByTurn(fwdNode, srcNode, srcNode, fwdNode);
    return ways.empty() ? NoWayAt(fwdNode) : ways.front();
}

Ref<ZeltNode> GetClockWiseMost(const ZeltNode& srcNode, const ZeltNode& fwdNode, CycleList cycles)
{
    const NodeList ways = CycleWays(srcNode, fwdNode, cycles);
    return ways.empty() ? nullptr : ways.front();
}

Ref<ZeltNode> GetCounterClockWiseMost(const ZeltNode& srcNode, const ZeltNode& fwdNode, CycleList cycles)
{
    const NodeList ways = CycleWays(srcNode, fwdNode, cycles);
    // With a single way left, this is the same node that GetClockWiseMost gives.
    return ways.empty() ? NoWayAt(srcNode) : ways.back();
}

std::optional<Flanks> GetCycleEdges(const ZeltNode& srcNode, const ZeltNode& fwdNode, CycleList cycles)
{
    const NodeList ways = CycleWays(srcNode, fwdNode, cycles);
    // Two ways are needed, so that the flanks are different nodes.
    return ways.size() < 2 ? std::nullopt : std::optional(Flanks{ways.front(), ways.back()});
}

const NodeList* SameCycle(const ZeltNode& lastNode, const Flanks& flanks, CycleList cycles)
{
    const auto found = std::ranges::find_if(cycles, [&](const NodeList& cycle) {
        // The clockwise flank must follow lastNode directly, while the other may be anywhere in
        // the cycle. The result points into the given cycles.
        return Leads(cycle, lastNode, *flanks.ClockWise) && std::ranges::count(cycle, flanks.CounterWise) > 0;
    });
    return found == cycles.end() ? nullptr : &*found;
}

void FindCycleIndex(const NodeList& origCycle, const NodeList& newCycle, std::span<NodeList> oldCycles)
{
    // A cycle is recognised by its first three nodes, or fewer if it is shorter, standing side by
    // side in this order. An empty origCycle matches nothing. Only the first match is replaced.
    const std::span start = std::span(origCycle).first(std::min<size_t>(3, origCycle.size()));
    const auto found = std::ranges::find_if(
        oldCycles, [&](const NodeList& cycle) { return !std::ranges::search(cycle, start).empty(); });
    if (found != oldCycles.end())
        *found = newCycle;
}

void AddFilamentToCycle(NodeList& cycle, const NodeList& filament)
{
    // The filament must end with the node where it hangs on the cycle. If it has fewer than two
    // nodes, or that node is not in the cycle, nothing changes.
    const auto root = filament.size() < 2 ? cycle.end() : std::ranges::find(cycle, filament.back());
    if (root == cycle.end())
        return;
    // Starts at the root's neighbour and follows NextWayRound until the root comes up again. For
    // the cycle A, B, C and the filament Y, X, B, if the ways on are Y, X and B, the walk is X, Y,
    // X, B.
    NodeList walk{filament[filament.size() - 2]};
    for (Ref<ZeltNode> from = *root; walk.back() != *root;)
    {
        const Ref<ZeltNode> through = walk.back();
        walk.push_back(NextWayRound(*from, *through));
        from = through;
    }
    // The walk ends with the root, so the cycle goes on from there as before: A, B, X, Y, X, B, C.
    cycle.insert(root + 1, walk.begin(), walk.end());
}
}

/*
 * Walks round a block along the roads that exist now, step by step from one node to the next.
 * CheckForFilaments asks GetLeftMost for each next node and turns back by itself at dead ends, for
 * which GetLeftMost gives none.
 */
#include "CityGenerator/Graph/BlockWalk.h"

#include "CityGenerator/Blocks/ZeltCell.h"
#include "Engine/Base/LogSink.h"

namespace Game::CityGenerator::BlockWalk
{
namespace
{
void ReportNoWayOn(const ZeltNode& node, const ZeltCell& cell)
{
    if (node.AdjacentNodes().size() > 1)
    {
        LogSink::Error("No next node at a branching node");
        LogSink::Warning("No proper end found on block: " + cell.GetSceneObject().Name());
        return;
    }
    LogSink::Info("No next node");
    LogSink::Info("Dead end");
}
}

Ref<ZeltNode> GetLeftMost(const ZeltNode& srcNode, const ZeltNode& fwdNode)
{
    if (fwdNode.AdjacentNodes().size() > 1 && fwdNode.IndexOf(srcNode))
        return NextWayRound(srcNode, fwdNode);
    LogSink::Info("No Counter ClockWise Found for " + fwdNode.Name());
    return nullptr;
}

NodeList CheckForFilaments(const RoadGraph::Block& block)
{
    const NodeList& cycle = block.Cycle;
    if (cycle.size() < 2 || !cycle[0] || !cycle[1])
        return {};
    NodeList walk{cycle[0]};
    for (Ref<ZeltNode> from = cycle[0], at = cycle[1];;)
    {
        const bool isDeadEnd = at->AdjacentNodes() == NodeList{from};
        // The end is the first step coming up again, not the first node. In a square A, B, C, D
        // with a dead end X on A, the walk can be A, B, C, D, A, X.
        const Ref<ZeltNode> next = isDeadEnd ? from : GetLeftMost(*from, *at);
        // A dead end may hang on the first node too, so being back there is not yet the end.
        if (at == cycle[0] && next == cycle[1])
            return walk;
        // Added before the test, so a walk that breaks off still includes the node where it
        // stopped.
        walk.push_back(at);
        if (!next)
        {
            ReportNoWayOn(*at, *block.Cell);
            return walk;
        }
        from = std::exchange(at, next);
    }
}
}

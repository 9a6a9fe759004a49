#pragma once

#include "CityGenerator/Graph/ZeltMCB.h"

// Questions about turns and known cycles, for work on a graph by hand. Turns are clockwise, from the way that leads
// from `srcNode` to `fwdNode`.
namespace Game::CityGenerator::CycleQueries
{
using CycleList = std::span<const NodeList>;

bool IsCycleEdge(const ZeltNode& a, const ZeltNode& b, CycleList cycles);

/// The way on from `fwdNode` with the smallest turn. None, with a line in the log, at a dead end.
Ref<ZeltNode> GetLeftMost(const ZeltNode& srcNode, const ZeltNode& fwdNode);
/// Finds among the other ways from `srcNode` that lie on a cycle the one with the smallest turn, or none.
Ref<ZeltNode> GetClockWiseMost(const ZeltNode& srcNode, const ZeltNode& fwdNode, CycleList cycles);
/// Finds among the other ways from `srcNode` that lie on a cycle the one with the largest turn; none with a line in the
/// log.
Ref<ZeltNode> GetCounterClockWiseMost(const ZeltNode& srcNode, const ZeltNode& fwdNode, CycleList cycles);

/// The two cycle edges between which a way leaves its node.
struct Flanks
{
    Ref<ZeltNode> ClockWise;
    Ref<ZeltNode> CounterWise;
};
std::optional<Flanks> GetCycleEdges(const ZeltNode& srcNode, const ZeltNode& fwdNode, CycleList cycles);
/// The first cycle that holds both flanks and goes from `lastNode` on to the clockwise one, which is the cycle that the
/// way between them leads into; null if there is none.
const NodeList* SameCycle(const ZeltNode& lastNode, const Flanks& flanks, CycleList cycles);

/// Puts `newCycle` in place of the first of `oldCycles` that holds the first three nodes of `origCycle` in a row.
void FindCycleIndex(const NodeList& origCycle, const NodeList& newCycle, std::span<NodeList> oldCycles);
/// Leads a cycle round a tree of dead ends. The filament ends at the node of the cycle that the tree hangs on.
void AddFilamentToCycle(NodeList& cycle, const NodeList& filament);
}

#pragma once

#include "CityGenerator/Graph/ZeltNode.h"

namespace Game::CityGenerator
{
/// Nodes in the order of a walk along roads.
using NodeList = std::vector<Ref<ZeltNode>>;

/// The minimal cycles of a road graph as seen from above, and what is left over.
struct ZeltMCB
{
    static ZeltMCB ExtractCells(std::span<const Ref<ZeltNode>> nodes);

    /// Anticlockwise, each from its westernmost node, and ordered by that. A cycle goes round the dead ends that reach
    /// into it, so it may hold a node several times.
    std::vector<NodeList> Cycles;
    /// The chains of roads that lie on no cycle; one that has a free end begins there.
    std::vector<NodeList> Filaments;
};

/// Where a walk that keeps left goes on: the first way clockwise from the way back, or at a dead end the way back.
Ref<ZeltNode> NextWayRound(const ZeltNode& from, const ZeltNode& through);

/// Whether two cycles pass the same nodes in the same direction, wherever each begins.
bool IsSameCycle(const NodeList& a, const NodeList& b);
}

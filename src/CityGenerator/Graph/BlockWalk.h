#pragma once

#include "CityGenerator/Graph/RoadGraph.h"

// Follows the roads round a block as they are now, which may differ from the cycle that it was built on.
namespace Game::CityGenerator::BlockWalk
{
/// The way on from `fwdNode` that turns furthest to the left. None, with a line in the log, at a dead end and where no
/// road joins the two.
Ref<ZeltNode> GetLeftMost(const ZeltNode& srcNode, const ZeltNode& fwdNode);

/// The nodes of a walk that starts along the block's first side and keeps left, into every dead end and out again.
/// Where it cannot go on, it logs and gives what it has.
NodeList CheckForFilaments(const RoadGraph::Block& block);
}

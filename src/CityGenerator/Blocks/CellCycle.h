#pragma once

#include "CityGenerator/Geometry/Primitives.h"

#include <string>

namespace Game::CityGenerator
{
struct CycleNode
{
    std::string Name;
    Vector3 Position;
};

/// The road from one node of a cycle to the next.
struct CycleSide
{
    std::string RoadName;
    /// Both run the way the road does.
    Points LeftEdge;
    Points RightEdge;
    /// Whether that is the way the cycle goes.
    bool RunsForward = true;
    /// The line at the side's end node, from this road's edge to the next one's; at a dead end, round its turning
    /// place.
    Points Corner;
    bool IsDeadEnd = false;
};

/// All that a block knows of the graph: the roads around it, anticlockwise from above. Side k begins at node k.
struct CellCycle
{
    std::vector<CycleNode> Nodes;
    std::vector<CycleSide> Sides;
    /// Where the traffic lights and signs at its nodes stand.
    Points Signs;
};
}

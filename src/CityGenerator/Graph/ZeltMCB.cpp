/*
 * Splits a road graph into the blocks its roads enclose and the chains that enclose nothing. Run
 * first walks the roads by NextWayRound and keeps the walks with a positive area, whose roads go
 * into _usedEdges; the second pass then builds chains from the roads left over. The passes must
 * keep this order, and an Extraction serves for one run, as both sets only grow.
 */
#include "CityGenerator/Graph/ZeltMCB.h"

#include <set>

namespace Game::CityGenerator
{
namespace
{
/// Square metres. A walk round a tree encloses nothing but rounding.
constexpr double SmallestArea = 0.01;

/// Every road is walked once in each direction, always turning as far left as there is a way. Each such walk closes;
/// one that has gone round anticlockwise has a block on its left.
class Extraction
{
public:
    ZeltMCB Run(NodeList nodes)
    {
        // West to east, then south to north. Walks through earlier nodes are done when a node's
        // turn comes, so a new walk starts at its westernmost node.
        std::ranges::stable_sort(
            nodes, {}, [](const Ref<ZeltNode>& node) { return std::pair(node->Position().X, node->Position().Z); });
        for (const Ref<ZeltNode>& node : nodes)
            for (const Ref<ZeltNode>& next : NeighboursFromSouth(*node))
                AddCycle(WalkRound(node, next));

        // From the free ends first, so that a chain between an end and a junction begins at the end.
        for (const bool isFreeEnd : {true, false})
            for (const Ref<ZeltNode>& node : nodes)
                if (isFreeEnd ? node->AdjacentNodes().size() == 1 : node->AdjacentNodes().size() > 2)
                    for (const Ref<ZeltNode>& next : node->AdjacentNodes())
                        AddFilament(node, next);
        return std::move(_found);
    }

private:
    using Step = std::pair<int, int>;

    static Step EdgeOf(const Ref<ZeltNode>& a, const Ref<ZeltNode>& b)
    {
        return {std::min(a->Number(), b->Number()), std::max(a->Number(), b->Number())};
    }

    static NodeList NeighboursFromSouth(const ZeltNode& node)
    {
        NodeList neighbours = node.AdjacentNodes();
        std::ranges::stable_sort(neighbours, std::greater(), [&](const Ref<ZeltNode>& neighbour) {
            return ZeltUtils::ClockwiseTurn(Vector3::Back, (neighbour->Position() - node.Position()).WithY(0));
        });
        return neighbours;
    }

    NodeList WalkRound(Ref<ZeltNode> from, Ref<ZeltNode> to)
    {
        NodeList walk;
        // If the first step was taken before, the walk stays empty and AddCycle drops it for its
        // area of 0.
        for (; _walked.emplace(from->Number(), to->Number()).second; from = std::exchange(to, NextWayRound(*from, *to)))
            walk.push_back(from);
        return walk;
    }

    void AddCycle(NodeList walk)
    {
        double area = 0;
        for (size_t i = 1; i + 1 < walk.size(); ++i)
        {
            const Vector3 a = walk[i]->Position() - walk[0]->Position();
            const Vector3 b = walk[i + 1]->Position() - walk[0]->Position();
            // A fan of triangles from walk[0]: (0,0), (10,0), (10,10), (0,10) in X and Z give 50 +
            // 50 = 100, and the opposite order gives -100.
            area += (static_cast<double>(a.X) * b.Z - static_cast<double>(a.Z) * b.X) / 2;
        }
        if (area < SmallestArea)
            return;
        for (size_t i = 0; i < walk.size(); ++i)
            _usedEdges.insert(EdgeOf(walk[i], walk[(i + 1) % walk.size()]));
        _found.Cycles.push_back(std::move(walk));
    }

    void AddFilament(Ref<ZeltNode> from, Ref<ZeltNode> to)
    {
        NodeList chain{from};
        // The far end of a finished chain finds its road in use, so the same chain is not added
        // again backwards.
        for (; _usedEdges.insert(EdgeOf(from, to)).second; from = std::exchange(to, NextWayRound(*from, *to)))
        {
            chain.push_back(to);
            if (to->AdjacentNodes().size() != 2)
                break;
        }
        if (chain.size() > 1)
            _found.Filaments.push_back(std::move(chain));
    }

    std::set<Step> _walked;
    std::set<Step> _usedEdges;
    ZeltMCB _found;
};
}

ZeltMCB ZeltMCB::ExtractCells(std::span<const Ref<ZeltNode>> nodes)
{
    return Extraction().Run({nodes.begin(), nodes.end()});
}

Ref<ZeltNode> NextWayRound(const ZeltNode& from, const ZeltNode& through)
{
    const NodeList& ways = through.AdjacentNodes();
    // Relies on the neighbours being sorted clockwise. The remainder wraps round, and with a
    // single way yields that way again; value() throws if the two nodes are not joined.
    return ways[(through.IndexOf(from).value() + 1) % ways.size()];
}

bool IsSameCycle(const NodeList& a, const NodeList& b)
{
    if (a.size() != b.size())
        return false;
    // With a = 1 2 3 4 and b = 3 4 1 2, the start at b's third node matches 1 2, then 3 4 from b's
    // front.
    for (auto start = b.begin(); start != b.end(); ++start)
        if (std::equal(start, b.end(), a.begin()) && std::equal(b.begin(), start, a.begin() + (b.end() - start)))
            return true;
    return false;
}
}

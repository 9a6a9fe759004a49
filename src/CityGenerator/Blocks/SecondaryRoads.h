#pragma once

#include "CityGenerator/Blocks/CellSettings.h"
#include "CityGenerator/Geometry/Primitives.h"
#include "Engine/Base/Bounds.h"
#include "Engine/Base/Random.h"
#include "Engine/Scene/Component.h"
#include "Engine/Scene/Transform.h"
#include "Engine/Tasks/Task.h"

#include <deque>

namespace Game::CityGenerator
{
class ZeltCell;

/// Lengths are metres.
struct SubRoadSettings
{
    /// Growth ends when the block has this many edges.
    size_t MaxSubRoads = 400;
    /// At least 1.
    float RoadWidth = 3;
    /// How many directions are tried at a node.
    int MinDegree = 4;
    int MaxDegree = 4;
    /// At least three and a half road widths.
    float MinSegmentSize = 10;
    float MaxSegmentSize = 10;
    /// Widens the box in which a proposed edge looks for others.
    float SnapSize = 3;
    /// Metres between the points of a curve.
    float RoadSegmentLength = 6;

    /// The least distance between a node and an edge.
    float NodeSpacing() const { return 2 * RoadWidth; }
};

/// Stands on the marker of a place where secondary roads end or meet.
struct SubNode final : Component
{
    Vector3 Position() const { return GetTransform().Position(); }

    std::vector<Ref<SubNode>> AdjacentNodes;
};

struct SubEdge
{
    /// Equal in either direction.
    bool operator==(const SubEdge& other) const;

    Vector3 A;
    Vector3 B;
};

/// A road around the block, as a place that secondary roads grow from.
struct GrowthRoad
{
    SubEdge Ends;
    Vector3 GrowthPoint;
    Vector3 GrowthDir;
};

/// Grows small roads inside a block from two opposite roads around it, one attempt a frame. `PlaceSegment` accepts no
/// attempt so far, so a run leaves the block as it was; the tests that an accepted segment would need are below.
class SecondaryRoads final : public Object
{
public:
    SecondaryRoads(ZeltCell& cell, SubRoadSettings settings);

    /// The block refuses to be rebuilt until the task has ended or was cancelled.
    Task<> CreateSecondaryRoads(std::optional<GrowthRoad> longestRoad, std::vector<GrowthRoad> boundaryRoads);
    /// The road that runs most nearly against `road`; the first that does so within 10 degrees.
    static const GrowthRoad* FindOppositeRoad(const GrowthRoad& road, std::span<const GrowthRoad> boundaryRoads);

    /// A copy of the template "ZeltResources/Node".
    SubNode& NewNode(std::string name, Vector3 position);
    void RemoveSubNode(SubNode& node);
    /// Destroys the nodes.
    void ClearSubRoads();

    /// Moves the new node a drawn length from the source. A node that is refused is removed.
    bool PlaceSegment(Vector3 source, Vector3 direction, SubNode& newNode);
    /// The node that a segment would end at in place of its own. Nothing snaps so far.
    Ref<SubNode> SnapTest(float /*snapDist*/, Vector3 /*source*/, const SubNode& /*target*/,
                          float /*connectivity*/) const
    {
        return nullptr;
    }

    bool DuplicateEdge(const SubEdge& edge) const;
    static bool DuplicateCloseNode(const SubNode& node, std::span<const Ref<SubNode>> nodes);
    /// Nothing happens if the block has the edge already.
    void AddSubRoad(const SubEdge& edge);
    /// Makes the two neighbours, and gives their edge an object.
    void CreateSubRoad(SubNode& a, SubNode& b);
    /// Whether a node keeps its distance from all edges that it lies beside.
    bool SegmentProximity(Vector3 target, std::span<const SubEdge> boxExclusions) const;
    /// Those of the edges that come near the proposed one.
    std::vector<SubEdge> BoundingBoxTest(const SubEdge& proposed, std::span<const SubEdge> testEdges);
    Points CreateBezier(PointSpan controlPoints) const;

    const SubRoadSettings& Settings() const { return _settings; }
    const std::vector<SubEdge>& SecondaryEdges() const { return _secondaryEdges; }
    const std::vector<Ref<SubNode>>& SubNodes() const { return _subNodes; }
    /// The boxes that were tested since the last run ended.
    const std::vector<Bounds>& VisualBounds() const { return _visualBounds; }
    /// The length of the latest attempt, and the real seconds that the latest run took.
    float ParamLength() const { return _paramLength; }
    double Duration() const { return _duration; }

private:
    /// A node that roads grow from, and the direction of the first.
    struct Shoot
    {
        Vector3 Position;
        Vector3 Direction;
    };

    void FindSecondaryRdStartPoints(const std::optional<GrowthRoad>& longestRoad,
                                    std::span<const GrowthRoad> boundaryRoads);
    /// One attempt with a new node, which is queued if it is accepted.
    void Grow(Shoot from);

    Ref<ZeltCell> _cell;
    SubRoadSettings _settings;
    Random _random;
    std::deque<Shoot> _queue;
    std::vector<Ref<SubNode>> _subNodes;
    std::vector<SubEdge> _secondaryEdges;
    std::vector<Bounds> _visualBounds;
    Objects _roadObjects;
    float _paramLength = 0;
    double _duration = 0;
};

/// The nearest to `position` first.
Points SortTargetsByDistance(Points targets, Vector3 position);
/// `lineA` with its ends at the heights of those of `lineB`, and between them a point across from each of `lineB`'s, at
/// that one's height. It is looked for to the left of `lineB`, within two sidewalk widths.
Points MatchLine(PointSpan lineA, PointSpan lineB, float sideWalkWidth);
/// One edge of a strip whose vertices come in pairs, from its far end back: those with even places down to the third
/// vertex, or those with odd places down to the second.
Points GrabEven2Vs(PointSpan vertices);
Points GrabOdd2Vs(PointSpan vertices);
/// One of eight that can be told apart.
Color RandomColor(Random& random);
}

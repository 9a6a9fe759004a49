#pragma once

#include "CityGenerator/Graph/ZeltMCB.h"
#include "CityGenerator/Graph/ZeltRoad.h"
#include "CityGenerator/Terrain/StoredTerrain.h"

namespace Game::CityGenerator
{
class ZeltCell;
struct CellCycle;
struct CellGraph;

/// The city while it is made: nodes, the roads between them, and the blocks that those enclose. It owns them all and
/// their scene objects; others hold a `Ref`. What the game keeps of it is `ZeltGraph`.
///
/// An edit rebuilds the roads and nodes that it touches before it returns. An edit that is refused says why in the log
/// and changes nothing.
class RoadGraph
{
public:
    /// Puts its holders below `root`.
    explicit RoadGraph(SceneObject& root);
    RoadGraph(const RoadGraph&) = delete;
    RoadGraph& operator=(const RoadGraph&) = delete;
    ~RoadGraph();

    /// In the order they were made.
    const std::vector<std::unique_ptr<ZeltNode>>& Nodes() const { return _masterGraph; }
    const std::vector<std::unique_ptr<ZeltRoad>>& Roads() const { return _roads; }
    ZeltNode* FindMasterNode(Vector3 position) const;
    static ZeltRoad* RoadBetween(const ZeltNode& a, const ZeltNode& b);

    // ---- What may be done. The edits themselves ask little of this.

    /// Whether a node at the place would be farther than `NodeSpacing` from all others.
    bool NodePlacement(Vector3 place) const;
    /// Whether a node that moves there would be farther than `NodeSpacing` from all others, and its roads would keep
    /// their angles.
    bool NodePlacement(const ZeltNode& moveNode, Vector3 place) const;
    bool TooCloseToNodes(Vector3 place, float minLength) const;
    /// True if moving the node would leave two roads at less than `IntersectionAngleLimit`.
    bool NodeAngleTest(const ZeltNode& testNode, Vector3 newPos) const;
    /// True if a road between the two nodes would leave two roads at less than `IntersectionAngleLimit`.
    bool NodeAngleTest(const ZeltNode& testNode, const ZeltNode& newNode) const;
    /// The first road whose straight line from node to node the segment crosses. Roads that share an end with the
    /// segment, or that end at `ignored`, do not count.
    const ZeltRoad* EdgeIntersection(Vector3 from, Vector3 to, const ZeltNode* ignored = nullptr) const;
    /// The first of the given roads whose straight line from node to node the segment crosses.
    static const ZeltRoad* EdgeIntersection(Vector3 from, Vector3 to, std::span<const ZeltRoad* const> edges,
                                            const ZeltNode* ignored = nullptr);
    /// Whether the node crosses no road on its way there, and its roads none afterwards.
    bool CanMove(const ZeltNode& node, Vector3 newPos) const;

    // ---- Edits

    ZeltNode& NewMasterNode(Vector3 position, Hierarchy hierarchy = Hierarchy::Major);
    /// A straight road. Null if there is one already, or if it would meet another at too sharp an angle.
    ZeltRoad* ConnectNodes(ZeltNode& a, ZeltNode& b, const RoadSettings& settings);
    /// A road along the curve of two or more knots. An end that is not given is the node at that knot, or a new one.
    /// Null if the two have a road already.
    ZeltRoad* CreateRoadFromKnots(Points knots, const RoadSettings& settings, ZeltNode* a = nullptr,
                                  ZeltNode* b = nullptr);
    /// Moves a node, whose roads become straight. False if that would make an angle too sharp.
    bool MovedNode(ZeltNode& node, Vector3 newPos);
    void DestroyRoad(ZeltRoad& road);
    /// Destroys it with its roads.
    void DestroyMasterNode(ZeltNode& node);
    /// Makes many new roads and builds each node and road once at the end, instead of again with every neighbour.
    void InOneGo(const std::function<void()>& edits);

    /// A road that is being drawn: its knots, and the curve through them.
    void AddUserRoadPoints(Vector3 newPoint, float segmentLength);
    void ClearUserDefinedRoadPoints();
    const Points& UserDefinedRoadPoints() const { return _userDefinedRoadPnts; }
    const Points& UserDefinedRoad() const { return _userDefinedRoad; }

    // ---- Blocks

    struct Block
    {
        NodeList Cycle;
        Ref<ZeltCell> Cell;
    };

    ZeltMCB FindCycles() const;
    /// Gives each cycle a block: one whose cycle is unchanged stays, all others go. A new one is left empty
    /// without `isCreateDistrict`.
    void UpdateCells(const std::vector<NodeList>& cycles, bool isCreateDistrict);
    const std::vector<Block>& Blocks() const { return _blocks; }
    /// Builds the blocks again that hold both nodes of the road.
    void UpdateRoadCell(const ZeltRoad& movedRoad, bool updateBuilding);
    void UpdateNodesCell(const ZeltNode& movedNode);
    void RegenerateCells();
    void ClearCells();
    /// Puts one of the templates of "DownTownTemplates" on each of the points that lies on open terrain.
    void UpdateBoundaryCells(std::span<const Points> roadEdge);
    /// What all blocks share.
    CellGraph& Districts() const { return *_districts; }
    /// The theme that new blocks and signs get; empty for none.
    std::string Theme() const;

    // ---- The whole graph

    /// Sets the nodes onto the terrain as it is now, but for those over a helper plane, and builds all again.
    void UpdateCityGraph();
    void UpdateAllMaterials();
    /// Also gives the saved terrains their first shape back.
    void ClearGraph();
    /// Shows the balls of all nodes; see `ZeltNode::EnableGraphic`.
    void EnableNodeGraphics();
    void DisableNodeGraphics();
    void ChangeNodeScale(float scale);

    SavedTerrains Terrains;
    LaneRules Rules;
    /// Metres.
    float NodeSpacing = 50;
    /// Degrees.
    float IntersectionAngleLimit = 6;
    Ref<Material> RoadMaterial;
    Ref<Material> IntersectionMaterial;

private:
    /// True if at `testNode` the way to `newPos` is too near to a road other than that to `oldNode`.
    bool AngleTest(const ZeltNode& testNode, const ZeltNode* oldNode, Vector3 newPos) const;
    const ZeltNode* NodeWithin(float distance, Vector3 place, const ZeltNode* ignored) const;
    ZeltRoad& AddRoad(ZeltNode& a, ZeltNode& b, Points path, const RoadSettings& settings);
    void Rebuild(ZeltNode& node) const;
    void RebuildAll() const;
    void UpdateBlocks(bool updateBuilding, const std::function<bool(const NodeList&)>& isChosen);

    Ref<SceneObject> _cellsHolder;
    Ref<SceneObject> _boundaryHolder;
    Ref<SceneObject> _roadHolder;
    Ref<SceneObject> _nodeHolder;
    std::shared_ptr<CellGraph> _districts;

    std::vector<std::unique_ptr<ZeltNode>> _masterGraph;
    std::vector<std::unique_ptr<ZeltRoad>> _roads;
    std::vector<Block> _blocks;
    int _nodeCount = 0;
    bool _isInOneGo = false;

    Points _userDefinedRoadPnts;
    Points _userDefinedRoad;
};
}

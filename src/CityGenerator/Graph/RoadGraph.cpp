/*
 * Holds the nodes and roads of a city in the making, answers whether an edit is allowed, and
 * carries edits out. Each new road passes through `AddRoad`, which registers it with both nodes
 * and has them shape their intersections anew; `DestroyRoad` undoes this and shapes them once
 * more. The tests only read positions and log, so they can be asked before an edit. `InOneGo`
 * holds back the rebuilding until its edits are done. Roads refer to their nodes, so where both
 * go, roads go first.
 */
#include "CityGenerator/Graph/RoadGraph.h"

#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Roads/GroundSampling.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"

namespace Game::CityGenerator
{
namespace
{
Points StraightPath(Vector3 from, Vector3 to)
{
    // The inner knots lie at a quarter and three quarters of the way: over 100 metres, at 25 and
    // 75.
    return {from, Lerp(from, to, 0.25f), Lerp(from, to, 0.75f), to};
}

std::string TextOf(Vector3 place)
{
    return Format("({0:F2}, {1:F2}, {2:F2})", place.X, place.Y, place.Z);
}

bool SameVector3s(Vector3 a, Vector3 b)
{
    return Math::Approximately(a.X, b.X) && Math::Approximately(a.Y, b.Y) && Math::Approximately(a.Z, b.Z);
}

/// Logs why, and gives the answer of a refusal.
bool Refuse(const std::string& reason)
{
    LogSink::Warning(reason);
    return false;
}
}

RoadGraph::RoadGraph(SceneObject& root)
    : RoadMaterial(LoadMaterial("Road")), IntersectionMaterial(LoadMaterial("Intersection")),
      _cellsHolder(&CreateObject("CellsHolder", &root)), _boundaryHolder(&CreateObject("BoundaryCellsHolder", &root)),
      _roadHolder(&CreateObject("RoadHolder", &root)), _nodeHolder(&CreateObject("NodeHolder", &root)),
      _districts(std::make_shared<CellGraph>())
{
}

RoadGraph::~RoadGraph()
{
    for (const Ref<SceneObject>& holder : {_cellsHolder, _boundaryHolder, _roadHolder, _nodeHolder})
        DestroyObject(holder);
}

ZeltNode* RoadGraph::FindMasterNode(Vector3 position) const
{
    const auto found =
        std::ranges::find_if(_masterGraph, [&](const auto& node) { return Approximately(node->Position(), position); });
    return found == _masterGraph.end() ? nullptr : found->get();
}

ZeltRoad* RoadGraph::RoadBetween(const ZeltNode& a, const ZeltNode& b)
{
    // Relies on a node's neighbours and its connected roads being in the same order, so that one
    // index fits both.
    const std::optional<size_t> index = a.IndexOf(b);
    return index ? a.ConnectedRoads()[*index].Get() : nullptr;
}

const ZeltNode* RoadGraph::NodeWithin(float distance, Vector3 place, const ZeltNode* ignored) const
{
    // Gives the first such node in the order of making, not the nearest. The limit counts as
    // within: with a distance of 50, a node at exactly 50 is found.
    for (const auto& node : _masterGraph)
        if (node.get() != ignored && Distance(node->Position(), place) <= distance)
            return node.get();
    return nullptr;
}

bool RoadGraph::NodePlacement(Vector3 place) const
{
    const ZeltNode* near = NodeWithin(NodeSpacing, place, nullptr);
    return !near ||
           Refuse(Format("Node {0} {1} Is too Close {2}", near->Name(), TextOf(near->Position()), TextOf(place)));
}

bool RoadGraph::NodePlacement(const ZeltNode& moveNode, Vector3 place) const
{
    if (moveNode.AdjacentNodes().size() > 1 && NodeAngleTest(moveNode, place))
        return Refuse("Node move Exceeds Intersection Angle limit");
    const ZeltNode* near = NodeWithin(NodeSpacing, place, &moveNode);
    return !near ||
           Refuse(Format("Node Is too Close to {0} Dist: {1}", near->Name(), Distance(near->Position(), place)));
}

bool RoadGraph::TooCloseToNodes(Vector3 place, float minLength) const
{
    return NodeWithin(minLength, place, nullptr) != nullptr;
}

bool RoadGraph::AngleTest(const ZeltNode& testNode, const ZeltNode* oldNode, Vector3 newPos) const
{
    // `oldNode` is passed over because its road is the one that would swing to `newPos`. With a
    // limit of 6 degrees, 5.9 is too sharp and 6 is not.
    const Vector3 here = testNode.Position();
    return std::ranges::any_of(testNode.AdjacentNodes(), [&](const Ref<ZeltNode>& other) {
        return other.Get() != oldNode && Angle(other->Position() - here, newPos - here) < IntersectionAngleLimit;
    });
}

bool RoadGraph::NodeAngleTest(const ZeltNode& testNode, Vector3 newPos) const
{
    const NodeList& around = testNode.AdjacentNodes();
    // Two angles matter for each neighbour: the one at the neighbour, and the one at the new place
    // between it and the next. The remainder pairs the last with the first: of three, 2 goes with
    // 0.
    for (size_t i = 0; i < around.size(); ++i)
    {
        const Vector3 next = around[(i + 1) % around.size()]->Position();
        // A lone neighbour would be paired with itself at an angle of zero and refuse every move,
        // hence the test of the size.
        if (AngleTest(*around[i], &testNode, newPos) ||
            (around.size() > 1 && Angle(around[i]->Position() - newPos, next - newPos) < IntersectionAngleLimit))
            return true;
    }
    return false;
}

bool RoadGraph::NodeAngleTest(const ZeltNode& testNode, const ZeltNode& newNode) const
{
    return AngleTest(testNode, nullptr, newNode.Position()) || AngleTest(newNode, nullptr, testNode.Position());
}

const ZeltRoad* RoadGraph::EdgeIntersection(Vector3 from, Vector3 to, const ZeltNode* ignored) const
{
    std::vector<const ZeltRoad*> all;
    for (const auto& road : _roads)
        all.push_back(road.get());
    return EdgeIntersection(from, to, all, ignored);
}

const ZeltRoad* RoadGraph::EdgeIntersection(Vector3 from, Vector3 to, std::span<const ZeltRoad* const> edges,
                                            const ZeltNode* ignored)
{
    // Ends are compared by place, not identity, as the segment may start or stop where no node is.
    // A road that shares an end touches the segment there, which would otherwise count as a
    // crossing.
    const auto isPassedOver = [&](const ZeltNode& end) {
        return &end == ignored || SameVector3s(end.Position(), from) || SameVector3s(end.Position(), to);
    };
    for (const ZeltRoad* road : edges)
        if (!isPassedOver(road->NodeA()) && !isPassedOver(road->NodeB()) &&
            ZeltUtils::LineIntersection(road->NodeA().Position(), road->NodeB().Position(), from, to))
            return road;
    return nullptr;
}

bool RoadGraph::CanMove(const ZeltNode& node, Vector3 newPos) const
{
    const std::string reason = "Cannot Move Node to new position as this will cause road intersections";
    if (EdgeIntersection(node.Position(), newPos))
        return Refuse(reason);
    // Now each road as it would run afterwards. Roads that end at the node are ignored, since they
    // move along with it.
    for (const Ref<ZeltNode>& neighbour : node.AdjacentNodes())
        if (const ZeltRoad* crossed = EdgeIntersection(newPos, neighbour->Position(), &node))
            return Refuse(reason + " 2 =" + crossed->Name());
    return true;
}

ZeltNode& RoadGraph::NewMasterNode(Vector3 position, Hierarchy hierarchy)
{
    return *_masterGraph.emplace_back(
        std::make_unique<ZeltNode>(*this, _nodeCount++, position, hierarchy, *_nodeHolder));
}

ZeltRoad* RoadGraph::ConnectNodes(ZeltNode& a, ZeltNode& b, const RoadSettings& settings)
{
    if (&a == &b || RoadBetween(a, b))
        return nullptr;
    // This only leaves a line in the log and refuses nothing. With a width of 8 it happens at 16
    // metres or less.
    if (Distance(a.Position(), b.Position()) <= 2 * settings.Width())
        LogSink::Info("Nodes are closer than roadWidth will Allow.");
    if (!a.AdjacentNodes().empty() && NodeAngleTest(a, b))
    {
        LogSink::Info("Angle Test Failed, VA: " + a.Name() + " VB: " + b.Name());
        return nullptr;
    }
    return &AddRoad(a, b, StraightPath(a.Position(), b.Position()), settings);
}

ZeltRoad* RoadGraph::CreateRoadFromKnots(Points knots, const RoadSettings& settings, ZeltNode* a, ZeltNode* b)
{
    // Asked before `nodeAt` can add a node, so a throw leaves the graph as it was.
    if (knots.size() < 2 || Approximately(knots.front(), knots.back()))
        throw std::invalid_argument("A road needs two or more knots, and its ends in two places");
    const auto nodeAt = [this](Vector3 knot) {
        ZeltNode* found = FindMasterNode(knot);
        return found ? found : &NewMasterNode(knot);
    };
    a = a ? a : nodeAt(knots.front());
    b = b ? b : nodeAt(knots.back());
    if (!RoadBetween(*a, *b))
        return &AddRoad(*a, *b, std::move(knots), settings);
    LogSink::Info("Duplicate Edge!");
    return nullptr;
}

ZeltRoad& RoadGraph::AddRoad(ZeltNode& a, ZeltNode& b, Points path, const RoadSettings& settings)
{
    ZeltRoad& road =
        *_roads.emplace_back(std::make_unique<ZeltRoad>(*this, a, b, std::move(path), settings, *_roadHolder));
    // Both nodes get the road before either is rebuilt, because the road needs an answer from
    // each.
    a.AddRoad(road);
    b.AddRoad(road);
    Rebuild(a);
    Rebuild(b);
    return road;
}

bool RoadGraph::MovedNode(ZeltNode& node, Vector3 newPos)
{
    if (NodeAngleTest(node, newPos))
        return Refuse("Cannot Move Node as this exceeds Angle Limits");
    node._position = newPos;
    // All are plotted before any is built, or a node would join a road that has moved to one that has not.
    const std::vector<Ref<ZeltRoad>> roads = node.ConnectedRoads();
    for (const Ref<ZeltRoad>& road : roads)
        road->ReplotRoad(StraightPath(road->NodeA().Position(), road->NodeB().Position()));
    for (const Ref<ZeltRoad>& road : roads)
        road->UpdateRoadNodes();
    // Comes last, as the blocks copy the edges and corners that were just built.
    UpdateNodesCell(node);
    return true;
}

void RoadGraph::DestroyRoad(ZeltRoad& road)
{
    // Kept aside because the road is gone by the time its ends are rebuilt.
    const std::array ends{&road.NodeA(), &road.NodeB()};
    for (ZeltNode* end : ends)
        end->RemoveRoad(road);
    std::erase_if(_roads, [&](const auto& other) { return other.get() == &road; });
    for (ZeltNode* end : ends)
        Rebuild(*end);
}

void RoadGraph::DestroyMasterNode(ZeltNode& node)
{
    // `DestroyRoad` shortens this very list, so the loop asks for the last road anew each time
    // instead of walking the list.
    while (!node.ConnectedRoads().empty())
        DestroyRoad(*node.ConnectedRoads().back());
    std::erase_if(_masterGraph, [&](const auto& other) { return other.get() == &node; });
}

void RoadGraph::InOneGo(const std::function<void()>& edits)
{
    {
        // While this is set, `Rebuild` does nothing. The slot clears it at the end of the inner
        // block, also if `edits` throws, and then `RebuildAll` is not reached.
        _isInOneGo = true;
        DisposableSlot ending;
        ending = Disposable::FromAction([this] { _isInOneGo = false; });
        edits();
    }
    RebuildAll();
}

void RoadGraph::Rebuild(ZeltNode& node) const
{
    if (!_isInOneGo)
        node.ProcessIntersection();
}

// Every radius goes back to 0 before the first node is processed. Otherwise a road could take the
// old radius at its far end for an answer and be built with one new and one outdated cut.
void RoadGraph::RebuildAll() const
{
    // A road waits for word from both its nodes.
    for (const auto& road : _roads)
        for (ZeltRoad::End& end : road->_ends)
            end.Radius = 0;
    for (const auto& node : _masterGraph)
        node->ProcessIntersection();
}

void RoadGraph::AddUserRoadPoints(Vector3 newPoint, float segmentLength)
{
    _userDefinedRoadPnts.push_back(newPoint);
    // The whole curve is made anew from all knots, so the latest `segmentLength` holds for all of
    // it.
    _userDefinedRoad = ZeltUtils::CreateBezier(_userDefinedRoadPnts, segmentLength);
}

void RoadGraph::ClearUserDefinedRoadPoints()
{
    _userDefinedRoadPnts.clear();
    _userDefinedRoad.clear();
}

// Works from the ground up, as each step reads the one before: node heights, road paths,
// intersections, then blocks. If the terrains cannot be verified, nothing is changed.
void RoadGraph::UpdateCityGraph()
{
    if (!Terrains.VerifyTerrains())
        return LogSink::Error("Terrains, Not Verifiable: one that was saved is in no open scene");
    // A node without terrain below is left as it is, and one that matches a helper plane does not
    // get the terrain's height.
    for (const auto& node : _masterGraph)
        if (const std::optional<float> height = TerrainHeightAt(node->Position()))
            if (!node->MatchWithAuxiliaryPlane())
                node->_position.Y = *height + GroundClearance;
    // Each road is plotted from its own knots again, so curves stay curves, unlike in `MovedNode`.
    for (const auto& road : _roads)
        road->ReplotRoad(road->CpPoints());
    RebuildAll();
    RegenerateCells();
}

void RoadGraph::UpdateAllMaterials()
{
    for (const auto& node : _masterGraph)
        node->ReplaceMaterials();
    for (const auto& road : _roads)
        road->ChangeRoadMaterial(RoadMaterial);
    for (const Block& block : _blocks)
        block.Cell->ReplaceMaterials();
}

void RoadGraph::ClearGraph()
{
    ClearCells();
    _roads.clear();
    _masterGraph.clear();
    _nodeCount = 0;
    ClearUserDefinedRoadPoints();
    if (!Terrains.All().empty())
        Terrains.ResetTerrain();
}

void RoadGraph::EnableNodeGraphics()
{
    std::ranges::for_each(_masterGraph, &ZeltNode::EnableGraphic);
}

void RoadGraph::DisableNodeGraphics()
{
    std::ranges::for_each(_masterGraph, &ZeltNode::DisableGraphic);
}

void RoadGraph::ChangeNodeScale(float scale)
{
    for (const auto& node : _masterGraph)
        node->UpdateGraphicScale(scale);
}
}

/*
 * Builds one road between two nodes: its centre line, surface, supports, crosswalks, signs and
 * traffic lanes. ReplotRoad makes the full centre line from the control points; nothing visible is
 * made until both nodes have called NodeDone with a radius. SnipRoadMesh then cuts the line at
 * both ends and derives the rest from _snipPoints, _leftEdge, _rightEdge and _cutDirections.
 * Everything runs from node A to node B, and an empty _snipPoints means that the road is not
 * built.
 */
#include "CityGenerator/Graph/ZeltRoad.h"

#include "CityGenerator/Graph/RoadGraph.h"
#include "CityGenerator/Roads/GroundSampling.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Instantiate.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

DESCRIBE_DERIVED(RoadSettings, RoadSection, FIELD(Level), FIELD(SnapToGround), FIELD(SegmentLength), FIELD(Parking),
                 FIELD(Support), FIELD(CrossWalksAtIntersections), FIELD(LightType), FIELD(FlipStopSign),
                 FIELD(AltSignsActive), FIELD(CreateWaypoints), FIELD(WaypointDistance), FIELD(UpdateNodeA),
                 FIELD(UpdateNodeB), FIELD(RoundingFactor));

namespace
{
// Metres.
constexpr float CrossWalkLength = 3.6576f;
constexpr float SignFromEdge = 0.8f;
/// By which a lane ends before a connector.
constexpr float ConnectorGap = 1.6f;
/// The last step of a lane before an intersection, which gives the ways across it their direction.
constexpr float LastStep = 2;

/// A road is level for this many of its widths from a node.
constexpr float LevelWidths = 3.2f;
/// The height of a crosswalk, as a share of that of the markings.
constexpr float CrossWalkLift = 0.75f;

// The lower number comes first, so the name does not depend on which end is A: nodes 12 and 3 with
// their first names give "V3V12" either way.
std::string NameOfEdge(const ZeltNode& a, const ZeltNode& b)
{
    return a.Number() < b.Number() ? a.Name() + b.Name() : b.Name() + a.Name();
}

bool IsIntersection(const ZeltNode& node)
{
    return node.Type() == IntersectionType::TConnect;
}

// Goes straight on in the direction of the first segment, even where the distance is longer than
// that segment.
Vector3 PointAlong(PointSpan line, float distance)
{
    return line[0] + StepAt(line, 0).Normalized() * distance;
}
}

ZeltRoad::ZeltRoad(RoadGraph& graph, ZeltNode& a, ZeltNode& b, Points controlPoints, RoadSettings settings,
                   SceneObject& holder)
    : Settings(std::move(settings)), _graph(graph), _ends{{{&a}, {&b}}},
      _object(&CreateObject(NameOfEdge(a, b), &holder))
{
    if (!Settings.RoadMaterial)
        Settings.RoadMaterial = graph.RoadMaterial;
    // Only plots the line. The mesh has to wait for the nodes, whose radii depend on the other
    // roads that meet there.
    ReplotRoad(std::move(controlPoints));
}

ZeltRoad::~ZeltRoad()
{
    DestroyObject(_object);
}

int ZeltRoad::SegmentLength() const
{
    // At most half the road's width, cut to whole metres: a width of 7 and a setting of 5 give 3.
    // A width of 1.5 would give 0, which the outer max raises to 1.
    return std::max(1, std::min(Settings.SegmentLength, Math::TruncateToInt(Width() / 2)));
}

bool ZeltRoad::IsMiniRoad() const
{
    return Distance(NodeA().Position(), NodeB().Position()) <= 2 * Width();
}

void ZeltRoad::ReplotRoad(Points controlPoints)
{
    _cpPoints = std::move(controlPoints);
    // Control points may come in either direction. They are turned to begin at A, because the
    // cuts, lanes and signs take the front of the line for A's end.
    if (Distance(_cpPoints[0], NodeB().Position()) < Distance(_cpPoints[0], NodeA().Position()))
        std::ranges::reverse(_cpPoints);
    // A straight road gets its midpoint as a third control point.
    if (_cpPoints.size() == 2)
        _cpPoints.insert(_cpPoints.begin() + 1, (_cpPoints[0] + _cpPoints[1]) / 2);
    // A road that does not follow the ground is corrected only where it would run below it, which
    // leaves its raised stretches for the supports.
    _origPoints = Smoothed(CreateBezier(_cpPoints, static_cast<float>(SegmentLength())), !Settings.FollowsGround());
}

Points ZeltRoad::Smoothed(Points path, bool correctBelowGroundOnly) const
{
    ContourPathToTerrain(path, correctBelowGroundOnly, GroundClearance); // as high as the nodes stand
    return FlattenRoadPath(std::move(path));
}

Points ZeltRoad::FlattenRoadPath(Points path) const
{
    const auto segment = static_cast<float>(SegmentLength());
    // Capped at half the length, so that a short road is not levelled far past its middle. A width
    // of 10 and a segment of 5 give 32 + 10 = 42 m, but a road of 60 m gets 30.
    const float reach = std::min(LevelWidths * Width() + 2 * segment, FindTotalDistOfPoints(path) / 2);
    const Vector3 a = NodeA().Position();
    const Vector3 b = NodeB().Position();
    for (size_t i = 0; i < path.size(); ++i)
    {
        const float toA = GroundDistance(path[i], a);
        const float toB = GroundDistance(path[i], b);
        // The points next to the ends take the height of the nearer node even if they lie beyond
        // the reach, so the road leaves its nodes level. Adding 2 to i avoids an unsigned
        // underflow on a very short path.
        if (i == 1 || i + 2 == path.size())
            path[i].Y = toB > toA ? a.Y : b.Y;
        if (toA <= reach || toB <= reach)
            path[i].Y = toA <= reach ? a.Y : b.Y;
    }
    // Drawing the curve anew turns the jump in height at the edge of the level stretch into a
    // slope.
    return CreateBezier(path, segment);
}

// Processing a node reports a radius to every road there, so neighbouring roads are rebuilt too.
// With both settings off, the new centre line stays without effect on the mesh until a node is
// processed.
void ZeltRoad::UpdateRoadNodes()
{
    for (const auto& [node, isWanted] : {std::pair(&NodeA(), Settings.UpdateNodeA), {&NodeB(), Settings.UpdateNodeB}})
        if (isWanted)
        {
            node->RoundingFactor = Settings.RoundingFactor;
            node->ProcessIntersection();
        }
}

void ZeltRoad::RegenerateWithoutUpdatingCell()
{
    // The parameter is taken by value, so this passes a copy and the member can be assigned from
    // it.
    ReplotRoad(_cpPoints);
    UpdateRoadNodes();
}

void ZeltRoad::Regenerate(bool updateBuilding)
{
    RegenerateWithoutUpdatingCell();
    _graph.UpdateRoadCell(*this, updateBuilding);
}

void ZeltRoad::NodeDone(const ZeltNode& node, float radius)
{
    // If A reports 6 while B still has 0, nothing happens; B's 8 then builds the road. From then
    // on each report builds it again, so one Regenerate may do so twice.
    _ends[&node == &NodeA() ? 0 : 1].Radius = radius;
    if (_ends[0].Radius > 0 && _ends[1].Radius > 0)
        SnipRoadMesh();
}

void ZeltRoad::SnipRoadMesh()
{
    ClearMesh();
    // The old mesh is gone by now, so a road that fails here shows nothing and keeps no points,
    // which its nodes display as broken.
    if (!Snip())
        return LogSink::Error("The road " + Name() + " is too short: nothing is left of it between its nodes");

    _roadSurface = &CreateObject("Road surface", _object.Get());
    if (!Settings.FollowsGround())
        CheckForGroundSupport(); // first, or the road would be in the way of its own columns
    FinishEnd(_ends[0], "DecalA", _leftEdge, _rightEdge);
    // Seen from B the line runs backwards and the sides change places, so FinishEnd can treat both
    // ends as a view from the node into the road. The reversed copies live until the call returns,
    // long enough for the spans.
    FinishEnd(_ends[1], "DecalB", Reversed(_rightEdge), Reversed(_leftEdge));
    CreateSurface();

    // Empty references must go before the loop below follows them.
    std::erase_if(_spawnerSplines, std::logical_not());
    for (const Ref<ZeltSpawner>& spawner : _spawnerSplines)
        UpdateSpawner(*spawner);
    GenerateTrafficLanes();
}

void ZeltRoad::ClearMesh()
{
    DestroyObject(_roadSurface);
    // Signs hang under the road's own object, not under the surface, and would outlive it.
    for (const End& end : _ends)
        DestroyObject(end.Sign);
    for (Points* line : {&_snipPoints, &_leftEdge, &_rightEdge, &_blendMeshOrigPoints})
        line->clear();
    ClearRoutes();
}

bool ZeltRoad::Snip()
{
    const std::optional<RoadCut> start = ZeltRdLine(NodeA().Position(), _origPoints, Width()).CutAt(_ends[0].Radius);
    const ZeltRdLine fromB(NodeB().Position(), _origPoints, Width());
    // A mini road is cut at A alone. At B it keeps its full length, with the line's end as the cut
    // and one point given up to it.
    const std::optional<RoadCut> end =
        IsMiniRoad() ? RoadCut{fromB.LeftLine[0], fromB.RightLine[0], 1} : fromB.CutAt(_ends[1].Radius);
    // At least two points must remain. With 12 points and cuts after 3 and 4, 3 + 4 + 2 = 9 fits
    // and 5 points are kept; with 8 points the road fails.
    if (!start || !end || start->PointsBefore + end->PointsBefore + 2 > _origPoints.size())
        return false;

    // The cuts take the place of the first and the last point between them, so that no segment is a sliver.
    const auto between = [&](const Points& line, Vector3 first, Vector3 last) {
        Points kept(line.begin() + static_cast<ptrdiff_t>(start->PointsBefore),
                    line.end() - static_cast<ptrdiff_t>(end->PointsBefore));
        kept.front() = first;
        kept.back() = last;
        return kept;
    };
    _snipPoints = between(_origPoints, start->Middle(), end->Middle());
    // The cut at B is seen from B, so its right is the road's left. The same counts are taken off
    // the edges as off the centre line, which requires the offset lines to match it point for
    // point.
    _leftEdge = between(OffsetPath(_origPoints, -Width() / 2), start->Left, end->Right);
    _rightEdge = between(OffsetPath(_origPoints, Width() / 2), start->Right, end->Left);
    // Each runs from left to right as seen from its own node, so on a straight road the two are
    // opposed.
    _cutDirections = {(start->Right - start->Left).Normalized(), (end->Right - end->Left).Normalized()};
    return true;
}

void ZeltRoad::CheckForGroundSupport()
{
    _blendMeshOrigPoints = Smoothed(_snipPoints, false);
    // An invisible solid strip along the ground, present only while the raised stretches are
    // looked for. It is removed before the supports are built.
    SceneObject& onGround =
        AddSurface(_object.Get(), "ColliderHolder", CreateOptimizedRoad(_blendMeshOrigPoints, Width()),
                   {.Layer = "Road", .IsSolid = true, .IsVisible = false});
    const std::vector<Points> runs = FindRaisedPoints(_snipPoints, RoadLayers());
    DestroyObject(&onGround);
    // Placed under the road surface, so that ClearMesh removes the columns together with it.
    for (const Points& run : runs)
        GenerateRoadSupport(_roadSurface.Get(), run, Width(), Settings.Support);
}

void ZeltRoad::CreateSurface()
{
    // Markings stop short by the length of a crosswalk, but only at an end where FinishEnd lays
    // one; both use the same two conditions.
    const auto unmarkedAt = [this](const ZeltNode& node) {
        return Settings.CrossWalksAtIntersections && IsIntersection(node) ? CrossWalkLength : 0;
    };
    GenerateDetailedRoad(*_roadSurface, Settings,
                         {.Center = _snipPoints,
                          .Ends = _cutDirections,
                          .UnmarkedAtStart = unmarkedAt(NodeA()),
                          .UnmarkedAtEnd = unmarkedAt(NodeB()),
                          .Parking = Settings.Parking,
                          .ParkingEdge = Settings.Parking.Type == ParkingType::LeftSided ? &_leftEdge : &_rightEdge});
}

void ZeltRoad::FinishEnd(End& end, const char* decalName, PointSpan left, PointSpan right)
{
    if (!IsIntersection(*end.Node))
        return;
    if (Settings.CrossWalksAtIntersections)
    {
        // Between the road and its markings in height: markings at 0.04 put the crosswalk at 0.03.
        const Vector3 lift = Vector3::Up * (CrossWalkLift * Settings.OffsetYMarkings);
        MeshData decal;
        AddQuad(decal, left[0] + lift, PointAlong(left, CrossWalkLength) + lift,
                PointAlong(right, CrossWalkLength) + lift, right[0] + lift);
        AddSurface(_roadSurface.Get(), decalName, std::move(decal),
                   {.Material = LoadMaterial("CrossWalkDecal"), .Layer = "Effects", .CastsShadows = false});
    }

    const bool isStart = &end == _ends.data();
    const Ref<SceneObject> sign = GrabTrafficLightTemplate(LightTypeAt(*end.Node));
    // The single lane drives from A to B, so nobody arrives at the start and no sign is needed
    // there.
    if (!sign || (isStart && Settings.Lanes == LaneType::OneLane))
        return;

    // Beside the lanes that arrive, just before the crosswalk. Who arrives has the node's left on his right.
    const bool isMirrored = _graph.Rules.LeftHandTraffic != Settings.FlipStopSign;
    const PointSpan edge = isMirrored ? right : left;
    const ParkingType bayInTheWay = isMirrored ? ParkingType::RightSided : ParkingType::LeftSided;
    // At the start a parking bay on the sign's side pushes it outwards: a bay of 2.5 m gives 0.8 +
    // 2.5 = 3.3 m from the edge.
    const float fromEdge =
        SignFromEdge + (isStart && Settings.Parking.Type == bayInTheWay ? Settings.Parking.Width : 0);
    // The edge leads away from the node, so the negated step is the direction of those who arrive.
    // It is flattened to keep the sign upright on a slope.
    const Vector3 driving = -StepAt(edge, 0).WithY(0);
    const Vector3 place = PointAlong(edge, CrossWalkLength) + RightOf(driving) * (isMirrored ? -fromEdge : fromEdge);
    end.Sign = &Instantiate(
        *sign, {.Parent = _object.Get(), .Position = place, .Rotation = Quaternion::LookRotation(driving)});
    // A negative X scale mirrors the template, which is made for the other side of the road.
    if (isMirrored)
        end.Sign->GetTransform().SetLocalScale({-1, 1, 1});
}

RoadLightType ZeltRoad::LightTypeAt(const ZeltNode& node) const
{
    // Stop signs replace traffic lights only; a road set to None still gets nothing.
    const bool isReplaced = node.HasStopSigns && Settings.LightType == RoadLightType::TrafficLight;
    return isReplaced ? RoadLightType::StopSign : Settings.LightType;
}

Ref<SceneObject> ZeltRoad::GrabTrafficLightTemplate(RoadLightType type) const
{
    if (type == RoadLightType::None)
        return nullptr;
    const bool isLight = type == RoadLightType::TrafficLight;
    const std::string size = !isLight                               ? ""
                             : Settings.Lanes == LaneType::SixLane  ? "ThreeLane"
                             : Settings.Lanes == LaneType::FourLane ? "TwoLane"
                                                                    : "";
    // Alternative lights skip the theme. Otherwise the themed template is tried first, and a
    // four-lane light falls back to "TrafficLightTwoLane". FinishEnd takes an empty result as no
    // sign.
    if (isLight && Settings.AltSignsActive)
        return LoadTemplate("TrafficLight" + size + "_Alt");

    const std::string theme = _graph.Theme();
    const Ref<SceneObject> themed = LoadTemplate("ZeltTheme" + theme + "/" + theme + "StreetLight/StopSign" + size);
    return themed ? themed : LoadTemplate(isLight ? "TrafficLight" + size : "StopSign");
}

void ZeltRoad::GenerateTrafficLanes()
{
    ClearRoutes();
    if (!Settings.CreateWaypoints || _snipPoints.empty())
        return;
    const Points center = CreateTrafficWaypoints(_snipPoints, Settings.WaypointDistance, false, true);
    const bool isSingle = Settings.Lanes == LaneType::OneLane;
    // TrimLane reads the last two waypoints, so a shorter line must not reach it.
    if (center.size() < 2)
    {
        if (!isSingle)
            LogSink::Error("Few waypoints in road: " + Name());
        return;
    }

    const bool isLeftHand = _graph.Rules.LeftHandTraffic;
    Routes = LayOutLanes(center, Settings, isLeftHand);
    // The node passed is the one the lane drives towards, which must agree with the reversal in
    // LayOutLanes: in right-hand traffic the left lanes run to A and the right ones to B, while a
    // single lane runs to B.
    for (ZeltRoute& lane : Routes.Left)
        TrimLane(lane.Waypoints, isSingle || isLeftHand ? NodeB() : NodeA());
    for (ZeltRoute& lane : Routes.Right)
        TrimLane(lane.Waypoints, isLeftHand ? NodeA() : NodeB());
}

void ZeltRoad::TrimLane(Points& lane, const ZeltNode& end) const
{
    Vector3& last = lane.back();
    Vector3& before = lane[lane.size() - 2];
    // Taken before either point moves. With the last two points at 15 and 20 and a stop distance
    // of 4, the lane ends at 16 and the point before is set to 14; before a connector the end
    // moves to 18.4 and 15 stays. At a dead end nothing changes.
    const Vector3 back = (before - last).Normalized();
    if (end.Type() == IntersectionType::ContinuedSection)
        last += back * ConnectorGap;
    else if (IsIntersection(end))
    {
        last += back * _graph.Rules.CrossWalkTrafficStopDistance;
        before = last + back * LastStep;
    }
}

ZeltSpawner& ZeltRoad::AddSpawnSpline(SpawnerSettings settings)
{
    ZeltSpawner& spawner = ZeltSpawner::Create(_object.Get(), std::move(settings));
    _spawnerSplines.emplace_back(&spawner);
    // On a road not yet built the spawner waits for SnipRoadMesh, which sets the path for all that
    // are listed.
    if (!_snipPoints.empty())
        UpdateSpawner(spawner);
    return spawner;
}

void ZeltRoad::UpdateSpawner(ZeltSpawner& spawner) const
{
    spawner.SetPath({_snipPoints, Width(), _cutDirections, Settings.OffsetYMarkings}, true);
}

void ZeltRoad::ChangeRoadMaterial(Ref<Material> material)
{
    Settings.RoadMaterial = material;
    // Puts the new material on the surface, and also ends a highlight. Without a surface the
    // setting alone changes and is used at the next build.
    SetSelected(false);
}

void ZeltRoad::SetSelected(bool isSelected)
{
    if (_roadSurface)
        _roadSurface->Find<MeshVisual>()->SetMaterial(isSelected ? LoadMaterial("ActiveRoadMaterial")
                                                                 : Settings.RoadMaterial);
}
}

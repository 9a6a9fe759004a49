/*
 * Keeps the roads that meet at a point in clockwise order and builds what joins them: a connector
 * between two roads of one width, or a flat polygon. ProcessIntersection drives this: it clears
 * the old result, sorts the roads, picks the type, builds the shape and then hands each road its
 * radius, upon which the road may build itself. The lists of roads and neighbours, the lines and
 * the radii share one index, so they must be filled in the same order.
 */
#include "CityGenerator/Graph/ZeltNode.h"

#include "CityGenerator/Geometry/GroundRays.h"
#include "CityGenerator/Graph/RoadGraph.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Catalogue.h"

namespace Game::CityGenerator
{
namespace
{
// The search for a plane starts this far above the node, so that a plane at the node's own height
// still lies below the start.
constexpr float OffsetPointRaycastY = 0.5f;
constexpr const char* ConnectorName = "ConnectorRoad";
constexpr const char* GraphicName = "Graphic";
}

// The second object takes its name from Name(), which reads _object; _object must therefore stay
// declared before _intersection.
ZeltNode::ZeltNode(RoadGraph& graph, int number, Vector3 position, Hierarchy hierarchy, SceneObject& holder)
    : _graph(graph), _number(number), _position(position), _hierarchy(hierarchy),
      _object(&CreateObject(Format("V{0}", number), &holder)),
      _intersection(&CreateObject(Name() + " Intersection", _object.Get()))
{
}

ZeltNode::~ZeltNode()
{
    DestroyObject(_object);
}

void ZeltNode::SetName(const std::string& name)
{
    _object->SetName(name);
    _intersection->SetName(name + " Intersection");
}

std::optional<size_t> ZeltNode::IndexOf(const ZeltNode& neighbour) const
{
    for (size_t i = 0; i < _adjacentNodes.size(); ++i)
        if (_adjacentNodes[i].Get() == &neighbour)
            return i;
    return std::nullopt;
}

bool ZeltNode::MatchWithAuxiliaryPlane() const
{
    const LayerMask planes = LayerMask::Of(Layers::Named("ZeltAuxiliaryPlane"));
    return HeightBelow(_position + Vector3::Up * OffsetPointRaycastY, planes).has_value();
}

void ZeltNode::AddRoad(ZeltRoad& road)
{
    _connectedRoads.emplace_back(&road);
    SortConnectedRoads();
}

void ZeltNode::RemoveRoad(const ZeltRoad& road)
{
    std::erase_if(_connectedRoads, [&](const Ref<ZeltRoad>& other) { return other.Get() == &road; });
    SortConnectedRoads();
}

void ZeltNode::SortConnectedRoads()
{
    const auto towards = [this](const Ref<ZeltRoad>& road) {
        return (road->OtherEnd(*this).Position() - _position).WithY(0);
    };
    // The first road keeps its place and the others are sorted by their turn from it: roads
    // leaving north, west and east become north, east, west. One or two roads are in order as they
    // are.
    if (_connectedRoads.size() > 2)
    {
        const Vector3 first = towards(_connectedRoads[0]);
        std::ranges::stable_sort(_connectedRoads.begin() + 1, _connectedRoads.end(), {},
                                 [&](const auto& road) { return ZeltUtils::ClockwiseTurn(first, towards(road)); });
    }
    // Rebuilt from the sorted roads, so that index i means the same road and neighbour in both
    // lists.
    _adjacentNodes.clear();
    for (const Ref<ZeltRoad>& road : _connectedRoads)
        _adjacentNodes.emplace_back(&road->OtherEnd(*this));
}

void ZeltNode::ProcessIntersection()
{
    Routes = {};
    IntersectionRoutes.clear();
    _flippedRoutes = false;
    _splinePoints.clear();
    _shape = {};
    DestroyObject(_intersection->FindChild(ConnectorName));
    ClearSurface(*_intersection);

    // Has to come before the lines and radii are gathered, as these are matched to the roads by
    // index.
    SortConnectedRoads();
    std::vector<ZeltRdLine> lines;
    for (const Ref<ZeltRoad>& road : _connectedRoads)
    {
        lines.emplace_back(_position, road->OrigPoints(), road->Width());
        // The road's width is the radius unless a shape replaces it below. A dead end, or a pair
        // of roads that gets no connector, thus still reports a radius and lets its roads be
        // built.
        _shape.Radii.push_back(road->Width());
    }

    // Relies on the order of the enumerators: 0, 1 and 2 roads give Blank, CulDeSac and
    // ContinuedSection, and 5 roads are capped to 3, TConnect.
    _type = static_cast<IntersectionType>(std::min<size_t>(lines.size(), 3));
    if (_type == IntersectionType::ContinuedSection && lines[0].RoadWidth != lines[1].RoadWidth)
        _type = IntersectionType::TConnect;
    if (_type == IntersectionType::ContinuedSection)
        CreateConnector(lines);
    else if (_type == IntersectionType::TConnect)
    {
        _shape = ShapeIntersection(lines, RoundingFactor);
        SetSurface(*_intersection, CreateIntersectionMesh(_shape, _position),
                   {.Material = Paving(), .Layer = "Road", .IsSolid = true, .CastsShadows = false});
    }

    // Comes after the type and shape are settled, because NodeDone may build the road at once, and
    // the road then reads this node's type for its crosswalk, sign and lane ends.
    for (size_t i = 0; i < _connectedRoads.size(); ++i)
        _connectedRoads[i]->NodeDone(*this, _shape.Radii[i]);
    // Done after the roads, since the ball's material depends on their new snip points. FindChild
    // is used because Graphic() would make a ball where there is none.
    if (const SceneObject* graphic = _object->FindChild(GraphicName); graphic && graphic->IsActive())
        EnableGraphic();
}

// Needs at least one road; the polygon it is used for has two or more.
Ref<Material> ZeltNode::Paving() const
{
    const Ref<Material> first = _connectedRoads[0]->Settings.RoadMaterial;
    const bool isShared =
        std::ranges::all_of(_connectedRoads, [&](const auto& road) { return road->Settings.RoadMaterial == first; });
    return isShared && first != _graph.RoadMaterial ? first : _graph.IntersectionMaterial;
}

void ZeltNode::CreateConnector(std::span<const ZeltRdLine> lines)
{
    // A major node leads no road into one that ends at a minor node.
    const auto isMinor = [](const Ref<ZeltNode>& node) { return node->_hierarchy == Hierarchy::Minor; };
    if (_hierarchy == Hierarchy::Major && std::ranges::any_of(_adjacentNodes, isMinor))
        return;

    const ZeltRoad& first = *_connectedRoads[0];
    // Half a segment in whole metres, but no less than 1: a segment of 5 gives 2, and one of 1
    // gives 0, raised to 1.
    const auto spacing = static_cast<float>(std::max(1, first.SegmentLength() / 2));
    const std::optional<ConnectorShape> connector = ShapeConnector(lines[0], lines[1], spacing, RoundingFactor);
    if (!connector)
        return;
    _shape = *connector;
    // Stored before the lanes are made, because GenerateTrafficLanes reads the spline from the
    // member and does nothing while it is empty.
    _splinePoints = connector->Spline;
    _splineEnds = connector->Ends;
    ZeltUtils::GenerateDetailedRoad(CreateObject(ConnectorName, _intersection.Get()), first.Settings,
                                    {.Center = _splinePoints, .Ends = _splineEnds});
    GenerateTrafficLanes();
}

void ZeltNode::GenerateTrafficLanes()
{
    if (_splinePoints.empty())
        return;
    const LaneRules& rules = _graph.Rules;
    Routes =
        LayOutLanes(ZeltUtils::CreateTrafficWaypoints(_splinePoints, rules.IntersectionWaypointDistance, false, true),
                    _connectedRoads[0]->Settings, rules.LeftHandTraffic);
    // Ways across and the flip belong to the lanes just replaced, so both are reset with them.
    IntersectionRoutes.clear();
    _flippedRoutes = false;
}

// Needs lanes to be present, as at(0) throws on an empty left side. The flag makes a second call
// harmless; without it the lane would be turned back.
void ZeltNode::FlipRoutes()
{
    if (_flippedRoutes)
        return;
    LogSink::Info("Flipped routes");
    std::ranges::reverse(Routes.Left.at(0).Waypoints);
    _flippedRoutes = true;
}

void ZeltNode::ReplaceMaterials()
{
    if (MeshVisual* visual = _intersection->FindBelow<MeshVisual>())
        visual->SetMaterial(_type == IntersectionType::TConnect ? _graph.IntersectionMaterial : _graph.RoadMaterial);
}

SceneObject& ZeltNode::Graphic()
{
    if (SceneObject* made = _object->FindChild(GraphicName))
        return *made;
    SceneObject& graphic = CreateObject(GraphicName, _object.Get());
    graphic.SetStatic(false);
    // Hidden at first, so that setting the scale of a ball does not make it appear.
    graphic.SetActive(false);
    graphic.AddComponent<MeshVisual>().Mesh = Catalogue::Get<Mesh>("builtin/Sphere");
    return graphic;
}

// A road has no snip points when it was too short to cut, and also until both of its nodes have
// reported a radius.
void ZeltNode::EnableGraphic()
{
    const bool isBroken =
        std::ranges::any_of(_connectedRoads, [](const auto& road) { return road->SnipPoints().empty(); });
    SceneObject& graphic = Graphic();
    graphic.GetTransform().SetPosition(_position);
    graphic.Find<MeshVisual>()->SetMaterial(LoadMaterial(isBroken ? "BrokenNode" : "NodeMaterial"));
    graphic.SetActive(true);
}

void ZeltNode::DisableGraphic()
{
    Graphic().SetActive(false);
}

void ZeltNode::UpdateGraphicScale(float scale)
{
    Graphic().GetTransform().SetLocalScale(Vector3::One * scale);
}
}

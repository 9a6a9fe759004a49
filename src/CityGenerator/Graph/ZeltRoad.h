#pragma once

#include "CityGenerator/Graph/ZeltNode.h"
#include "CityGenerator/Roads/RoadSupport.h"
#include "CityGenerator/Roads/ZeltSpawner.h"

namespace Game::CityGenerator
{
enum class RoadLevel
{
    Path = 2,    ///< always follows the ground
    Road = 4,    ///< does unless told not to
    HighWay = 8, ///< never does, and stands on supports
};
DESCRIBE_ENUM(RoadLevel, Path, Road, HighWay)

/// What governs the lanes of a road where they enter an intersection.
enum class RoadLightType
{
    None,
    StopSign,
    TrafficLight,
};
DESCRIBE_ENUM(RoadLightType, None, StopSign, TrafficLight)

struct RoadSettings : RoadSection
{
    RECORD(RoadSettings)

    bool FollowsGround() const { return Level == RoadLevel::Path || (Level == RoadLevel::Road && SnapToGround); }

    RoadLevel Level = RoadLevel::Road;
    bool SnapToGround = true;
    /// Metres between the points of the centre line; kept between 1 and half the road's width.
    int SegmentLength = 4;
    ParkingSettings Parking;
    SupportSettings Support;
    bool CrossWalksAtIntersections = true;

    RoadLightType LightType = RoadLightType::TrafficLight;
    /// Puts the sign on the other side of the lanes, mirrored.
    bool FlipStopSign = false;
    /// Takes the second set of traffic lights.
    bool AltSignsActive = false;

    /// Without them there is no traffic on the road.
    bool CreateWaypoints = true;
    /// Metres.
    float WaypointDistance = 10;

    /// Whether a change of the road rebuilds each of its nodes, with this factor for thinning their curves.
    bool UpdateNodeA = true;
    bool UpdateNodeB = true;
    float RoundingFactor = 1;
};

/// One edge of the graph, which makes and owns it. It is built whenever both its nodes have said where it stops.
class ZeltRoad final : public Object
{
public:
    ZeltRoad(RoadGraph& graph, ZeltNode& a, ZeltNode& b, Points controlPoints, RoadSettings settings,
             SceneObject& holder);
    ~ZeltRoad() override;

    /// The names of its nodes, the lower number first: "V3V12".
    const std::string& Name() const { return _object->Name(); }
    SceneObject& GetSceneObject() const { return *_object; }
    ZeltNode& NodeA() const { return *_ends[0].Node; }
    ZeltNode& NodeB() const { return *_ends[1].Node; }
    ZeltNode& OtherEnd(const ZeltNode& node) const { return &node == &NodeA() ? NodeB() : NodeA(); }
    float Width() const { return Settings.Width(); }
    int SegmentLength() const;
    /// So short that it is not cut back at its second node.
    bool IsMiniRoad() const;

    // All lines run from the first node to the second.
    const Points& CpPoints() const { return _cpPoints; }
    /// The whole centre line.
    const Points& OrigPoints() const { return _origPoints; }
    /// The centre line between the cuts; empty while the road is not built.
    const Points& SnipPoints() const { return _snipPoints; }
    const EndDirections& CutDirections() const { return _cutDirections; }
    const Points& LeftEdge() const { return _leftEdge; }
    const Points& RightEdge() const { return _rightEdge; }
    /// Where a road on supports would run if it followed the ground. Empty for other roads.
    const Points& BlendMeshOrigPoints() const { return _blendMeshOrigPoints; }
    RoadLightType LightTypeAt(const ZeltNode& node) const;
    /// The light or sign for the lanes that end at a node, or none.
    Ref<SceneObject> SignAt(const ZeltNode& node) const { return _ends[&node == &NodeA() ? 0 : 1].Sign; }

    /// Takes a new control path, in either direction. `UpdateRoadNodes` then builds it.
    void ReplotRoad(Points controlPoints);
    void UpdateRoadNodes();
    /// Builds it again after its settings were changed.
    void RegenerateWithoutUpdatingCell();
    void Regenerate(bool updateBuilding);
    /// A node tells how far from it the road stops.
    void NodeDone(const ZeltNode& node, float radius);

    void GenerateTrafficLanes();
    void ClearRoutes() { Routes = {}; }

    /// Dresses the road, now and whenever it is built again. Destroying the spawner's object takes that away.
    ZeltSpawner& AddSpawnSpline(SpawnerSettings settings);
    void ChangeRoadMaterial(Ref<Material> material);
    /// Shows the road in a colour of its own.
    void SetSelected(bool isSelected);

    RoadSettings Settings;
    ZeltRouteData Routes;

private:
    friend class RoadGraph;

    struct End
    {
        Ref<ZeltNode> Node;
        /// 0 until the node has told it.
        float Radius = 0;
        Ref<SceneObject> Sign;
    };

    Points Smoothed(Points path, bool correctBelowGroundOnly) const;
    Points FlattenRoadPath(Points path) const;
    void SnipRoadMesh();
    void ClearMesh();
    bool Snip();
    void CheckForGroundSupport();
    void CreateSurface();
    /// The edges run away from the node, and are left and right as seen from it.
    void FinishEnd(End& end, const char* decalName, PointSpan left, PointSpan right);
    Ref<SceneObject> GrabTrafficLightTemplate(RoadLightType type) const;
    void TrimLane(Points& lane, const ZeltNode& end) const;
    void UpdateSpawner(ZeltSpawner& spawner) const;

    RoadGraph& _graph;
    std::array<End, 2> _ends;
    Ref<SceneObject> _object;
    /// Holds all that a build makes.
    Ref<SceneObject> _roadSurface;
    std::vector<Ref<ZeltSpawner>> _spawnerSplines;

    Points _cpPoints;
    Points _origPoints;
    Points _snipPoints;
    Points _leftEdge;
    Points _rightEdge;
    Points _blendMeshOrigPoints;
    EndDirections _cutDirections;
};
}

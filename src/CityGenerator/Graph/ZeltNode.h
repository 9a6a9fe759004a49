#pragma once

#include "CityGenerator/Graph/IntersectionGeometry.h"
#include "CityGenerator/Graph/Routes.h"

namespace Game::CityGenerator
{
class RoadGraph;
class ZeltRoad;

enum class Hierarchy
{
    Major,
    Minor,
};

enum class IntersectionType
{
    Blank,            ///< no road
    CulDeSac,         ///< a dead end
    ContinuedSection, ///< two roads of one width, joined by a connector
    TConnect,         ///< all others, joined by a flat polygon
};

/// Where roads end, bend and meet. The graph makes and owns it.
class ZeltNode final : public Object
{
public:
    ZeltNode(RoadGraph& graph, int number, Vector3 position, Hierarchy hierarchy, SceneObject& holder);
    ~ZeltNode() override;

    /// "V" and its number, unless it was given another. Names are for messages only.
    const std::string& Name() const { return _object->Name(); }
    void SetName(const std::string& name);
    int Number() const { return _number; }
    Vector3 Position() const { return _position; }
    Hierarchy GetHierarchy() const { return _hierarchy; }

    /// Clockwise around the node; the two lists are in step.
    const std::vector<Ref<ZeltNode>>& AdjacentNodes() const { return _adjacentNodes; }
    const std::vector<Ref<ZeltRoad>>& ConnectedRoads() const { return _connectedRoads; }
    /// The place of a neighbour in `AdjacentNodes`.
    std::optional<size_t> IndexOf(const ZeltNode& neighbour) const;

    IntersectionType Type() const { return _type; }
    const IntersectionShape& Shape() const { return _shape; }
    /// The centre line of the connector; empty if there is none.
    const Points& SplinePoints() const { return _splinePoints; }
    const EndDirections& SplineEnds() const { return _splineEnds; }
    /// Holds the polygon, or the connector as its child "ConnectorRoad".
    SceneObject& Intersection() const { return *_intersection; }
    /// Whether it lies over a helper plane, and so keeps its height when the graph is fitted to the terrain.
    bool MatchWithAuxiliaryPlane() const;

    /// Builds what joins the roads, forgets the routes, and tells each road where to stop.
    void ProcessIntersection();
    void GenerateTrafficLanes();
    /// Reverses a connector's single lane, once until the lanes are made anew.
    void FlipRoutes();
    void ReplaceMaterials();

    /// Shows a ball where the node is: red if one of its roads could not be built.
    void EnableGraphic();
    void DisableGraphic();
    void UpdateGraphicScale(float scale);

    /// Used to thin the curves; see `GetOptimizedPoints`.
    float RoundingFactor = 1;
    /// The roads that have lights end at stop signs here.
    bool HasStopSigns = false;
    /// The routes of a connector, from the first road to the second.
    ZeltRouteData Routes;
    std::vector<ZeltIntersectionRoute> IntersectionRoutes;

private:
    friend class RoadGraph;

    void AddRoad(ZeltRoad& road);
    void RemoveRoad(const ZeltRoad& road);
    void SortConnectedRoads();
    void CreateConnector(std::span<const ZeltRdLine> lines);
    /// The material of its roads, if they all have the same and it is not the usual one.
    Ref<Material> Paving() const;
    /// Made when it is first asked for, so that a finished city has none.
    SceneObject& Graphic();

    RoadGraph& _graph;
    int _number;
    Vector3 _position;
    Hierarchy _hierarchy;
    Ref<SceneObject> _object;
    Ref<SceneObject> _intersection;
    std::vector<Ref<ZeltNode>> _adjacentNodes;
    std::vector<Ref<ZeltRoad>> _connectedRoads;

    IntersectionType _type = IntersectionType::Blank;
    IntersectionShape _shape;
    Points _splinePoints;
    EndDirections _splineEnds;
    bool _flippedRoutes = false;
};
}

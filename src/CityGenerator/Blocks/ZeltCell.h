#pragma once

#include "CityGenerator/Blocks/CellOutline.h"
#include "CityGenerator/Blocks/LotSearch.h"
#include "CityGenerator/Blocks/NeighborBuildings.h"
#include "Engine/Geometry/Mesh.h"
#include "Engine/Scene/Component.h"

namespace Engine
{
class Material;
class Random;
}

namespace Game::CityGenerator
{
/// What all blocks of a city share.
struct CellGraph
{
    /// The names of the themes, and which of them a new block gets.
    std::vector<std::string> DistrictTheme;
    int Index = 0;
    float LotDeviance = 0.5f;
    Ref<Material> SideWalkMaterial;
    Objects CombinedRoads;
    /// Lets a block draw the waypoints around it.
    bool ShowWaypoints = false;
};

/// What a block has put into the scene.
struct CellObjects
{
    Ref<SceneObject> SideWalk;
    Ref<SceneObject> Border;
    Ref<SceneObject> CurbRamp;
    Ref<SceneObject> Footing;
    /// Street lights and clutter.
    Objects PlacedObjects;
    Objects Buildings;
    Objects YardObjects;
    Objects CreatedObstacles;
    Objects ImpassableWalls;
    Objects Fences;
};

/// A city block: all that lies inside one cycle of roads. Every build replaces what the one before made, and draws its
/// random choices from the block's seed alone. A shape that cannot be built is logged with the block's name.
class ZeltCell final : public Component
{
public:
    /// An empty block with the graph's present theme.
    static ZeltCell& Create(SceneObject& parent, std::shared_ptr<CellGraph> graph = std::make_shared<CellGraph>());

    /// Takes a cycle and builds with the stored seed. A block that is no district is only cleared, also later.
    void UpdateCellCycle(int cellCycle, CellCycle cycle, bool isCreateDistrict);
    /// Builds again; without `updateBuilding`, lots and houses stay as they are.
    void UpdateCell(bool updateBuilding);
    /// Takes the cycle again after its roads have changed, and builds; without `updateBuilding`, lots and houses stay
    /// as they are.
    void UpdateCell(CellCycle cycle, bool updateBuilding);
    void RandomizeSeed();
    /// Takes effect at the next build. A theme that the graph does not know yet joins its list.
    void SetTheme(const std::string& name);

    /// Closes the gaps between the houses. A build takes fences away and makes none.
    void RegenerateFences();
    /// A new fence that takes the place of `target` in the block's list; none, and no change, if it cannot be made.
    Ref<SceneObject> RegenerateFence(SceneObject& target, const Gap& ends, int fenceBlockTemplateIndex);
    void ReplaceMaterials();
    void ClearObjectsInCell();
    void ClearCombinedMeshes();
    void SetUndoGroupIndexForCombineMeshesDefault() { UndoGroupIndexForCombineMeshes.reset(); }

    /// Its place in the graph's list of cycles; -1 before it has one.
    int CellInt() const { return _cellInt; }
    const CellGraph& Graph() const { return *_graph; }
    const CellCycle& Cycle() const { return _cycle; }
    const CellOutline& Outline() const { return _outline; }
    const CellLots& Lots() const { return _lots; }
    const CellObjects& Made() const { return _made; }
    /// The back of the sidewalk, or the roads' edge where there is none.
    const Points& HoleSideWalks() const { return _holeSideWalks; }
    /// What its footing is laid with in place of the usual lawn or paving; none if nothing.
    Ref<Material> OwnGround() const;
    /// The height of the ground on the sidewalk's level, whether there is a footing or not.
    float GroundHeightAt(Vector3 place) const;
    /// The box around the outline, twice as large along each axis: a terrain that reaches into it is fitted to the
    /// block.
    Bounds BlendBounds() const;

    bool IsBoundsIntersectSaveBuilding(const Footprint& boundFootPrint) const;
    bool IsColliderBoundsIntersectHoleSideWalks(const Footprint& boundFootPrint) const;
    static Points LineBuildingCenters(const Objects& sortedBuildings);

    CellSettings Settings;
    /// Holds the block's meshes once they are joined, and its share of the graph's joined roads.
    Ref<SceneObject> CombinedMeshesContainer;
    Objects CombinedRoads;
    /// The step of the tool's history that joined them.
    std::optional<int> UndoGroupIndexForCombineMeshes;

private:
    friend class SecondaryRoads;

    void Update(bool updateBuilding);
    void UpdateName();
    void CenterHolder();
    void GrabThemeObjects();
    void UpdateMesh(bool isUpdateBuildings);
    void CreateSideWalks();
    void PlaceSideWalkObjects();
    void FurnishYard(Random& random);
    std::vector<MarkedRing> FindLotAreas() const;
    Points PointsKeptClear() const;
    void ClearSideWalks();
    void ClearObstacles();
    void RemovePropsInHouses();
    void GenerateObstaclesInCell();
    std::vector<std::vector<NeighborBuildings>> NeighborsByContour() const;
    std::vector<Gap> GapBetween(const NeighborBuildings& neighbors) const;
    GroundHeight Ground() const;

    std::shared_ptr<CellGraph> _graph;
    int _cellInt = -1;
    CellCycle _cycle;
    bool _isCreateDistrict = false;
    /// True while secondary roads grow.
    bool _isProcessing = false;

    CellOutline _outline;
    Points _holeSideWalks;
    MeshData _floor;
    CellLots _lots;
    CellObjects _made;
    Ref<SceneObject> _subRoadHolder, _nodeHolder, _buildingHolder, _clutterHolder, _pathLightHolder, _fencesAnchor;
};
}

/*
 * Rebuilds one block of the city from its ring of nodes: sidewalk, floor, houses, obstacles and
 * clutter. The public updates store the cycle and go through `Update`, which names and centres the
 * block and then lets `UpdateMesh` replace what was built. `UpdateMesh` first sets the outline,
 * `_holeSideWalks` and `_floor`, on which lots, gaps and ground heights rest, so nothing that asks
 * for these may run earlier. What is built is recorded in `_made`, and the clearing methods
 * destroy it from there. While `_isProcessing` is set, updates are refused.
 */
#include "CityGenerator/Blocks/ZeltCell.h"

#include "CityGenerator/Blocks/BlockTheme.h"
#include "CityGenerator/Blocks/CellGizmos.h"
#include "CityGenerator/Blocks/FencesGenerator.h"
#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Blocks/ObstacleLines.h"
#include "CityGenerator/Blocks/ObstaclesGenerator.h"
#include "CityGenerator/Blocks/OutlineMeshes.h"
#include "CityGenerator/Blocks/Props.h"
#include "CityGenerator/Blocks/SideWalkObjects.h"
#include "CityGenerator/Blocks/Solid.h"
#include "CityGenerator/Geometry/Extrusions.h"
#include "CityGenerator/Geometry/Footprints.h"
#include "CityGenerator/Geometry/GeometryError.h"
#include "CityGenerator/Geometry/Surfaces.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Random.h"
#include "Engine/Rendering/Visuals/DetailLevels.h"
#include "Engine/Scene/Instantiate.h"
#include "Runtime/Log.h"

namespace Game::CityGenerator
{
namespace
{
constexpr int SeedLimit = 999999;
/// A block is named after its nodes until the name is longer than this.
constexpr size_t NameLength = 10;
/// Metres between the points of a contour, so that no hand-placed building's lot slips between two of them.
constexpr float ContourStep = 2;
/// Metres around the foot of a sign in which no house stands.
constexpr float SignRadius = 0.5f;

// The list is emptied before the first object is destroyed, so it holds no references to destroyed
// ones.
void DestroyAll(Objects& objects)
{
    std::ranges::for_each(std::exchange(objects, {}), DestroyObject);
}
}

ZeltCell& ZeltCell::Create(SceneObject& parent, std::shared_ptr<CellGraph> graph)
{
    SceneObject& holder = CreateObject("Tmp", &parent);
    ZeltCell& cell = holder.AddComponent<ZeltCell>();
    // The graph is shared: its themes and its list of combined roads are changed from here too.
    cell._graph = std::move(graph);
    cell.Settings.DistrictType = cell._graph->Index;
    cell._subRoadHolder = &CreateObject("SubRoads", &holder);
    cell._nodeHolder = &CreateObject("Nodes", &holder);
    cell._buildingHolder = &CreateObject("Buildings", &holder);
    cell._clutterHolder = &CreateObject("StreetClutter", &holder);
    cell._pathLightHolder = &CreateObject("LightHolder", &holder);
    cell._fencesAnchor = &CreateObject("Fences", &holder);
    for (const Ref<SceneObject>& small : {cell._clutterHolder, cell._pathLightHolder})
        small->SetTag("IgnoreDuringMapCreation");
    return cell;
}

// Unlike `UpdateCell`, this always rebuilds the houses, keeps the seed and leaves the combined
// meshes alone.
void ZeltCell::UpdateCellCycle(int cellCycle, CellCycle cycle, bool isCreateDistrict)
{
    if (_isProcessing)
        return Log::Error("Error! Cell Is Processing and Cannot Update.", this);
    _cellInt = cellCycle;
    _cycle = std::move(cycle);
    _isCreateDistrict = isCreateDistrict;
    Update(true);
}

void ZeltCell::UpdateCell(bool updateBuilding)
{
    // The cycle is copied into the parameter, so moving it back into `_cycle` does no harm.
    UpdateCell(_cycle, updateBuilding);
}

void ZeltCell::UpdateCell(CellCycle cycle, bool updateBuilding)
{
    if (_isProcessing)
        return Log::Error("This block is still processing its last update.", this);
    _cycle = std::move(cycle);
    if (updateBuilding)
        ClearCombinedMeshes();
    // Drawn before `Update`, whose houses and clutter both depend on the seed.
    if (Settings.RandomSeedOnRegenerate)
        RandomizeSeed();
    Update(updateBuilding);
}

void ZeltCell::RandomizeSeed()
{
    Settings.SeedValue = Random::Shared().Range(-SeedLimit, SeedLimit);
}

void ZeltCell::SetTheme(const std::string& name)
{
    std::vector<std::string>& themes = _graph->DistrictTheme;
    // An unknown name gives the place just past the end, which the appended name then fills: with
    // three themes it becomes number 3. The block itself changes only at its next update.
    Settings.DistrictType = static_cast<int>(std::ranges::find(themes, name) - themes.begin());
    if (Settings.DistrictType == std::ssize(themes))
        themes.push_back(name);
}

void ZeltCell::Update(bool updateBuilding)
{
    UpdateName();
    CenterHolder();
    // A block that is no district still gets its name and place, but stays empty.
    if (!_isCreateDistrict)
        return ClearObjectsInCell();
    try
    {
        UpdateMesh(updateBuilding);
    }
    catch (const GeometryError& error)
    {
        // An error may come halfway through a rebuild, so everything is cleared rather than left
        // partly built.
        Log::Error(Format("Block {0}: {1}", GetSceneObject().Name(), error.what()), this);
        ClearObjectsInCell();
    }
}

void ZeltCell::UpdateName()
{
    std::string name;
    // The length is tested before each name is added, so the result can be longer than the limit.
    // Names of five letters give 5, then 10, which is not yet over it, and end at 15.
    for (const CycleNode& node : _cycle.Nodes)
        if (name.size() <= NameLength)
            name += node.Name;
    if (!_cycle.Nodes.empty())
        GetSceneObject().SetName(name);
}

void ZeltCell::CenterHolder()
{
    if (_cycle.Nodes.empty())
        return;
    Vector3 sum;
    for (const CycleNode& node : _cycle.Nodes)
        sum += node.Position;
    // The centre is the mean of the nodes, so closely set nodes pull it towards them. If it moves
    // by 2 along X, a child at a local X of 5 goes to 3 and stays where it was in the world; this
    // holds as long as the holder is neither turned nor scaled.
    const Vector3 center = sum / static_cast<float>(_cycle.Nodes.size()), move = center - GetTransform().Position();
    GetTransform().SetPosition(center);
    // What was built belongs to its place in the world.
    for (SceneObject* child : GetSceneObject().Children())
        child->GetTransform().SetLocalPosition(child->GetTransform().LocalPosition() - move);
}

void ZeltCell::GrabThemeObjects()
{
    const std::vector<std::string>& themes = _graph->DistrictTheme;
    // A number that fits no theme falls back to the first. Without any themes the settings keep
    // the objects they have.
    if (Settings.DistrictType < 0 || Settings.DistrictType >= std::ssize(themes))
        Settings.DistrictType = 0;
    if (!themes.empty())
        BlockTheme(themes[Settings.DistrictType]).GrabThemeObjects(Settings);
}

void ZeltCell::UpdateMesh(bool isUpdateBuildings)
{
    GrabThemeObjects();
    std::optional<CellOutline> outline = CellOutline::Of(_cycle, Settings.SideWalkWidth);
    // Replaced even when no outline can be made, so that the old shape does not live on in later
    // queries.
    _outline = outline.value_or(CellOutline());
    if (!outline)
        return ClearObjectsInCell();
    _lots.CrossLines.clear();
    // A frozen block has its new outline by now, but keeps its old floor, yard ring and objects.
    if (Settings.FreezeRegenerationObjects)
        return;

    ClearSideWalks();
    // The ring around the yard: the sidewalk's inner edge, or the block's own edge if there is no
    // sidewalk. The floor made from it is raised to the top of the sidewalk. Both must be set
    // before `GroundHeightAt` is used.
    _holeSideWalks = Settings.CreateSideWalks ? _outline.InnerRing() : _outline.OuterRing();
    const float height = Settings.CreateSideWalks ? Settings.SideWalkHeight : 0;
    _floor = MeshGenerator::CreateLid(ZeltUtils::Moved(_holeSideWalks, Vector3::Up * height));
    if (Settings.CreateSideWalks)
    {
        CreateSideWalks();
        PlaceSideWalkObjects();
    }
    if (Settings.CreateFootingCell)
        _made.Footing = &FootingCellGenerator::CreateFootingCell(GetSceneObject(), _floor, Settings.IsPaved);
    // Without a ground of its own the footing keeps the material it was created with.
    if (_made.Footing && OwnGround())
        _made.Footing->Find<Visual>()->SetMaterial(OwnGround());

    if (isUpdateBuildings)
    {
        _lots = FindLots(FindLotAreas(), _outline.OuterRing(), Settings, _graph->LotDeviance);
        DestroyAll(_made.Buildings);
        // One generator serves houses, yard and paint in turn. The same seed and settings repeat
        // the block, but one more draw in an early step changes all that come after it.
        Random random(Settings.SeedValue);
        _made.Buildings = ExtrudeLots(_lots.Lots, Settings, Ground(), PointsKeptClear(), *_buildingHolder, random);
        GenerateObstaclesInCell();
        FurnishYard(random);
        for (const Objects* props : {&_made.PlacedObjects, &_made.CreatedObstacles, &_made.YardObjects})
            PaintProps(*props, Settings.PropColors, random);
    }
    // Needed even if the houses stay, because the clutter on the sidewalk has just been placed
    // anew.
    RemovePropsInHouses();
    if (Settings.IsDrawLots)
        LotsDrawGizmo(_lots);
}

Ref<Material> ZeltCell::OwnGround() const
{
    // Paving wins over the yard's ground, even when no paving material is set.
    if (Settings.IsPaved)
        return Settings.Paving;
    return Settings.UseTemplateBuildings ? Settings.YardGround : nullptr;
}

void ZeltCell::CreateSideWalks()
{
    SceneObject& holder = GetSceneObject();
    const Points outer = _outline.OuterRing();
    _made.SideWalk =
        &AddSurface(&holder, "SideWalk", ZeltUtils::ExtrudeSideWalk(outer, _holeSideWalks, Settings.SideWalkHeight),
                    {.Material = LoadMaterial("SideWalk"), .Layer = "Road", .IsSolid = true, .CastsShadows = false});

    // Border and ramp follow the outer ring at the height of the sidewalk's top.
    const Points top = ZeltUtils::Moved(outer, Vector3::Up * Settings.SideWalkHeight);
    if (Settings.IsCreateBorder)
        _made.Border = BorderGenerator::CreateBorder(top, Settings.Border, holder);
    if (Settings.CurbRampWidth > 0 && !top.empty())
        _made.CurbRamp = &BorderGenerator::CreateCurbRamp(top, Settings.CurbRampWidth, Settings.SideWalkHeight, holder);
}

void ZeltCell::PlaceSideWalkObjects()
{
    // A generator of its own, so that other clutter does not mean other houses.
    Random random(~Settings.SeedValue);
    // Counts on over all sides, so three objects follow each other as 0, 1, 2, 0 round the corners
    // too. The division is sound because clutter places are found only if there are clutter
    // objects.
    size_t turn = 0;
    const auto nextClutter = [&] {
        const Objects& clutter = Settings.ClutterObjects;
        return Settings.RandomizeClutterPlacement ? random.Pick(clutter) : clutter[turn++ % clutter.size()];
    };
    for (const OutlineSide& side : _outline.Sides)
        for (const auto& [isLight, position, inwards] : FindSideWalkPlaces(side.Edge, Settings, _cycle.Signs))
            _made.PlacedObjects.emplace_back(&Instantiate(
                isLight ? *Settings.PathLight : *nextClutter(),
                {(isLight ? _pathLightHolder : _clutterHolder).Get(), position, Quaternion::LookRotation(inwards)}));
}

void ZeltCell::FurnishYard(Random& random)
{
    DestroyAll(_made.YardObjects);
    // Without generated houses the yard stays bare, even if there are hand-placed ones.
    if (_made.Buildings.empty())
        return;
    // Hand-placed buildings join the generated ones in a copy, since `_made.Buildings` may hold
    // only what this block may destroy.
    Objects buildings = _made.Buildings;
    std::ranges::copy(Settings.PredefinedBuildings, std::back_inserter(buildings));
    _made.YardObjects =
        ScatterInYard(_holeSideWalks, buildings, _lots.PredefinedLots, Settings, Ground(), *_clutterHolder, random);
}

std::vector<MarkedRing> ZeltCell::FindLotAreas() const
{
    if (!Settings.CreateSideWalks)
        return _outline.LotAreasToTheEdge();
    // Caught here and not in `Update`, so a failed inset costs the block its lots but not its
    // sidewalk.
    try
    {
        return _outline.LotAreasInsideSideWalk(Settings.SideWalkWidth);
    }
    catch (const GeometryError& error)
    {
        Log::Error(
            Format("Sidewalk inset failed; change the block's shape ({0}: {1})", GetSceneObject().Name(), error.what()),
            this);
        return {};
    }
}

Points ZeltCell::PointsKeptClear() const
{
    constexpr int PointsAround = 6;
    Points points;
    // Each sign becomes six points on a circle of half a metre, which keeps the houses off its
    // foot as well as its centre.
    for (const Vector3 sign : _cycle.Signs)
        std::ranges::copy(ZeltUtils::PlotCircle(sign, SignRadius, PointsAround), std::back_inserter(points));
    // Without a sidewalk the lots have sharp corners, which reach into the rounded intersections.
    for (const OutlineSide& side : _outline.Sides)
        if (!Settings.CreateSideWalks)
            std::ranges::copy(side.Curve, std::back_inserter(points));
    return points;
}

void ZeltCell::GenerateObstaclesInCell()
{
    // This also destroys the fences, which `UpdateMesh` does not make again; `RegenerateFences`
    // does.
    ClearObstacles();
    if (!Settings.IsCreateObstacles)
        return;
    if (Settings.Obstacles.empty())
        return LogSink::Warning("Add elements to the obstacles in cell " + GetSceneObject().Name());

    const std::vector<ObstaclesGenerator::Obstacle> obstacles = ObstaclesGenerator::SortObstacles(Settings.Obstacles);
    for (const std::vector<NeighborBuildings>& row : NeighborsByContour())
    {
        // One wall runs through all gaps of a contour. Gaps from A to B and from C to D give the
        // points A, B, C, D, so the stretch from B to C closes the side of the house between them.
        Points wall;
        for (const NeighborBuildings& neighbors : row)
        {
            const std::vector<Gap> pieces = GapBetween(neighbors);
            // Relies on each gap having at least one piece.
            wall.push_back(pieces[0].Start);
            for (const Gap& piece : pieces)
                wall.push_back(piece.End);
            // Before a gap that bends, an obstacle would stand on the sidewalk.
            if (pieces.size() > 1)
                continue;
            if (const Ref<SceneObject> obstacle = ObstaclesGenerator::SpawnObstacleInCenterPoint(
                    neighbors, pieces[0], _lots.PredefinedLots, obstacles, GetSceneObject()))
            {
                const Vector3 place = obstacle->GetTransform().Position();
                // Spawning chooses the place; the height is then taken from the block's floor.
                obstacle->GetTransform().SetPosition(place.WithY(GroundHeightAt(place)));
                _made.CreatedObstacles.push_back(obstacle);
            }
        }
        _made.ImpassableWalls.emplace_back(&WallsGenerator::CreateImpassableWallByPoints(wall, GetSceneObject()));
    }
}

std::vector<std::vector<NeighborBuildings>> ZeltCell::NeighborsByContour() const
{
    // The finer ring is needed only where hand-placed lots have to be found. The rows rest on
    // `_lots` and `_holeSideWalks` as the latest rebuild left them.
    const Points ring = _lots.PredefinedLots.empty() ? _holeSideWalks : InSteps(_holeSideWalks, ContourStep, true);
    std::vector<std::vector<NeighborBuildings>> rows;
    for (const Points& contour : FindObstacleLines(ring, _lots.PredefinedLots))
        rows.push_back(GetSortedNeighborBuildings(contour, _lots.Lots));
    return rows;
}

std::vector<Gap> ZeltCell::GapBetween(const NeighborBuildings& neighbors) const
{
    // A gap whose straight line would leave the yard ring comes back as several pieces, which
    // callers take as a bend.
    return KeptInside(neighbors.FindPointsBetweenHouses(Ground()), _holeSideWalks, Ground());
}

void ZeltCell::RegenerateFences()
{
    DestroyAll(_made.Fences);
    std::vector<Gap> gaps;
    for (const std::vector<NeighborBuildings>& row : NeighborsByContour())
        for (const NeighborBuildings& neighbors : row)
            std::ranges::copy(GapBetween(neighbors), std::back_inserter(gaps));
    // Takes every piece of a gap, also of those that bend, where no obstacle is placed.
    _made.Fences = FencesGenerator::CreateFences(gaps, Settings.FenceBlockTemplateIndex, *_fencesAnchor);
}

Ref<SceneObject> ZeltCell::RegenerateFence(SceneObject& target, const Gap& ends, int fenceBlockTemplateIndex)
{
    const Objects made = FencesGenerator::CreateFences({&ends, 1}, fenceBlockTemplateIndex, *_fencesAnchor);
    // If nothing was made, the old fence stays in the list.
    if (made.empty())
        return nullptr;
    // The old fence is only taken off the list here, not destroyed; that is left to the caller.
    std::erase(_made.Fences, Ref(&target));
    return _made.Fences.emplace_back(made[0]);
}

void ZeltCell::ReplaceMaterials()
{
    // Lasts until the next rebuild, which creates the sidewalk with its standard material.
    if (_made.SideWalk)
        _made.SideWalk->Find<Visual>()->SetMaterial(_graph->SideWalkMaterial);
}

void ZeltCell::ClearSideWalks()
{
    for (Ref<SceneObject>* surface : {&_made.SideWalk, &_made.Border, &_made.CurbRamp, &_made.Footing})
        DestroyObject(std::exchange(*surface, nullptr));
    // Lights and clutter stand on the sidewalk, so they go with it.
    DestroyAll(_made.PlacedObjects);
}

void ZeltCell::ClearObstacles()
{
    for (Objects* objects : {&_made.Fences, &_made.CreatedObstacles, &_made.ImpassableWalls})
        DestroyAll(*objects);
}

/// Clutter is set before there are houses, and an obstacle with a look at only two of them.
void ZeltCell::RemovePropsInHouses()
{
    // Collected once for all props, from generated and hand-placed houses alike. Yard objects are
    // not tested, because they were scattered clear of the buildings already.
    std::vector<Solid> houses;
    for (const Objects* buildings : {&_made.Buildings, &Settings.PredefinedBuildings})
        for (const Ref<SceneObject>& building : *buildings)
            std::ranges::move(Solid::AllOf(*building), std::back_inserter(houses));
    for (Objects* props : {&_made.PlacedObjects, &_made.CreatedObstacles})
        std::erase_if(*props, [&](const Ref<SceneObject>& prop) {
            // One part of a prop that stands well inside a house is enough to remove the whole
            // prop; touching is not.
            if (!DoMeet(Solid::AllOf(*prop), houses))
                return false;
            DestroyObject(prop);
            return true;
        });
}

void ZeltCell::ClearObjectsInCell()
{
    // Hand-placed buildings belong to the settings and are left standing.
    DestroyAll(_made.Buildings);
    DestroyAll(_made.YardObjects);
    ClearSideWalks();
    ClearObstacles();
    _lots = {};
}

void ZeltCell::ClearCombinedMeshes()
{
    if (!CombinedMeshesContainer)
        return;
    if (DetailLevels* levels = CombinedMeshesContainer->Find<DetailLevels>())
        levels->DestroyImmediate();
    // The graph lists the same roads, so they must be struck off there as well.
    for (const Ref<SceneObject>& road : std::exchange(CombinedRoads, {}))
        std::erase(_graph->CombinedRoads, road);
    // Ends only because each child leaves the list at once. With a removal that waits for the end
    // of the frame, this would loop forever.
    while (!CombinedMeshesContainer->Children().empty())
        CombinedMeshesContainer->Children().back()->DestroyImmediate();
}

float ZeltCell::GroundHeightAt(Vector3 place) const
{
    if (const std::optional<float> height = HeightOnMesh(_floor, place))
        return *height;
    // Beside the floor, the nearest point of the ring counts, raised just as the floor is. With
    // the ring at 12 and a sidewalk of 0.2, both ways give 12.2, so there is no step at the edge.
    return NearestOnRing(_holeSideWalks, place).Y + (Settings.CreateSideWalks ? Settings.SideWalkHeight : 0);
}

GroundHeight ZeltCell::Ground() const
{
    // Holds a bare pointer to the block, so it must not outlive it. It reads the floor at the time
    // of the call.
    return [this](Vector3 place) { return GroundHeightAt(place); };
}

Bounds ZeltCell::BlendBounds() const
{
    // Starts as a point at the block's centre, so an empty outline gives a box without size. The
    // doubling keeps the middle: 40 by 60 becomes 80 by 120.
    Bounds bounds{GetTransform().Position(), {}};
    for (const Vector3 point : _outline.OuterRing())
        bounds.Encapsulate(point);
    return {bounds.Center, bounds.Size * 2};
}

bool ZeltCell::IsBoundsIntersectSaveBuilding(const Footprint& boundFootPrint) const
{
    return ZeltUtils::BoundsIntersect(boundFootPrint, Settings.PredefinedBuildings) ||
           ZeltUtils::ColliderBoundsIntersect(boundFootPrint, Settings.PredefinedBuildings);
}

bool ZeltCell::IsColliderBoundsIntersectHoleSideWalks(const Footprint& boundFootPrint) const
{
    for (size_t i = 0; i < _holeSideWalks.size(); ++i)
        if (ZeltUtils::IntersectsList(_holeSideWalks[i], _holeSideWalks[(i + 1) % _holeSideWalks.size()],
                                      boundFootPrint, false))
            return true;
    return false;
}

Points ZeltCell::LineBuildingCenters(const Objects& sortedBuildings)
{
    Points centers;
    for (const Ref<SceneObject>& building : sortedBuildings)
        centers.push_back(building->GetTransform().Position());
    return centers;
}
}

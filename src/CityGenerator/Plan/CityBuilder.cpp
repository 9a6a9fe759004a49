/*
 * Builds a whole city from its plan and returns the files to be written. Run goes through a fixed
 * list of stages that work on one scene under _root, one road graph and _paved, the record of
 * surfaces that the ground fitting and the map read. Later stages depend on what earlier ones left
 * there, so their order matters. A stage that logs an error ends the build, as does a plan with
 * faults, and the scene is removed along with the builder.
 */
#include "CityGenerator/Plan/CityBuilder.h"

#include "CityGenerator/Baking/LaneLinks.h"
#include "CityGenerator/Baking/Ways.h"
#include "CityGenerator/Blocks/BlockTheme.h"
#include "CityGenerator/Blocks/Solid.h"
#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Graph/RoadGraph.h"
#include "CityGenerator/Pictures/MapPicture.h"
#include "CityGenerator/Plan/ParkedCars.h"
#include "CityGenerator/Plan/RoadLaying.h"
#include "CityGenerator/Plan/RoundLaying.h"
#include "CityGenerator/Plan/SpotLaying.h"
#include "CityGenerator/Roads/GroundSampling.h"
#include "CityGenerator/Sectors/SectorCutting.h"
#include "CityGenerator/Terrain/TerrainBlending.h"
#include "CityGenerator/Terrain/Trunks.h"
#include "CityGenerator/Terrain/VegetationClearing.h"
#include "Client/City/ZeltGraph.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Records.h"
#include "Engine/Navigation/NavigationArea.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Terrain/Terrain.h"

namespace Game::CityGenerator
{
namespace
{
// Gathers the collision triangles of the road surfaces alone; colliders below the root that are on
// other layers, such as those of things beside the road, are left out.
Points TrianglesOnRoadLayer(const SceneObject& root)
{
    const LayerMask roads = RoadLayers();
    Points corners;
    for (const Ref<Collider>& collider : root.FindAllBelow<Collider>())
        if (roads.Contains(collider->GetSceneObject().Layer()))
            collider->AppendTriangles(corners);
    return corners;
}

class CityBuilder
{
public:
    // The plan, the world's name and the report are kept by reference and must outlive the
    // builder. The faults are copied, so that those already in the plan and those found while
    // building are reported together.
    CityBuilder(const CityPlan& plan, const std::string& world, const StageReport& report)
        : _plan(plan), _world(world), _report(report), _faults(plan.Faults), _root(CreateObject("City", nullptr)),
          _graph(_root), _spots(_root.AddComponent<CitySpots>())
    {
        _removal = Disposable::FromAction([root = Ref(&_root)] { DestroyObject(root); });
    }

    AssetWriter Run()
    {
        // Blocks come before the fitting, which needs their cells in _paved, and the dressing
        // comes after it to stand on the final ground. Trees wait for everything they must not
        // grow through. Traffic sets the heights of the spots that Navigation and Files use, and
        // Files comes last to write the finished scene.
        constexpr std::array<std::pair<std::string_view, void (CityBuilder::*)()>, 11> Stages{{
            {"Ground", &CityBuilder::MakeLand},
            {"Roads", &CityBuilder::MakeRoads},
            {"Blocks", &CityBuilder::DressBlocks},
            {"Fitting the ground", &CityBuilder::FitGround},
            {"Dressing", &CityBuilder::DressRoads},
            {"Trees", &CityBuilder::ThinTrees},
            {"Traffic", &CityBuilder::Bake},
            {"Navigation", &CityBuilder::FindWays},
            {"Map", &CityBuilder::DrawMap},
            {"Sectors", &CityBuilder::CutSectors},
            {"Files", &CityBuilder::Write},
        }};
        for (size_t i = 0; i < Stages.size(); ++i)
        {
            const auto [name, work] = Stages[i];
            // An empty report is allowed and means that nobody is told of the progress.
            if (_report)
                _report(Format("{0,2} of {1}  {2}", i + 1, Stages.size(), name));
            RunStage(name, work);
        }
        // Moves the files out, so Run can be used only once for each builder.
        return std::move(_files);
    }

private:
    void RunStage(std::string_view name, void (CityBuilder::*work)())
    {
        // Code that logs an error may carry on as if nothing had happened, so the count is
        // compared before and after. Errors logged before the stage do not count against it.
        const int errorsBefore = LogSink::ErrorCount();
        (this->*work)();
        if (LogSink::ErrorCount() != errorsBefore)
            throw std::runtime_error(
                Format("{0} could not be built: the stage \"{1}\" logged errors", _plan.File, name));
    }

    std::string AddressOf(const std::string& part) const { return "worlds/" + _world + "/" + part; }

    void MakeLand()
    {
        if (_plan.Ground)
            MakeGround(*_plan.Ground, _root);
        // After the ground is made, so that the new terrain is among those the graph picks up.
        _graph.Terrains.GrabActiveTerrains();
    }

    /// Ends the build if the plan has a fault of any kind.
    void MakeRoads()
    {
        // Appends to the faults that came with the plan, so a fault found when the plan was read
        // also keeps the blocks below from being looked for.
        _laid = LayRoads(_plan, _graph, _faults);
        // Blocks are found only among roads that are all there and all built.
        if (_faults.empty())
        {
            _graph.UpdateCells(_graph.FindCycles().Cycles, false);
            for (const auto& block : _plan.Blocks)
                FindBlock(block);
            // After FindBlock has filled _blockPlans, since PlanOf would otherwise give each block
            // the default plan.
            CheckParking();
            _rounds = LayRounds(_plan, _laid, _faults);
            _races = LayRaces(_plan, _laid, _faults);
        }
        // Runs even when the roads have faults, so that one failed build lists the faults of the
        // spots too.
        LaySpots(_plan, _laid, _spots, _faults);
        if (!_faults.empty())
            throw PlanError(_plan.File, _faults);
    }

    void FindBlock(const CityPlan::Entry<BlockPlan>& block)
    {
        // A plan names its block by any place inside it, as the blocks themselves exist only once
        // the roads have been laid.
        const auto isAround = [&](const RoadGraph::Block& made) { return Encloses(made.Cell->Cycle(), block.At); };
        const auto found = std::ranges::find_if(_graph.Blocks(), isAround);
        if (found == _graph.Blocks().end())
            return _faults.push_back({block.Line, "no roads enclose this place"});
        // The first plan for a block stays in force; a second one only becomes a fault that points
        // to the line of the first.
        if (const auto [first, isNew] = _blockPlans.emplace(found->Cell, &block); !isNew)
            return _faults.push_back({block.Line, Format("line {0} is for the same block", first->second->Line)});
        for (std::string& fault : FaultsOf(block, found->Cell->Cycle()))
            _faults.push_back({block.Line, std::move(fault)});
    }

    BlockPlan PlanOf(const Ref<ZeltCell>& cell) const
    {
        // A block that the plan does not mention gets the default BlockPlan.
        const auto planned = _blockPlans.find(cell);
        return planned != _blockPlans.end() ? BlockPlan(*planned->second) : BlockPlan();
    }

    /// A bay is taken out of the sidewalk of the block beside it.
    void CheckParking()
    {
        for (const auto& [cycle, cell] : _graph.Blocks())
        {
            const BlockPlan block = PlanOf(cell);
            const Ref<ThemeSettings> theme = BlockTheme(block.Theme).GetThemeSettings();
            // Blocks that get no sidewalk have nothing for a bay to be cut from.
            if (block.Kind == BlockKind::Country || !block.HasSideWalk || !theme || !theme->CreateSideWalks)
                continue;
            for (const auto& [plan, road] : _laid)
                for (size_t k = 0; k < cycle.size(); ++k)
                {
                    // Going round the cycle, the block lies on the left. So a road that runs the
                    // same way has its left side towards the block, and one that runs against the
                    // cycle its right side.
                    const bool isForward = &road->NodeA() == cycle[k];
                    const bool isBeside = RoadGraph::RoadBetween(*cycle[k], *cycle[(k + 1) % cycle.size()]) == road;
                    const ParkingType inwards = isForward ? ParkingType::LeftSided : ParkingType::RightSided;
                    // A bay as wide as the sidewalk is already a fault: beside a sidewalk of 3 m,
                    // 2.5 m passes and 3 m does not.
                    if (isBeside && plan->Parking.Type == inwards && plan->Parking.Width >= theme->SidewalkWidth)
                        _faults.push_back(
                            {plan->Line, Format("expected a parking bay narrower than the sidewalk of {0} m",
                                                theme->SidewalkWidth)});
                }
        }
    }

    /// On the ground as it will be.
    void DressRoads()
    {
        for (const auto& [plan, road] : _laid)
        {
            for (const std::string& dressing : plan->Dressing)
                for (const SpawnerSettings& spawner : _plan.Dressings.At(dressing))
                    road->AddSpawnSpline(spawner);
            ParkCars(*road);
        }
    }

    /// Beside a bridge lies open country, unless the plan says what else.
    void DressBlocks()
    {
        for (const auto& [cycle, cell] : _graph.Blocks())
        {
            bool hasBridge = false;
            // The modulo joins the last node to the first, so the road that closes the cycle is
            // looked at too.
            for (size_t k = 0; k < cycle.size(); ++k)
                hasBridge |=
                    !RoadGraph::RoadBetween(*cycle[k], *cycle[(k + 1) % cycle.size()])->Settings.FollowsGround();
            const BlockPlan plan = PlanOf(cell);
            // For a block with a plan only its kind counts, bridge or not; the bridge decides just
            // for blocks without one. Those skipped here never enter _paved.Cells, so the map
            // shows plain land there.
            if (_blockPlans.contains(cell) ? plan.Kind == BlockKind::Country : hasBridge)
                continue;
            DressBlock(*cell, plan);
            _paved.Cells.push_back(cell);
        }
    }

    void FitGround()
    {
        // Needs built roads: SnipPoints is empty while a road is not built.
        for (const auto& road : _graph.Roads())
            _paved.Roads.push_back({.CentreLine = road->SnipPoints(),
                                    .Width = road->Width(),
                                    .Triangles = TrianglesOnRoadLayer(road->GetSceneObject()),
                                    .IsRaised = !road->Settings.FollowsGround(),
                                    .GroundLine = road->BlendMeshOrigPoints(),
                                    .Ends = road->CutDirections()});
        for (const auto& node : _graph.Nodes())
        {
            const auto isRaised = [](const Ref<ZeltRoad>& road) { return !road->Settings.FollowsGround(); };
            // One road on the ground is enough to make the whole junction count as lying on the
            // ground.
            const bool isInTheAir = std::ranges::all_of(node->ConnectedRoads(), isRaised);
            const Points triangles = TrianglesOnRoadLayer(node->Intersection());
            float widest = 0;
            for (const Ref<ZeltRoad>& road : node->ConnectedRoads())
                widest = std::max(widest, road->Width());

            // Logged as information and not as an error, so the stage does not fail; the node is
            // merely left out of _paved.
            if (node->Type() == IntersectionType::ContinuedSection && !node->Intersection().FindChild("ConnectorRoad"))
                LogSink::Info("Failed Connector Road Blending");
            else if (node->Type() == IntersectionType::ContinuedSection)
                _paved.Roads.push_back({.CentreLine = node->SplinePoints(),
                                        .Width = widest,
                                        .Triangles = triangles,
                                        .IsRaised = isInTheAir,
                                        .Ends = node->SplineEnds()});
            else if (node->Type() == IntersectionType::TConnect)
                _paved.Nodes.push_back(
                    {SurfaceOf(node->Intersection())->Positions, Math::TruncateToInt(widest), triangles, isInTheAir});
        }
        // Has to be set before the blending below, which takes the whole record.
        if (_plan.Ground)
            _paved.WaterLevel = _plan.Ground->WaterLevel;
        BlendTerrains(_graph.Terrains, _paved);
    }

    /// Once all that the trees may not grow through is there.
    void ThinTrees()
    {
        // Without planned ground there is no terrain of the city's own to look up, and the next
        // line dereferences the result.
        if (!_plan.Ground)
            return;
        Terrain& land = *_root.FindBelow<Terrain>();
        VegetationClearing clearing(land);
        clearing.RemoveTreesIn(Solid::AllOf(_root));
        clearing.Apply();
        // After Apply, so that the trunks are made from the terrain with the trees already
        // cleared.
        AddTrunks(land, _paved, _plan.Ground->SolidTreesWithin, _root);
    }

    void Bake()
    {
        RegenerateTrafficData(_graph); // now that every surface is there to set the waypoints on
        BuildTrafficData(_graph);
        BakedTraffic baked = BakeTraffic(_graph, _plan.Traffic);
        _root.AddComponent<ZeltGraph>().SetBaked(std::move(baked.City), std::move(baked.Map));

        _spots.RespawnPoints = std::move(baked.RespawnPoints);
        // The spots were laid before the ground was fitted, so their heights are measured again
        // from above. Road layers count as well, which puts a spot on a bridge on its deck. Where
        // nothing lies below, the height becomes 0.
        for (auto& [name, spot] : _spots.Spots)
            spot.Position.Y = HeightBelow(spot.Position.WithY(SkyHeight), GroundLayers() | RoadLayers()).value_or(0);
    }

    void FindWays()
    {
        // Relies on the heights that Bake gave the spots.
        _ways = BuildWays(_graph, ObstaclesOnSpots(_plan, _spots));
        _files.WriteAsset(AddressOf("Ways"), *_ways);
        // The component gets a bare pointer, and the mesh stays with the builder.
        _root.AddComponent<NavigationArea>(_ways.get());
    }

    void DrawMap()
    {
        if (!_plan.Ground)
            return;
        CityMapPicture& picture = _root.AddComponent<CityMapPicture>();
        const Vector2 size = Vector2::One * _plan.Ground->Size;
        picture.Area = Rect::FromMinSize(_plan.Ground->Center - size / 2, size);
        for (const std::unique_ptr<Texture>& chunk : DrawMapChunks(*_plan.Ground, _paved, picture.Area))
        {
            const int index = static_cast<int>(picture.Chunks.size());
            // Names a chunk by row and column: with four to a row, index 5 becomes "Map/1_1". The
            // address is stored in the component as well as used for the file, so the two must
            // stay the same.
            picture.Chunks.push_back(AddressOf(
                Format("Map/{0}_{1}", index / CityMapPicture::ChunksInRow, index % CityMapPicture::ChunksInRow)));
            _files.WriteAsset(picture.Chunks.back(), *chunk);
        }
    }

    // Comes before Write, so the city's template is taken from the scene as the cutting leaves it.
    void CutSectors() { CutIntoSectors(_root, _world, _files); }

    void Write()
    {
        _files.WriteTemplate(AddressOf("City"), _root);
        _files.WriteText(AddressOf("Rounds.jsonc"), Records::ToText(_rounds));
        // Changes the races in place, so it must come before they are turned into text. It waits
        // until now because the spots get their final heights only in Bake.
        for (LaidRace& race : _races)
            PlaceRace(_plan.Races.At(race.Zone), _spots, race);
        _files.WriteText(AddressOf("Races.jsonc"), Records::ToText(_races));
    }

    const CityPlan& _plan;
    const std::string& _world;
    const StageReport& _report;
    std::vector<PlanFault> _faults;
    // Declared before _removal and so destroyed after it, which keeps the mesh alive while the
    // scene's navigation area still points to it.
    std::unique_ptr<NavigationMesh> _ways;
    SceneObject& _root;
    // Declared before the graph, so the graph is gone before the scene it was built in is
    // destroyed.
    DisposableSlot _removal;
    RoadGraph _graph;
    CitySpots& _spots;

    std::vector<LaidRoad> _laid;
    std::vector<Points> _rounds;
    std::vector<LaidRace> _races;
    // Points into the plan's own entries, which therefore must not move or change during the
    // build.
    std::unordered_map<Ref<ZeltCell>, const CityPlan::Entry<BlockPlan>*> _blockPlans;
    PavedCity _paved;
    AssetWriter _files;
};
}

AssetWriter BuildCity(const CityPlan& plan, const std::string& world, const StageReport& report)
{
    return CityBuilder(plan, world, report).Run();
}
}

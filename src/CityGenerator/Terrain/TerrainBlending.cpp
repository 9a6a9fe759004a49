/*
 * Fits the ground of each saved terrain to the city's lots, sidewalks, intersections and roads.
 * `BlendTerrains` puts the saved state back and then makes one `TerrainRun` for each terrain. A
 * run changes its own copy of the saved heights, first drawing the ground to each shape and then
 * pushing it below the surfaces, and hands the result to the terrain in one go. Marking hidden
 * ground, hanging foundations and clearing plants follow, once the heights are final.
 */
#include "CityGenerator/Terrain/TerrainBlending.h"

#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Geometry/Strips.h"
#include "CityGenerator/Geometry/ZeltTriangulator.h"
#include "CityGenerator/Terrain/Foundations.h"
#include "CityGenerator/Terrain/HeightBlender.h"
#include "CityGenerator/Terrain/VegetationClearing.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Terrain/Terrain.h"
#include "Runtime/Log.h"

namespace Game::CityGenerator
{
namespace
{
/// Metres.
constexpr int LotRadius = 12;
constexpr float FloatingThreshold = 0.0618f;
// A node whose widest road is 7 metres wide gets a radius of 10.5, cut to 10.
constexpr float NodeRadiusPerWidth = 1.5f;

void Add(Points& all, PointSpan more)
{
    all.insert(all.end(), more.begin(), more.end());
}

// The sign of the area tells the direction: below zero the outline runs clockwise and is turned
// round. An outline without area stays as it is.
Points Anticlockwise(PointSpan outline)
{
    std::vector<Vector2> flat;
    for (const Vector3 point : outline)
        flat.push_back(point.XZ());
    return ZeltTriangulator(flat).Area() < 0 ? ZeltUtils::Reversed(outline) : Points(outline.begin(), outline.end());
}

// Gathers loose triangles, three corners each, either of all that is raised or of all that lies on
// the ground.
Points PavementOf(const PavedCity& city, bool raised)
{
    Points triangles;
    for (const PavedNode& node : city.Nodes)
        if (node.IsRaised == raised)
            Add(triangles, node.Triangles);
    for (const PavedRoad& road : city.Roads)
        if (road.IsRaised == raised)
            Add(triangles, road.Triangles);
    return triangles;
}

Points SideWalkEdgeOf(const ZeltCell& cell)
{
    return ZeltUtils::Moved(cell.Outline().OuterRing(), Vector3::Up * cell.Settings.SideWalkHeight);
}

/// The passes over one terrain.
class TerrainRun
{
public:
    // Needs a terrain that is attached, which `BlendTerrains` checks beforehand. Blocks are picked
    // by their bounds, and empty references are dropped. Nodes and roads are not picked, so each
    // terrain counts all of them: 3 blocks here with 10 nodes and 20 roads in the city make a
    // total of 33.
    TerrainRun(const StoredTerrain& saved, const PavedCity& city, const BlendProgress& progress)
        : _terrain(*saved.GetTerrain()), _city(city), _progress(progress), _grid(TerrainGrid::Of(_terrain)),
          _heights(saved.ReturnHeights()), _blender(_grid, _heights), _roads(_grid, PavementOf(city, false))
    {
        const Bounds bounds = saved.ReturnBounds();
        std::ranges::copy_if(city.Cells, std::back_inserter(_cells),
                             [&](const Ref<ZeltCell>& cell) { return cell && cell->BlendBounds().Intersects(bounds); });
        _total = _left = static_cast<int>(_cells.size() + city.Nodes.size() + city.Roads.size());
    }

    void Run()
    {
        Pass(_cells, &TerrainRun::BlendCell);
        Pass(_city.Nodes, &TerrainRun::BlendNode);
        Pass(_city.Roads, &TerrainRun::BlendRoad);

        // Each rule looks after its own shape, and its fade may lift the ground under the next.
        Points paved, lawns;
        // A sidewalk always counts as paved; a footing does so only in a paved block, and is a
        // lawn otherwise. The two lists get different rules below.
        for (const Ref<ZeltCell>& cell : _cells)
            for (const Ref<SceneObject>& surface : {cell->Made().SideWalk, cell->Made().Footing})
                if (surface)
                    Add(surface == cell->Made().SideWalk || cell->Settings.IsPaved ? paved : lawns,
                        SolidTrianglesOf(*surface));
        const Cover paving(_grid, paved, &_roads), pavement(_grid, PavementOf(_city, true), &paving);
        // Trees stand on the terrain, so a hollow under a lawn would bury them.
        _blender.LieUnder(Cover(_grid, lawns));
        _blender.KeepBelow(_roads);
        _blender.KeepBelow(Cover(_grid, lawns, &pavement));
        for (const Ref<ZeltCell>& cell : _cells)
            if (cell->Settings.IsPaved && cell->Made().Footing)
                _blender.KeepBelowCreases(SolidTrianglesOf(*cell->Made().Footing));
        // Has to precede the clearing of plants, because `Apply` sets the remaining trees on the
        // ground that the terrain has by then.
        _terrain.Data->SetHeights(0, 0, _heights);
        HideGroundUnder(Cover(_grid, lawns, &paving));

        for (const Ref<ZeltCell>& cell : _cells)
            CreateFoundations(*cell);
        ClearVegetation(pavement);
    }

private:
    // Reports after each item, so with 33 items the first call gets 32 and the last pass ends with
    // 0. Raised or skipped items count as well, which keeps the number falling to zero.
    template <class Items, class Blend>
    void Pass(const Items& items, Blend blend)
    {
        for (const auto& item : items)
        {
            (this->*blend)(item);
            --_left;
            if (_progress)
                _progress(_left, _total);
        }
    }

    // The sidewalk works on heights that the lots have already changed, as all blending shares
    // `_heights`. Empty lots leave the ground alone.
    void BlendCell(Ref<ZeltCell> block)
    {
        const ZeltCell& cell = *block;
        for (const ZeltLot& lot : cell.Lots().Lots)
            if (!lot.IsEmpty)
                _blender.BlendPoly(lot.LotPrint, LotRadius, Cover(_grid, TrianglesInside(lot.LotPrint), &_roads));
        if (const Ref<SceneObject> sideWalk = cell.Made().SideWalk)
            _blender.BlendSideWalk(SideWalkEdgeOf(cell), cell.Settings.SideWalkWidth,
                                   Cover(_grid, SolidTrianglesOf(*sideWalk), &_roads), cell.Settings.SideWalkHeight);
    }

    void BlendNode(const PavedNode& node)
    {
        // Raised nodes do not draw the ground up; they only enter through the cover of raised
        // pavement in `Run`.
        if (!node.IsRaised)
            _blender.BlendPoly(Anticlockwise(node.Outline), Math::TruncateToInt(NodeRadiusPerWidth * node.MaxRadius),
                               _roads);
    }

    // A road on the ground is blended along its centre line, a bridge along its ground line.
    // Either line needs two points to have a direction; with fewer, the road changes nothing here.
    void BlendRoad(const PavedRoad& road)
    {
        if (!road.IsRaised && road.CentreLine.size() > 1)
            _blender.BlendRoad(road.CentreLine, road.Width, _roads, road.Ends);
        if (!road.IsRaised || road.GroundLine.size() < 2)
            return;
        Log::Info("Use Generated Collider Mesh");
        const MeshData strip = ZeltUtils::CreateRoad(road.GroundLine, road.Width);
        Points triangles;
        // A cover takes loose triangles, so shared corners are written out: a quad of 4 positions
        // and 6 indices becomes 6 corners.
        for (const uint32_t index : strip.Indices)
            triangles.push_back(strip.Positions[index]);
        _blender.BlendRoad(road.GroundLine, road.Width, Cover(_grid, triangles, &_roads), road.Ends);
    }

    /// What lies on the ground is drawn from near and far, and so is the water.
    void HideGroundUnder(const Cover& cover)
    {
        // Minus infinity lets the comparison below work without water: bare ground is then always
        // high enough.
        const float water = _city.WaterLevel.value_or(-Math::Infinity);
        TerrainBlock<uint8_t> hidden(_grid.Resolution, _grid.Resolution, 1);
        // Every sample starts as 1, and ground that reaches both the cover and the water clears
        // itself and its eight neighbours to 0. Ground at 9.5 under a cover at 10 does not clear,
        // nor does bare ground at 3 under water at 5. A sample thus keeps its 1 only if all
        // samples around it are too low as well, which leaves a rim of one sample along every
        // edge.
        for (int z = 0; z < hidden.Height; ++z)
            for (int x = 0; x < hidden.Width; ++x)
                if (_grid.ToWorld({0, _heights.At(x, z), 0}).Y >= std::max(cover.At(x, z).value_or(water), water))
                    for (int row = std::max(z - 1, 0); row <= std::min(z + 1, hidden.Height - 1); ++row)
                        for (int column = std::max(x - 1, 0); column <= std::min(x + 1, hidden.Width - 1); ++column)
                            hidden.At(column, row) = 0;
        _terrain.Data->SetHidden(0, 0, hidden);
    }

    static void CreateFoundations(const ZeltCell& cell)
    {
        for (const ZeltLot& lot : cell.Lots().Lots)
            for (const Ref<SceneObject>& building : lot.Buildings)
                CheckFoundation(building, lot.LotPrint, FloatingThreshold, cell.Settings.UseTemplateBuildings);
        // Predefined buildings have no lot print to pass on, and are handled like template
        // buildings whatever the block's setting says.
        for (const Ref<SceneObject>& building : cell.Settings.PredefinedBuildings)
            CheckFoundation(building, {}, FloatingThreshold, true);
    }

    void ClearVegetation(const Cover& pavement)
    {
        // Reads the plants when it is made and changes the terrain only in `Apply`, so all
        // removals have to come between the two.
        VegetationClearing clearing(_terrain);
        for (const Ref<ZeltCell>& cell : _cells)
        {
            for (const ZeltLot& lot : cell->Lots().Lots)
                if (!lot.IsEmpty)
                    clearing.RemoveDetailUnderPoly(lot.LotPrint, false);
            for (const ZeltLot& lot : cell->Lots().PredefinedLots)
                clearing.RemoveDetailUnderPoly(lot.LotPrint, false);
            // Lots lose only their trees, but a block with ground of its own loses its grass too.
            if (cell->OwnGround())
                clearing.RemoveDetailUnderPoly(cell->HoleSideWalks(), true);
            const float width = cell->Settings.SideWalkWidth;
            if (cell->Made().SideWalk)
                clearing.RemoveDetailUnderSideWalk(HeightBlender::GeneratePopulation(SideWalkEdgeOf(*cell), width),
                                                   width);
        }
        // Bridges and raised nodes are cleared under just like the others.
        for (const PavedNode& node : _city.Nodes)
            clearing.RemoveDetailUnderNode(node.Outline);
        for (const PavedRoad& road : _city.Roads)
            clearing.RemoveDetailUnderRoad(road.CentreLine, road.Width);
        clearing.RemoveDetailUnder(pavement);
        clearing.Apply();
    }

    Terrain& _terrain;
    const PavedCity& _city;
    const BlendProgress& _progress;
    // The order of these members matters: the blender is built from the grid and the heights, and
    // the roads from the grid, so the grid and the heights have to be declared before them.
    TerrainGrid _grid;
    TerrainBlock<float> _heights;
    HeightBlender _blender;
    /// Roads and intersections that lie on the ground.
    Cover _roads;
    /// Those that lie on this terrain.
    std::vector<Ref<ZeltCell>> _cells;
    int _total = 0;
    int _left = 0;
};
}

void BlendTerrains(SavedTerrains& terrains, const PavedCity& city, const BlendProgress& progress)
{
    if (terrains.All().empty())
        return;
    // Resetting and running both go through the terrain references, so one lost terrain stops the
    // work before anything is changed.
    if (!terrains.VerifyTerrains())
        return Log::Error("Terrains, Not Verifiable: one that was saved is in no open scene");
    // Starting from the saved state keeps repeated fittings from adding up, and gives the clearing
    // all plants to choose from again.
    terrains.ResetTerrain();
    for (const StoredTerrain& terrain : terrains.All())
        TerrainRun(terrain, city, progress).Run();
}

Points SolidTrianglesOf(const SceneObject& object)
{
    Points corners;
    // Triggers are left out, as nothing rests on them. An object without solid colliders gives an
    // empty list.
    for (const Ref<Collider>& collider : object.FindAllBelow<Collider>())
        if (!collider->IsTrigger())
            collider->AppendTriangles(corners);
    return corners;
}
}

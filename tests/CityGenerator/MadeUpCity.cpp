/*
 * Builds a small paved town for tests from plain coordinates. MakeGridCity makes the ground, then
 * visits the grid nodes once, paving a crossing, the roads that leave it towards +x and +z, and
 * the block between them. CentreLine serves both the pavement and the block outlines from
 * CycleThrough, so the two agree on where a road ends. Crossings reach out by the same CutBack and
 * so meet the road ends.
 */
#include "MadeUpCity.h"

#include "CityGenerator/Blocks/BlockPlan.h"
#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Blocks/OutlineMeshes.h"
#include "CityGenerator/Geometry/Surfaces.h"
#include "Engine/Base/Format.h"

using namespace Engine;
using namespace Game::CityGenerator;

namespace Testing
{
namespace
{
constexpr float HalfWidth = MadeUpRoadWidth / 2, CutBack = 9, BlockSide = 110;

/// Level up to the cut, as an intersection is.
Points CentreLine(Vector3 from, Vector3 to)
{
    const Vector3 cut = (to - from).WithY(0).Normalized() * CutBack;
    return InSteps(std::array{from + cut, to - cut}, 6, false);
}

Points Pave(MeshData mesh, SceneObject& root)
{
    return SolidTrianglesOf(AddSurface(&root, "Road", std::move(mesh),
                                       {.Material = LoadMaterial("Road"), .Layer = "Road", .IsSolid = true}));
}
}

CellCycle CycleThrough(PointSpan corners)
{
    CellCycle cycle;
    for (size_t k = 0; k < corners.size(); ++k)
    {
        const Points line = CentreLine(corners[k], corners[(k + 1) % corners.size()]);
        cycle.Nodes.push_back({Format("V{0}", k), corners[k]});
        cycle.Sides.push_back(
            {Format("Road{0}", k), ZeltUtils::OffsetPath(line, -HalfWidth), ZeltUtils::OffsetPath(line, HalfWidth)});
    }
    for (size_t k = 0; k < corners.size(); ++k)
    {
        // All sides exist by now, so these references stay valid and the last side can look ahead
        // to the first. Both left edges are prolonged until they meet, and that point bends the
        // corner. Where no meeting point is found, a straight join from end to start takes its
        // place.
        const Points &edge = cycle.Sides[k].LeftEdge, &next = cycle.Sides[(k + 1) % corners.size()].LeftEdge;
        const Vector3 end = edge.back(), start = next[0];
        const std::optional<Vector3> corner =
            ZeltUtils::LineIntersection(end, end + (end - edge[0]), start, start + (start - next.back()));
        cycle.Sides[k].Corner =
            corner ? ZeltUtils::CreateBezier(std::array{end, corner->WithY(end.Y), start}, 1) : Points{end, start};
    }
    return cycle;
}

PavedCity MakeGridCity(const GroundPlan& ground, int columns, int rows, SceneObject& root)
{
    MakeGround(ground, root);
    const auto node = [&](int x, int z) {
        const Vector2 place = ground.Center + Vector2{x - columns / 2.0f, z - rows / 2.0f} * BlockSide;
        return Vector3::FromXZ(place, ground.HeightAt(place));
    };
    PavedCity city;
    const auto road = [&](Vector3 from, Vector3 to) {
        const Points line = CentreLine(from, to);
        city.Roads.push_back({line, MadeUpRoadWidth, Pave(ZeltUtils::CreateRoad(line, MadeUpRoadWidth), root)});
    };
    for (int z = 0; z <= rows; ++z)
        for (int x = 0; x <= columns; ++x)
        {
            Points crossing;
            // Goes round the crossing in one sense: (5, 9), (-5, 9), then (-9, 5), (-9, -5) and so
            // on, eight points in all. Swapping the two sides alone would make the outline cross
            // itself.
            for (const float heading : {0.0f, -90.0f, -180.0f, -270.0f})
                for (const float side : {HalfWidth, -HalfWidth})
                    crossing.push_back(node(x, z) + Quaternion::FromEuler(0, heading, 0) * Vector3{side, 0, CutBack});
            city.Nodes.push_back({crossing, 10, Pave(MeshGenerator::CreateLid(crossing), root)});
            if (x < columns)
                road(node(x, z), node(x + 1, z));
            if (z < rows)
                road(node(x, z), node(x, z + 1));
            // There is one more node than blocks each way: 2 by 1 blocks have 6 nodes and 7 roads.
            if (x == columns || z == rows)
                continue;
            ZeltCell& cell = ZeltCell::Create(root);
            cell.UpdateCellCycle(
                0, CycleThrough(std::array{node(x, z), node(x + 1, z), node(x + 1, z + 1), node(x, z + 1)}), false);
            DressBlock(cell, {});
            city.Cells.emplace_back(&cell);
        }
    return city;
}
}

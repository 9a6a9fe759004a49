#include "CityGenerator/Baking/Ways.h"

#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Geometry/GroundRays.h"
#include "CityGenerator/Graph/RoadGraph.h"
#include "Engine/Physics/Collider.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// Routes are shown to a rider, so they keep off the edges and need no fine detail.
constexpr NavigationSettings RouteSettings{.AgentRadius = 1, .CellSize = 0.5f};
/// In widths of the sidewalk: enough to cross it at the sharpest corner.
constexpr float EntranceDepth = 3;

/// Ground and obstacles alike: the mesh tells them apart.
void AppendSolids(const SceneObject& object, Points& corners)
{
    for (const Ref<Collider>& collider : object.FindAllBelow<Collider>())
        if (!collider->IsTrigger())
            collider->AppendTriangles(corners);
}

/// A band from the curb of a corner, where nothing stands, into the block.
void AppendEntrance(const ZeltCell& cell, PointSpan curb, Points& corners)
{
    const Vector3 inwards = -RightOf(curb.back() - curb.front());
    Points inner = Moved(curb, inwards * (EntranceDepth * cell.Settings.SideWalkWidth));
    for (Vector3& point : inner)
        point.Y = cell.GroundHeightAt(point);
    const MeshData band = CreateStrip(inner, curb, StripTexture::Level);
    for (const uint32_t index : band.Indices)
        corners.push_back(band.Positions[index]);
}

void AppendSquare(const ZeltCell& cell, Points& corners)
{
    AppendSolids(*cell.Made().Footing, corners);
    for (const Ref<SceneObject>& building : cell.Made().Buildings)
        if (building)
            AppendSolids(*building, corners);
    for (const CycleSide& side : cell.Cycle().Sides)
        if (side.Corner.size() > 1)
            AppendEntrance(cell, side.Corner, corners);
}
}

std::unique_ptr<NavigationMesh> BuildWays(const RoadGraph& graph, PointSpan obstacles)
{
    Points roads(obstacles.begin(), obstacles.end());
    for (const auto& road : graph.Roads())
        AppendSolids(road->GetSceneObject(), roads);
    for (const auto& node : graph.Nodes())
        AppendSolids(node->Intersection(), roads);

    Points squares;
    for (const RoadGraph::Block& block : graph.Blocks())
        if (const Ref<SceneObject> floor = block.Cell->Made().Footing; floor && RoadLayers().Contains(floor->Layer()))
            AppendSquare(*block.Cell, squares);
    return NavigationMesh::Build(roads, RouteSettings, squares);
}
}

/*
 * Puts a block under a building that stands too far above the ground. CheckFoundation takes a
 * print in world space, BuildingIsFloating measures it against the ground, and a print with a gap
 * is moved into the building's space to become the surface of a named child. Later calls find that
 * child again, and JoinLevels then exchanges its visual in the building's detail levels.
 */
#include "CityGenerator/Terrain/Foundations.h"

#include "CityGenerator/Geometry/Extrusions.h"
#include "CityGenerator/Geometry/Footprints.h"
#include "CityGenerator/Geometry/GroundRays.h"
#include "CityGenerator/Geometry/Surfaces.h"
#include "Engine/Rendering/Visuals/DetailLevels.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Runtime/Log.h"

namespace Game::CityGenerator
{
namespace
{
/// How far below a building the ground is looked for, in metres.
constexpr float DeepestGround = 100;

/// The bottom of the visual's box, along the building's axes, in the world.
Points FootprintOf(const SceneObject& building, const MeshVisual& visual)
{
    const Matrix4& toWorld = building.GetTransform().LocalToWorld();
    // Measured along the building's own axes, so that the box turns with the building.
    const Bounds box = visual.Mesh->GetBounds().Transformed(toWorld.Inverse() * visual.GetTransform().LocalToWorld());
    Points corners;
    for (const Vector3 corner : ZeltUtils::FootprintOf(box))
        corners.push_back(toWorld.TransformPoint(corner));
    return corners;
}

/// `oldVisual` is none for a first foundation, which also keeps the coarser levels in sight for longer.
void JoinLevels(DetailLevels& detail, Ref<Visual> oldVisual, Visual& visual, bool templateBuilding)
{
    std::vector<DetailLevel> levels = detail.Levels();
    for (size_t i = 0; i < levels.size(); ++i)
    {
        // Not repeated on renewal, or the limits would shrink each time: 0.6, 0.3 and 0.15 become
        // 0.6, 0.15 and 0.05.
        if (oldVisual == Ref<Visual>())
            levels[i].MinScreenHeight /= static_cast<float>(i + 1);
        // Comes before the test for emptiness, so that a level which held only the old foundation
        // counts as empty.
        std::erase(levels[i].Visuals, oldVisual);
        if (templateBuilding ? !levels[i].Visuals.empty() : i == 0)
            levels[i].Visuals.emplace_back(&visual);
    }
    detail.SetLevels(std::move(levels));
}
}

std::optional<float> BuildingIsFloating(PointSpan poly, float threshold, LayerMask ground)
{
    std::optional<float> farthest;
    for (const Vector3 point : poly)
    {
        // From a little above, so that ground which the point stands right on is met.
        const std::optional<float> height = HeightBelow(point + Vector3::Up * threshold, ground);
        // Without ground the gap is 0, and one beyond DeepestGround is passed over, not cut short.
        // At a threshold of 1, gaps of 0.5, 3 and 120 leave 3, which returns 6.
        if (const float gap = height ? point.Y - *height : 0; gap > threshold && gap <= DeepestGround)
            farthest = std::max(gap, farthest.value_or(0));
    }
    return farthest ? std::optional(2 * *farthest) : std::nullopt;
}

void CheckFoundation(Ref<SceneObject> building, PointSpan buildingLot, float threshold, bool templateBuilding)
{
    const MeshVisual* visual = building ? building->FindBelow<MeshVisual>() : nullptr;
    if (!visual || !visual->Mesh)
        return Log::Info("No Building or No Renderer attached to Building");
    if (!templateBuilding && buildingLot.empty())
        return Log::Info("Building Lot Empty");

    Points print = templateBuilding ? FootprintOf(*building, *visual) : Points(buildingLot.begin(), buildingLot.end());
    const std::optional<float> farthest = BuildingIsFloating(print, threshold, GroundLayers());
    if (!farthest)
        return;
    // In the building's units, as the block is its child: 6 at a vertical scale of 2 gives 3 plus
    // half of GroundClearance.
    const float depth = (*farthest + GroundClearance) / building->GetTransform().Scale().Y;
    // Read before the loop overwrites print[0]. An empty print shows no gap and has already
    // returned.
    const float top = building->GetTransform().PointToLocal(print[0]).Y;
    for (Vector3& corner : print)
        corner = building->GetTransform().PointToLocal(corner).WithY(top - depth);

    SceneObject* foundation = building->FindChild(FoundationName);
    if (!foundation)
    {
        foundation = &CreateObject(FoundationName, nullptr);
        foundation->SetParent(building.Get(), Keep::LocalPlacement);
        foundation->SetLayer(building->Layer());
    }
    // Looked up before SetSurface, since JoinLevels needs the visual from before the change and
    // takes none to mean a first foundation.
    const Ref<Visual> oldVisual = foundation->Find<Visual>();
    SetSurface(*foundation, ZeltUtils::ExtrudePrint(print, depth),
               {.Material = LoadMaterial("FoundationMaterial"), .IsSolid = true, .CastsShadows = false});
    if (DetailLevels* detail = building->Find<DetailLevels>())
        JoinLevels(*detail, oldVisual, *foundation->Find<Visual>(), templateBuilding);
}
}

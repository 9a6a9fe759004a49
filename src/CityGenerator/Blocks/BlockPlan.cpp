/*
 * Checks a block's plan and builds the block from it. `FaultsOf` collects everything that is
 * wrong, while `DressBlock` takes the theme and the templates for granted, so a plan should have
 * no faults before it is built. Building resets the cell's settings, applies the theme, lets the
 * plan override it, and then has the cell make itself anew. Buildings placed by hand need a first
 * pass for their ground.
 */
#include "CityGenerator/Blocks/BlockPlan.h"

#include "CityGenerator/Blocks/BlockTheme.h"
#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Geometry/Footprints.h"
#include "CityGenerator/Geometry/Surfaces.h"
#include "Engine/Base/Format.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"

namespace Game::CityGenerator
{
DESCRIBE(BuildingPlan, FIELD(Template), FIELD(At), FIELD(Heading));
DESCRIBE(BlockPlan, FIELD(At), FIELD(Theme), FIELD(Seed), FIELD(Kind), FIELD(HasSideWalk), FIELD(Buildings));

namespace
{
/// The same wherever else the plan changes.
int SeedOfPlace(Vector3 center)
{
    constexpr int Row = 4099;
    // A centre at (10.2, 3.4) gives 10 + 4099 * 3 = 12307. Moves that do not change the rounded
    // centre keep the seed.
    return Math::RoundToInt(center.X) + Row * Math::RoundToInt(center.Z);
}

/// It stands on the ground with the middle of its front, like any other house.
SceneObject& PlaceByHand(const BuildingPlan& plan, ZeltCell& cell)
{
    const Ref<SceneObject> original = Catalogue::Get<SceneObject>(plan.Template);
    const Quaternion rotation = Quaternion::FromEuler(0, plan.Heading, 0);
    const Vector3 position = Vector3::FromXZ(plan.At);
    // The front is the box's lowest Z, turned with the house. If that is -6 and the heading 180,
    // the ground is measured 6 north of `At`.
    const Vector3 front =
        position + rotation * Vector3{0, 0, ZeltUtils::VisibleBox(*original).value_or(Bounds()).Min().Z};
    return Instantiate(*original, {&cell.GetSceneObject(), position.WithY(cell.GroundHeightAt(front)), rotation});
}
}

bool Encloses(const CellCycle& cycle, Vector2 place)
{
    Points ring;
    // Each side gives its edge and then its corner. Sides that run backwards use the other edge
    // reversed, so that the points keep one direction round the ring.
    for (const CycleSide& side : cycle.Sides)
        for (const Points& line : {side.RunsForward ? side.LeftEdge : ZeltUtils::Reversed(side.RightEdge), side.Corner})
            ring.insert(ring.end(), line.begin(), line.end());
    return ZeltUtils::PointInsidePolygon(ring, Vector3::FromXZ(place));
}

std::vector<std::string> FaultsOf(const BlockPlan& plan, const CellCycle& cycle)
{
    std::vector<std::string> faults;
    if (!BlockTheme(plan.Theme).GetThemeSettings())
        faults.push_back(Format("there is no theme \"{0}\"", plan.Theme));
    for (const BuildingPlan& building : plan.Buildings)
    {
        if (!Catalogue::Contains(building.Template))
            faults.push_back(Format("there is no template \"{0}\"", building.Template));
        // Tests `At` alone, not the building's outline.
        if (!Encloses(cycle, building.At))
            faults.push_back(Format("the building at ({0}, {1}) is outside its block", building.At.X, building.At.Y));
    }
    return faults;
}

void DressBlock(ZeltCell& cell, const BlockPlan& plan)
{
    // Before the reset below, which empties the list and with it the way to reach these objects.
    std::ranges::for_each(cell.Settings.PredefinedBuildings, DestroyObject);
    CellSettings& settings = cell.Settings = {};
    const BlockTheme theme(plan.Theme);
    // The theme goes first, because the lines below adjust what it has set.
    theme.GetThemeSettings()->ApplyTo(settings);
    cell.SetTheme(plan.Theme);
    settings.Obstacles = theme.GetThemeObstacles();
    settings.SeedValue = plan.Seed.value_or(SeedOfPlace(cell.GetTransform().Position()));
    settings.RandomSeedOnRegenerate = false;
    // A plan can take the sidewalk away but cannot add one that the theme does not have.
    settings.CreateSideWalks &= plan.HasSideWalk;
    settings.UseTemplateBuildings = settings.IsCreateObstacles = plan.Kind == BlockKind::Houses;
    settings.IsPaved = plan.Kind == BlockKind::Square;
    // Clutter is off only on a square whose theme wants none there.
    settings.EnableClutter = !settings.IsPaved || theme.GetThemeSettings()->HasClutterAroundSquares;

    if (!plan.Buildings.empty())
    {
        // They need the block's ground to stand on before its lots can make room for them.
        const bool hasHouses = std::exchange(settings.UseTemplateBuildings, false);
        cell.UpdateCellCycle(cell.CellInt(), cell.Cycle(), true);
        settings.UseTemplateBuildings = hasHouses;
        for (const BuildingPlan& building : plan.Buildings)
            settings.PredefinedBuildings.emplace_back(&PlaceByHand(building, cell));
    }
    // Runs for every plan; with buildings placed by hand it is the second pass, now with the list
    // filled and the houses switched back on.
    cell.UpdateCellCycle(cell.CellInt(), cell.Cycle(), true);
    cell.RegenerateFences();
}
}

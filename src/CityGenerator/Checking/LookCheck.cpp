/*
 * Looks for two faults in how a city appears and gathers them in one list of findings. The land's
 * height samples are compared over a fixed distance, and the worst fall is kept for each large
 * square. Meshes are judged by the lowest point of their near form against that of their coarser
 * ones, without regard to the ground that is really under them.
 */
#include "CityGenerator/Checking/LookCheck.h"

#include "CityGenerator/Terrain/Cover.h"
#include "Client/City/Scenery/Scenery.h"
#include "Engine/Base/Format.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Terrain/Terrain.h"

#include <map>
#include <set>

namespace Game::CityGenerator
{
namespace
{
/// Metres by which land may fall over a distance, as the steepest hills do. A quay is steeper, and not as high.
constexpr float FallReach = 12;
constexpr float HighestFall = 27;
/// Metres; a cliff is told of once in each square of this size.
constexpr float CliffSpacing = 200;
/// Metres below its origin to which a thing must reach in all its forms if it does so in the nearest, and how much
/// higher they may end.
constexpr float FootDepth = 0.25f;
constexpr float FootPlay = 0.1f;

void CheckLand(const Terrain& land, std::vector<Finding>& findings)
{
    struct Cliff
    {
        float Fall = HighestFall;
        Vector3 Place;
    };
    // Looking up a square creates its entry with `Fall` at the limit, so a square without a cliff
    // stays at it and is passed over at the end.
    std::map<std::pair<int, int>, Cliff> cliffs;
    const TerrainGrid grid = TerrainGrid::Of(land);
    // The distance counted in samples: land 1000 m wide with 501 samples a side gives 12 / 1000 *
    // 500 = 6.
    const int reach = Math::RoundToInt(FallReach / grid.Size.X * static_cast<float>(grid.Resolution - 1));
    const TerrainBlock<float> heights = land.Data->GetHeights(0, 0, grid.Resolution, grid.Resolution);
    for (int z = 0; z + reach < grid.Resolution; ++z)
        for (int x = 0; x + reach < grid.Resolution; ++x)
        {
            const float here = heights.At(x, z);
            const float along = std::abs(heights.At(x + reach, z) - here);
            const float across = std::abs(heights.At(x, z + reach) - here);
            const Vector3 place = grid.PlaceOf(x, z);
            // Rounding down, not towards zero, keeps places at -10 m and 10 m in different
            // squares, -1 and 0.
            Cliff& cliff = cliffs[{Math::FloorToInt(place.X / CliffSpacing), Math::FloorToInt(place.Z / CliffSpacing)}];
            // The samples are shares of the land's full height and become metres only here.
            if (const float fall = std::max(along, across) * grid.Size.Y; fall > cliff.Fall)
                cliff = {fall, place};
        }
    for (const auto& [square, cliff] : cliffs)
        if (cliff.Fall > HighestFall)
            findings.push_back(
                {cliff.Place, Format("the land falls by {0:F0} m within {1:F0} m", cliff.Fall, FallReach)});
}

/// Both are the lowest points of forms above the origin.
bool LosesTheGround(float nearest, float coarser)
{
    // A form that ends above its origin is not taken to stand on the ground. If the nearest
    // reaches 1 m deep, a coarser one may end as high as -0.25 + 0.1 = -0.15 m; if it reaches 0.1
    // m deep, as high as 0.
    return nearest <= 0 && coarser > std::max(nearest, -FootDepth) + FootPlay;
}

void CheckForms(const SceneObject& root, std::vector<Finding>& findings)
{
    const auto compare = [&](float nearest, float coarser, Vector3 place, const std::string& name) {
        if (LosesTheGround(nearest, coarser))
            findings.push_back({place, Format("{0} reaches {1:F2} m into the ground, and from further away {2:F2} m",
                                              name, -nearest, -coarser)});
    };
    const auto lowestOf = [](const Mesh& mesh) { return mesh.GetBounds().Min().Y; };

    std::set<const Mesh*> seen;
    for (const Ref<SceneryVisual>& visual : root.FindAllBelow<SceneryVisual>())
    {
        const auto* scenery = dynamic_cast<const Scenery*>(visual->Mesh.Get());
        const SceneObject* parent = visual->GetSceneObject().Parent();
        const bool isPart = parent && parent->Find<SceneryVisual>();
        // The mesh is marked as seen last, so a part does not keep the same mesh from being
        // checked where it stands by itself.
        if (!scenery || isPart || !seen.insert(scenery).second)
            continue;
        const float nearest = lowestOf(scenery->Level(Nearness::Near));
        // A coarser form counts only if it has triangles and takes over before the visual's
        // drawing distance ends.
        for (const auto& [nearness, from] :
             {std::pair(Nearness::Middle, scenery->MiddleFrom), std::pair(Nearness::Far, scenery->FarFrom)})
            if (const Mesh& form = scenery->Level(nearness); form.TriangleCount() > 0 && visual->MaxDistance > from)
                compare(nearest, lowestOf(form), visual->GetTransform().Position(), visual->GetSceneObject().Path());
    }
    // Trees are compared by kind, not one by one, so their findings have no place of their own.
    for (const Ref<Terrain>& land : root.FindAllBelow<Terrain>())
        for (size_t kind = 0; kind < land->TreePrototypes.size(); ++kind)
            if (const TerrainPlant& tree = land->TreePrototypes[kind]; tree.FarMesh)
                compare(lowestOf(*tree.Mesh), lowestOf(*tree.FarMesh), {}, Format("the land's tree {0}", kind));
}
}

std::vector<Finding> CheckLooks(const SceneObject& root)
{
    std::vector<Finding> findings;
    for (const Ref<Terrain>& land : root.FindAllBelow<Terrain>())
        CheckLand(*land, findings);
    CheckForms(root, findings);
    return findings;
}
}

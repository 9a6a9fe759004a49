#include "CityGenerator/Terrain/GroundPlan.h"

#include "CityGenerator/Geometry/Strips.h"
#include "CityGenerator/Geometry/Surfaces.h"
#include "CityGenerator/Terrain/Cover.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Random.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Scene/Layers.h"
#include "Engine/Terrain/Terrain.h"

namespace Game::CityGenerator
{
DESCRIBE(HillPlan, FIELD(At), FIELD(To), FIELD(Height), FIELD(Radius), FIELD(TopRadius), FIELD(Levels));
DESCRIBE(ClearingPlan, FIELD(At), FIELD(To), FIELD(Radius), FIELD(IsLevel));
DESCRIBE(GroundPlan, FIELD(Center), FIELD(Size), FIELD(Spacing), FIELD(Slope), FIELD(Hills), FIELD(RimHeight),
         FIELD(RimWidth), FIELD(WaterLevel), FIELD(Clearings), FIELD(TreesPerHectare), FIELD(SolidTreesWithin),
         FIELD(BeachHeight), FIELD(Seed));

namespace
{
constexpr int MostSamples = 2049;
/// Metres above and below the planned ground that the terrain can hold, for cuttings and banks.
constexpr float HeightReserve = 20;
/// Metres from one summit of the rim to the next, and from one wood or meadow to the next.
constexpr float SummitSpacing = 95;
constexpr float WoodSpacing = 85;
constexpr float MeadowSpacing = 23;
/// Metres over which a clearing runs out into the land around it.
constexpr float ClearingFade = 25;
/// Metres over which the rim rises out of the coast.
constexpr float CoastHeight = 6;
/// Metres: how far the water reaches beyond the land, and how deep a bike may wade.
constexpr float SeaReach = 3000;
constexpr float WadingDepth = 0.4f;
constexpr float SquareMetresPerHectare = 10000;

/// Not an `OBJECT_TYPE`: in a stored scene the data is a file.
struct TerrainOwner final : Component
{
    TerrainOwner(int resolution, Vector3 size, int layers) : Data(resolution, size, resolution - 1, layers) {}

    TerrainData Data;
};

/// 1 up to `inner`, 0 from `outer` on, and smooth between.
float Falloff(float distance, float inner, float outer)
{
    return Math::SmoothStep(1, 0, Math::InverseLerp(inner, outer, distance));
}

/// 0..1, changing over about `spacing` metres.
float Patches(const GroundPlan& plan, Vector2 place, float spacing)
{
    constexpr float ShiftPerSeed = 17.31f;
    return Math::Noise(place.X / spacing + (plan.Seed % 1000) * ShiftPerSeed, place.Y / spacing);
}

/// From the point or the line of a hill or a clearing.
float DistanceFrom(const auto& shape, Vector2 place)
{
    const Vector3 point = Vector3::FromXZ(place), from = Vector3::FromXZ(shape.At);
    return Distance(point,
                    shape.To ? ZeltUtils::DistanceToLineR(point, from, Vector3::FromXZ(*shape.To)).SegPoint : from);
}

float LandAt(const GroundPlan& plan, Vector2 place)
{
    float height = Dot(plan.Slope, place - plan.Center);
    // The rim runs out to levelled ground as slowly as to the city, however sharp the edge of that is.
    float levelled = 0;
    for (const HillPlan& hill : plan.Hills)
    {
        const float distance = DistanceFrom(hill, place);
        height += (hill.Levels ? hill.Height - height : hill.Height) * Falloff(distance, hill.TopRadius, hill.Radius);
        if (hill.Levels)
            levelled = std::max(levelled, Falloff(distance, hill.TopRadius, hill.TopRadius + plan.RimWidth));
    }

    const Vector2 toRim = Vector2::One * (plan.Size / 2) - Abs(place - plan.Center);
    const float rim = 1 - (1 - Falloff(toRim.X, 0, plan.RimWidth)) * (1 - Falloff(toRim.Y, 0, plan.RimWidth));
    if (rim == 0 || levelled == 1)
        return height;
    const float dry = plan.WaterLevel ? 1 - Falloff(height - *plan.WaterLevel, -CoastHeight, 0) : 1;
    const float summits = 1.6f * Patches(plan, place, SummitSpacing) + 0.4f * Patches(plan, place, SummitSpacing / 3);
    return height + plan.RimHeight * rim * dry * (1 - levelled) * summits;
}

bool CanGrowAt(const GroundPlan& plan, Vector3 place)
{
    return (!plan.WaterLevel || place.Y > *plan.WaterLevel + plan.BeachHeight) &&
           std::ranges::none_of(plan.Clearings, [&](const ClearingPlan& clearing) {
               return DistanceFrom(clearing, place.XZ()) < clearing.Radius;
           });
}

void ShapeLand(const GroundPlan& plan, Terrain& terrain)
{
    const int resolution = Math::CeilToInt(plan.Size / plan.Spacing) + 1;
    const Vector2 corner = plan.Center - Vector2::One * (plan.Size / 2);
    TerrainGrid grid{Vector3::FromXZ(corner), {plan.Size, 0, plan.Size}, resolution};
    TerrainBlock<float> heights(resolution, resolution);
    for (int z = 0; z < resolution; ++z)
        for (int x = 0; x < resolution; ++x)
            heights.At(x, z) = plan.HeightAt(grid.PlaceOf(x, z).XZ());

    const auto [lowest, highest] = std::ranges::minmax(heights.Values);
    grid.Origin.Y = std::floor(lowest - HeightReserve);
    grid.Size.Y = std::ceil(highest + HeightReserve) - grid.Origin.Y;
    for (float& height : heights.Values)
        height = (height - grid.Origin.Y) / grid.Size.Y;

    SceneObject& object = terrain.GetSceneObject();
    const int layers = static_cast<int>(terrain.DetailPrototypes.size());
    terrain.Data = &object.AddComponent<TerrainOwner>(resolution, grid.Size, layers).Data;
    terrain.Data->SetHeights(0, 0, heights);
    object.GetTransform().SetPosition(grid.Origin);
    object.AddComponent<TerrainCollider>(terrain.Data);
}

/// In woods with open land between them; each wood is mostly of one kind. Each tree has draws of its own, so that a new
/// hill changes only the woods that grow on it.
void PlantTrees(const GroundPlan& plan, Terrain& terrain, Random& seeds)
{
    constexpr float LoneTreeShare = 0.08f;
    const TerrainGrid grid = TerrainGrid::Of(terrain);
    const int kinds = static_cast<int>(terrain.TreePrototypes.size());
    const int tries = Math::RoundToInt(plan.TreesPerHectare * plan.Size * plan.Size / SquareMetresPerHectare);
    std::vector<TreeInstance> trees;
    for (int i = 0; kinds > 0 && i < tries; ++i)
    {
        Random random(seeds.NextBits());
        const Vector3 position{random.Value(), 0, random.Value()};
        const Vector3 place = grid.ToWorld(position).WithY(terrain.HeightAt(grid.ToWorld(position)));
        const float wood = Math::InverseLerp(0.47f, 0.6f, Patches(plan, place.XZ(), WoodSpacing));
        if (!random.Chance(std::max(wood, LoneTreeShare)) || !CanGrowAt(plan, place))
            continue;
        const float kind = Math::InverseLerp(0.3f, 0.7f, Patches(plan, -place.XZ(), WoodSpacing));
        const float size = random.Range(0.8f, 1.4f), shade = random.Range(0.82f, 1.0f);
        trees.push_back(
            {.Position = position,
             .PrototypeIndex = Math::Clamp(Math::FloorToInt(kind * kinds + random.Range(-0.6f, 0.6f)), 0, kinds - 1),
             .Rotation = random.Range(0.0f, 360.0f),
             .WidthScale = size,
             .HeightScale = size * random.Range(0.9f, 1.2f),
             .Color = {random.Range(0.85f, 1.0f), shade, shade}});
    }
    terrain.Data->SetTrees(std::move(trees), true);
}

/// Each layer grows in patches of its own.
void SowGrass(const GroundPlan& plan, Terrain& terrain, Random& random)
{
    const TerrainGrid grid = TerrainGrid::Of(terrain);
    const int cells = terrain.Data->DetailResolution();
    for (int layer = 0; layer < terrain.Data->DetailLayerCount(); ++layer)
    {
        TerrainBlock<uint8_t> tufts(cells, cells);
        for (int z = 0; z < cells; ++z)
            for (int x = 0; x < cells; ++x)
            {
                const Vector3 place = grid.PlaceOf(x, z);
                const float meadow = Patches(plan, place.XZ() + Vector2::One * (layer * WoodSpacing), MeadowSpacing);
                tufts.At(x, z) = random.Chance(Math::InverseLerp(0.48f, 0.7f, meadow)) &&
                                 CanGrowAt(plan, place.WithY(terrain.HeightAt(place)));
            }
        terrain.Data->SetDetailLayer(0, 0, layer, tufts);
    }
}

void AddWater(const GroundPlan& plan, SceneObject& ground)
{
    const Vector3 center = Vector3::FromXZ(plan.Center, *plan.WaterLevel);
    const float reach = plan.Size / 2 + SeaReach;
    MeshData surface;
    ZeltUtils::AddQuad(surface, center + Vector3{-reach, 0, -reach}, center + Vector3{-reach, 0, reach},
                       center + Vector3{reach, 0, reach}, center + Vector3{reach, 0, -reach});
    surface.RecalculateNormals();
    SceneObject& water = AddSurface(&ground, "Water", std::move(surface),
                                    {.Material = LoadMaterial("Water"), .Layer = "Water", .CastsShadows = false});
    const Vector3 depths{plan.Size, 2 * HeightReserve, plan.Size};
    water.AddComponent<BoxCollider>(depths, center + Vector3::Down * (WadingDepth + depths.Y / 2)).SetTrigger(true);
}

/// A box along each edge of the terrain, half of it inside.
void AddFrame(const TerrainGrid& grid, float thickness, bool isTrigger, SceneObject& frame)
{
    const Vector3 center = grid.Origin + grid.Size / 2, size = grid.Size.WithY(4 * grid.Size.Y);
    for (const float side : {-0.5f, 0.5f})
    {
        frame.AddComponent<BoxCollider>(size.WithX(thickness), center + Vector3::Right * (side * size.X))
            .SetTrigger(isTrigger);
        frame.AddComponent<BoxCollider>(size.WithZ(thickness), center + Vector3::Forward * (side * size.Z))
            .SetTrigger(isTrigger);
    }
}

/// A bike climbs any hill. The upper half of the rim sends it back as water does, so the wall only holds what is
/// thrown.
void CloseRim(const GroundPlan& plan, const TerrainGrid& grid, SceneObject& ground)
{
    constexpr float WallThickness = 10;
    SceneObject& wall = CreateObject("Rim", &ground);
    wall.SetLayer(Layers::Named("Boundary"));
    AddFrame(grid, WallThickness, false, wall);
    SceneObject& summits = CreateObject("Summits", &ground);
    summits.SetLayer(Layers::Named("Water"));
    AddFrame(grid, plan.RimWidth, true, summits);
}
}

void GroundPlan::OnLoaded() const
{
    if (!(Spacing > 0 && Size >= Spacing && Size / Spacing < MostSamples))
        throw std::invalid_argument(
            Format("a size of 1 to {0} spacings, got {1} and {2}", MostSamples - 1, Size, Spacing));
    for (const HillPlan& hill : Hills)
        if (hill.Radius <= hill.TopRadius)
            throw std::invalid_argument(Format("the hill at ({0}, {1}) to be wider than its top, got {2} and {3}",
                                               hill.At.X, hill.At.Y, hill.Radius, hill.TopRadius));
}

float GroundPlan::HeightAt(Vector2 place) const
{
    float height = LandAt(*this, place);
    for (const ClearingPlan& clearing : Clearings)
    {
        const float reach = clearing.Radius + ClearingFade;
        if (const float level = clearing.IsLevel ? Falloff(DistanceFrom(clearing, place), clearing.Radius, reach) : 0)
            height = Math::Lerp(height, LandAt(*this, clearing.At), level);
    }
    return height;
}

SceneObject& MakeGround(const GroundPlan& plan, SceneObject& parent)
{
    SceneObject& ground = CreateObject("Ground", &parent);
    Terrain& terrain = *Instantiate(*LoadTemplate("Terrain"), {&ground}).Find<Terrain>();
    ShapeLand(plan, terrain);
    Random random(plan.Seed);
    PlantTrees(plan, terrain, random);
    SowGrass(plan, terrain, random);
    if (plan.WaterLevel)
    {
        terrain.ShoreHeight = *plan.WaterLevel + plan.BeachHeight;
        AddWater(plan, ground);
    }
    CloseRim(plan, TerrainGrid::Of(terrain), ground);
    return ground;
}
}

/*
 * Finds things that stand in each other and things that hover. It first gathers scenery, the
 * land's trees and the remaining solid colliders into one list. Pairs from it are then compared
 * after a sort along X, and last the lowest corners of each thing are measured against ground,
 * road and water. The measuring casts rays, so the city's colliders must be active in the physics
 * world.
 */
#include "CityGenerator/Checking/SolidCheck.h"

#include "CityGenerator/Blocks/Solid.h"
#include "CityGenerator/Geometry/GroundRays.h"
#include "CityGenerator/Terrain/Cover.h"
#include "Client/City/CitySpots.h"
#include "Client/City/Scenery/Scenery.h"
#include "Engine/Base/Format.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Terrain/Terrain.h"

#include <set>

namespace Game::CityGenerator
{
namespace
{
/// Metres.
constexpr float HighestFoot = 0.08f;
/// How much higher than its lowest point a thing is still meant to touch the ground.
constexpr float FootHeight = 0.05f;

// A tree has neither `Object` nor `Feet`, so it is compared with other things but not measured for
// hovering.
struct Thing
{
    CityGenerator::Solid Solid;
    Vector3 Place;
    /// None for a tree of the land.
    Ref<SceneObject> Object;
    /// Where it should touch the ground.
    Points Feet;

    std::string Name() const { return Object ? Object->Path() : "a tree"; }
};

// Keeps the corners within 5 cm of the lowest: of heights 0, 0.03 and 2 m the first two stay. The
// list must not be empty, as it then has no lowest point.
Points LowestOf(Points feet)
{
    const float lowest = std::ranges::min(feet, {}, &Vector3::Y).Y;
    std::erase_if(feet, [&](Vector3 foot) { return foot.Y > lowest + FootHeight; });
    return feet;
}

Points Moved(const Mesh& mesh, const Matrix4& toWorld)
{
    Points corners;
    for (const Vector3 position : mesh.Positions())
        corners.push_back(toWorld.TransformPoint(position));
    return corners;
}

std::vector<Thing> ThingsIn(const SceneObject& root)
{
    std::vector<Thing> things;
    for (const Ref<SceneryVisual>& visual : root.FindAllBelow<SceneryVisual>())
    {
        const Matrix4& toWorld = visual->GetTransform().LocalToWorld();
        const auto* scenery = dynamic_cast<const Scenery*>(visual->Mesh.Get());
        if (!scenery)
            continue;
        // The rotor of a turbine hangs on it, and a shop's sign on its house.
        const SceneObject* parent = visual->GetSceneObject().Parent();
        const bool isPart = parent && parent->Find<MeshVisual>();
        // A part gets no feet, so it may hang in the air but still must not stand in other things.
        things.push_back({{*scenery, toWorld},
                          visual->GetTransform().Position(),
                          &visual->GetSceneObject(),
                          isPart ? Points() : LowestOf(Moved(scenery->Level(Nearness::Near), toWorld))});
    }
    if (const Terrain* land = root.FindBelow<Terrain>())
        for (const TreeInstance& tree : land->Data->Trees())
            things.push_back({SolidOf(*land, tree), TerrainGrid::Of(*land).ToWorld(tree.Position), nullptr, {}});

    // What is seen has its own colliders, or a stand-in with them at its place. The others are things by themselves.
    std::set<std::pair<float, float>> seen;
    // Places are compared exactly and without their height. Colliders are not added later, so two
    // at one place both become things, which `BelongTogether` then lets pass.
    for (const Thing& thing : things)
        seen.emplace(thing.Place.X, thing.Place.Z);
    const LayerMask solid = LayerMask::FromStored({"Default", "Building", "Ramp"});
    for (const Ref<Collider>& collider : root.FindAllBelow<Collider>())
    {
        SceneObject& object = collider->GetSceneObject();
        const Vector3 place = object.GetTransform().Position();
        // Any other mesh is a surface of the city.
        const bool isThing = collider.As<PrimitiveCollider>() || object.FindAbove<OnSpot>();
        if (!isThing || collider->IsTrigger() || !solid.Contains(object.Layer()) || seen.contains({place.X, place.Z}))
            continue;
        Points triangles;
        collider->AppendTriangles(triangles);
        if (triangles.empty())
            continue;
        // Without a mesh there are no corners to take feet from, and the thing is only checked for
        // standing in others.
        const MeshVisual* look = object.Find<MeshVisual>();
        things.push_back(
            {Solid(std::move(triangles)), place, &object,
             look && look->Mesh ? LowestOf(Moved(*look->Mesh, look->GetTransform().LocalToWorld())) : Points()});
    }
    return things;
}

float WaterLevelOf(const SceneObject& root)
{
    const SceneObject* water = root.FindChild("Ground/Water");
    // Minus infinity never wins as the highest surface, so a city without water needs no case of
    // its own.
    return water ? water->Find<MeshVisual>()->WorldBounds().Max().Y : -Math::Infinity;
}

/// Such as a parapet, or a quay.
bool StandsOnSomething(const SceneObject& thing, Vector3 foot)
{
    // All hits are needed, because the first may be the thing itself, which is told by its
    // position. The ray begins above the foot and ends 0.08 m below it.
    const auto hits = Physics::CastRayAll({foot + Vector3::Up * HeadHeight, Vector3::Down}, HeadHeight + HighestFoot,
                                          {.Layers = LayerMask::FromStored({"Default", "Building", "Ramp"})});
    return std::ranges::any_of(hits, [&](const CastHit& hit) {
        return hit.Collider->GetTransform().Position() != thing.GetTransform().Position();
    });
}

/// Parts of one landmark, and what a dressing sets into each other on purpose, as towers into a wall.
bool BelongTogether(const SceneObject& a, const SceneObject& b)
{
    // Both objects must have a parent.
    const SceneObject &spawner = *a.Parent(), &other = *b.Parent();
    const bool isOneDressing =
        &spawner != &other && spawner.Parent() == other.Parent() && spawner.Name() == "ZeltSpawnerSpline";
    const bool isOnePlace = a.GetTransform().Position() == b.GetTransform().Position();
    return a.IsBelow(b) || b.IsBelow(a) || isOneDressing || isOnePlace;
}
}

std::vector<Finding> CheckSolids(const SceneObject& root)
{
    std::vector<Thing> things = ThingsIn(root);
    // In this order the search for partners can stop early. If `a` spans 0 to 10 m along X, one
    // that begins at 4 m is compared, and one that begins at 12 m ends the loop, as all after it
    // begin no nearer.
    std::ranges::sort(things, {}, [](const Thing& thing) { return thing.Solid.Box().Min().X; });
    std::vector<Finding> findings;
    for (size_t i = 0; i < things.size(); ++i)
        for (size_t k = i + 1; k < things.size() && things[k].Solid.Box().Min().X < things[i].Solid.Box().Max().X; ++k)
        {
            const Thing &a = things[i], &b = things[k];
            // Woods are thick.
            if (a.Object ? b.Object && BelongTogether(*a.Object, *b.Object) : !b.Object)
                continue;
            if (const std::optional<Vector3> place = a.Solid.MeetingWith(b.Solid))
                findings.push_back({*place, Format("{0} and {1} stand in each other", a.Name(), b.Name())});
        }

    const Terrain* land = root.FindBelow<Terrain>();
    const float water = WaterLevelOf(root);
    for (const Thing& thing : things)
    {
        float highest = 0;
        Vector3 place;
        for (const Vector3 foot : thing.Feet)
        {
            // Beginning at head height finds the ground even if the foot is sunk into it.
            const std::optional<float> ground =
                HeightBelow(foot + Vector3::Up * HeadHeight, GroundLayers() | RoadLayers());
            const float soil = land && land->Covers(foot) ? land->HeightAt(foot) : -Math::Infinity;
            // The highest surface counts: a foot at 5.3 m over ground at 5 m and water at 4 m has
            // a gap of 0.3 m. With nothing below, the gap is infinite.
            const float gap = foot.Y - std::max({ground.value_or(-Math::Infinity), soil, water});
            // Only a foot with a new widest gap costs another ray. The object can be followed
            // because a thing without one has no feet.
            if (gap > std::max(highest, HighestFoot) && !StandsOnSomething(*thing.Object, foot))
            {
                highest = gap;
                place = foot;
            }
        }
        if (highest > 0)
            findings.push_back({place, Format("{0} hovers {1:F2} m over the ground", thing.Name(), highest)});
    }
    return findings;
}
}

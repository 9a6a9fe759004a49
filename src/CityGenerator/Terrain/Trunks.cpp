/*
 * Gives box colliders to the trees near roads, and to no others, to keep their number small. The
 * points of all centre lines are entered into a set of coarse squares, and each tree then looks up
 * the squares around its foot instead of measuring its distance to every point.
 */
#include "CityGenerator/Terrain/Trunks.h"

#include "CityGenerator/Geometry/Surfaces.h"
#include "Engine/Scene/Layers.h"
#include "Engine/Terrain/Terrain.h"

#include <set>

namespace Game::CityGenerator
{
namespace
{
/// Metres, of a tree of scale 1.
constexpr float TrunkRadius = 0.25f;
constexpr float TrunkHeight = 6;
}

void AddTrunks(const Terrain& terrain, const PavedCity& city, float reach, SceneObject& parent)
{
    // A reach of zero would make squares without size, and the search below would never advance.
    if (reach <= 0)
        return;
    // A coarse grid of the places that are near enough: there are thousands of trees and of points on the roads.
    const float side = reach / 4;
    const auto squareOf = [side](Vector3 place) {
        // Rounds down, not towards zero, so that the squares on both sides of the origin stay
        // apart.
        return std::pair(Math::FloorToInt(place.X / side), Math::FloorToInt(place.Z / side));
    };
    std::set<std::pair<int, int>> paved;
    for (const PavedRoad& road : city.Roads)
        for (const Vector3 point : road.CentreLine)
            paved.insert(squareOf(point));

    SceneObject& trunks = CreateObject("Trunks", &parent);
    trunks.SetLayer(Layers::Named("Building"));
    for (const TreeInstance& tree : terrain.Data->Trees())
    {
        const Vector3 foot = terrain.GetTransform().Position() + Scale(tree.Position, terrain.Data->Size());
        bool isNear = false;
        // With a reach of 20 the squares are 5 metres wide, and 9 by 9 places are looked up.
        for (float z = -reach; z <= reach; z += side)
            for (float x = -reach; x <= reach; x += side)
                isNear = isNear || paved.contains(squareOf(foot + Vector3{x, 0, z}));
        if (!isNear)
            continue;
        SceneObject& trunk = CreateObject("Trunk", &trunks);
        trunk.GetTransform().SetPosition(foot);
        // Only the width follows the tree: a width scale of 1.5 gives 0.75 metres.
        const float width = 2 * TrunkRadius * tree.WidthScale;
        trunk.AddComponent<BoxCollider>(Vector3{width, 2 * TrunkHeight, width});
    }
}
}

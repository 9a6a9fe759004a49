#pragma once

#include "CityGenerator/Blocks/Solid.h"
#include "CityGenerator/Terrain/Cover.h"

#include <functional>

namespace Game::CityGenerator
{
/// Takes trees and grass off a terrain. What lies beside the terrain changes nothing on it.
class VegetationClearing
{
public:
    explicit VegetationClearing(Terrain& terrain);
    /// Gives the terrain what is left. The trees keep their order, and stand on the ground as it is now.
    void Apply();

    /// Removes the trees inside; with `removeBoth` also the grass inside, and in the circle around it.
    void RemoveDetailUnderPoly(PointSpan poly, bool removeBoth);
    /// Removes trees and grass inside an intersection.
    void RemoveDetailUnderNode(PointSpan outline);
    /// `middleLine` is a ring.
    void RemoveDetailUnderSideWalk(PointSpan middleLine, float width);
    /// Clears under the connector that a node between two roads is, too.
    void RemoveDetailUnderRoad(PointSpan centreLine, float width);
    /// Removes whatever would grow through a cover or right at its rim.
    void RemoveDetailUnder(const Cover& cover);
    /// Removes the trees that would stand in one of the things, or grow through it.
    void RemoveTreesIn(std::vector<Solid> things);
    /// Clears a square 0.55 radii wide.
    void RemoveGrassAtPoint(Vector3 center, int radius);
    /// Clears only the first layer, and what is nearer than `radius` cells along both axes. The terrain has to be
    /// square.
    void RemoveGrass(Vector3 position, float radius);

private:
    using Where = std::function<bool(Vector3 place)>;
    enum class Plants
    {
        Trees,
        Grass,
        FirstGrass,
    };

    /// Removes the plants at the places that `where` picks, no further than `reach` from `center` along both axes.
    void Clear(Plants plants, Vector3 center, float reach, const Where& where);
    void ClearAlong(PointSpan line, bool isRing, int width, int grassRadius);

    struct Tree
    {
        Vector3 Place;
        size_t Index;
    };

    const Terrain& _terrain;
    TerrainData& _data;
    TerrainGrid _grid;
    std::vector<TreeInstance> _planted;
    /// Those again, from west to east.
    std::vector<Tree> _trees;
    std::vector<bool> _isFelled;
    std::vector<TerrainBlock<uint8_t>> _grass;
};
}

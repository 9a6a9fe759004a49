/*
 * Removes trees and grass under parts of the city. The constructor copies the plants of the
 * terrain, the `Remove` methods mark trees as felled and set grass cells to zero in those copies,
 * and `Apply` writes them back. Most removals go through `Clear`, which narrows the search to a
 * square around a centre and asks a test about each place in it; `RemoveTreesIn` compares solids
 * instead. Nothing reaches the terrain without `Apply`.
 */
#include "CityGenerator/Terrain/VegetationClearing.h"

#include "CityGenerator/Blocks/GroundShapes.h"
#include "Engine/Terrain/Terrain.h"
#include "Runtime/Log.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// Metres beside a road or a sidewalk in which no tree stands.
constexpr float TreeClearance = 1.6f;
constexpr float GrassPatchPerRadius = 0.55f;
constexpr float GrassRadiusPerSideWalk = 1.9f;
/// Metres between the points at which a line clears its surroundings.
constexpr float ClearingStep = 1;

// The distance to the farthest corner, so that a square of this reach holds the whole outline.
// Zero for an empty one.
float ReachOf(PointSpan poly, Vector3 center)
{
    float reach = 0;
    for (const Vector3 point : poly)
        reach = std::max(reach, GroundDistance(center, point));
    return reach;
}
}

VegetationClearing::VegetationClearing(Terrain& terrain)
    : _terrain(terrain), _data(*terrain.Data), _grid(TerrainGrid::Of(terrain)), _planted(_data.Trees()),
      _isFelled(_planted.size())
{
    // Heights are dropped, since places are compared on the ground plane. The index leads back to
    // `_planted` after the sorting, which the binary search in `Clear` relies on.
    for (const TreeInstance& tree : _planted)
        _trees.push_back({_grid.ToWorld(tree.Position).WithY(0), _trees.size()});
    std::ranges::sort(_trees, {}, [](const Tree& tree) { return tree.Place.X; });
    for (int layer = 0; layer < _data.DetailLayerCount(); ++layer)
        _grass.push_back(_data.GetDetailLayer(0, 0, _data.DetailResolution(), _data.DetailResolution(), layer));
}

void VegetationClearing::Apply()
{
    std::vector<TreeInstance> kept;
    for (size_t i = 0; i < _isFelled.size(); ++i)
        if (!_isFelled[i])
            kept.push_back(_planted[i]);
    _data.SetTrees(std::move(kept), true);
    for (int layer = 0; layer < std::ssize(_grass); ++layer)
        _data.SetDetailLayer(0, 0, layer, _grass[layer]);
}

void VegetationClearing::Clear(Plants plants, Vector3 center, float reach, const Where& where)
{
    // Trees are sorted by x, so the search starts at the western edge of the square and stops at
    // the eastern one.
    if (plants == Plants::Trees)
    {
        auto tree = std::ranges::lower_bound(_trees, center.X - reach, {}, [](const Tree& one) { return one.Place.X; });
        for (; tree != _trees.end() && tree->Place.X <= center.X + reach; ++tree)
            if (std::abs(tree->Place.Z - center.Z) <= reach && where(tree->Place))
                _isFelled[tree->Index] = true;
        return;
    }

    const float cells = static_cast<float>(_data.DetailResolution());
    // Turns the square into cells and cuts it to the terrain. With the origin at 0 and 500 cells
    // on 1000 metres, a centre at 101 with a reach of 3 spans 98 to 104 metres, which is cells 49
    // to 52. A square wholly beside the terrain leaves an empty range.
    const Vector3 min = Max(_grid.ToNormalized(center - Vector3::One * reach) * cells, {});
    const Vector3 max = Min(_grid.ToNormalized(center + Vector3::One * reach) * cells, Vector3::One * (cells - 1));
    const size_t layers = plants == Plants::FirstGrass ? std::min<size_t>(_grass.size(), 1) : _grass.size();
    for (int z = Math::CeilToInt(min.Z); z <= max.Z; ++z)
        for (int x = Math::CeilToInt(min.X); x <= max.X; ++x)
            if (where(_grid.ToWorld({x / cells, 0, z / cells}).WithY(0)))
                for (size_t layer = 0; layer < layers; ++layer)
                    _grass[layer].At(x, z) = 0;
}

void VegetationClearing::RemoveDetailUnderPoly(PointSpan poly, bool removeBoth)
{
    const Vector3 center = FindCentroid(poly);
    const float reach = ReachOf(poly, center);
    Clear(Plants::Trees, center, reach, [&](Vector3 place) { return PointInsidePolygon(poly, place); });
    // Rounding can widen the circle, from 7.6 to 8 for example, so the square searched is a metre
    // larger.
    if (removeBoth)
        Clear(Plants::Grass, center, reach + 1, [&](Vector3 place) {
            return Distance(place, center) <= Math::Round(reach) || PointInsideOrOnLinePolygon(poly, place);
        });
}

void VegetationClearing::RemoveDetailUnderNode(PointSpan outline)
{
    const Vector3 center = FindCentroid(outline);
    for (const Plants plants : {Plants::Trees, Plants::Grass})
        Clear(plants, center, ReachOf(outline, center),
              [&](Vector3 place) { return PointInsidePolygon(outline, place); });
}

void VegetationClearing::RemoveDetailUnderSideWalk(PointSpan middleLine, float width)
{
    ClearAlong(middleLine, true, Math::RoundToInt(width), Math::RoundToInt(GrassRadiusPerSideWalk * width));
}

void VegetationClearing::RemoveDetailUnderRoad(PointSpan centreLine, float width)
{
    ClearAlong(centreLine, false, Math::TruncateToInt(width), Math::TruncateToInt(width));
}

void VegetationClearing::ClearAlong(PointSpan line, bool isRing, int width, int grassRadius)
{
    // The width is halved in whole numbers: a road of 7.9 metres comes in as 7, giving 3 + 1.6 =
    // 4.6 metres for trees. Its grass is cleared 7 * 0.55 / 2 = 1.925 metres to each side of a
    // point.
    const float reach = static_cast<float>(width / 2) + TreeClearance;
    for (const Vector3 point : InSteps(line, ClearingStep, isRing))
    {
        RemoveGrassAtPoint(point, grassRadius);
        Clear(Plants::Trees, point, reach, [&](Vector3 place) { return GroundDistance(place, point) <= reach; });
    }
}

void VegetationClearing::RemoveDetailUnder(const Cover& cover)
{
    const auto isCovered = [&](Vector3 place) {
        // Finds the height sample nearest to the place: the middle of a terrain with 513 samples a
        // side is sample 256.
        const Vector3 sample = _grid.ToNormalized(place) * static_cast<float>(_grid.Resolution - 1);
        return cover.LowestAround(Math::RoundToInt(sample.X), Math::RoundToInt(sample.Z)).has_value();
    };
    // Measured from the corner of the terrain, a reach of both sides together takes in all of it.
    for (const Plants plants : {Plants::Trees, Plants::Grass})
        Clear(plants, _grid.Origin, _grid.Size.X + _grid.Size.Z, isCovered);
}

void VegetationClearing::RemoveTreesIn(std::vector<Solid> things)
{
    // Sorted by western edge, only things that start between the tree's western edge less the
    // widest thing and the tree's eastern edge can touch it. For a tree from 50 to 54 and a widest
    // thing of 20, those start between 30 and 54.
    const auto west = [](const Solid& thing) { return thing.Box().Min().X; };
    std::ranges::sort(things, {}, west);
    float widest = 0;
    for (const Solid& thing : things)
        widest = std::max(widest, thing.Box().Size.X);
    for (size_t i = 0; i < _planted.size(); ++i)
    {
        const Solid tree = SolidOf(_terrain, _planted[i]);
        const auto first = std::ranges::lower_bound(things, west(tree) - widest, {}, west);
        const auto end = std::ranges::upper_bound(things, tree.Box().Max().X, {}, west);
        // A tree felled earlier stays felled, and needs no further test.
        _isFelled[i] = _isFelled[i] ||
                       std::any_of(first, end, [&](const Solid& thing) { return tree.MeetingWith(thing).has_value(); });
    }
}

void VegetationClearing::RemoveGrassAtPoint(Vector3 center, int radius)
{
    Clear(Plants::Grass, center, radius * GrassPatchPerRadius / 2, [](Vector3) { return true; });
}

void VegetationClearing::RemoveGrass(Vector3 position, float radius)
{
    // One cell size serves both axes below, which holds only for a square terrain.
    if (_grid.Size.X != _grid.Size.Z)
        return Log::Info("The terrain has to be square");
    if (_grass.empty())
        return;
    // From cells to metres: 3 cells on 1000 metres with 500 cells reach 6 metres.
    const float reach = radius * _grid.Size.X / _data.DetailResolution();
    Clear(Plants::FirstGrass, position, reach, [&](Vector3 place) {
        return std::abs(place.X - position.X) < reach && std::abs(place.Z - position.Z) < reach;
    });
}
}

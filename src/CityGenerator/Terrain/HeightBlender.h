#pragma once

#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Terrain/Cover.h"

#include <functional>

namespace Game::CityGenerator
{
/// The rules that shape a terrain's heights. Under a cover the ground lies just below it; beside a shape it fades from
/// the height of the shape's edge back to its own over twice a radius, which is in metres.
class HeightBlender
{
public:
    /// The heights are 0..1 of the terrain's, and are changed in place.
    HeightBlender(const TerrainGrid& grid, TerrainBlock<float>& heights) : _grid(grid), _heights(heights) {}

    /// Blends along every edge of an anticlockwise polygon; `sidewalkBlend` leaves out the one that closes it.
    void BlendPoly(PointSpan poly, int radius, const Cover& cover, bool sidewalkBlend = false);
    void BlendTerrainAtPolygon(Vector3 a, Vector3 b, int radius, const Cover& cover);

    /// `sideWalkEdge` runs along the road at the sidewalk's top.
    void BlendSideWalk(PointSpan sideWalkEdge, float width, const Cover& cover, float sideWalkHeight);
    /// Under the cover the ground lies `offsetHeight` below it.
    void BlendTerrainAtLine(Vector3 a, Vector3 b, int radius, const Cover& cover, float offsetHeight);
    /// The line half a sidewalk's width from its edge, along which it is blended.
    static Points GeneratePopulation(PointSpan sideWalkEdge, float width);

    /// Roads that join need the same `ends` there, or the ground between their last cross-sections stays as it is.
    void BlendRoad(PointSpan centreLine, float width, const Cover& cover, const EndDirections& ends = {});
    /// Blends the piece between two cross-sections, each from left to right.
    void BlendTerrainOfRoad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, int radius, const Cover& cover);

    /// Fades to the point's height from one radius around it outwards.
    void BlendTerrainAtPoint(Vector3 center, int radius, const Cover& cover);
    /// Blends only what is covered, around the middle of a line.
    void BlendSideWalkAtLine(Vector3 a, Vector3 b, int radius, const Cover& cover);

    /// Brings all ground that is covered to just below its cover.
    void LieUnder(const Cover& cover);
    /// Lowers all ground that would come through the cover, also between the samples at its rim.
    void KeepBelow(const Cover& cover);
    /// Lowers all ground that would come through a surface with creases, which may dip between the samples.
    void KeepBelowCreases(PointSpan triangles);

private:
    class Sample;

    void LowerTo(float height, int x, int z);
    /// Applies a rule to each sample of a square that reaches three radii from its centre. At the terrain's rim the
    /// square is moved inwards.
    void ForPatch(Vector3 center, int radius, const Cover& cover, const std::function<void(Sample&)>& rule);

    TerrainGrid _grid;
    TerrainBlock<float>& _heights;
};
}

/*
 * Shapes a terrain's height samples so that the ground meets roads, sidewalks and lots. The
 * blending methods cut a line into steps and hand each step to ForPatch, which runs a rule on the
 * samples around it; the rule puts a sample under the cover, fades it towards the shape or leaves
 * it. The whole-map methods visit the grid or a surface instead. All of them write into the
 * caller's heights at once, so a later fade starts from what earlier calls left.
 */
#include "CityGenerator/Terrain/HeightBlender.h"

#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Geometry/GroundRays.h"
#include "CityGenerator/Terrain/HeightMapTools.h"
#include "Engine/Base/Format.h"
#include "Runtime/Log.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// A patch is this many radii wide.
constexpr int PatchRadii = 6;
/// Edges of a sidewalk that are no longer than this give no point, in metres.
constexpr float ShortestSideWalkEdge = 0.1618f;

/// Longer lines are walked in steps of this many radii, since a patch has to hold its line and the fade beside it.
float StepFor(int radius, float radii)
{
    // At radius 3 and 4 radii a step is 12 m, within a patch 18 m wide. The lower bound keeps a
    // radius of 0 from giving steps of no length.
    return std::max(radius * radii, 1.0f);
}
}

// One height sample as a rule sees it. It refers to the blender and the cover, so it must not
// outlive the call that made it.
class HeightBlender::Sample
{
public:
    Sample(HeightBlender& blender, const Cover& cover, int x, int z)
        : Place(blender._grid.PlaceOf(x, z)), _blender(blender), _cover(cover), _x(x), _z(z)
    {
    }

    bool IsCovered() const { return _cover.At(_x, _z).has_value(); }
    /// False, and no change, in the open.
    bool LieUnderCover(float depth = GroundClearance)
    {
        // A share of 0 sets the height outright, up or down. The result tells a rule that the
        // sample is settled and needs no fade.
        const std::optional<float> cover = _cover.At(_x, _z);
        if (cover)
            Fade(*cover - depth, 0);
        return cover.has_value();
    }
    /// To a height in the world at a share of 0, and not at all from 1 on.
    void Fade(float target, float share)
    {
        // Works in the 0..1 heights of the terrain: with an origin at 10 and a size of 40, target
        // 30 is 0.5, and a height of 0.3 at share 0.25 becomes 0.45.
        float& height = _blender._heights.At(_x, _z);
        if (share < 1)
            height = Math::Lerp((target - _blender._grid.Origin.Y) / _blender._grid.Size.Y, height, share);
    }

    const Vector3 Place;

private:
    HeightBlender& _blender;
    const Cover& _cover;
    int _x, _z;
};

// A radius of 0 gives an empty range, so the rules that divide by the radius are not run.
void HeightBlender::ForPatch(Vector3 center, int radius, const Cover& cover, const std::function<void(Sample&)>& rule)
{
    const int samples = _grid.Resolution;
    const auto range = [&](int axis) {
        // With 500 samples over 1000 m, radius 5 gives 15 samples; a centre at 0.5 covers 243 to
        // 257, one at the rim 0 to 14. The cap at `samples` keeps the range that
        // CorrectHeightsOffset clamps to from turning negative.
        const int count = std::min(Math::RoundToInt(samples / _grid.Size[axis] * (PatchRadii * radius)), samples);
        const int middle = Math::TruncateToInt(Math::Clamp01(_grid.ToNormalized(center)[axis]) * samples);
        const int first = HeightMapTools::CorrectHeightsOffset(middle - count / 2, count, samples);
        return std::pair(first, first + count);
    };
    const auto [firstX, endX] = range(0);
    const auto [firstZ, endZ] = range(2);
    for (int z = firstZ; z < endZ; ++z)
        for (int x = firstX; x < endX; ++x)
        {
            Sample sample(*this, cover, x, z);
            rule(sample);
        }
}

void HeightBlender::BlendPoly(PointSpan poly, int radius, const Cover& cover, bool sidewalkBlend)
{
    const Points points = InSteps(poly, StepFor(radius, 4), !sidewalkBlend);
    // The index wraps round to close the polygon: four points give four edges, or three with
    // `sidewalkBlend`.
    for (size_t i = 0; i + (sidewalkBlend ? 1 : 0) < points.size(); ++i)
        BlendTerrainAtPolygon(points[i], points[(i + 1) % points.size()], radius, cover);
}

void HeightBlender::BlendTerrainAtPolygon(Vector3 a, Vector3 b, int radius, const Cover& cover)
{
    const Vector3 center = (a + b) / 2;
    ForPatch(center, radius, cover, [&](Sample& sample) {
        // R runs from 0 at `a` to 1 at `b`, and S is above 0 on the right, which is outside an
        // anticlockwise polygon. Samples past `b` on that side fade around the corner, which fills
        // the wedge before the next edge. At radius 5, a sample 4 m beside the edge has share 0.4
        // and so takes 60% of the edge's height.
        const LineOffset at = DistanceToLineR(sample.Place, a, b);
        if (at.S > 0 && at.R > 1)
            sample.Fade(b.Y - GroundClearance, GroundDistance(sample.Place, b) / (2 * radius));
        else if (at.S > 0 && at.R > 0 && at.R < 1 && !sample.LieUnderCover())
            sample.Fade(Math::Lerp(a.Y, b.Y, at.R) - GroundClearance, at.Distance / (2 * radius));
        else if ((at.S == 0 || (at.S < 0 && at.R >= 0 && at.R <= 1)) &&
                 GroundDistance(sample.Place, center) <= 3 * radius)
            sample.LieUnderCover();
    });
}

Points HeightBlender::GeneratePopulation(PointSpan sideWalkEdge, float width)
{
    Points line;
    for (size_t i = 0; i < sideWalkEdge.size(); ++i)
    {
        const bool isClosing = i + 1 == sideWalkEdge.size();
        // The last point has no next one, so its step leads back to the first. That step is not
        // negated below, which keeps the point on the same side of a straight line as the others.
        const Vector3 step = sideWalkEdge[isClosing ? 0 : i + 1] - sideWalkEdge[i];
        if (step.Length() > ShortestSideWalkEdge)
            line.push_back(sideWalkEdge[i] + RightOf(isClosing ? step : -step) * (width / 2));
    }
    return line;
}

void HeightBlender::BlendSideWalk(PointSpan sideWalkEdge, float width, const Cover& cover, float sideWalkHeight)
{
    const int radius = Math::RoundToInt(2 * width);
    // The line is closed, so the way back from its last point to its first is blended too.
    const Points line = InSteps(GeneratePopulation(sideWalkEdge, width), StepFor(radius, 1), true);
    for (size_t k = 0; k < line.size(); ++k)
        BlendTerrainAtLine(line[k], line[(k + 1) % line.size()], radius, cover, sideWalkHeight);
}

void HeightBlender::BlendTerrainAtLine(Vector3 a, Vector3 b, int radius, const Cover& cover, float offsetHeight)
{
    const Vector3 center = (a + b) / 2, besideEnd = b - RightOf(b - a) * static_cast<float>(radius);
    ForPatch(center, radius, cover, [&](Sample& sample) {
        const LineOffset at = DistanceToLineR(sample.Place, a, b);
        if (at.R > 0 && at.R < 1)
        {
            // Measured from the middle of the step, not from the line: at radius 3 the share is
            // 0.5 at 6 m and 1 at 9 m. Steps of one radius make these circles overlap.
            const float distance = GroundDistance(sample.Place, center);
            if (distance <= 3 * radius && !sample.LieUnderCover(offsetHeight))
                sample.Fade(Math::Lerp(a.Y, b.Y, at.R) - GroundClearance, (distance - radius) / (2 * radius));
        }
        else if (at.R > 1 && at.S < 0 && !sample.IsCovered())
            sample.Fade(b.Y - GroundClearance, GroundDistance(sample.Place, besideEnd) / (2 * radius));
    });
}

void HeightBlender::BlendRoad(PointSpan centreLine, float width, const Cover& cover, const EndDirections& ends)
{
    const int radius = Math::TruncateToInt(width);
    const Points line = InSteps(centreLine, StepFor(radius, 2), false);
    // Both sides are indexed along with `line`, so they need a point for each of its points.
    // Neighbouring pieces share a cross-section.
    const Points left = OffsetPath(line, -width / 2, ends), right = OffsetPath(line, width / 2, ends);
    for (size_t i = 0; i + 1 < line.size(); ++i)
        BlendTerrainOfRoad(left[i], right[i], left[i + 1], right[i + 1], radius, cover);
}

void HeightBlender::BlendTerrainOfRoad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, int radius, const Cover& cover)
{
    const Vector3 from = (a + b) / 2, to = (c + d) / 2;
    ForPatch((from + to) / 2, radius, cover, [&](Sample& sample) {
        // A sample right on a cross-section belongs to one quad only; faded twice, it would make a ridge.
        if (DistanceToLineR(sample.Place, c, d).S <= 0 || DistanceToLineR(sample.Place, a, b).S > 0 ||
            sample.LieUnderCover())
            return;
        const float side = DistanceToLineR(sample.Place, from, to).S;
        const LineOffset at = side < 0 ? DistanceToLineR(sample.Place, a, c) : DistanceToLineR(sample.Place, b, d);
        // Both sides take their height from the left edge, so the cross-sections are expected to
        // be level.
        if (side != 0)
            sample.Fade(Math::Lerp(a.Y, c.Y, at.R) - GroundClearance, at.Distance / (2 * radius));
    });
}

void HeightBlender::BlendTerrainAtPoint(Vector3 center, int radius, const Cover& cover)
{
    ForPatch(center, radius, cover, [&](Sample& sample) {
        const float distance = GroundDistance(sample.Place, center);
        // Open ground within one radius keeps its height. At radius 4 the fade has share 0.5 at 8
        // m and ends at 12 m.
        if (distance <= 3 * radius && !sample.LieUnderCover() && distance > radius)
            sample.Fade(center.Y, (distance - radius) / (2 * radius));
    });
}

void HeightBlender::BlendSideWalkAtLine(Vector3 a, Vector3 b, int radius, const Cover& cover)
{
    Log::Info(Format("Blending Terrain Under Object, Border: {0} Radius: {1}", 2 * radius, radius));
    ForPatch((a + b) / 2, radius, cover, [](Sample& sample) { sample.LieUnderCover(); });
}

void HeightBlender::LieUnder(const Cover& cover)
{
    // Unlike KeepBelow, this also raises ground that lies deeper under the cover.
    for (int z = 0; z < _grid.Resolution; ++z)
        for (int x = 0; x < _grid.Resolution; ++x)
            Sample(*this, cover, x, z).LieUnderCover();
}

void HeightBlender::KeepBelow(const Cover& cover)
{
    for (int z = 0; z < _grid.Resolution; ++z)
        for (int x = 0; x < _grid.Resolution; ++x)
        {
            const std::optional<float> over = cover.At(x, z);
            // An open sample next to the cover is limited as well, since the ground slopes between
            // samples and a high one would lift it through the cover's rim.
            if (const std::optional<float> limit = over ? over : cover.LowestAround(x, z))
                LowerTo(*limit - GroundClearance, x, z);
        }
}

void HeightBlender::KeepBelowCreases(PointSpan triangles)
{
    constexpr int Finer = 4;
    // Every fourth fine sample falls on a terrain sample: 5 samples become 17, and fine 16 is
    // terrain 4.
    const Cover surface({_grid.Origin, _grid.Size, (_grid.Resolution - 1) * Finer + 1}, triangles);
    surface.ForEach([&](int x, int z, float height) {
        // The ground at a place is spread out between the samples around it.
        for (const int row : {z / Finer, (z + Finer - 1) / Finer})
            for (const int column : {x / Finer, (x + Finer - 1) / Finer})
                LowerTo(height - GroundClearance, column, row);
    });
}

void HeightBlender::LowerTo(float height, int x, int z)
{
    // Taking the minimum makes the order and the number of calls irrelevant. Only Y of the
    // normalized place is used.
    _heights.At(x, z) = std::min(_heights.At(x, z), _grid.ToNormalized({0, height, 0}).Y);
}
}

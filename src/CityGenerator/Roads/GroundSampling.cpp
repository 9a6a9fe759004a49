/*
 * Reads ground heights with rays cast straight down and uses them in two ways. `GroundSampler`
 * plots a new path by picking the best of a fan of steps at each point, and `ContourPathToTerrain`
 * changes only the heights of a path that exists. A ray may find nothing: the sampler then skips
 * that step, and contouring leaves the point as it is.
 */
#include "CityGenerator/Roads/GroundSampling.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Quaternion.h"

namespace Game::CityGenerator
{
namespace
{
constexpr float FanDegrees = 90;

// Tells whether a point may be lowered as well as raised, which holds for the two ends in any
// case.
bool IsFree(const Points& path, size_t index, bool correctBelowGroundOnly)
{
    return !correctBelowGroundOnly || index == 0 || index + 1 == path.size();
}

// A negative clearance counts as 0 here, so the points end up on the terrain and not below it.
void SetHeightPointAboveTerrain(Points& path, bool correctBelowGroundOnly, float clearance)
{
    for (size_t i = 0; i < path.size(); ++i)
        if (const std::optional<float> terrain = TerrainHeightAt(path[i]))
            if (IsFree(path, i, correctBelowGroundOnly) || path[i].Y < *terrain)
                path[i].Y = *terrain + std::max(0.0f, clearance);
}
}

std::optional<Vector3> GroundSampler::Sample(Vector3 srt, Vector3 dst) const
{
    const Vector3 ahead = (dst - srt).WithY(0).Normalized();
    // This is a diagonal, 45 degrees to the left of the goal. With a range of 2.5 m each step is
    // 3.54 m long over the ground, reaching 2.5 m ahead at the sides of the fan.
    const Vector3 leftmost = (ahead - ZeltUtils::RightOf(ahead)) * FovRange;
    // The climb that each `FovRange` of the way would have on an even slope: 10 m over a distance
    // of 50 m gives 0.5 m for 2.5 m.
    const float evenStep = std::abs(srt.Y - dst.Y) / (Distance(srt, dst) / FovRange);

    std::optional<Vector3> best;
    float bestValue = Math::Infinity;
    float bestAngle = 360;
    for (int i = 0; i < NSample; ++i)
    {
        // 20 rays stand 4.74 degrees apart. A single ray points along the left side of the fan,
        // and the lower limit of 1 keeps it from dividing by zero.
        const float turn = FanDegrees * static_cast<float>(i) / static_cast<float>(std::max(1, NSample - 1));
        const Vector3 step = Quaternion::FromAngleAxis(turn, Vector3::Up) * leftmost;
        const std::optional<float> height = TerrainHeightAt(srt + step);
        if (!height)
            continue;

        const float angle = Angle(ahead, step);
        const bool isEven = SampleType == HeightSample::EvenElevation;
        const float base = SampleType == HeightSample::MinElevation ? 0 : srt.Y;
        const float value = std::abs(std::floor(*height - base) - (isEven ? evenStep : 0));
        // For an even slope the height decides, and the angle only breaks ties. Otherwise a ray
        // must be no worse in both, so a more level step that leads further away from the goal
        // does not replace a straighter one.
        if (isEven ? std::pair(value, angle) < std::pair(bestValue, bestAngle)
                   : angle <= bestAngle && value <= bestValue)
        {
            best = (srt + step).WithY(*height);
            bestValue = value;
            bestAngle = angle;
        }
    }
    if (!best)
        LogSink::Warning("No position found in sampling");
    return best;
}

Points GroundSampler::PlotPath(Vector3 from, Vector3 to) const
{
    Points halves[] = {{from}, {to}};
    // The limit ends the loop even if the two halves never come close: 50 m at a range of 2.5 m
    // allows 20 steps.
    const int steps = Math::FloorToInt(Distance(from, to) / FovRange);
    for (int step = 0; step < steps && Distance(halves[0].back(), halves[1].back()) > 2 * FovRange; ++step)
    {
        // Even steps extend the half that begins at `from`, odd ones the other, each aiming at the
        // other's newest point.
        const std::optional<Vector3> next = Sample(halves[step % 2].back(), halves[1 - step % 2].back());
        if (!next)
            break;
        halves[step % 2].push_back(*next);
    }
    // The second half grew backwards from the goal, so it is added in reverse.
    halves[0].insert(halves[0].end(), halves[1].rbegin(), halves[1].rend());
    return halves[0];
}

std::optional<float> TerrainHeightAt(Vector3 place)
{
    return HeightBelow(place + Vector3::Up * SkyHeight, LayerMask::Of(Layers::Named("Terrain")));
}

void ContourPathToTerrain(Points& path, bool correctBelowGroundOnly, float clearance)
{
    const LayerMask layers = GroundLayers();
    for (size_t i = 0; i < path.size(); ++i)
    {
        // The ray starts just above the point, so that a surface high overhead is not taken for
        // its ground.
        const std::optional<float> ground = HeightBelow(path[i] + Vector3::Up * HeadHeight, layers);
        // No ground below but terrain found from the sky means that the point lies under a hill.
        // The whole path is then set anew, including the points already done.
        if (!ground && TerrainHeightAt(path[i]))
            return SetHeightPointAboveTerrain(path, correctBelowGroundOnly, clearance);
        if (ground && (IsFree(path, i, correctBelowGroundOnly) || *ground > path[i].Y))
            path[i].Y = *ground + clearance;
    }
}
}

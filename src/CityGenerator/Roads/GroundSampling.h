#pragma once

#include "CityGenerator/Geometry/GroundRays.h"
#include "CityGenerator/Geometry/Primitives.h"
#include "Engine/Base/RecordDesc.h"

namespace Game::CityGenerator
{
/// Which step a path over the ground prefers. Heights are compared in whole metres.
enum class HeightSample
{
    EvenElevation,    ///< the one that climbs as an even slope to the goal would
    MinElevationDiff, ///< the most level one
    MinElevation,     ///< the one nearest to height 0
};
DESCRIBE_ENUM(HeightSample, EvenElevation, MinElevationDiff, MinElevation)

/// Finds a way over the terrain, choosing each step from a fan of rays a quarter turn wide.
struct GroundSampler
{
    /// The next point from `srt` towards `dst`; none, with a warning, where the fan finds no terrain.
    std::optional<Vector3> Sample(Vector3 srt, Vector3 dst) const;
    /// Steps from both ends in turn until they meet. Where there is no terrain, the rest of the way is straight.
    Points PlotPath(Vector3 from, Vector3 to) const;

    HeightSample SampleType = HeightSample::EvenElevation;
    /// Half the width of the fan, and how far it reaches ahead at its sides, in metres.
    float FovRange = 2.5f;
    /// Rays in the fan.
    int NSample = 20;
};

/// The height of the terrain at a place, whatever the height of the place itself.
std::optional<float> TerrainHeightAt(Vector3 place);

/// Sets the points `clearance` above the terrain or the helper plane under them. With `correctBelowGroundOnly`, those
/// between the ends are only ever raised. A path that runs deep through a hill is set onto the terrain alone.
void ContourPathToTerrain(Points& path, bool correctBelowGroundOnly, float clearance = -GroundClearance);
}

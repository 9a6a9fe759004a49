/*
 * Turns 16-bit samples into heights, points, normals and triangles in metres. `SampleHeight`
 * scales and clamps, and the other queries get their heights through it, so that neighbours beyond
 * the rim need no case of their own. `Triangles` and `Interpolate` cut a square along the same
 * diagonal and must be changed together, or `HeightAt` would leave the drawn ground.
 */
#include "Engine/Geometry/HeightField.h"

#include "Engine/Base/Format.h"

#include <stdexcept>

namespace Engine
{
HeightField::HeightField(int resolution, Vector3 size) : _resolution(resolution), _size(size)
{
    if (resolution < 2 || resolution > MaxResolution)
        throw std::invalid_argument(Format("Expected 2 to {0} heights a side, got {1}", MaxResolution, resolution));
    if (!size.IsFinite() || std::min({size.X, size.Y, size.Z}) <= 0)
        throw std::invalid_argument(Format("Expected a terrain with a size, got {0} {1} {2}", size.X, size.Y, size.Z));
    // Five samples over 8 m have four gaps of 2 m. At least two samples keep the divisor above 0.
    _spacing = {size.X / (resolution - 1), size.Y, size.Z / (resolution - 1)};
    _samples.resize(static_cast<size_t>(resolution) * resolution);
}

float HeightField::SampleHeight(int x, int z) const
{
    const int last = _resolution - 1;
    // With a full height of 100 the sample 13107 gives 13107 / 65535 * 100 = 20.
    return _samples[Math::Clamp(z, 0, last) * _resolution + Math::Clamp(x, 0, last)] / Top * _size.Y;
}

Vector3 HeightField::SamplePoint(int x, int z) const
{
    const int last = _resolution - 1;
    return {Math::Clamp(x, 0, last) * _spacing.X, SampleHeight(x, z), Math::Clamp(z, 0, last) * _spacing.Z};
}

Vector3 HeightField::SampleNormal(int x, int z) const
{
    const int last = _resolution - 1;
    // Two gaps inside the grid but one at the rim, where `SampleHeight` clamps one of the
    // neighbours too.
    const auto run = [last](int at) { return Math::Clamp(at + 1, 0, last) - Math::Clamp(at - 1, 0, last); };
    const float runX = run(x) * _spacing.X, riseX = SampleHeight(x + 1, z) - SampleHeight(x - 1, z);
    const float runZ = run(z) * _spacing.Z, riseZ = SampleHeight(x, z + 1) - SampleHeight(x, z - 1);
    // This is (-riseX / runX, 1, -riseZ / runZ) times both runs, which spares the divisions.
    return Vector3{-runZ * riseX, runZ * runX, -riseZ * runX}.Normalized();
}

float HeightField::HeightAt(float x, float z) const
{
    const float column = Math::Clamp(x / _spacing.X, 0, _resolution - 1);
    const float row = Math::Clamp(z / _spacing.Z, 0, _resolution - 1);
    // At the far rim this is the last sample; the next one is clamped to it and the fraction is 0.
    const int x0 = Math::FloorToInt(column);
    const int z0 = Math::FloorToInt(row);
    return Interpolate(SampleHeight(x0, z0), SampleHeight(x0 + 1, z0), SampleHeight(x0, z0 + 1),
                       SampleHeight(x0 + 1, z0 + 1), column - x0, row - z0);
}

std::array<Vector3, 6> HeightField::Triangles(int x, int z) const
{
    const Vector3 near = SamplePoint(x, z);
    const Vector3 far = SamplePoint(x + 1, z + 1);
    return {near, SamplePoint(x, z + 1), far, near, far, SamplePoint(x + 1, z)};
}

float HeightField::Interpolate(float x0z0, float x1z0, float x0z1, float x1z1, float x, float z)
{
    // Walks from the lowest corner along two edges of the triangle that holds the point. With the
    // corners 0, 4, 0, 6 at x 0.5 and z 0.25 that is 0 + 4 * 0.5 + 2 * 0.25 = 2.5. On the diagonal
    // both formulas agree.
    return x >= z ? x0z0 + (x1z0 - x0z0) * x + (x1z1 - x1z0) * z : x0z0 + (x0z1 - x0z0) * z + (x1z1 - x0z1) * x;
}
}

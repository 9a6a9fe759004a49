#pragma once

#include "Engine/Base/Vector3.h"

#include <array>
#include <span>
#include <vector>

namespace Engine
{
/// Ground as a square grid of 16-bit heights, from the origin to `Size`. Each square between four samples is two
/// triangles that meet along the diagonal from its lowest x and z to its highest.
class HeightField
{
public:
    static constexpr int MaxResolution = 8193;
    /// The sample that stands for the full height.
    static constexpr float Top = 65535;

    /// Level at height 0. Throws `std::invalid_argument` for fewer than 2 samples a side or a size without volume.
    HeightField(int resolution, Vector3 size);

    /// Samples along each side.
    int Resolution() const { return _resolution; }
    Vector3 Size() const { return _size; }
    /// Metres between two samples along x and z, and the full height.
    Vector3 Spacing() const { return _spacing; }

    /// Row after row along z.
    std::span<uint16_t> Samples() { return _samples; }
    std::span<const uint16_t> Samples() const { return _samples; }

    // Beyond the rim, each of these gives what is at the rim.
    float SampleHeight(int x, int z) const;
    Vector3 SamplePoint(int x, int z) const;
    Vector3 SampleNormal(int x, int z) const;
    /// The height on the triangles; all in metres.
    float HeightAt(float x, float z) const;

    /// The two triangles of the square that begins at a sample, clockwise as seen from above.
    std::array<Vector3, 6> Triangles(int x, int z) const;
    /// The height inside a square, `x` and `z` being 0..1, from those at its corners.
    static float Interpolate(float x0z0, float x1z0, float x0z1, float x1z1, float x, float z);

private:
    int _resolution;
    Vector3 _size;
    Vector3 _spacing;
    std::vector<uint16_t> _samples;
};
}

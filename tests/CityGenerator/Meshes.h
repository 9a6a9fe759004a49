#pragma once

#include "CityGenerator/Geometry/Strips.h"
#include "CityGenerator/Geometry/Surfaces.h"

namespace Testing
{
/// Calls `visit` with the three corners of each triangle.
template <class Visit>
float SumOverTriangles(const Engine::MeshData& mesh, Visit visit)
{
    float sum = 0;
    for (size_t i = 0; i < mesh.Indices.size(); i += 3)
        sum += visit(mesh.Positions[mesh.Indices[i]], mesh.Positions[mesh.Indices[i + 1]],
                     mesh.Positions[mesh.Indices[i + 2]]);
    return sum;
}

/// As seen from a direction; what faces away counts against it.
inline float AreaFacing(const Engine::MeshData& mesh, Engine::Vector3 direction = Engine::Vector3::Up)
{
    return SumOverTriangles(mesh, [=](auto a, auto b, auto c) { return Dot(Cross(b - a, c - a), direction) / 2; });
}

/// Right only for a closed mesh whose triangles all face outwards.
inline float VolumeOf(const Engine::MeshData& mesh)
{
    return SumOverTriangles(mesh, [](auto a, auto b, auto c) { return Dot(a, Cross(b, c)) / 6; });
}

/// Ground of 2 km a side around the origin that rises towards +z.
inline Engine::SceneObject& AddGround(float height = 0, float slope = 0)
{
    using namespace Game::CityGenerator;
    const Points line{{0, height - 1000 * slope, -1000}, {0, height + 1000 * slope, 1000}};
    return AddSurface(nullptr, "Ground", ZeltUtils::CreateRoad(line, 2000), {.Layer = "Terrain", .IsSolid = true});
}
}

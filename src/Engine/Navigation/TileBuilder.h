#pragma once

#include "Engine/Navigation/NavigationMesh.h"

#include <string>
#include <vector>

namespace Engine
{
/// A navigation mesh as the library stores it: squares on a grid, so that a city is built in little memory.
struct TileSet
{
    /// The library's mark on the polygons of byways.
    static constexpr unsigned char BywayArea = 1;

    Vector3 Origin;
    /// The side of a square, in metres.
    float TileSize = 0;
    /// Squares without walkable ground are left out.
    std::vector<std::string> Tiles;
};

/// See `NavigationMesh::Build`.
TileSet BuildTiles(std::span<const Vector3> corners, size_t firstOfByways, const NavigationSettings& settings);
}

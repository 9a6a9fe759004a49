#pragma once

#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Terrain/StoredTerrain.h"

#include <functional>

namespace Engine
{
class SceneObject;
}

namespace Game::CityGenerator
{
class ZeltCell;

/// A road, or the connector that a node between two roads is.
struct PavedRoad
{
    Points CentreLine;
    float Width = 0;
    /// Three corners for each triangle of all its surfaces.
    Points Triangles;
    /// A bridge: the ground is kept below it and is not drawn up to it.
    bool IsRaised = false;
    /// Where a bridge would run if it followed the ground, which is levelled along that line instead.
    Points GroundLine;
    /// How the ends of these lines are cut.
    EndDirections Ends;
};

/// An intersection.
struct PavedNode
{
    Points Outline;
    /// The width of its widest road, in whole metres.
    int MaxRadius = 0;
    Points Triangles;
    bool IsRaised = false;
};

/// All that the ground is fitted to.
struct PavedCity
{
    std::vector<Ref<ZeltCell>> Cells;
    std::vector<PavedNode> Nodes;
    std::vector<PavedRoad> Roads;
    /// None without open water.
    std::optional<float> WaterLevel;
};

/// Hears how many blocks, nodes and roads the ground of the present terrain has yet to be fitted to, and of how many.
using BlendProgress = std::function<void(int curProblems, int totalProblems)>;

/// Fits every terrain to the city: levels it under lots, sidewalks, intersections and roads, hangs foundations under
/// houses that float, and clears trees and grass. It starts from the saved terrains, so it can be repeated, and changes
/// no layer and no collider on its way.
void BlendTerrains(SavedTerrains& terrains, const PavedCity& city, const BlendProgress& progress = nullptr);

/// Three corners for each triangle of the solid colliders on an object and below it.
Points SolidTrianglesOf(const SceneObject& object);
}

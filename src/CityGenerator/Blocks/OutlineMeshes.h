#pragma once

#include "CityGenerator/Blocks/CellSettings.h"
#include "CityGenerator/Geometry/Strips.h"

// What is made of a closed outline that runs anticlockwise from above. All throw `GeometryError`.
namespace Game::CityGenerator
{
namespace MeshGenerator
{
/// A surface inside an outline that faces up, at the heights of the lines.
MeshData CreateLid(PointSpan outLine, std::span<const Points> holes = {});
/// A ring: its top, and an outer and an inner wall that hang from it.
MeshData CreateVolumetricMesh(PointSpan outLine, PointSpan inLine, float height);
/// A lid, and a wall that hangs from it.
MeshData CreateFlatMesh(PointSpan outLine, float height);
}

namespace WallsGenerator
{
/// Stands on the line. With a width it is that thick towards the inside; without, it has a lid.
MeshData ExtrudeWall(PointSpan outsideLine, float height, float width);
/// A wall that is not seen, and too high to jump.
SceneObject& CreateImpassableWallByPoints(PointSpan pointsWall, SceneObject& cell);
}

namespace BorderGenerator
{
MeshData ExtrudeBorder(PointSpan outsideLine, const BorderSettings& settings);
/// Logs and gives none for a border without height or width.
Ref<SceneObject> CreateBorder(PointSpan outsideLine, const BorderSettings& settings, SceneObject& cell);
/// An unseen slope from the line outwards and down.
SceneObject& CreateCurbRamp(PointSpan outsideLine, float width, float height, SceneObject& cell);
}

namespace FootingCellGenerator
{
SceneObject& CreateFootingCell(SceneObject& cell, MeshData floor, bool isPaved);
}
}

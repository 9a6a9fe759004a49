#pragma once

#include "CityGenerator/Geometry/Primitives.h"

namespace Engine
{
class SceneObject;
struct MeshData;
}

namespace Game::CityGenerator
{
/// The ground under each collider of a building, anticlockwise. That of a box is turned with it.
std::vector<Footprint> ColliderRectangles(const SceneObject& building);

/// Whether the edges of two closed polygons meet.
bool EdgesMeet(PointSpan a, PointSpan b);
/// Whether they share ground, whatever their shapes.
bool PolygonsOverlap(PointSpan a, PointSpan b);

/// The height of a triangle above a place; none beside it.
std::optional<float> HeightOnTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 place);
/// The height of the first triangle that lies above or below the place.
std::optional<float> HeightOnMesh(const MeshData& mesh, Vector3 place);
/// The point of a closed outline that is nearest on the ground, at the outline's height.
Vector3 NearestOnRing(PointSpan ring, Vector3 place);
/// The same line with points put in between, so that no two are further apart than `step`. A ring's last edge counts.
Points InSteps(PointSpan line, float step, bool isRing);
}

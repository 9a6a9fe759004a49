#pragma once

#include "Engine/Geometry/Mesh.h"
#include "Runtime/Game.h"

/// Walls along a line of points, with a face to each side. Across a face u counts the points, and v goes from 0 at the
/// bottom to 1 at the top. Fewer than two points make no wall.
namespace Game::BorderGenerator
{
/// The metres that a wall usually reaches above and below its points.
constexpr float Height = 4;
constexpr float DownHeight = 4;

/// The first face stands on the points; the second runs the other way and reaches `downHeight` below them.
MeshData Generate(std::span<const Vector3> points, float height, float downHeight, bool isClosed);
/// Both faces reach `DownHeight` below the points.
MeshData GenerateCampaignRestrictedArea(std::span<const Vector3> points, float height, bool isClosed);
}

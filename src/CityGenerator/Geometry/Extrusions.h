#pragma once

#include "CityGenerator/Geometry/Strips.h"

namespace Game::CityGenerator
{
/// The cross-section of a sidewalk with a curb, in metres.
struct SideWalkSection
{
    RECORD(SideWalkSection)

    /// The height of the walking surface above the path.
    float Height = 0.1618f;
    /// Includes the curb.
    float Width = 5.4f;
    float EdgeWidth = 0.4f;
    /// The height of the curb above the walking surface.
    float EdgeHeight = 0.1f;
};

struct SideWalkMeshes
{
    MeshData Body;
    MeshData Curb;
};

namespace ZeltUtils
{
/// About the upright axis, by the whole angle between forward and the direction.
Quaternion HeadingOf(Vector3 direction);

/// Sweeps a closed profile (x to the right, y up, anticlockwise) along at least two points, and caps both ends.
MeshData ExtrudeRail(PointSpan shape, PointSpan line);

/// Lid and walls of a footprint that lies in a plane of two axes, without a floor. One whose first three corners turn
/// left as seen from above is raised. A footprint that faces neither up, right nor forward gets no lid.
MeshData ExtrudePrint(PointSpan footprint, float depth);

/// The surface between two outlines, raised. Throws what the triangulation throws.
MeshData ExtrudeSideWalk(PointSpan outsideLine, PointSpan insideLine, float sideWalkHeight);

/// Centred on the path, with the curb on its right, or on its left if `leftFacing`.
SideWalkMeshes ExtrudeDetailedSideWalk(PointSpan spline, bool leftFacing, const SideWalkSection& section,
                                       EndDirections ends = {});
}
}

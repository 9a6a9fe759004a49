#pragma once

#include "CityGenerator/Geometry/GroundRays.h"
#include "CityGenerator/Geometry/Primitives.h"
#include "CityGenerator/Geometry/Surfaces.h"

namespace Game::CityGenerator
{
/// What carries a raised road, in metres.
struct SupportSettings
{
    RECORD(SupportSettings)

    /// The width of each wall of the trough that the road lies in. Half of the height is below the road.
    float SideWidth = 1.5f;
    float SideHeight = 6;
    /// The width of a column along the road; its cap is twice as thick.
    float BeamBaseWidth = 2;
    /// The height of the cap.
    float BeamBaseHeight = 3;
    float BeamSpacing = 16;
};

namespace ZeltUtils
{
/// The runs of points that are 0.25 or more above what lies below them, each from the point before it to the one after
/// the first that is low again. Points over nothing are left out.
std::vector<Points> FindRaisedPoints(PointSpan spline, LayerMask ground = GroundLayers());

/// A trough under the path, on columns wherever no road is in their way. Without a material it is of concrete.
SceneObject& GenerateRoadSupport(SceneObject* parent, PointSpan spline, float baseWidth,
                                 const SupportSettings& settings, Ref<Material> material = nullptr);

/// The box stands around the origin, with its sides along `axes`.
MeshData CreateBoxMesh(Vector3 size, Quaternion axes = {}, bool convertFromInches = false);
/// Covers the back of a box on `owner`, such as `CreateBoxMesh` makes, with a plate: its first child, or else a new
/// one.
SceneObject& SetDiamondPlate(SceneObject& owner, const MeshData& box, Ref<Material> material);
}
}

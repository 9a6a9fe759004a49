#pragma once

#include "Client/Navigation/PathModifier.h"
#include "Engine/Base/Vector3.h"
#include "Engine/Scene/Layers.h"

namespace Game
{
class NavigatorSettings;

enum class GroundFindingMethods
{
    Raycast,
    NavigationMesh,
};
DESCRIBE_ENUM(GroundFindingMethods, Raycast, NavigationMesh)

/// Cuts long segments into even pieces and puts the new points on the ground, so that the route follows hills.
class SubdividePathModifier final : public PathModifier
{
    OBJECT_TYPE(SubdividePathModifier)

    void Process(NavigationPath& path) override;

private:
    int PiecesBetween(Vector3 from, Vector3 to) const;
    /// The point itself where there is no ground.
    Vector3 OnGround(Vector3 point) const;

    Ref<NavigatorSettings> _navigationSettings;
    /// Metres by which a segment may be too long.
    float _distanceThreshold = 0.5f;
    GroundFindingMethods _groundFindingMethod = GroundFindingMethods::Raycast;
    /// Metres above a point at which its ray begins, and above the ground at which it then lies.
    float _raycastHeightOffset = 10;
    float _verticalOffset = 0.1f;
    /// Terrain, Road, Building and Ramp.
    LayerMask _groundLayerMask{0x6300};
    /// Metres within which the navigation mesh is looked for.
    float _samplePositionRadius = 10;
};
}

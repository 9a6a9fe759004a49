#pragma once

#include "Client/Zones/BorderGenerator.h"
#include "Engine/Scene/Component.h"

namespace Engine
{
class MeshVisual;
}

namespace Game
{
/// The outline of any zone in the city. The children of its object are the corners, in their order. They are read at
/// the first question, which may come before the object is active, and again after `Refresh`.
class ZoneOutline final : public Component
{
    OBJECT_TYPE(ZoneOutline)

    /// The corners in the world.
    std::span<const Vector3> Points() const;
    /// The mean of the corners.
    Vector3 Center() const;

    /// Whether the point lies inside the outline, and between the heights that the zone sets around its corners.
    bool Contains(Vector3 point) const { return Contains(point, _deltaHeightMin, _deltaHeightMax); }
    /// Whether the point lies inside the outline, above the lowest corner plus `deltaHeightMin` and below the highest
    /// plus `deltaHeightMax`.
    bool Contains(Vector3 point, float deltaHeightMin, float deltaHeightMax) const;

    /// The visual of the zone's wall, to switch, tint or repaint it; none for a zone without one.
    Ref<MeshVisual> Wall() const { return _wall; }
    /// Call it after corners were moved or added.
    void Refresh();

private:
    void OnCreated() override { Refresh(); }

    /// Metres.
    float _deltaHeightMin = -1;
    float _deltaHeightMax = 100;
    /// Is given the wall's mesh.
    Ref<MeshVisual> _wall;
    float _wallHeight = BorderGenerator::Height;
    float _wallDownHeight = 0;
    /// Whether both faces reach below the corners, for a wall over uneven ground.
    bool _isWallSunk = false;

    mutable std::vector<Vector3> _points;
    mutable float _minY = 0;
    mutable float _maxY = 0;
    Mesh _wallMesh;
};
}

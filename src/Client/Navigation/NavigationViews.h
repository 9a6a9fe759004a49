#pragma once

#include "Client/Navigation/NavigationViewBase.h"
#include "Engine/Geometry/Mesh.h"

namespace Engine
{
class InstancedVisual;
class LineVisual;
class MeshVisual;
}

// The ways to show a route in the world.
namespace Game
{
/// A line through all its points.
class NavigationViewLine final : public NavigationViewBase
{
    GAME_COMPONENT(NavigationViewLine, NavigationViewParams)

private:
    void Draw(std::span<const Vector3> ahead, Vector3 player) override;

    Ref<LineVisual> _lineRenderer;
};

/// A low wall of light that begins beside the player.
class NavigationViewRibbonMesh final : public NavigationViewBase
{
    GAME_COMPONENT(NavigationViewRibbonMesh, NavigationViewParams)

    /// What it stands on; empty while nothing is shown.
    const std::vector<Vector3>& ZonePoints() const { return _zonePoints; }

private:
    void Draw(std::span<const Vector3> ahead, Vector3 player) override;
    bool FollowsPlayer() const override { return true; }

    /// Metres.
    float _drawingDistance = 150;
    float _height = 1;
    Ref<MeshVisual> _meshHolder;

    std::vector<Vector3> _zonePoints;
    Mesh _mesh;
};

/// The visual's mesh on each point, facing the next. All are one draw call. The nearest are left out: the rider hides
/// them but for their ends, which would stick out of him like wings.
class NavigationViewInstancedMesh final : public NavigationViewBase
{
    GAME_COMPONENT(NavigationViewInstancedMesh, NavigationViewParams)

private:
    void Draw(std::span<const Vector3> ahead, Vector3 player) override;
    bool FollowsPlayer() const override { return true; }

    /// Metres.
    float _drawDistance = 200;
    Ref<InstancedVisual> _visual;
};
}

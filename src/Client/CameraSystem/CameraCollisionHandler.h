#pragma once

#include "Engine/Physics/Physics.h"
#include "Engine/Scene/Layers.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Camera;
}

namespace Game
{
struct CameraCollisionHandlerParams
{
    /// Its parent is where it wants to be.
    Ref<Engine::Camera> Camera;
    /// No wall may stand between this place and the camera.
    Ref<Transform> Target;
};

/// Keeps walls out of the picture: while something stands between the target and the camera's near plane, it pulls the
/// camera in front of it, and a little away from the side that is blocked. Where that would be inside the rider or his
/// cargo, the camera rises above them.
class CameraCollisionHandler final : public InitializableComponent<CameraCollisionHandlerParams>
{
    GAME_COMPONENT(CameraCollisionHandler, CameraCollisionHandlerParams)

    /// Goes to the free place at once, after the rig was put somewhere else.
    void Snap();
    /// Whether the road ahead matters as much as the camera's subject. If not, a camera that is drawn near looks
    /// straight at that.
    void ShowRoad(bool showsRoad) { _showsRoad = showsRoad; }

protected:
    void Init() override;

private:
    void LateTick();
    /// Relative to where the camera wants to be; none while nothing is in the way.
    std::optional<Vector3> FindFreePlace() const;
    /// How far the camera rises from a place at that distance from the target.
    float FreeHeightAbove(Vector3 place, float distance) const;
    /// What blocks the view; a post does not.
    std::optional<CastHit> FindWall(const Ray& ray, float length) const;
    void TiltToSubject();

    /// What blocks the view.
    LayerMask _layerMask;
    // Metres: the nearest that the camera comes to the target, and its step away from a blocked side.
    float _minDistance = 1.15f;
    /// From here on neither rider nor cargo fills the picture.
    float _clearDistance = 2.3f;
    float _sideOffset = 0.3f;
    // Seconds in which it gives way, and in which it comes back.
    float _collisionSmoothTime = 0.05f;
    float _resetToNormalSmoothTime = 0.5f;

    bool _showsRoad = true;
    Vector3 _cameraVelocity;
};
}

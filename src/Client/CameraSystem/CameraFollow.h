#pragma once

#include "Engine/Base/Vector4.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Camera;
}

namespace Game
{
class BikePhysics;
class CameraBehaviourSettings;
class CameraCollisionHandler;
class CameraFieldOfViewHandler;
class CameraJumpReaction;
class CameraLandReaction;
class CameraNitroReaction;
class IPlayer;
class NitroRuntimeModel;
class NitroVfxCameraController;

/// Where the camera sits on the rig.
struct CameraPreset
{
    RECORD(CameraPreset)

    /// Metres.
    Vector3 Offset;
    /// Degrees, for looking down or to the side.
    Quaternion Rotation;

    bool operator==(const CameraPreset&) const = default;
};

struct CameraFollowParams
{
    Ref<IPlayer> Player;
    /// The rig rests while this is true. It must tell its present value to a new subscriber.
    std::optional<Observable<bool>> IsGarageOpen;
    /// None where there is no nitro.
    Ref<Game::NitroRuntimeModel> NitroRuntimeModel;
};

/// The rig that owns the camera's pose: a root that trails the target and turns with its heading, below it a joint that
/// tilts with the slope, the joints of the reactions, and on those the preset's offset, which carries the camera.
class CameraFollow final : public InitializableComponent<CameraFollowParams>
{
    GAME_COMPONENT(CameraFollow, CameraFollowParams)

    Ref<Camera> GetCamera() const { return _camera; }
    /// The rig begins at its first target, and glides to every later one. None stops it.
    void SetFollowTarget(Ref<Transform> target);
    /// Drops all lag, after the target was put somewhere else.
    void Snap();
    /// The camera glides there.
    void SetPreset(const CameraPreset& preset) { _preset = preset; }
    /// While locked, only the position follows.
    void LockRotation(bool isLocked);

protected:
    void Init() override;

private:
    void OnGarageOpenedChanged(bool isOpened);
    void AimCamera();
    void LateTick();
    Vector3 Goal() const;
    void UpdateSpeedBasedValues(const BikePhysics& bike);
    void UpdatePosition();
    void HandleYaw(bool isGrounded);
    void HandlePitch(bool isGrounded, Vector3 groundNormal);
    void GlideToPreset(float share);

    Ref<Transform> _rootContainer;
    Ref<Transform> _pitchContainer;
    Ref<Transform> _offsetContainer;
    Ref<Camera> _camera;
    /// Kept at the root's goal. Walls are looked for from there: the root itself lags, on a steep ramp into the ground.
    Ref<Transform> _focus;
    Ref<CameraBehaviourSettings> _behaviourSettings;
    // Each may be none.
    Ref<CameraFieldOfViewHandler> _fovHandler;
    Ref<CameraCollisionHandler> _collisionHandler;
    Ref<CameraJumpReaction> _jumpReaction;
    Ref<CameraLandReaction> _landReaction;
    Ref<CameraNitroReaction> _nitroReaction;
    Ref<NitroVfxCameraController> _cameraVfxNitroController;
    /// Metres above the target.
    float _verticalOffset = 1;

    Ref<Transform> _followTarget;
    CameraPreset _preset;
    bool _isRotationLocked = false;
    bool _hasHadTarget = false;
    /// Seconds; they keep their values while there is no bike.
    float _horizontalDamping = 0;
    float _verticalDamping = 0;
    Vector3 _lastGoal;
    Vector3 _velocity;
    Vector4 _pitchVelocity;
    DisposableGroup _whileInCity;
};
}

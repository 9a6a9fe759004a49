#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Camera;
}

namespace Game
{
class CameraFOVSettings;
class IPlayer;

struct CameraFieldOfViewHandlerParams
{
    Ref<Engine::Camera> Camera;
    Ref<IPlayer> Player;
};

/// The one owner of the picture's field of view. It follows the speed while both wheels are on the ground.
class CameraFieldOfViewHandler final : public InitializableComponent<CameraFieldOfViewHandlerParams>
{
    GAME_COMPONENT(CameraFieldOfViewHandler, CameraFieldOfViewHandlerParams)

    const CameraFOVSettings& Settings() const { return *_fovSettings; }
    float CurrentFOV() const;
    bool IsSpeedBasedFovChangeAllowed() const;
    /// Holds the field of view there until `CompleteOverride`.
    void OverrideFOV(float degrees);
    void CompleteOverride() { _isOverridden = false; }

protected:
    void Init() override;

private:
    void FollowSpeed();

    Ref<CameraFOVSettings> _fovSettings;
    /// Seconds.
    float _smoothTime = 0.1f;

    float _smoothDampVelocity = 0;
    bool _isOverridden = false;
};
}

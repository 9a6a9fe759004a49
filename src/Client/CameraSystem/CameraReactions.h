#pragma once

#include "Engine/Base/Curve.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class CameraBehaviourSettings;
class CameraFieldOfViewHandler;
class IPlayer;
class NitroRuntimeModel;

struct CameraReactionParams
{
    Ref<IPlayer> Player;
    Ref<CameraFieldOfViewHandler> FovHandler;
    Ref<Game::NitroRuntimeModel> NitroRuntimeModel;
};

/// A joint of the camera's rig that waits, step by step, for one moment of a jump.
class CameraReactionBase : public InitializableComponent<CameraReactionParams>
{
    INITIALIZABLE(CameraReactionBase, CameraReactionParams)

protected:
    IPlayer& Player() const { return *InputParams().Player; }
    /// Watches from when `isGrounded` turns false until the reaction, a crash, or one step after it has turned true.
    void WatchWhileNot(const ReadOnlyProperty<bool>& isGrounded);

private:
    virtual bool ShouldReact() const = 0;
    virtual void React() = 0;
    /// Returns at once, after a crash or a respawn and when it is disposed.
    virtual void ReturnToRest() = 0;

    DisposableSlot _watch;
    DisposableSlot _release;
};

/// Tilts the camera and widens the view when the bike takes off, the more the longer the flight will be, and takes both
/// back just before it lands.
class CameraJumpReaction final : public CameraReactionBase
{
    GAME_COMPONENT(CameraJumpReaction, CameraReactionParams)

protected:
    void Init() override;

private:
    bool ShouldReact() const override;
    void React() override;
    void ReturnToRest() override;
    void LookForLanding();
    void GlideTo(float fieldOfView, float tilt, float seconds);

    /// Seconds of the way out; and of the way back, which begins when the ground is that near.
    float _reactionDuration = 0.5f;
    float _timeToCollision = 1;
    /// The foreseen seconds of flight at which there is no reaction, and a whole one.
    float _flightDurationMinWeight = 0;
    float _flightDurationMaxWeight = 1;
    /// Degrees of a whole reaction.
    float _fovIncrease = 10;
    float _xAxisRotationOffset = 10;

    float _initialFov = 0;
    DisposableSlot _tilt;
    DisposableSlot _widening;
    DisposableSlot _landingPrediction;
};

/// Dips the camera when the bike hits the ground, the deeper and longer the faster it rides.
class CameraLandReaction final : public CameraReactionBase
{
    GAME_COMPONENT(CameraLandReaction, CameraReactionParams)

protected:
    void Init() override;

private:
    bool ShouldReact() const override;
    void React() override;
    void ReturnToRest() override;

    Ref<CameraBehaviourSettings> _behaviourSettings;
    /// The m/s that one step must take from the fall.
    float _verticalVelocityDeltaThreshold = 0.3f;
    /// A whole dip: metres, seconds, and the share of its depth over the share of its time.
    Vector3 _lowestPoint{0, -1, 0};
    float _duration = 0.5f;
    Curve _customCurve;

    DisposableSlot _dip;
};

/// Widens the view while nitro burns on the ground.
class CameraNitroReaction final : public InitializableComponent<CameraReactionParams>
{
    GAME_COMPONENT(CameraNitroReaction, CameraReactionParams)

protected:
    void Init() override;

private:
    void Tick();

    /// Seconds that it has burnt on the ground.
    float _running = 0;
    float _smooth = 0;
};
}

#include "Client/CameraSystem/CameraFollow.h"

#include "Client/CameraSystem/CameraCollisionHandler.h"
#include "Client/CameraSystem/CameraFieldOfViewHandler.h"
#include "Client/CameraSystem/CameraReactions.h"
#include "Client/CameraSystem/CameraSettings.h"
#include "Client/Nitro/NitroVfxCameraController.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"
#include "Runtime/Extensions/MathExtensions.h"

namespace Game
{
DESCRIBE(CameraPreset, FIELD(Offset), FIELD(Rotation));
DESCRIBE_TYPE(CameraFollow, Component, FIELD(_rootContainer), FIELD(_pitchContainer), FIELD(_offsetContainer),
              FIELD(_camera), FIELD(_focus), FIELD(_behaviourSettings), FIELD(_fovHandler), FIELD(_collisionHandler),
              FIELD(_jumpReaction), FIELD(_landReaction), FIELD(_nitroReaction), FIELD(_cameraVfxNitroController),
              FIELD(_verticalOffset));

namespace
{
/// Per second.
constexpr float PresetGlideRate = 5;

/// The heading alone.
Quaternion GetYAxisRotation(Quaternion rotation)
{
    return Quaternion{0, rotation.Y, 0, rotation.W}.Normalized();
}

/// `SmoothDamp` behind a goal that moved evenly from `from` to `to` during this frame. Were the goal taken to stand
/// still, the lag would depend on the frame's length, and uneven frames would shake the bike in the picture.
float Trail(float current, float from, float to, float& velocity, float smoothTime)
{
    if (Time::Delta() <= 0)
        return current;
    const float goalVelocity = (to - from) / Time::Delta();
    const float steadyLag = goalVelocity * smoothTime;
    velocity -= goalVelocity;
    const float error = Math::SmoothDamp(current - (from - steadyLag), 0, velocity, smoothTime, Time::Delta());
    velocity += goalVelocity;
    return to - steadyLag + error;
}
}

void CameraFollow::Init()
{
    AimCamera();
    AtDispose([this] { _whileInCity.Clear(); });
    if (const auto& isGarageOpen = InputParams().IsGarageOpen)
        isGarageOpen->SampleAtEndOfFrame()
            .Subscribe([this](bool is) { OnGarageOpenedChanged(is); })
            .AddTo(Disposables());
    else
        OnGarageOpenedChanged(false);
}

void CameraFollow::OnGarageOpenedChanged(bool isOpened)
{
    _whileInCity.Clear();
    if (isOpened)
        return;
    if (_fovHandler)
        _fovHandler->Init({.Camera = _camera, .Player = InputParams().Player}).AddTo(_whileInCity);
    const CameraReactionParams reaction{InputParams().Player, _fovHandler, InputParams().NitroRuntimeModel};
    if (_cameraVfxNitroController && reaction.NitroRuntimeModel)
        _cameraVfxNitroController->Init({reaction.NitroRuntimeModel}).AddTo(_whileInCity);
    if (_jumpReaction && _fovHandler)
        _jumpReaction->Init(reaction).AddTo(_whileInCity);
    if (_landReaction)
        _landReaction->Init(reaction).AddTo(_whileInCity);
    if (_nitroReaction && _fovHandler && reaction.NitroRuntimeModel)
        _nitroReaction->Init(reaction).AddTo(_whileInCity);
    Streams::EveryLateFrame().Subscribe([this] { LateTick(); }).AddTo(_whileInCity);
    // After the rig, so that it looks from this frame's place.
    if (_collisionHandler)
        _collisionHandler->Init({.Camera = _camera, .Target = _focus}).AddTo(_whileInCity);
}

void CameraFollow::SetFollowTarget(Ref<Transform> target)
{
    _followTarget = target;
    AimCamera();
    if (!target)
        return;
    _lastGoal = Goal();
    if (!std::exchange(_hasHadTarget, true))
        Snap();
}

void CameraFollow::Snap()
{
    if (!_followTarget)
        return;
    _lastGoal = Goal();
    _velocity = {};
    _pitchVelocity = {};
    _rootContainer->SetPosition(_lastGoal);
    GlideToPreset(1);
    if (!_isRotationLocked)
    {
        _rootContainer->SetRotation(GetYAxisRotation(_followTarget->Rotation()));
        _pitchContainer->SetLocalRotation({});
    }
    _focus->SetPosition(_lastGoal);
    if (_collisionHandler && _collisionHandler->IsInitialized().Value())
        _collisionHandler->Snap();
}

void CameraFollow::LockRotation(bool isLocked)
{
    _isRotationLocked = isLocked;
    AimCamera();
    if (_collisionHandler)
        _collisionHandler->ShowRoad(!isLocked);
}

// A bike's target is a place below the rider. Off the bike it is the rider himself.
void CameraFollow::AimCamera()
{
    _camera->Subject = _isRotationLocked && _followTarget ? _followTarget : _focus;
}

void CameraFollow::LateTick()
{
    if (!_followTarget)
        return;
    const Ref<PlayerBike> bike = InputParams().Player->Bike().Value();
    if (bike)
        UpdateSpeedBasedValues(bike->Physics());
    UpdatePosition();
    GlideToPreset(PresetGlideRate * Time::Delta());
    if (!_isRotationLocked)
    {
        const bool isGrounded = bike && bike->Physics().IsAnyWheelGrounded().Value();
        HandleYaw(isGrounded);
        HandlePitch(isGrounded, bike ? bike->Physics().GetGroundNormal() : Vector3::Up);
    }
    _focus->SetPosition(_lastGoal);
}

Vector3 CameraFollow::Goal() const
{
    return _followTarget->Position() + Vector3::Up * _verticalOffset;
}

// The faster the bike, the more the rig lags: hardly along the ground, but enough in height to swallow bumps.
void CameraFollow::UpdateSpeedBasedValues(const BikePhysics& bike)
{
    const float speed = bike.HorizontalSpeedKilometersPerHour();
    _horizontalDamping = _behaviourSettings->GetHorizontalDampingValue(speed);
    _verticalDamping = _behaviourSettings->GetVerticalDampingValue(speed);
}

void CameraFollow::UpdatePosition()
{
    const Vector3 now = _rootContainer->Position();
    const Vector3 to = Goal();
    const Vector3 from = std::exchange(_lastGoal, to);
    _rootContainer->SetPosition({Trail(now.X, from.X, to.X, _velocity.X, _horizontalDamping),
                                 Trail(now.Y, from.Y, to.Y, _velocity.Y, _verticalDamping),
                                 Trail(now.Z, from.Z, to.Z, _velocity.Z, _horizontalDamping)});
}

void CameraFollow::HandleYaw(bool isGrounded)
{
    const float rate = isGrounded ? _behaviourSettings->SmoothYawRotation : _behaviourSettings->RotationRecenterInAir;
    const Quaternion heading = GetYAxisRotation(_followTarget->Rotation());
    _rootContainer->SetRotation(Lerp(_rootContainer->Rotation(), heading, rate * Time::Delta()));
}

void CameraFollow::HandlePitch(bool isGrounded, Vector3 groundNormal)
{
    const CameraBehaviourSettings& settings = *_behaviourSettings;
    const bool isFlat = std::abs(groundNormal.Y) >= settings.FlatGroundDotThreshold;
    const float slope = isFlat ? 0 : Angle(_followTarget->Forward(), Vector3::Up) - 90;
    const Quaternion tilt = Quaternion::FromAngleAxis(slope, Vector3::Right);
    const Quaternion now = _pitchContainer->LocalRotation();

    if (isGrounded)
        _pitchContainer->SetLocalRotation(SmoothDampTo(now, Lerp(now, tilt, settings.SmoothPitchRotationPercent),
                                                       _pitchVelocity, settings.RotationSmoothDampTime));
    else
        _pitchContainer->SetLocalRotation(Lerp(now, tilt, settings.RotationRecenterInAir * Time::Delta()));
}

void CameraFollow::GlideToPreset(float share)
{
    _offsetContainer->SetLocalPose(Lerp(_offsetContainer->LocalPosition(), _preset.Offset, share),
                                   Lerp(_offsetContainer->LocalRotation(), _preset.Rotation, share));
}
}

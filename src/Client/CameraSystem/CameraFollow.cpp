#include "Client/CameraSystem/CameraFollow.h"

#include "Client/CameraSystem/CameraFieldOfViewHandler.h"
#include "Client/CameraSystem/CameraSettings.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/IPlayer.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"
#include "Runtime/Extensions/MathExtensions.h"

namespace Game
{
DESCRIBE(CameraPreset, FIELD(Offset), FIELD(Rotation));
DESCRIBE_TYPE(CameraFollow, Component, FIELD(_rootContainer), FIELD(_pitchContainer), FIELD(_camera),
              FIELD(_behaviourSettings), FIELD(_fovHandler), FIELD(_verticalOffset));

namespace
{
/// Per second.
constexpr float PresetGlideRate = 5;

/// The heading alone.
Quaternion GetYAxisRotation(Quaternion rotation)
{
    return Quaternion{0, rotation.Y, 0, rotation.W}.Normalized();
}
}

void CameraFollow::Init()
{
    Disposable::FromAction([this] { _whileInCity.Clear(); }).AddTo(Disposables());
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
    Streams::EveryLateFrame().Subscribe([this] { LateTick(); }).AddTo(_whileInCity);
}

void CameraFollow::SetFollowTarget(Ref<Transform> target)
{
    _followTarget = target;
    Snap();
}

void CameraFollow::Snap()
{
    if (!_followTarget)
        return;
    _horizontalVelocity = {};
    _verticalVelocity = 0;
    _pitchVelocity = {};
    _rootContainer->SetPosition(Goal());
    GlideToPreset(1);
    if (_isRotationLocked)
        return;
    _rootContainer->SetRotation(GetYAxisRotation(_followTarget->Rotation()));
    _pitchContainer->SetLocalRotation({});
}

void CameraFollow::LateTick()
{
    const Ref<PlayerBike> bike = InputParams().Player->Bike().Value();
    if (!_followTarget || !bike)
        return;
    UpdatePosition(bike->Physics());
    GlideToPreset(PresetGlideRate * Time::Delta());
    if (_isRotationLocked)
        return;
    HandleYaw(bike->Physics().IsAnyWheelGrounded().Value());
    HandlePitch(bike->Physics());
}

Vector3 CameraFollow::Goal() const
{
    return _followTarget->Position() + Vector3::Up * _verticalOffset;
}

// The faster the bike, the more the rig lags: hardly along the ground, but enough in height to swallow bumps.
void CameraFollow::UpdatePosition(const BikePhysics& bike)
{
    const float speed = bike.HorizontalSpeedKilometersPerHour();
    const Vector3 now = _rootContainer->Position();
    const Vector3 along = SmoothDamp(now, Goal(), _horizontalVelocity,
                                     _behaviourSettings->GetHorizontalDampingValue(speed), Time::Delta());
    const float height = Math::SmoothDamp(now.Y, Goal().Y, _verticalVelocity,
                                          _behaviourSettings->GetVerticalDampingValue(speed), Time::Delta());
    _rootContainer->SetPosition(along.WithY(height));
}

void CameraFollow::HandleYaw(bool isGrounded)
{
    const float rate = isGrounded ? _behaviourSettings->SmoothYawRotation : _behaviourSettings->RotationRecenterInAir;
    const Quaternion heading = GetYAxisRotation(_followTarget->Rotation());
    _rootContainer->SetRotation(Lerp(_rootContainer->Rotation(), heading, rate * Time::Delta()));
}

void CameraFollow::HandlePitch(const BikePhysics& bike)
{
    const CameraBehaviourSettings& settings = *_behaviourSettings;
    const bool isFlat = std::abs(bike.GetGroundNormal().Y) >= settings.FlatGroundDotThreshold;
    const float slope = isFlat ? 0 : Angle(_followTarget->Forward(), Vector3::Up) - 90;
    const Quaternion tilt = Quaternion::FromAngleAxis(slope, Vector3::Right);
    const Quaternion now = _pitchContainer->LocalRotation();

    if (bike.IsAnyWheelGrounded().Value())
        _pitchContainer->SetLocalRotation(SmoothDampTo(now, Lerp(now, tilt, settings.SmoothPitchRotationPercent),
                                                       _pitchVelocity, settings.RotationSmoothDampTime));
    else
        _pitchContainer->SetLocalRotation(Lerp(now, tilt, settings.RotationRecenterInAir * Time::Delta()));
}

void CameraFollow::GlideToPreset(float share)
{
    Transform& camera = _camera->GetTransform();
    camera.SetLocalPose(Lerp(camera.LocalPosition(), _preset.Offset, share),
                        Lerp(camera.LocalRotation(), _preset.Rotation, share));
}
}

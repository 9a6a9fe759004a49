#include "Client/Player/Bike/PlayerBikeView.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/RiderFigure.h"
#include "Engine/Base/Time.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"
#include "Engine/Rendering/Visuals/Ribbons.h"

namespace Game
{
DESCRIBE_TYPE(PlayerBikeView, Component, FIELD(_rotationRoot), FIELD(_frontWheelRotationRoot), FIELD(_fork),
              FIELD(_frontWheel), FIELD(_swingarm), FIELD(_rearWheel), FIELD(_rider), FIELD(_skidMark), FIELD(_smoke),
              FIELD(_dust));

namespace
{
/// In km/h; a slower tyre leaves no mark and raises no dust.
constexpr float SlowestEffectSpeed = 12;

void SetEmitting(ParticleEmitter& emitter, bool isEmitting)
{
    isEmitting ? emitter.Play() : emitter.Stop();
}

Quaternion Pitched(float degrees)
{
    return Quaternion::FromAngleAxis(degrees, Vector3::Right);
}
}

PlayerBikeView::Posture PlayerBikeView::Posture::Of(const BikePhysics& bike)
{
    return {.WheelLift = bike.WheeleeVisualAngle(),
            .Steering = bike.SteerAngle(),
            .FrontTravel = bike.FrontWheel().LocalPositionDelta(),
            .RearTravel = bike.RearWheel().LocalPositionDelta(),
            .FrontSpin = bike.FrontWheel().LocalRotation(),
            .RearSpin = bike.RearWheel().LocalRotation()};
}

PlayerBikeView::Posture PlayerBikeView::Posture::Towards(const Posture& next, float share) const
{
    return {.WheelLift = Math::Lerp(WheelLift, next.WheelLift, share),
            .Steering = Math::Lerp(Steering, next.Steering, share),
            .FrontTravel = Lerp(FrontTravel, next.FrontTravel, share),
            .RearTravel = Lerp(RearTravel, next.RearTravel, share),
            .FrontSpin = Slerp(FrontSpin, next.FrontSpin, share),
            .RearSpin = Slerp(RearSpin, next.RearSpin, share)};
}

void PlayerBikeView::OnCreated()
{
    _forkRestPosition = _fork->LocalPosition();
    InitializableComponentBase::OnCreated();
}

void PlayerBikeView::Init()
{
    const Ref<BikePhysics> bike = InputParams().Physics;
    _rider->Init({.Physics = bike}).AddTo(Disposables());
    bike->OnPhysicsUpdated()
        .Subscribe([this, bike] { _stepBefore = std::exchange(_lastStep, Posture::Of(*bike)); })
        .AddTo(Disposables());
    bike->OnReset().StartWith().Subscribe([this] { Restart(); }).AddTo(Disposables());
}

void PlayerBikeView::Restart()
{
    _stepBefore = _lastStep = Posture::Of(*InputParams().Physics);
    _skidMark->Clear();
}

void PlayerBikeView::OnFrame()
{
    Show(_stepBefore.Towards(_lastStep, Time::PhysicsStepFraction()));
    ShowTyreEffects(*InputParams().Physics);
}

void PlayerBikeView::Show(const Posture& posture) const
{
    _rotationRoot->SetLocalRotation(Pitched(std::min(posture.WheelLift, 0.0f)));
    _frontWheelRotationRoot->SetLocalRotation(Pitched(std::max(posture.WheelLift, 0.0f)));

    _fork->SetLocalPose(_forkRestPosition + posture.FrontTravel,
                        Quaternion::FromAngleAxis(posture.Steering, Vector3::Up));
    _frontWheel->SetLocalRotation(posture.FrontSpin);

    const float armLength = std::abs(_rearWheel->LocalPosition().Z);
    _swingarm->SetLocalRotation(Pitched(Math::Degrees(std::atan2(posture.RearTravel.Y, armLength))));
    _rearWheel->SetLocalRotation(posture.RearSpin);
}

void PlayerBikeView::ShowTyreEffects(const BikePhysics& bike) const
{
    const GroundPhysicMaterial ground = bike.IsOnGroundType().Value();
    const bool isRolling = bike.IsRearWheelGrounded().Value() && bike.WheeleeVisualAngle() <= 0 &&
                           !bike.IsCrashed().Value() && bike.SpeedKilometersPerHour() > SlowestEffectSpeed;
    const bool isDrifting = isRolling && bike.IsDrifting().Value() > 0;
    const bool isLoose = ground == GroundPhysicMaterial::Dirt || ground == GroundPhysicMaterial::Sand;

    // The mark lies flat on the ground however the bike leans.
    _skidMark->GetTransform().SetRotation(Quaternion::FromTo(Vector3::Up, bike.GetGroundNormal()));
    _skidMark->IsEmitting = isDrifting || (isRolling && bike.IsBraking().Value());
    SetEmitting(*_smoke, isDrifting && !isLoose);
    SetEmitting(*_dust, isRolling && isLoose);
}
}

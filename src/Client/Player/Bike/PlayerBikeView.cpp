#include "Client/Player/Bike/PlayerBikeView.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/RiderFigure.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"
#include "Engine/Rendering/Visuals/Ribbons.h"

namespace Game
{
DESCRIBE_TYPE(PlayerBikeView, Component, FIELD(_fork), FIELD(_frontWheel), FIELD(_swingarm), FIELD(_rearWheel),
              FIELD(_rider), FIELD(_skidMark), FIELD(_smoke), FIELD(_dust));

namespace
{
/// In km/h; a slower tyre leaves no mark and raises no dust.
constexpr float SlowestEffectSpeed = 12;

void SetEmitting(ParticleEmitter& emitter, bool isEmitting)
{
    isEmitting ? emitter.Play() : emitter.Stop();
}
}

void PlayerBikeView::OnCreated()
{
    _forkRestPosition = _fork->LocalPosition();
    InitializableComponentBase::OnCreated();
}

void PlayerBikeView::Init()
{
    _rider->Init({.Physics = InputParams().Physics}).AddTo(Disposables());
    InputParams().Physics->OnReset().Subscribe([this] { _skidMark->Clear(); }).AddTo(Disposables());
}

void PlayerBikeView::OnFrame()
{
    MoveRunningGear(*InputParams().Physics);
    ShowTyreEffects(*InputParams().Physics);
}

void PlayerBikeView::MoveRunningGear(const BikePhysics& bike) const
{
    _fork->SetLocalPose(_forkRestPosition + bike.FrontWheel().LocalPositionDelta(),
                        Quaternion::FromAngleAxis(bike.SteerAngle(), Vector3::Up));
    _frontWheel->SetLocalRotation(bike.FrontWheel().LocalRotation());

    const float armLength = std::abs(_rearWheel->LocalPosition().Z);
    const float swing = Math::Degrees(std::atan2(bike.RearWheel().LocalPositionDelta().Y, armLength));
    _swingarm->SetLocalRotation(Quaternion::FromAngleAxis(swing, Vector3::Right));
    _rearWheel->SetLocalRotation(bike.RearWheel().LocalRotation());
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

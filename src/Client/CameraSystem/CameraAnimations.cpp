#include "Client/CameraSystem/CameraAnimations.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Physics/Collider.h"

namespace Game
{
DESCRIBE_TYPE(CameraJumpStateMachineTrigger, StateSignals);
DESCRIBE_TYPE(CameraAnimations, Component, FIELD(_animator));

void CameraAnimations::Init()
{
    const IPlayer& player = *InputParams().Player;
    const auto bind = [this](const Observable<bool>& flag, const char* parameter) {
        flag.Subscribe([this, parameter](bool is) { _animator->SetBool(parameter, is); }).AddTo(Disposables());
    };
    const auto isRamp = [](Ref<Collider> ground) { return ground && ground->GetSceneObject().Tag() == StuntRampTag; };
    bind(player.FrontWheelSurfaceInContact().Map(isRamp), "Jump");
    bind(player.IsAllWheelsGrounded(), "AllWheelsGrounded");
    bind(player.IsAnyWheelGrounded(), "AnyWheelGrounded");

    Observable<float> flightDuration = player.InAirCalculatedTime();
    for (const auto& jump : _animator->FindSignals<CameraJumpStateMachineTrigger>())
        flightDuration = flightDuration.Merge(jump->Entered().Map([] { return 0.0f; }));
    flightDuration.Subscribe([this](float seconds) { _animator->SetFloat("FlightDuration", seconds); })
        .AddTo(Disposables());
}

void CameraAnimations::SetJumpWeight(float weight) const
{
    _animator->SetFloat("JumpWeight", weight);
}

void CameraAnimations::SetLandWeight(float weight) const
{
    _animator->SetFloat("LandWeight", weight);
}

void CameraAnimations::SetBaseLayerWeight(float weight) const
{
    _animator->SetLayerWeight(BaseLayerIndex, weight);
}
}

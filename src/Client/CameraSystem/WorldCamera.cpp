#include "Client/CameraSystem/WorldCamera.h"

#include "Client/Player/Bike/CameraFollowTarget.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"

namespace Game
{
DESCRIBE(CameraPresets, FIELD(Presets), FIELD(ActivePresetIndex));
DESCRIBE_TYPE(WorldCamera, Component, FIELD(_follow), FIELD(_presetsByMode));

void CameraPresets::SwitchToNextPreset()
{
    if (++ActivePresetIndex >= std::ssize(Presets))
        ActivePresetIndex = 0;
}

void WorldCamera::Init()
{
    _follow->Init(InputParams()).AddTo(Disposables());
    InputParams()
        .Player->Bike()
        .Subscribe([this](Ref<PlayerBike> bike) { OnLocalBikeChanged(bike); })
        .AddTo(Disposables());
    AtDispose([this] { _bikeSubscriptions.Clear(); });
}

void WorldCamera::SetCurrentMode(CameraModes mode)
{
    _currentMode = mode;
    _follow->LockRotation(mode != CameraModes::Bike);
    _follow->SetPreset(ActivePresetsCollection().ActivePreset());
}

void WorldCamera::SwitchToNextPreset()
{
    _presetsByMode.At(_currentMode).SwitchToNextPreset();
    _follow->SetPreset(ActivePresetsCollection().ActivePreset());
}

void WorldCamera::OnLocalBikeChanged(Ref<PlayerBike> bike)
{
    _bikeSubscriptions.Clear();
    if (!bike)
        return _follow->SetFollowTarget(nullptr);

    const Ref target = &bike->GetCameraFollowTarget();
    const BikePhysics& physics = bike->Physics();
    physics.IsAnyWheelGrounded()
        .Subscribe([target](bool isGrounded) { target->LockRotation(!isGrounded); })
        .AddTo(_bikeSubscriptions);
    physics.IsCrashed()
        .Subscribe([this](bool isCrashed) { SetCurrentMode(isCrashed ? CameraModes::Ragdoll : CameraModes::Bike); })
        .AddTo(_bikeSubscriptions);
    physics.OnReset()
        .Subscribe([this, target] {
            target->LockRotation(false);
            _follow->Snap();
        })
        .AddTo(_bikeSubscriptions);
    _follow->SetFollowTarget(&target->Target());
}
}

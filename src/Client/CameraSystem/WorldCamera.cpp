/*
 * Steers the follow rig from the player's state: streams of the bike, the rider and the rider's
 * skin lead to `UpdateTarget`, which picks both the mode and the target. The mode in turn picks
 * the preset and whether the rig's rotation is locked. Subscriptions to one bike live in a group
 * of their own, which is emptied whenever the bike changes.
 */
#include "Client/CameraSystem/WorldCamera.h"

#include "Client/Player/Bike/CameraFollowTarget.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Player/Character/PlayerCharacterView.h"

namespace Game
{
DESCRIBE(CameraPresets, FIELD(Presets), FIELD(ActivePresetIndex));
DESCRIBE_TYPE(WorldCamera, Component, FIELD(_follow), FIELD(_presetsByMode));

void CameraPresets::SwitchToNextPreset()
{
    // Wraps round: with three presets the index goes 0, 1, 2, 0.
    if (++ActivePresetIndex >= std::ssize(Presets))
        ActivePresetIndex = 0;
}

void WorldCamera::Init()
{
    // The rig is set up first, since the subscriptions below call it.
    _follow->Init(InputParams()).AddTo(Disposables());
    const IPlayer& player = *InputParams().Player;
    player.Bike().Subscribe([this](Ref<PlayerBike> bike) { OnLocalBikeChanged(bike); }).AddTo(Disposables());
    const auto targetChanges = [](Ref<PlayerCharacter> rider) { // off the bike, the target is a part of the skin
        return rider ? rider->IsOnBike().AsUnit().Merge(rider->View().Skin().AsUnit()) : Observable<>();
    };
    // Only the latest rider is listened to. Without a rider the inner stream is empty, so losing
    // one does not itself update the target.
    player.Character().SwitchToLatest(targetChanges).Subscribe([this] { UpdateTarget(); }).AddTo(Disposables());
    // When the bike is reset, the rider is not yet back on it.
    player.Respawned().Subscribe([this] { _follow->Snap(); }).AddTo(Disposables());
    // This group is not part of `Disposables()`, so it has to be cleared separately.
    AtDispose([this] { _bikeSubscriptions.Clear(); });
}

void WorldCamera::SetCurrentMode(CameraModes mode)
{
    // Stored before the preset is looked up, because `ActivePresetsCollection` reads it.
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
    // Must come before the null check, so that the old bike's callbacks stop also when no new bike
    // follows.
    _bikeSubscriptions.Clear();
    if (!bike)
        return _follow->SetFollowTarget(nullptr);

    const Ref target = &bike->GetCameraFollowTarget();
    const BikePhysics& physics = bike->Physics();
    // In the air the target's rotation is locked, and a wheel on the ground frees it again.
    physics.IsAnyWheelGrounded()
        .Subscribe([target](bool isGrounded) { target->LockRotation(!isGrounded); })
        .AddTo(_bikeSubscriptions);
    physics.OnReset()
        .Subscribe([this, target] {
            // Unlocked before the snap, as a reset can come while the bike is in the air and its
            // target still locked.
            target->LockRotation(false);
            _follow->Snap();
        })
        .AddTo(_bikeSubscriptions);
    UpdateTarget();
}

void WorldCamera::UpdateTarget()
{
    const Ref<PlayerCharacter> rider = InputParams().Player->Character().Value();
    if (rider && !rider->IsOnBike().Value())
    {
        // The crash flag is only read here, not observed, so it counts as it stands when an update
        // is triggered.
        SetCurrentMode(rider->IsCrashed() ? CameraModes::Ragdoll : CameraModes::Character);
        return _follow->SetFollowTarget(&rider->CameraTarget());
    }
    SetCurrentMode(CameraModes::Bike);
    _follow->SetFollowTarget(&InputParams().Player->Bike().Value()->GetCameraFollowTarget().Target());
}
}

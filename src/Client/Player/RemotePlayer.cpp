/*
 * Keeps another player's bike in step with the network. Bind subscribes to all that one binding
 * needs, and from then on Follow runs each frame to sync the pose and decide whether the bike is
 * seen. The two meet in `_isInCity`, which Bind's delayed stream sets, and `_isShown`, which tells
 * Follow whether the bike was in view a frame ago.
 */
#include "Client/Player/RemotePlayer.h"

#include "Client/Nitro/NitroVfxRuntime.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/PlayerFactories.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"

namespace Game
{
namespace
{
/// By then the pose has arrived at which a player has come out of a garage.
constexpr int StateDelayFrames = 30;
}

void RemotePlayer::Bind(NetworkPlayer& networkPlayer, DisposableGroup& binding)
{
    const auto showEmoticon = [this](const std::string& address) {
        if (Bike().Value())
            Bike().Value()->ShowEmoticon(address);
    };
    networkPlayer.SyncEmoticon().OnShowEmoticon().Subscribe(showEmoticon).AddTo(binding);

    const auto& state = networkPlayer.SyncActiveState().CurrentState();
    state.Subscribe([this](Game::UserActiveState now) { SetUserActiveState(now); }).AddTo(binding);
    // Only the flag that Follow reads is fed late, so leaving the city hides the bike 30 frames
    // late as well.
    state.DelayFrames(StateDelayFrames)
        .Subscribe([this](Game::UserActiveState then) { _isInCity = then == UserActiveState::InCity; })
        .AddTo(binding);

    // A bike from the pool stands wherever its last owner left it.
    Bike()
        .Subscribe([this] {
            // With the flag cleared too, Follow takes the new bike for one that is not yet shown
            // and calls SetVisible for it again.
            _isShown = false;
            SetVisible(false);
        })
        .AddTo(binding);
    CustomizationParams()->CustomizationChanged().Subscribe([this] { RespawnBike(); }).AddTo(binding);
    if (WantedBikeId() != 0)
        RespawnBike();

    FollowStunts(networkPlayer, binding);
    NitroVfxRuntime::ShowRemote(this, *Factories().World().Content).AddTo(binding);
    Streams::EveryFrame().Subscribe([this] { Follow(); }).AddTo(binding);
}

int RemotePlayer::WantedBikeId() const
{
    return CustomizationParams() ? CustomizationParams()->BikeId() : 0;
}

void RemotePlayer::FollowStunts(const NetworkPlayer& networkPlayer, DisposableGroup& binding)
{
    const SyncStunt& stunts = networkPlayer.SyncStunt();
    // New stunts and a new bike both need the clips wired again, and the switch drops the wiring
    // before. The empty subscriber is there to keep the stream running.
    Streams::Merge(stunts.OnEquippedStuntChanged(), Bike())
        .Filter([&stunts] { return !stunts.EquippedStunt().IsEmpty(); })
        .SwitchToLatest([this, &stunts] { return WireStunts(stunts.EquippedStunt()); })
        .Subscribe([] {})
        .AddTo(binding);
    stunts.OnShowStunt().Subscribe([this](int button) { PerformStunt(button); }).AddTo(binding);
}

void RemotePlayer::Follow()
{
    if (!Bike().Value() || !_networkPlayer.Value())
        return;
    // The exchange stores the new state and hands back the old. The pose is synced before
    // SetVisible, so that a bike does not appear at its former place.
    const bool wasShown = std::exchange(_isShown, _isInCity && _networkPlayer.Value()->SyncPosition().IsPlaced());
    SyncTransforms(!wasShown);
    if (_isShown != wasShown)
        SetVisible(_isShown);
}
}

#pragma once

#include "Client/Player/Bike/NetworkType.h"
#include "Client/Player/IStuntClipSource.h"
#include "Client/Player/PlayerCore.h"
#include "Engine/Tasks/Task.h"

namespace Game
{
class PlayerFactories;

/// A player of a world: it has its bike and rider made by the factories, and can be bound to a network player.
/// The two are independent, so a player keeps its bike while a reconnect replaces its network player.
class PlayerBase : public PlayerCore
{
public:
    ~PlayerBase() override;

    /// Binds it, in place of the network player before.
    void SetNetworkData(NetworkPlayer& networkPlayer);
    void DisposeNetwork();
    void StartOfflineMode() { DisposeNetwork(); }
    /// Also true while it is not bound.
    bool IsMy() const;
    Ref<NetworkPlayerCustomizationParams> CustomizationParams() const final;
    Ref<ISyncEventParams> EventParams() const final;

    Observable<> WaitUntilBikeAndCharacterReady() const final { return WhenReady(); }
    void Reset(Vector3 position, Quaternion direction, const std::string& reason) final;
    /// An active player has the bike that it should have by now: the own one, the bike that is equipped.
    void SetActive(bool isActive) final;
    /// Whether a bike is on its way.
    bool IsCreating() const { return _creation.IsActive(); }
    void SetUserActiveState(Game::UserActiveState activeState) final;

    void ShowEmoticon(const std::string& emoticonAddress) final;
    /// The emoticons that the own player shows.
    Observable<std::string> OnEmoticonShown() const { return _onEmoticonShown; }

    /// Once bike and rider are ready, it gives them the clips of these stunts, tells the room, delivers and completes.
    Observable<> WireStunts(EquippedStunts equippedStunts);
    /// 0 for none.
    void PerformStunt(int stuntButton);
    void InterruptStunt();

    /// Unbinds it and gives bike and rider back.
    void Dispose();

protected:
    PlayerBase(NetworkType networkType, Ref<PlayerFactories> factories);

    /// Follows the network player that was just bound, for as long as `binding` lasts.
    virtual void Bind(NetworkPlayer& networkPlayer, DisposableGroup& binding) = 0;
    virtual int WantedBikeId() const = 0;

    /// True from `SetActive(false)` until `SetActive(true)`.
    bool IsPutAway() const { return _isPutAway; }
    PlayerFactories& Factories() const { return *_factories; }
    /// Those whose clips were handed out last.
    const EquippedStunts& WiredStunts() const { return _wiredStunts; }
    /// Makes the wanted bike and its rider, unless they are there or on their way.
    void RespawnBike();
    /// The own bike writes its state to the network player, and another's takes it from there.
    void SyncTransforms(bool isForce) const;

private:
    Task<> CreateBikeAndCharacter(int bikeId);
    void DestroyBikeAndCharacter();
    void OverrideStuntClips(const EquippedStunts& equippedStunts);

    NetworkType _networkType;
    Ref<PlayerFactories> _factories;
    ReactiveCommand<std::string> _onEmoticonShown;
    EquippedStunts _wiredStunts;

    bool _isPutAway = false;
    DisposableSlot _creation;
    int _creationBikeId = 0;
    /// Held from when the bike is made; the rider ends with it.
    DisposableSlot _bikeUse;
    DisposableGroup _pendingResets;
    DisposableGroup _networkDisposables;
};
}

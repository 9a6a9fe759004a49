/*
 * Joins two lifetimes that run independently: the binding to a network player, and the bike and
 * rider that the factories make. SetActive and RespawnBike start or drop a single creation task,
 * which awaits the bike, then its rider, and publishes both through TakeUp.
 * DestroyBikeAndCharacter withdraws them through LetGo before it ends the bike's use. Stunts,
 * emoticons and the active state reach the room only from a player that is bound and is the own
 * one.
 */
#include "Client/Player/PlayerBase.h"

#include "Client/Player/PlayerFactories.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Runtime/Log.h"

namespace Game
{
PlayerBase::PlayerBase(NetworkType networkType, Ref<PlayerFactories> factories)
    : _networkType(networkType), _factories(factories)
{
}

PlayerBase::~PlayerBase() = default;

void PlayerBase::SetNetworkData(NetworkPlayer& networkPlayer)
{
    // Ends the binding before, so that handlers of the old network player do not run beside the
    // new ones. The property is set before Bind, which can therefore already read it.
    DisposeNetwork();
    _networkPlayer.SetValue(&networkPlayer);
    Bind(networkPlayer, _networkDisposables);
}

void PlayerBase::DisposeNetwork()
{
    // What Bind attached ends before the null is published, so nothing in that group reacts to the
    // unbinding.
    _networkDisposables.Clear();
    _networkPlayer.SetValue(nullptr);
}

bool PlayerBase::IsMy() const
{
    return !_networkPlayer.Value() || _networkPlayer.Value()->IsMy();
}

Ref<NetworkPlayerCustomizationParams> PlayerBase::CustomizationParams() const
{
    return _networkPlayer.Value() ? &_networkPlayer.Value()->PlayerCustomization().CustomizationParams() : nullptr;
}

Ref<ISyncEventParams> PlayerBase::EventParams() const
{
    return _networkPlayer.Value() ? &_networkPlayer.Value()->Events() : nullptr;
}

void PlayerBase::SyncTransforms(bool isForce) const
{
    if (_networkPlayer.Value() && Bike().Value())
        Bike().Value()->Physics().SyncPlayerNetworkData(_networkPlayer.Value()->SyncBykePhysicks(), isForce);
}

void PlayerBase::SetUserActiveState(Game::UserActiveState activeState)
{
    PlayerCore::SetUserActiveState(activeState);
    // IsMy is also true without a network player, so the pointer needs a check of its own before
    // it is used below.
    if (!_networkPlayer.Value() || !IsMy())
        return;
    // A subscriber may have set another state meanwhile.
    SyncPlayerActiveState& room = _networkPlayer.Value()->SyncActiveState();
    UserActiveState().Value() == UserActiveState::InCity ? room.SetInCityState() : room.SetInGarageState();
}

void PlayerBase::SetActive(bool isActive)
{
    // Set before anything is made or destroyed, so that subclasses called on the way see the new
    // state.
    _isPutAway = !isActive;
    if (isActive)
        return RespawnBike();
    // Stops a creation first, or it could finish later and publish a bike for a player that was
    // put away.
    _creation.Clear();
    DestroyBikeAndCharacter();
}

void PlayerBase::RespawnBike()
{
    const int bikeId = WantedBikeId();
    // The id counts too: with bike 3 on its way and 3 wanted the call returns, but with 5 wanted
    // the creation of 3 is dropped and that of 5 starts.
    const bool isOnItsWay = IsCreating() && _creationBikeId == bikeId;
    if (isOnItsWay || (Bike().Value() && Bike().Value()->Id() == bikeId))
        return;
    _creation.Clear();
    _creationBikeId = bikeId;
    _creation = CreateBikeAndCharacter(bikeId);
}

Task<> PlayerBase::CreateBikeAndCharacter(int bikeId)
{
    Log::Info(Format("CreateBikeAndCharacter Start {0}sec", Time::RealNow()));
    DestroyBikeAndCharacter();

    const PlayerObjectParams owner{.BikeID = bikeId, .NetworkType = _networkType, .Player = this};
    const auto bikeCreation = _factories->BikeFactory().Create({owner, _factories->BikeViewSkinFactory()});
    const Ref<PlayerBike> bike = co_await bikeCreation;
    // The old bike is gone by now, so without a preset the player is left with neither bike nor
    // rider.
    if (!bike)
        co_return;
    // Held before the rider is awaited: if the creation is dropped during that wait,
    // DestroyBikeAndCharacter still gives back this bike, which was not yet published.
    _bikeUse = bike->AsDisposable();

    const auto characterCreation =
        _factories->CharacterFactory().Create({owner, _factories->CharacterViewSkinFactory(), bike});
    const Ref<PlayerCharacter> character = co_await characterCreation;
    // The rider is a child of the bike, and must be off it before the bike is put away.
    character->AddTo(bike->Disposables());

    // Nothing is published until both are made, so the player reads as having no bike during both
    // waits.
    TakeUp(*bike, *character);
    Log::Info(Format("CreateBikeAndCharacter finish {0}sec", Time::RealNow()));
}

void PlayerBase::DestroyBikeAndCharacter()
{
    // Subscribers and relays let go while the objects are still in use; only then does the bike
    // end, and the rider with it.
    LetGo();
    _bikeUse.Clear();
}

void PlayerBase::Reset(Vector3 position, Quaternion direction, const std::string& reason)
{
    // Without a bike the reset waits for the next one, which is why the arguments are captured by
    // value. Resets asked for meanwhile are all kept until then or until Dispose.
    Bike()
        .First([](Ref<PlayerBike> bike) { return bike != nullptr; })
        .Subscribe([this, position, direction, reason] {
            ResetBikeAndCharacter(position, direction);
            _respawned.Execute(reason);
        })
        .AddTo(_pendingResets);
}

void PlayerBase::ShowEmoticon(const std::string& emoticonAddress)
{
    // An unbound player passes as the own one, so emoticons also show offline, where only the
    // sending is left out.
    if (!Bike().Value() || !IsMy())
        return;
    if (_networkPlayer.Value())
        _networkPlayer.Value()->SyncEmoticon().ShowEmoticon(emoticonAddress);
    Bike().Value()->ShowEmoticon(emoticonAddress);
    _onEmoticonShown.Execute(emoticonAddress);
}

Observable<> PlayerBase::WireStunts(EquippedStunts equippedStunts)
{
    // The work sits inside Map, so the clips are handed out when readiness reaches a subscriber,
    // and not by the call itself.
    return WhenReady().Map([this, equippedStunts = std::move(equippedStunts)] {
        OverrideStuntClips(equippedStunts);
        return Unit();
    });
}

void PlayerBase::OverrideStuntClips(const EquippedStunts& equippedStunts)
{
    const Ref<IStuntClipSource> source = _factories->StuntClipSource;
    // Needs a bike and a rider, which WhenReady has ensured. Without a source or clips nothing
    // changes: the stunts wired before stay recorded and the room is not told.
    const auto clips = source ? source->GetStuntClips(equippedStunts, Bike().Value()->Id()) : std::nullopt;
    if (!clips)
        return;
    _wiredStunts = equippedStunts;
    Bike().Value()->OverrideClips(clips->Bike);
    Character().Value()->OverrideClips(clips->Character);
    if (_networkPlayer.Value() && IsMy())
        _networkPlayer.Value()->SyncStunt().ChangeEquippedStunt(equippedStunts);
}

void PlayerBase::PerformStunt(int stuntButton)
{
    if (Bike().Value())
        Bike().Value()->SetStuntButton(stuntButton);
    if (Character().Value())
        Character().Value()->SetStuntButton(stuntButton);
    // Another's player shows the stunt here but does not send it.
    if (_networkPlayer.Value() && IsMy())
        _networkPlayer.Value()->SyncStunt().ShowStunt(stuntButton);
}

void PlayerBase::InterruptStunt()
{
    if (Bike().Value())
        Bike().Value()->InterruptStunt();
    if (Character().Value())
        Character().Value()->InterruptStunt();
}

void PlayerBase::Dispose()
{
    // The creation and the waiting resets end first, so that neither can act on a player that is
    // being taken apart.
    _creation.Clear();
    _pendingResets.Clear();
    DisposeNetwork();
    DestroyBikeAndCharacter();
}
}

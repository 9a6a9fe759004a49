/*
 * Gives typed access to the synced parts of one player. AttachComponents passes each reference to
 * Attach with its id, and the getters then dereference these without a null check, so they may be
 * used only after attaching. A new part needs a field here and an Attach call, plus a getter if
 * other code is to reach it.
 */
#pragma once

#include "RealtimeNetwork/Sync/NetworkPlayerEventParams.h"
#include "RealtimeNetwork/Sync/SyncBikePhysics.h"
#include "RealtimeNetwork/Sync/SyncPlayerCustomizationParams.h"
#include "RealtimeNetwork/Sync/SyncPlayerStates.h"
#include "RealtimeNetwork/Sync/SyncPosition.h"
#include "RealtimeNetwork/Sync/SyncStunt.h"
#include "RealtimeNetwork/Tree/RootNetworkContainerComponent.h"

namespace Game
{
/// A player as the room knows them; its `Id` is the realtime id. The local player's pose is whatever the game writes
/// to this object's transform; another player's transform follows what arrives.
class NetworkPlayer final : public RootNetworkContainerComponent
{
    // No access label stands before the getters; the macro leaves the section public for them.
    GAME_COMPONENT(NetworkPlayer, NetworkContainerParams)

    Game::SyncPosition& SyncPosition() const { return *_position; }
    SyncBikePhysics& SyncBykePhysicks() const { return *_bikePhysics; }
    // The `Game::` is needed wherever a getter has the name of its type, because inside the class
    // the bare name means the getter. SyncBykePhysicks is spelled differently from its type and
    // does without.
    Game::SyncStunt& SyncStunt() const { return *_stunt; }
    SyncPlayerCustomizationParams& PlayerCustomization() const { return *_customization; }
    SyncRemoteEmoticonsShower& SyncEmoticon() const { return *_emoticon; }
    SyncPlayerActiveState& SyncActiveState() const { return *_activeState; }
    SyncNitroActivity& NitroActivity() const { return *_nitroActivity; }
    SyncNitroCustomization& NitroCustomization() const { return *_nitroCustomization; }
    Game::SyncPlayerCargo& SyncPlayerCargo() const { return *_cargo; }
    Game::SyncPlayerGender& SyncPlayerGender() const { return *_gender; }
    NetworkPlayerEventParams& Events() const { return *_events; }
    EventRegisterCommand& RegisterCommand() const { return *_register; }
    EventUnregisterCommand& UnregisterCommand() const { return *_unregister; }
    Game::SyncEventScoresCommand& SyncEventScoresCommand() const { return *_scores; }

    // A plain value and not an attached component: it has no component id, and Send on this node
    // does not write it through AttachComponents' parts.
    Game::PlayerInfo PlayerInfo;

private:
    // Private here, as it is a step for the base class to run and not for users of a player.
    void AttachComponents() override;

    Ref<Game::SyncPosition> _position;
    Ref<SyncBikePhysics> _bikePhysics;
    Ref<Game::SyncStunt> _stunt;
    Ref<SyncPlayerCustomizationParams> _customization;
    Ref<SyncRemoteEmoticonsShower> _emoticon;
    Ref<SyncPlayerActiveState> _activeState;
    Ref<SyncNitroActivity> _nitroActivity;
    Ref<SyncNitroCustomization> _nitroCustomization;
    Ref<Game::SyncPlayerCargo> _cargo;
    Ref<Game::SyncPlayerGender> _gender;
    Ref<NetworkPlayerEventParams> _events;
    Ref<EventRegisterCommand> _register;
    Ref<EventUnregisterCommand> _unregister;
    Ref<Game::SyncEventScoresCommand> _scores;
    // Has no getter, so users of this class cannot reach it directly; it is attached under its own
    // id like the rest.
    Ref<EventReadyToStartCommand> _readyToStart;
};
}

#pragma once

#include "RealtimeNetwork/Sync/SyncComponent.h"

// The messages of a player's part in a timed event. `NetworkPlayerEventParams` sends them and draws the conclusions.
namespace Game
{
class EventRegisterCommand final : public SyncComponent<Realtime::EventRegisterPayload>
{
    GAME_COMPONENT(EventRegisterCommand, NetworkContainerParams)

    void SendCommand(std::string uuid, std::string eventId) { Publish({std::move(uuid), std::move(eventId)}); }
    /// The registration that has arrived; empty while the player is not registered.
    const ReadOnlyProperty<Realtime::EventRegisterPayload>& OnRegisterNewPlayer() const { return _registration; }
    /// Clears the registration and sends nothing. The same one then counts as new, and newcomers hear of none.
    void Forget();

    void ResendData() override;

private:
    void Apply(Realtime::EventRegisterPayload received) override { _registration.SetValue(std::move(received)); }
    void Reset() override { Apply({}); }

    ReactiveProperty<Realtime::EventRegisterPayload> _registration;
};

class EventUnregisterCommand final : public SyncComponent<Realtime::EventUnregisterPayload>
{
    GAME_COMPONENT(EventUnregisterCommand, NetworkContainerParams)

    void SendCommand(std::string eventId) { Publish({std::move(eventId)}); }
    /// The event that the last message named.
    const std::string& EventId() const { return _state.EventId; }

    /// Sends nothing: a repeated message would undo a later registration.
    void ResendData() override {}
};

class SyncEventScoresCommand final : public SyncComponent<Realtime::EventScoresPayload>
{
    GAME_COMPONENT(SyncEventScoresCommand, NetworkContainerParams)

    int32_t Scores() const { return _state.Scores; }
    void SendCommand(int32_t scores) { Publish({scores}); }
    /// The scores that have arrived.
    const ReadOnlyProperty<int32_t>& OnPlayerScoresUpdated() const { return _receivedScores; }

private:
    void Apply(Realtime::EventScoresPayload received) override;
    void Reset() override { Apply({}); }

    ReactiveProperty<int32_t> _receivedScores;
};

class EventReadyToStartCommand final : public SyncComponent<Realtime::EventReadyPayload>
{
    GAME_COMPONENT(EventReadyToStartCommand, NetworkContainerParams)

    const ReadOnlyProperty<bool>& ReadyToStartPlayer() const { return _readyToStartPlayer; }
    /// Sets the value on any player, and sends it for the local one.
    void SendCommand(bool isReady);

private:
    void Apply(Realtime::EventReadyPayload received) override { _readyToStartPlayer.SetValue(received.IsReady); }
    void Reset() override { Apply({}); }

    ReactiveProperty<bool> _readyToStartPlayer;
};
}

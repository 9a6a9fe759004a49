#pragma once

#include "RealtimeNetwork/Sync/SyncComponent.h"

// The messages of a player's part in a timed event. `NetworkPlayerEventParams` sends them and draws the conclusions.
namespace Game
{
class EventRegisterCommand final : public SyncComponent<Realtime::EventRegisterPayload>
{
    GAME_COMPONENT(EventRegisterCommand, NetworkContainerParams)

    void SendCommand(std::string uuid, std::string eventId) { Publish({std::move(uuid), std::move(eventId)}); }
    /// What has arrived; empty while the player is not registered.
    const ReadOnlyProperty<Realtime::EventRegisterPayload>& OnRegisterNewPlayer() const { return _registration; }
    /// Sends nothing. The same registration then counts as new, and newcomers hear of none.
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
    /// What the last message said.
    const std::string& EventId() const { return _state.EventId; }

    /// Repeated, it would undo a later registration.
    void ResendData() override {}
};

class SyncEventScoresCommand final : public SyncComponent<Realtime::EventScoresPayload>
{
    GAME_COMPONENT(SyncEventScoresCommand, NetworkContainerParams)

    int32_t Scores() const { return _state.Scores; }
    void SendCommand(int32_t scores) { Publish({scores}); }
    /// What has arrived.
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

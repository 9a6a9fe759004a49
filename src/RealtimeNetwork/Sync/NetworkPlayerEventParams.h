#pragma once

#include "RealtimeNetwork/Sync/EventCommands.h"

namespace Game
{
struct PlayerEventInfo
{
    bool IsSameParticipant(const PlayerEventInfo& other) const { return UUID == other.UUID; }

    /// The id of a component within its player, and so the same for all players: it tells nobody apart.
    int64_t NetID = 0;
    int32_t Scores = 0;
    std::string UUID;
};

/// What an event's mission sees of the local player's part in it.
class ISyncEventParams
{
public:
    virtual const std::string& UUID() const = 0;
    /// Empty outside an event.
    virtual const std::string& CurrentEventId() const = 0;
    virtual void RegisterToEvent(std::string eventId, std::string uuid) = 0;
    virtual void UnregisterFromEvent(std::string eventId) = 0;
    virtual void SyncEventScores(int32_t scores) = 0;
    virtual void ClearEventScores() = 0;
    virtual void OnEventCanceled() = 0;
    virtual void ReadyToStartEvent() = 0;

protected:
    ~ISyncEventParams() = default;
};

/// A player's part in a timed event. Being ready lasts for one event: registering, unregistering and the event's end
/// all take it back.
class NetworkPlayerEventParams final : public NetworkContainerComponent, public ISyncEventParams
{
    GAME_COMPONENT(NetworkPlayerEventParams, NetworkContainerParams)

    const std::string& UUID() const override { return _uuid; }
    const std::string& CurrentEventId() const override { return _currentEventId; }
    bool IsCurrentEventActive() const { return !_currentEventId.empty(); }
    int32_t CurrentEventScores() const { return _currentEventScores; }
    bool IsReadyToStart() const { return _readyToStartCommand->ReadyToStartPlayer().Value(); }

    /// A remote player has registered.
    const ReadOnlyProperty<PlayerEventInfo>& OnParticipantAdded() const { return _onParticipantAdded; }
    /// Being ready has changed, or a remote player's scores have, or that player has unregistered.
    const ReadOnlyProperty<PlayerEventInfo>& OnParticipantUpdated() const { return _onParticipantUpdated; }

    void RegisterToEvent(std::string eventId, std::string uuid) override;
    void UnregisterFromEvent(std::string eventId) override;
    void SyncEventScores(int32_t scores) override;
    void ClearEventScores() override { SyncEventScores(0); }
    void ReadyToStartEvent() override { _readyToStartCommand->SendCommand(true); }
    void OnEventCanceled() override { OnEventCompleted(); }
    void OnEventCompleted();

    /// Sends nothing: its commands tell a newcomer all there is.
    void ResendData() override {}

private:
    void Init() override;
    void OnRegisterNewPlayer(const Realtime::EventRegisterPayload& registration);
    void OnPlayerUnregistered();
    void OnPlayerScoresUpdated(int32_t scores);
    void TakeReadyBack();
    void AnnounceUpdate() { _onParticipantUpdated.SetValueAndNotify(Info()); }
    PlayerEventInfo Info() const { return {Id(), _currentEventScores, _uuid}; }

    Ref<EventRegisterCommand> _registerCommand;
    Ref<EventUnregisterCommand> _unregisterCommand;
    Ref<SyncEventScoresCommand> _syncEventScoresCommand;
    Ref<EventReadyToStartCommand> _readyToStartCommand;

    std::string _uuid;
    std::string _currentEventId;
    int32_t _currentEventScores = 0;
    ReactiveProperty<PlayerEventInfo> _onParticipantAdded;
    ReactiveProperty<PlayerEventInfo> _onParticipantUpdated;
};
}

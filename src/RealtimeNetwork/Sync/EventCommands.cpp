#include "RealtimeNetwork/Sync/EventCommands.h"

namespace Game
{
DESCRIBE_TYPE(EventRegisterCommand, NetworkContainerComponent);
DESCRIBE_TYPE(EventUnregisterCommand, NetworkContainerComponent);
DESCRIBE_TYPE(SyncEventScoresCommand, NetworkContainerComponent);
DESCRIBE_TYPE(EventReadyToStartCommand, NetworkContainerComponent);

void EventRegisterCommand::Forget()
{
    _state = {};
    _registration.SetValue({});
}

void EventRegisterCommand::ResendData()
{
    if (!_state.EventId.empty())
        Send();
}

void EventRegisterCommand::Dispose()
{
    Forget();
    SyncComponent::Dispose();
}

void SyncEventScoresCommand::Apply(Realtime::EventScoresPayload received)
{
    _state = received;
    _receivedScores.SetValue(received.Scores);
}

void SyncEventScoresCommand::Dispose()
{
    _receivedScores.SetValue(0);
    SyncComponent::Dispose();
}

void EventReadyToStartCommand::SendCommand(bool isReady)
{
    Publish({isReady});
    _readyToStartPlayer.SetValue(isReady);
}

void EventReadyToStartCommand::Dispose()
{
    _readyToStartPlayer.SetValue(false);
    SyncComponent::Dispose();
}
}

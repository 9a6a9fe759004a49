/*
 * Describes the four event commands and keeps two things in step: the state that can be sent
 * again, and the value that subscribers see.
 */
#include "RealtimeNetwork/Sync/EventCommands.h"

namespace Game
{
DESCRIBE_TYPE(EventRegisterCommand, NetworkContainerComponent);
DESCRIBE_TYPE(EventUnregisterCommand, NetworkContainerComponent);
DESCRIBE_TYPE(SyncEventScoresCommand, NetworkContainerComponent);
DESCRIBE_TYPE(EventReadyToStartCommand, NetworkContainerComponent);

void EventRegisterCommand::Forget()
{
    // With the event id gone, `ResendData` has nothing to repeat.
    _state = {};
    _registration.SetValue({});
}

void EventRegisterCommand::ResendData()
{
    if (!_state.EventId.empty())
        Send();
}

void SyncEventScoresCommand::Apply(Realtime::EventScoresPayload received)
{
    _state = received;
    _receivedScores.SetValue(received.Scores);
}

void EventReadyToStartCommand::SendCommand(bool isReady)
{
    Publish({isReady});
    _readyToStartPlayer.SetValue(isReady);
}
}

/*
 * Watches a bike frame by frame from StartInteracting on, and fires once when it stands and no
 * window has the keys. After that it waits until its owner sets another state.
 */
#include "Client/Missions/PointInteractingStateMachine.h"

#include "Client/UI/Windows/KeyFocus.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
PointInteractingStateMachine::PointInteractingStateMachine(const Observable<bool>& isMoving)
{
    _movement = isMoving.Subscribe([this](bool value) { _isMoving = value; });
}

void PointInteractingStateMachine::StartInteracting()
{
    _pointState = PointStates::AwaitingForCompleteStop;
    // A second start resets the state but keeps the running watch, so there is never more than
    // one.
    if (!_watch.IsActive())
        _watch = Streams::EveryFrame().Subscribe([this] { Update(); });
}

void PointInteractingStateMachine::StopInteracting()
{
    CompleteInteraction();
    _pointState = PointStates::AwaitingForCompleteStop;
}

void PointInteractingStateMachine::Update()
{
    if (_pointState == PointStates::AwaitingToMove && _isMoving)
    {
        _pointState = PointStates::AwaitingForCompleteStop;
    }
    else if (_pointState == PointStates::AwaitingForCompleteStop && !_isMoving && !KeyFocus::IsTaken().Value())
    {
        // Set before firing, so that a state which a listener sets in response is not overwritten.
        _pointState = PointStates::Interacting;
        _interact.Execute();
    }
}
}

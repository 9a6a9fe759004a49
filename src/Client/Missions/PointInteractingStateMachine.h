#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Game.h"

namespace Game
{
enum class PointStates
{
    AwaitingForCompleteStop, ///< ready: once started, it interacts when the bike stands and no window is read
    Interacting,             ///< it has interacted, and does nothing more until its owner resets it
    AwaitingToMove,          ///< the bike must move off before it can interact again
};

/// "Stop to interact": turns a bike that rides into a point and comes to a stop into one interaction. Its owner starts
/// it at an entry that finds it ready, and stops it at the exit.
class PointInteractingStateMachine final
{
public:
    /// `FollowBike(player, &BikePhysics::IsMoving)` serves for all the player's bikes.
    explicit PointInteractingStateMachine(const Observable<bool>& isMoving);

    /// Fires in a frame, never inside `StartInteracting`.
    Observable<> Interact() const { return _interact; }
    bool IsBikeStationary() const { return !_isMoving; }

    PointStates PointState() const { return _pointState; }
    void SetPointState(PointStates state) { _pointState = state; }

    /// Makes it ready, and watches the bike.
    void StartInteracting();
    /// Makes it ready, and stops watching.
    void StopInteracting();
    /// Stops watching, and keeps the state.
    void CompleteInteraction() { _watch.Clear(); }

private:
    void Update();

    bool _isMoving = false;
    PointStates _pointState = PointStates::AwaitingForCompleteStop;
    ReactiveCommand<> _interact;
    DisposableSlot _movement;
    DisposableSlot _watch;
};
}

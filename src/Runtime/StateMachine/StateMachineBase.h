#pragma once

#include "Runtime/StateMachine/State.h"

namespace Game
{
/// Holds one current state. Its owner calls `UpdateState` once a frame; the states change the state themselves.
/// A listener may dispose the machine and its owner during a change: a machine held by a `shared_ptr` lasts until the
/// change is complete, any other gives the change up once it is destroyed.
class StateMachineBase : public Object, public std::enable_shared_from_this<StateMachineBase>
{
public:
    void Initialize(std::shared_ptr<State> startingState) { ChangeState(std::move(startingState)); }
    /// Exits the current state and enters the new one, also if they are the same. May be called from `Enter`.
    void ChangeState(std::shared_ptr<State> newState);
    void UpdateState();
    /// Disposes the current state without an exit; the empty state takes its place.
    virtual void Dispose();

    /// Null before the first change.
    const std::shared_ptr<State>& CurrentState() const { return _currentState; }

protected:
    /// Called after the new state has become current, before it is entered.
    virtual void OnStateChanged(const std::shared_ptr<State>&) {}

private:
    std::shared_ptr<State> _currentState;
};
}

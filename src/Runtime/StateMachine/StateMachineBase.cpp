#include "Runtime/StateMachine/StateMachineBase.h"

namespace Game
{
void StateMachineBase::ChangeState(std::shared_ptr<State> newState)
{
    if (!newState)
        throw std::invalid_argument("A state machine was told to change to no state");
    const auto pinned = weak_from_this().lock();
    const Ref<StateMachineBase> self = this;

    const std::shared_ptr<State> oldState = _currentState;
    if (oldState)
        oldState->Exit();
    if (!self)
        return;
    _currentState = newState;
    OnStateChanged(newState);
    if (self)
        newState->Enter();
}

void StateMachineBase::UpdateState()
{
    const auto pinned = weak_from_this().lock();
    if (const std::shared_ptr<State> state = _currentState)
        state->OnUpdate();
}

void StateMachineBase::Dispose()
{
    const Ref<StateMachineBase> self = this;
    if (const std::shared_ptr<State> state = _currentState)
        state->Dispose();
    if (self)
        _currentState = State::Empty();
}
}

#include "Runtime/StateMachine/State.h"

#include "Runtime/StateMachine/StateMachineBase.h"

namespace Game
{
State::State(StateMachineBase* stateMachine, std::weak_ptr<const StateTable> availableStates)
    : _stateMachine(stateMachine), _availableStates(std::move(availableStates))
{
}

State::~State() = default;

std::shared_ptr<State> State::Empty()
{
    static const auto empty = std::make_shared<EmptyState>();
    return empty;
}

void State::Exit()
{
    _stateCompleted.Execute();
    Dispose();
}

void State::Dispose()
{
    _disposables.Clear();
    OnDispose();
}

std::shared_ptr<State> State::TryGetState(std::string_view stateName) const
{
    const auto table = _availableStates.lock();
    const std::shared_ptr<State>* state = table ? table->Find(stateName) : nullptr;
    return state ? *state : Empty();
}
}

#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Game.h"

namespace Game
{
class State;
class StateMachineBase;

/// The states of one machine by their names. Whoever builds them owns the table, and may fill it after they exist.
using StateTable = OrderedMap<std::string, std::shared_ptr<State>>;

/// One state of a `StateMachineBase`. It can be entered any number of times.
class State
{
public:
    State(StateMachineBase* stateMachine, std::weak_ptr<const StateTable> availableStates);
    virtual ~State();

    /// The shared state that does nothing and has no machine.
    static std::shared_ptr<State> Empty();

    virtual std::string Name() const = 0;
    /// Fires at every exit, while the state is still current. A listener may dispose the machine, but not change its
    /// state.
    Observable<> StateCompleted() const { return _stateCompleted; }
    /// What lives while the state is current.
    DisposableGroup& Disposables() { return _disposables; }

    virtual void Enter() {}
    virtual void OnUpdate() {}
    virtual void Exit();
    void Dispose();

protected:
    virtual void OnDispose() {}

    const Ref<StateMachineBase>& StateMachine() const { return _stateMachine; }
    /// The neighbour of that name, or the empty state.
    std::shared_ptr<State> TryGetState(std::string_view stateName) const;

private:
    Ref<StateMachineBase> _stateMachine;
    std::weak_ptr<const StateTable> _availableStates;
    ReactiveCommand<> _stateCompleted;
    DisposableGroup _disposables;
};

/// Machines recognise their empty states by this type.
class EmptyState : public State
{
public:
    explicit EmptyState(StateMachineBase* stateMachine = nullptr) : State(stateMachine, {}) {}

    std::string Name() const override { return "Empty"; }
};
}

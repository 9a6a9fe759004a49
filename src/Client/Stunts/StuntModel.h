#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

#include <string>

namespace Game
{
/// In the order in which a stunt goes through them.
enum class StuntState : int32_t
{
    Started,     ///< its button has gone down in this frame
    Preparation, ///< the rider moves into the pose; a stunt that is dropped now earns nothing
    Execution,   ///< the pose is held, and earns points
    Completion,  ///< the button is up, and the rider is on the way back to the seat
    Finished,
};

/// One stunt on a button, from the press until the next stunt or the end of the jump.
class StuntModel
{
public:
    StuntModel(std::string code, int button) : _code(std::move(code)), _button(button) {}

    const std::string& Code() const { return _code; }
    int Button() const { return _button; }
    const ReadOnlyProperty<Game::StuntState>& StuntState() const { return _stuntState; }
    /// Whether it has reached `Execution`.
    bool WasExecuted() const { return _wasExecuted; }
    /// Seconds of the room's clock, which may be negative.
    double StartExecutionTime() const { return _startExecutionTime; }
    /// What it has earned so far. The jump gets them when the stunt has finished.
    const ReadOnlyProperty<int>& RespectPoint() const { return _respectPoint; }
    Observable<> BaseRewardReceived() const { return _baseRewardReceived; }

    // The `StuntMachine` calls these.
    void AddPoints(int points) { _respectPoint.SetValue(_respectPoint.Value() + points); }
    void SetState(Game::StuntState state) { _stuntState.SetValue(state); }
    void PublishBaseRewardReceived() { _baseRewardReceived.Execute(); }
    void SetStartExecutionTime(double time)
    {
        _wasExecuted = true;
        _startExecutionTime = time;
    }

private:
    std::string _code;
    int _button;
    bool _wasExecuted = false;
    double _startExecutionTime = 0;
    ReactiveProperty<int> _respectPoint;
    ReactiveProperty<Game::StuntState> _stuntState;
    ReactiveCommand<> _baseRewardReceived;
};
}

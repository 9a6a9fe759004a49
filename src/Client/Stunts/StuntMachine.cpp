/*
 * Runs a state machine over a StuntModel: each frame's tick reads the state from the model, acts
 * on it and makes at most one change, which the model's observers see. A held button leads through
 * Preparation to Execution, and its release to Completion; a release during Preparation cancels
 * the stunt instead. Points go to the model and poses to the player.
 */
#include "Client/Stunts/StuntMachine.h"

#include "Client/Player/PlayerBase.h"
#include "Client/ServerTime/ClientTimeProvider.h"
#include "Client/Stunts/StuntsModel.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "WebContent/Content.h"

namespace Game
{
StuntMachine::StuntMachine(std::shared_ptr<StuntModel> stunt, StuntsModel& stuntsModel,
                           const ITimeProvider& timeProvider, StuntResolver resolver, PlayerBase& player,
                           const Content& content)
    : _stunt(std::move(stunt)), _stuntsModel(stuntsModel), _timeProvider(timeProvider), _resolver(std::move(resolver)),
      _player(player), _content(content)
{
    _frames = Streams::EveryFrame().Subscribe([this] { Tick(); });
}

void StuntMachine::Tick()
{
    // TickPreparation still uses members after ChangeState, whose observers may have let go of the
    // last other owner.
    const std::shared_ptr<StuntMachine> pinned = shared_from_this();
    switch (_stunt->StuntState().Value())
    {
    case StuntState::Started:
        _player.PerformStunt(StuntPose::OfButton(_stunt->Button()));
        return ChangeState(StuntState::Preparation);
    case StuntState::Preparation: return TickPreparation();
    case StuntState::Execution: return TickExecution();
    case StuntState::Completion:
        _runningTime += Time::Delta();
        if (_runningTime >= CompletionTime)
            ChangeState(StuntState::Finished);
        return;
    case StuntState::Finished: return Dispose();
    }
}

void StuntMachine::TickPreparation()
{
    // A dropped stunt cannot be resumed by pressing the button again.
    if (!_dropped && IsStuntButtonPressed())
    {
        _runningTime += Time::Delta();
        if (_runningTime > PreparationTime)
        {
            _stunt->SetStartExecutionTime(_timeProvider.GetCurrentTime());
            ChangeState(StuntState::Execution);
        }
        return;
    }

    if (!std::exchange(_dropped, true))
    {
        _player.PerformStunt(StuntPose::InAir);
        _player.InterruptStunt();
    }
    // Dropped at 0.1 s with frames of 0.04 s, it passes 0.06 and 0.02 and ends on the third frame.
    _runningTime -= Time::Delta();
    if (_runningTime < 0)
    {
        ChangeState(StuntState::Finished);
        _stuntsModel.CancelStunt(_stunt->Code());
    }
}

void StuntMachine::TickExecution()
{
    const WebContent::Stunts& record = _content.Stunts.At(_stunt->Code());

    const float extraInterval = _content.StuntSettings->RespectTimeExtra.Seconds();
    _extraRewardRunning += Time::Delta();
    if (_extraRewardRunning > extraInterval)
    {
        // The remainder is carried over: with an interval of 0.5 s and frames of 0.2 s, the third
        // frame pays and leaves 0.1 s.
        _extraRewardRunning -= extraInterval;
        _stunt->AddPoints(record.RespectCountExtra);
    }

    _runningTime += Time::Delta();
    if (!_baseRewardReceived && _runningTime > record.RespectTimeBase.Seconds())
    {
        _baseRewardReceived = true;
        _stunt->AddPoints(record.RespectCountBase);
        _stunt->PublishBaseRewardReceived();
    }

    // Checked last, so the frame of the release still counts towards points.
    if (!IsStuntButtonPressed())
    {
        _player.PerformStunt(StuntPose::InAir);
        ChangeState(StuntState::Completion);
    }
}

void StuntMachine::ChangeState(StuntState next)
{
    // Without the reset, Completion would start with the time of Execution and could end at once.
    _runningTime = 0;
    _stunt->SetState(next);
}

bool StuntMachine::IsStuntButtonPressed() const
{
    // No resolver or no held button counts as released.
    return _resolver && _resolver() == _stunt->Button();
}
}

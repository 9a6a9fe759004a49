#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

#include <string>
#include <vector>

namespace Game
{
class StuntModel;

/// The own player's present jump. Only a flight that is long enough for the equipped stunts counts as one.
class StuntsModel final : public Object
{
public:
    Observable<> JumpStarted() const { return _jumpStarted; }
    /// Fires at the landing, before the jump is scored.
    Observable<> BikeGrounded() const { return _bikeGrounded; }
    /// Fires after the jump's result. False if the jump ended in a crash, or without a bike.
    Observable<bool> JumpEnded() const { return _jumpEnded; }

    /// The jump's latest stunt, also when that has finished; null before the first.
    const ReadOnlyProperty<std::shared_ptr<StuntModel>>& CurrentStunt() const { return _currentStunt; }
    const ReadOnlyProperty<int>& RespectPoint() const { return _respectPoint; }
    const ReadOnlyProperty<float>& RespectMultiplier() const { return _respectMultiplier; }
    // Each code once, in the order of the jump.
    const std::vector<std::string>& CompletedStunts() const { return _completedStunts; }
    const std::vector<std::string>& FinishedStunts() const { return _finishedStunts; }

    // All four tell the stunt's code.

    /// The code of each stunt that was executed and let go in time, however briefly.
    Observable<std::string> StuntCompleted() const { return _stuntCompleted; }
    /// The code of each stunt that was held for its whole time; once for each code in a jump.
    Observable<std::string> StuntFinished() const { return _stuntFinished; }
    /// The code of a stunt that was dropped before its execution.
    Observable<std::string> StuntCancelled() const { return _stuntCancelled; }
    /// The code of a stunt that was still held at the landing.
    Observable<std::string> StuntFailed() const { return _stuntFailed; }

    // The `StuntsSystem` and its machine call these.

    void StartJump() { _jumpStarted.Execute(); }
    void BikeGround() { _bikeGrounded.Execute(); }
    void EndJump(bool success) { _jumpEnded.Execute(success); }
    void StartStunt(const std::string& code, int button);
    /// `ratio` is the share of its time for which it was held.
    void AddCompletedStunt(const std::string& stunt, float ratio);
    void CancelStunt(const std::string& stunt) { _stuntCancelled.Execute(stunt); }
    void FailStunt(const std::string& stunt) { _stuntFailed.Execute(stunt); }
    void AddPoints(int points) { _respectPoint.SetValue(_respectPoint.Value() + points); }
    void AddMultiplier(float ratio) { _respectMultiplier.SetValue(_respectMultiplier.Value() + ratio); }
    void ResetModel();

private:
    std::vector<std::string> _completedStunts;
    std::vector<std::string> _finishedStunts;
    ReactiveProperty<std::shared_ptr<StuntModel>> _currentStunt;
    ReactiveProperty<int> _respectPoint;
    ReactiveProperty<float> _respectMultiplier{1};
    ReactiveCommand<> _jumpStarted;
    ReactiveCommand<> _bikeGrounded;
    ReactiveCommand<bool> _jumpEnded;
    ReactiveCommand<std::string> _stuntCompleted;
    ReactiveCommand<std::string> _stuntFinished;
    ReactiveCommand<std::string> _stuntCancelled;
    ReactiveCommand<std::string> _stuntFailed;
};
}

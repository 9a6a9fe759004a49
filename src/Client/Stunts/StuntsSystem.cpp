/*
 * Runs a jump from take-off to its scored result. The availability flag drives it: when it turns
 * true the tally is emptied and the rotation watch starts, and when it turns false the jump is
 * settled. In between, swings, loops, landing ratings and finished stunts all add to the points
 * and multiplier in the shared jump model. A button press only sets the model's current stunt, and
 * the subscription to that property then builds the machine that runs it. Near misses are scored
 * by speed alone and do not touch the jump.
 */
#include "Client/Stunts/StuntsSystem.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/PlayerBase.h"
#include "Client/ServerTime/ClientTimeProvider.h"
#include "Client/Stunts/StuntMachine.h"
#include "Client/Stunts/StuntScoring.h"
#include "Client/Stunts/StuntWatchers.h"
#include "Client/Stunts/StuntsModel.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/Parts/UserStunts.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
using namespace StuntScoring;

StuntsSystem::StuntsSystem(const StuntsSystemParams& params) : _params(params)
{
    params.DangerousDriving.Subscribe([this] { OnDangerousDriving(); }).AddTo(_systemDisposable);
    WatchJumps();
    KeepStuntsWired();
}

void StuntsSystem::Dispose()
{
    _stuntDisposable.Clear();
    _systemDisposable.Clear();
}

Observable<int> StuntsSystem::PointsGained() const
{
    // The reward can be read without a test, because `OnDangerousDriving` publishes only when it
    // has found one.
    return Streams::Merge(
        RespectStuntGained().Map([](const StuntsResult& jump) { return jump.Points; }),
        RespectDangerousGained().Map([](const DangerousResult& miss) { return miss.RewardRank->PointsReward; }));
}

void StuntsSystem::WatchJumps()
{
    Game::StuntsModel& jump = _params.StuntsModel;
    const WebContent::StuntSettings& settings = *_params.Content.StuntSettings;
    const StuntRotationWatcher& rotation = _params.RotationWatcher;

    // `StartStunt` leads to `RunStunt` through this subscription; the null that `ResetModel` sets
    // is filtered out.
    jump.CurrentStunt()
        .Filter([](const std::shared_ptr<StuntModel>& stunt) { return stunt != nullptr; })
        .Subscribe([this](const std::shared_ptr<StuntModel>& stunt) { RunStunt(stunt); })
        .AddTo(_systemDisposable);
    StuntsAvailable().Subscribe([this](bool isInJump) { isInJump ? GoAir() : GoGround(); }).AddTo(_systemDisposable);
    rotation.HorizontalStunt().Subscribe([&] { jump.AddPoints(settings.StuntEdgeCount); }).AddTo(_systemDisposable);
    rotation.VerticalStunt()
        .Subscribe([&] { jump.AddMultiplier(settings.StuntCircleMultiplier); })
        .AddTo(_systemDisposable);
    rotation.CurrentVerticalRotationEnded()
        .Subscribe([&](float pitch) { jump.AddPoints(RotationPoints(settings, pitch)); })
        .AddTo(_systemDisposable);
    _params.Landing.Subscribe([this](LandingResult landing) { OnLanding(landing); }).AddTo(_systemDisposable);
    _params.Player.Respawned().Subscribe([this] { OnRespawned(); }).AddTo(_systemDisposable);
}

void StuntsSystem::KeepStuntsWired()
{
    // Runs again at each signal below, and the switch replaces the earlier wiring with the new
    // one.
    const auto wire = [this] {
        EquippedStunts byButton;
        for (const UserStunts::EquippedStunt& stunt : _params.User.Stunts().EquippedStunts())
            byButton[stunt.Button] = stunt.Code;
        return _params.Player.WireStunts(std::move(byButton));
    };
    // Another gender gives the rider another skin, which is there a frame later.
    Streams::Merge(_params.User.ProfileSettings().Gender().DelayFrames(1), _params.User.Stunts().Updated(),
                   _params.Player.Bike())
        .SwitchToLatest(wire)
        .Subscribe([] {})
        .AddTo(_systemDisposable);
}

void StuntsSystem::SetStuntToPerform(std::optional<int> button)
{
    // The button is remembered even when no stunt can start now, so that a press during one stunt
    // can start the next when that one finishes.
    _nextButtonCode = button;
    TryToPerformStunt();
}

void StuntsSystem::TryToPerformStunt()
{
    const std::shared_ptr<StuntModel> current = _params.StuntsModel.CurrentStunt().Value();
    const bool isRiderFree = !current || current->StuntState().Value() == StuntState::Finished;
    if (!_nextButtonCode || !StuntsAvailable().Value() || !isRiderFree)
        return;

    const auto& equipped = _params.User.Stunts().EquippedStunts();
    const auto stunt = std::ranges::find(equipped, *_nextButtonCode, &UserStunts::EquippedStunt::Button);
    if (stunt != equipped.end())
        _params.StuntsModel.StartStunt(stunt->Code, stunt->Button);
}

void StuntsSystem::RunStunt(const std::shared_ptr<StuntModel>& stunt)
{
    // Ends the previous machine and its subscription, so that only one stunt runs at a time.
    _stuntDisposable.Clear();
    // Subscribed before the machine exists, so that no change of state it makes is missed.
    stunt->StuntState().When(StuntState::Finished).Subscribe([this] { OnStuntFinished(); }).AddTo(_stuntDisposable);
    // The machine gets a function and not a value, so it sees the button as it is whenever it
    // asks.
    const auto machine = std::make_shared<StuntMachine>(
        stunt, _params.StuntsModel, _params.TimeProvider, [this] { return GetPendingStunt(); }, _params.Player,
        _params.Content);
    Disposable::Owning(machine).AddTo(_stuntDisposable);
}

void StuntsSystem::OnStuntFinished()
{
    Game::StuntsModel& jump = _params.StuntsModel;
    const std::shared_ptr<StuntModel> stunt = jump.CurrentStunt().Value();
    if (!stunt)
        return;
    // A stunt that was dropped before its execution earns nothing, but it still frees the rider
    // for the next one.
    if (stunt->WasExecuted())
    {
        // Points and multiplier go in first, so listeners to the completed stunt see the new
        // totals. All of this precedes `TryToPerformStunt`, which may replace the current stunt.
        jump.AddPoints(stunt->RespectPoint().Value());
        jump.AddMultiplier(RoundNumber(_params.Content.Stunts.At(stunt->Code()).StuntCountMultiplier));
        jump.AddCompletedStunt(stunt->Code(), GetStuntRatio(*stunt));
    }
    TryToPerformStunt();
}

float StuntsSystem::GetStuntRatio(const StuntModel& stunt) const
{
    // With a base time of 2 seconds, 1.5 seconds since the start give 0.75. The ratio is not
    // capped and passes 1 once the base time is over. Subtracting as double keeps small
    // differences exact when the clock value is large.
    const double heldTime = _params.TimeProvider.GetCurrentTime() - stunt.StartExecutionTime();
    return static_cast<float>(heldTime) / _params.Content.Stunts.At(stunt.Code()).RespectTimeBase.Seconds();
}

void StuntsSystem::GoAir()
{
    // Empties the tally before `StartJump` tells listeners that a new jump has begun.
    DropJump();
    _params.RotationWatcher.ResetWatch();
    _params.Player.PerformStunt(StuntPose::InAir);
    _params.StuntsModel.StartJump();
}

void StuntsSystem::GoGround()
{
    Game::StuntsModel& jump = _params.StuntsModel;
    const Ref<PlayerBike> bike = _params.Player.Bike().Value();
    // Who is put somewhere else, or back on his wheels in the air, has not landed.
    bool success = bike && !bike->Physics().IsCrashed().Value() && bike->Physics().IsAnyWheelGrounded().Value();
    if (!success)
        _params.RotationWatcher.ResetWatch(); // so that nothing is left over to be rewarded

    jump.BikeGround();
    _params.Player.PerformStunt(StuntPose::Riding);
    // Stopping reports the unfinished loop, whose points are added by the subscription in
    // `WatchJumps`. It must therefore come before the score is worked out below.
    _params.RotationWatcher.StopWatch();

    const std::shared_ptr<StuntModel> stunt = jump.CurrentStunt().Value();
    // Without a landing the tally is dropped unscored. A stunt still in execution, or not yet
    // there, crashes the bike and loses everything; one in completion is scored with a penalty; a
    // finished one is scored in full. A jump without a stunt is published only if it is worth more
    // than 0 points, and gets nothing for an incomplete loop on its multiplier.
    if (!success)
        DropJump();
    else if (stunt && stunt->StuntState().Value() <= StuntState::Execution)
    {
        success = false;
        jump.FailStunt(stunt->Code());
        bike->Physics().CrushBike();
        DropJump();
    }
    else if (stunt && stunt->StuntState().Value() == StuntState::Completion)
        PenalizeJump(*stunt);
    else if (stunt)
        FinishJump();
    else if (JumpPoints(jump.RespectPoint().Value(), jump.RespectMultiplier().Value()) > 0)
        PublishResult();
    jump.EndJump(success);
}

void StuntsSystem::OnLanding(LandingResult landing)
{
    // The rating arrives before the bike counts as grounded, so the flag is still set at the end
    // of a real jump and the bonus is in before `GoGround` scores it. Landings of flights that
    // were too short are ignored.
    if (!StuntsAvailable().Value())
        return;
    _params.StuntsModel.AddMultiplier(LandingMultiplier(*_params.Content.StuntSettings, landing));
    _landing.Execute(landing);
}

/// A rider who is not back in the seat at the landing gets a share of the stunt's worth, in place of what it earned.
void StuntsSystem::PenalizeJump(const StuntModel& stunt)
{
    const WebContent::StuntSettings& settings = *_params.Content.StuntSettings;
    const WebContent::Stunts& record = _params.Content.Stunts.At(stunt.Code());
    // The stunt never reached its finished state, so `OnStuntFinished` has added nothing for it
    // and it is not listed as completed. A multiplier of 0.6 with a penalty ratio of 0.5 adds 0.3.
    _params.StuntsModel.AddPoints(JumpPoints(record.RespectCountBase, settings.StuntIncompletePenaltyCountRatio));
    _params.StuntsModel.AddMultiplier(
        RoundNumber(record.StuntCountMultiplier * settings.StuntIncompletePenaltyMultiplierRatio));
    FinishJump();
}

void StuntsSystem::FinishJump()
{
    // The watch has stopped by now, but its remainder stays readable until the next reset.
    _params.StuntsModel.AddMultiplier(
        IncompleteRotationMultiplier(*_params.Content.StuntSettings, _params.RotationWatcher.VerticalRange()));
    PublishResult();
}

void StuntsSystem::PublishResult()
{
    const Game::StuntsModel& jump = _params.StuntsModel;
    const int points = JumpPoints(jump.RespectPoint().Value(), jump.RespectMultiplier().Value());
    // Built before `DropJump` empties the model it is read from, and sent after, so listeners find
    // the model already reset.
    const StuntsResult result{points, CalculateStuntRank(_params.Content, points), jump.CompletedStunts(),
                              jump.FinishedStunts()};
    DropJump();
    _respectStuntGained.Execute(result);
}

void StuntsSystem::DropJump()
{
    // The machine and the finish subscription go first, so a dropped stunt cannot add to the fresh
    // tally.
    _stuntDisposable.Clear();
    _params.StuntsModel.ResetModel();
}

void StuntsSystem::OnRespawned()
{
    // Stopping may still add points for an unfinished loop; the reset that follows discards them.
    _params.RotationWatcher.StopWatch();
    DropJump();
    _params.Player.PerformStunt(StuntPose::Riding);
}

void StuntsSystem::OnDangerousDriving()
{
    const Ref<PlayerBike> bike = _params.Player.Bike().Value();
    if (!bike)
        return;
    const BikePhysics& physics = bike->Physics();
    // A crashed bike is looked up with speed 0. Moving forward uses the rounded speed, any other
    // motion the unrounded one.
    float speed = 0;
    if (!physics.IsCrashed().Value())
        speed = physics.IsMovingForward() ? physics.RoundedSpeedKilometersPerHour() : physics.SpeedKilometersPerHour();
    if (const auto* reward = CalculateDangerousReward(_params.Content, speed))
        _respectDangerousGained.Execute({speed, reward});
}
}

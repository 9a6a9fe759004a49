/*
 * Connects the zones in the scene to the shared check model, the sequence window and the server's
 * reward. Entering a zone starts the stop detection and listens for jumps; each jump gets a
 * StuntCheckController, whose verdict leads to a failure notice or a reward claim. Three flags
 * decide which panel is shown, so a change to one is followed by ShowSequence. Three disposable
 * groups separate the lifetimes of a jump, a stay in a zone and the whole system.
 */
#include "Client/Stunts/Checks/StuntCheckSystem.h"

#include "Client/Bank/RewardClaim.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Stunts/Checks/StuntCheckController.h"
#include "Client/Stunts/Checks/StuntCheckSceneContent.h"
#include "Client/Stunts/Checks/StuntCheckSequenceViews.h"
#include "Client/Stunts/Checks/StuntCheckSequenceWindow.h"
#include "Client/Stunts/StuntsModel.h"
#include "Client/UI/Windows/KeyFocus.h"
#include "MetaNetwork/KeptCalls.h"
#include "Shared/User/Calls/Stunts.h"
#include "Shared/User/Settle.h"

namespace Game
{
StuntCheckSystem::StuntCheckSystem(StuntCheckSystemParams params)
    : _params(std::move(params)), _pointInteractingStateMachine(FollowBike(*_params.Player, &BikePhysics::IsMoving))
{
    for (const Ref<StuntCheckSceneContent>& zone : _params.StuntChecks)
        zone->GetSceneObject().SetActive(false);
    _pointInteractingStateMachine.Interact().Subscribe([this] { Interact(); }).AddTo(_systemDisposable);
    // Whom a window has stopped in the zone, such as a reward, has not asked for this one.
    KeyFocus::IsTaken()
        .When(false)
        .Filter([this] {
            // A rider already at rest must move off before a stop counts again; one who is still
            // rolling keeps waiting for his stop.
            return _pointInteractingStateMachine.PointState() == PointStates::AwaitingForCompleteStop &&
                   _pointInteractingStateMachine.IsBikeStationary();
        })
        .Subscribe([this] { _pointInteractingStateMachine.SetPointState(PointStates::AwaitingToMove); })
        .AddTo(_systemDisposable);
    const auto onMission = [this](bool isRunning) {
        // Set first, because ShowSequence reads it.
        _isMissionRunning = isRunning;
        ShowSequence();
        for (const Ref<StuntCheckSceneContent>& zone : _params.StuntChecks)
            if (zone->Model())
                zone->SetSeen(!isRunning);
    };
    // The present value arrives during this call, so the flag is right before RestartSystem sets
    // up a zone.
    _params.IsMissionRunning.Subscribe(onMission).AddTo(_systemDisposable);
}

void StuntCheckSystem::RestartSystem()
{
    // Checks without a zone are passed over, and so are zones that have a model, so a repeated
    // call does not subscribe to them twice.
    for (const std::shared_ptr<StuntCheck>& check : _params.UserChecks.StuntChecks())
        if (const Ref<StuntCheckSceneContent> zone = GetViewByCode(check->Code()); zone && !zone->Model())
            InitStuntCheck(*zone, check);
}

void StuntCheckSystem::Dispose()
{
    _pointInteractingStateMachine.StopInteracting();
    _stuntDisposable.Clear();
    _inZoneDisposable.Clear();
    _systemDisposable.Clear();
}

std::vector<Ref<StuntCheckSceneContent>> StuntCheckSystem::ActiveChecks() const
{
    std::vector<Ref<StuntCheckSceneContent>> zones = _params.StuntChecks;
    std::erase_if(zones, [](const auto& zone) { return !zone->Model() || zone->Model()->IsCompleted(); });
    return zones;
}

Ref<StuntCheckSceneContent> StuntCheckSystem::GetViewByCode(std::string_view code) const
{
    const auto zone = std::ranges::find(_params.StuntChecks, code, &StuntCheckSceneContent::Code);
    return zone == _params.StuntChecks.end() ? nullptr : *zone;
}

void StuntCheckSystem::InitStuntCheck(StuntCheckSceneContent& zone, const std::shared_ptr<StuntCheck>& check)
{
    zone.OnBikeEntered().Subscribe([this, check] { OnBikeEntered(check); }).AddTo(_systemDisposable);
    // Of two zones side by side, the next may be entered before the last reports that it was left.
    zone.OnBikeExited()
        .Filter([this, check] { return _params.CheckModel.MetaModel() == check; })
        .Subscribe([this] { OnBikeExited(); })
        .AddTo(_systemDisposable);
    // The mission handler skips zones without a model, so this one has to be told the present
    // state here.
    zone.SetSeen(!_isMissionRunning);
    zone.Init({_params.Player, check, _params.Camera}).AddTo(_systemDisposable);
}

void StuntCheckSystem::OnBikeEntered(const std::shared_ptr<StuntCheck>& check)
{
    StuntCheckModel& model = _params.CheckModel;
    // Drops what is left of the previous zone, whose exit is filtered out once another check is in
    // the model.
    _inZoneDisposable.Clear();
    // Ends with the stay, so a later change to a check that was left does not load it over the
    // current one.
    check->Changed().Subscribe([&model, check] { model.Load(check); }).AddTo(_inZoneDisposable);
    _params.StuntsModel.JumpStarted().Subscribe([this] { OnJumpStarted(); }).AddTo(_inZoneDisposable);
    _isInZone = true;
    ShowSequence();
    _pointInteractingStateMachine.StartInteracting();
    _onStuntEntered.Execute();
}

void StuntCheckSystem::OnBikeExited()
{
    // The jump's group is left alone: a jump that began here may land outside and must still be
    // judged.
    _inZoneDisposable.Clear();
    _isInZone = false;
    ShowSequence();
    _pointInteractingStateMachine.StopInteracting();
    _onStuntExited.Execute();
}

void StuntCheckSystem::Interact()
{
    // The lease belongs to the stay in the zone, so riding out gives it up.
    if (!_params.IsPlayerBusy() && !_params.WindowManager->IsWindowOpened<StuntCheckSequenceWindow>())
        _params.WindowManager->Show<StuntCheckSequenceWindow>({_params.CheckModel.MetaModel(), _params.OpenStuntShop})
            .AddTo(_inZoneDisposable);
}

void StuntCheckSystem::OnJumpStarted()
{
    _isInJump = true;
    ShowSequence();
    const auto controller = std::make_shared<StuntCheckController>(_params.StuntsModel, _params.CheckModel);
    controller->OnCompleted().Subscribe([this](bool success) { OnSequenceCompleted(success); }).AddTo(_stuntDisposable);
    // The group keeps the controller alive after this method returns, until the verdict or
    // Dispose.
    Disposable::Owning(controller).AddTo(_stuntDisposable);
}

void StuntCheckSystem::OnSequenceCompleted(bool success)
{
    StuntCheckModel& model = _params.CheckModel;
    const std::shared_ptr<StuntCheck> check = model.MetaModel();
    _stuntDisposable.Clear();
    _isInJump = false;
    ShowSequence();
    if (!success)
    {
        // During a mission the failure is not displayed, but the attempt is still published below.
        if (!_isMissionRunning)
            _params.ResultView->Show(check->TargetReward(), false);
        return _stuntCheckCompleted.Execute({check->Code(), false});
    }

    // Now, and not only with the reply: a jump before that must not find the sequence done.
    model.Load(check);
    // Held by the system and not by the zone, as the rider may leave before the reply.
    ClaimReward(check).AddTo(_systemDisposable);
}

void StuntCheckSystem::ShowSequence() const
{
    // The air panel does not ask for the zone: a rider who flies out of it keeps that panel until
    // the verdict, after which both are off.
    _params.CheckModel.SetAirPanelState(_isInJump && !_isMissionRunning);
    _params.CheckModel.SetGroundPanelState(_isInZone && !_isInJump && !_isMissionRunning);
}

// The check is taken by value, so the coroutine keeps it alive while it waits and the lambda that
// refers to it stays valid.
Task<> StuntCheckSystem::ClaimReward(std::shared_ptr<StuntCheck> check)
{
    const std::string thing = KeptCalls::ThingOf(Calls::StuntCheckSequenceComplete, {check->Code()});
    const auto call = [&] { return _params.UserChecks.CompleteCheck(check->Code()); };
    // The reward is copied before the call, as the check may name another one after it has moved
    // on.
    const auto celebrate = [view = _params.ResultView, reward = check->TargetReward()] { view->Show(reward, true); };
    // Who hears of it reads how far the check has come, which may follow the answer.
    const auto hasMovedOn = [check, before = check->Order()] { return check->Order() != before; };
    const RpcCall claim = RewardClaim::Make(thing, call, celebrate, _systemDisposable);
    const Task<bool> settled = Settle(_params.Server, claim, hasMovedOn);
    const bool isPaid = co_await settled;
    // A claim that was not allowed publishes no attempt; any other outcome does, with isPaid
    // telling whether it was settled as paid.
    if (claim.Result().Outcome != RpcOutcome::NotAllowed)
        _stuntCheckCompleted.Execute({check->Code(), isPaid});
}
}

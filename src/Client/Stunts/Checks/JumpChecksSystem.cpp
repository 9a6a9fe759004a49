/*
 * Shows unfinished jump checks and claims the reward of an area that the bike enters.
 * RestartSystem waits for a bike, and OnBikeReady then rebuilds the subscriptions tied to it: an
 * area entry starts a claim, a timer feeds the rider's position to the checks, and progress
 * updates hide what is done. Claims are kept apart from those subscriptions, so they outlast a
 * change of bike but not Dispose.
 */
#include "Client/Stunts/Checks/JumpChecksSystem.h"

#include "Analytics/IAnalytics.h"
#include "Client/Bank/RewardClaim.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Stunts/Checks/JumpCheckSceneContent.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Engine/Reactive/ClockStreams.h"
#include "MetaNetwork/KeptCalls.h"
#include "Shared/User/Calls/Stunts.h"
#include "Shared/User/Parts/UserJumpChecks.h"
#include "WebContent/Content.h"

namespace Game
{
JumpChecksSystem::JumpChecksSystem(JumpChecksSystemParams params) : _params(std::move(params))
{
    for (const Ref<JumpCheckAreaSceneContent>& area : _params.JumpCheckAreas)
        area->GetSceneObject().SetActive(false);
    for (const Ref<JumpCheckSceneContent>& check : _params.JumpChecks)
        check->GetSceneObject().SetActive(false);
}

void JumpChecksSystem::RestartSystem()
{
    // A null bike is filtered out, so when the bike goes its subscriptions stay until the next one
    // arrives.
    _bikes =
        _params.Player->Bike().Filter([](const Ref<PlayerBike>& bike) { return bike != nullptr; }).Subscribe([this] {
            OnBikeReady();
        });
}

void JumpChecksSystem::Dispose()
{
    _bikes.Clear();
    _bikeDisposable.Clear();
    _calls.Clear();
}

void JumpChecksSystem::OnBikeReady()
{
    // Ends the areas' previous Init and the old subscriptions before both are made again;
    // otherwise one entry would start a claim for each bike so far.
    _bikeDisposable.Clear();
    for (const Ref<JumpCheckAreaSceneContent>& area : _params.JumpCheckAreas)
    {
        area->Init(_params.Camera).AddTo(_bikeDisposable);
        area->OnBikeEntered()
            .Subscribe([this, area] { CompleteArea(area->JumpCheckCode(), area->Order()).AddTo(_calls); })
            .AddTo(_bikeDisposable);
    }
    for (const Ref<JumpCheckSceneContent>& check : _params.JumpChecks)
    {
        RefreshCheck(*check);
        // The areas of a check that the rider has not been to yet are seen from afar.
        check->TriggerState()
            .SkipCurrent()
            .StartWith(true)
            .Subscribe([this, check](bool isNear) { ShowAreas(*check, isNear); })
            .AddTo(_bikeDisposable);
    }
    _params.UserChecks.Updated().Subscribe([this] { HideWhatIsDone(); }).AddTo(_bikeDisposable);
    Streams::Interval(JumpCheckTimeInterval).Subscribe([this] { Tick(); }).AddTo(_bikeDisposable);
}

void JumpChecksSystem::Tick() const
{
    // Until the player is ready the checks keep their last state.
    if (_params.Player->CheckIsReady())
        for (const Ref<JumpCheckSceneContent>& check : _params.JumpChecks)
            check->RefreshTriggerState(_params.Player->WorldPosition());
}

// The code is taken by value, since the coroutine still needs it after the caller's expression has
// ended.
Task<> JumpChecksSystem::CompleteArea(std::string code, int order)
{
    const auto call = [&] { return _params.UserChecks.CompleteArea(code, order); };
    const auto celebrate = [] { GetNotificationWindow()->InfoNotifier("jumpchek_hud_success"); };
    const RpcCall claim =
        RewardClaim::Make(KeptCalls::ThingOf(Calls::JumpCheckAreaComplete, {code, order}), call, celebrate, _calls);
    const RpcResult result = co_await claim;
    // A failed claim ends here, without analytics or an event.
    if (!result.Succeeded())
        co_return;
    _params.Analytics.SendJumpCheckAreaTake(code, order);
    _onPlayerEntered.Execute();
}

std::vector<Ref<JumpCheckSceneContent>> JumpChecksSystem::ActiveChecks() const
{
    std::vector<Ref<JumpCheckSceneContent>> checks = _params.JumpChecks;
    std::erase_if(checks, [this](const auto& check) { return !IsCheckVisible(check->Code()); });
    return checks;
}

Ref<JumpCheckSceneContent> JumpChecksSystem::GetCheckByCode(std::string_view code) const
{
    const auto check = std::ranges::find(_params.JumpChecks, code, &JumpCheckSceneContent::Code);
    return check == _params.JumpChecks.end() ? nullptr : *check;
}

bool JumpChecksSystem::IsCheckVisible(const std::string& code) const
{
    const WebContent::JumpChecks* check = _params.Content.JumpChecks.Find(code);
    // A code that the content lacks counts as not visible. With three areas in total, the check
    // stays at two done and goes at three.
    return _params.IsAllowed() && check && !check->Hidden &&
           _params.UserChecks.GetCurrentProgress(code) < _params.UserChecks.GetTotalProgress(code);
}

bool JumpChecksSystem::IsAreaVisible(const JumpCheckAreaSceneContent& area) const
{
    const std::span<const int> completed = _params.UserChecks.CompletedAreas(area.JumpCheckCode());
    // The list holds the orders of the finished areas, not their number: with 1 and 3 done, area 2
    // still shows.
    return _params.IsAllowed() && std::ranges::count(completed, area.Order()) == 0;
}

void JumpChecksSystem::RefreshCheck(JumpCheckSceneContent& check) const
{
    const bool isVisible = IsCheckVisible(check.Code());
    check.GetSceneObject().SetActive(isVisible);
    // Only a marker that points at this very check is cleared, so tracking of anything else goes
    // on.
    if (!isVisible && _params.MarkerPointTracker->TrackedPointCode().Value() == check.Code())
        _params.MarkerPointTracker->ClearTrack();
}

void JumpChecksSystem::ShowAreas(const JumpCheckSceneContent& check, bool isShown) const
{
    for (const Ref<JumpCheckAreaSceneContent>& area : _params.JumpCheckAreas)
        if (area->JumpCheckCode() == check.Code())
            area->GetSceneObject().SetActive(isShown && IsAreaVisible(*area));
}

void JumpChecksSystem::HideWhatIsDone() const
{
    for (const Ref<JumpCheckSceneContent>& check : _params.JumpChecks)
        RefreshCheck(*check);
    // This only hides: an area left to take may be off because the rider went away, and ShowAreas
    // decides when it comes back.
    for (const Ref<JumpCheckAreaSceneContent>& area : _params.JumpCheckAreas)
        if (!IsAreaVisible(*area))
            area->GetSceneObject().SetActive(false);
}
}

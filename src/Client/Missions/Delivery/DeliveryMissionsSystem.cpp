/*
 * Runs the deliveries of a city: it keeps each district filled with offers, lets the player take
 * one by stopping at its start, and follows that ride to its payment or failure. An offer leads
 * through `OnStartEntered`, `ShowOffer` and `Take`; a ride stored on the server enters at `Take`
 * as well. `Remove` takes a delivery off the lists, ends the ride if it was the current one, and
 * refills the districts. `_missionOnPoint` holds the offer the player is at and then the ride,
 * while `_run` is set only during a ride and up to its removal. Progress is saved to the server
 * along the way.
 */
#include "Client/Missions/Delivery/DeliveryMissionsSystem.h"

#include "Client/Bank/RewardClaim.h"
#include "Client/Districts/DistrictsConfig.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Delivery/Cargo/CargoSystem.h"
#include "Client/Missions/Delivery/DeliveryMissionPoint.h"
#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Client/Missions/Delivery/DeliveryRunner.h"
#include "Client/Missions/Delivery/DeliveryWindows.h"
#include "Client/Missions/Offer/OfferMission.h"
#include "Client/Missions/PlayerMissionPointsInteractor.h"
#include "Client/Missions/Windows/ShowMissionRewards.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Device/Preferences.h"
#include "MetaNetwork/KeptCalls.h"
#include "Runtime/Extensions/TimeExtensions.h"
#include "Runtime/SavableValue.h"
#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Parts/UserMissions.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
/// Real seconds that must lie between a save and one for mere progress.
constexpr double SyncTimeInterval = 0.5;

/// The id of the delivery that was taken last, and the world, which its stored record does not tell; no world once the
/// player has dropped or failed it.
SavableValue<std::string> TakenDelivery()
{
    // Written as the id, a space and the world. "d7 Docks" was taken in Docks, and "d7 " with
    // nothing after the space has been dropped or failed.
    return SavableValue<std::string>("Quenlore.Settings.TakenDelivery");
}

std::string SoftMoneyCode(const DeliveryRunner& runner)
{
    return std::string(runner.World().Content->UiSettings->SoftMoneyCode);
}

bool CanGoOn(const StoredDelivery& stored)
{
    // Goes by the device's clock, so time spent outside the game counts too. With 300 seconds
    // allowed, a start 120 seconds ago can go on and one 300 seconds ago cannot; without a timer,
    // age does not matter.
    const auto elapsed = static_cast<double>(ToTimestamp(UtcNow()) - stored.Progress.StartTime);
    return !stored.Terms.EndPointsData.empty() && (!stored.Terms.HasTimer() || elapsed < stored.Terms.RequiredTime);
}
}

void DeliveryMissionsSystem::Init()
{
    const DeliveryWorld& world = InputParams().Runner->World();
    const auto isInDistrict = [districts = InputParams().DistrictsConfig](const std::string& title, Vector3 point) {
        return districts && districts->IsPointInDistrict(title, point);
    };
    // The generator and the district lists must be ready before the bike is watched below, because
    // `Refill` uses both.
    _generator.Make(InputParams().MissionBuildings, *world.Content, isInDistrict, Random::Shared());
    for (const WebContent::Districts& district : world.Content->Districts)
        _missionsOnClient.Add(district.Id, {});

    WatchStartPoints();
    world.Player->Bike().Subscribe([this] { Refill(); }).AddTo(Disposables());
    // Its record stays, so that the next game takes it up.
    InputParams()
        .Leaving.Filter([this] { return _isMissionActive.Value(); })
        .Subscribe([this] { Finish(EnumText(MissionFailureReasons::Leave)); })
        .AddTo(Disposables());
    // Unlike `Remove`, this leaves the server's record alone, so an unfinished ride can still be
    // resumed.
    AtDispose([this] { RemoveAll(); });
}

Observable<MissionChange> DeliveryMissionsSystem::Changed() const
{
    return Streams::Merge(ActiveMissionChanged(), _missionsUpdated, _missionRejected).Map([this] {
        return MissionChange{Type(), Mission() ? Mission()->ID() : ""};
    });
}

Observable<> DeliveryMissionsSystem::ActiveMissionChanged() const
{
    return Streams::Merge(_isMissionActive, _targetChanged);
}

AnalyticsTask DeliveryMissionsSystem::GetAnalyticsTask() const
{
    return _run ? _run->GetAnalyticsTask() : AnalyticsTask();
}

int DeliveryMissionsSystem::GetAnalyticsProgress() const
{
    return _run ? _run->GetAnalyticsProgress() : 0;
}

// The offers

int DeliveryMissionsSystem::DistrictIdAt(Vector3 position) const
{
    // Without a districts config, no position belongs to a district.
    if (const Ref<DistrictsConfig> districts = InputParams().DistrictsConfig)
        for (const WebContent::Districts& district : InputParams().Runner->World().Content->Districts)
            if (district.TechTitle == districts->GetTechTitleDistrictByPoint(position))
                return district.Id;
    return NoDistrict;
}

void DeliveryMissionsSystem::Refill()
{
    // The player counts as being in the city while there is a bike.
    const bool isInCity = static_cast<bool>(InputParams().Runner->World().Player->Bike().Value());
    if (isInCity && InputParams().Tutorial->IsAllowedOnStep(TutorialIndex::BikeCollect))
        RestartSystem();
}

void DeliveryMissionsSystem::RestartSystem()
{
    const DeliveryWorld& world = InputParams().Runner->World();
    for (const WebContent::Districts& district : world.Content->Districts)
    {
        if (!_generator->HasStartPoints(district))
            continue;
        // The generator is given the terms already on offer. A delivery being ridden is among
        // them, since it stays in the district's list until `Remove`, and so it also uses up one
        // of the district's places.
        std::vector<DeliveryTerms> offered;
        for (const Delivery& mission : _missionsOnClient[district.Id])
            offered.push_back(mission->Terms());

        // With an amount of 5 and 3 on the list, two are tried. A try that yields nothing is not
        // repeated in this pass, and a list that is already too long gives a negative number and
        // adds none.
        for (auto missing = district.MissionsAmount - std::ssize(offered); missing > 0; --missing)
            if (const auto terms = _generator->CreateMission(world.Points->Position(), offered, district))
                AddCustomMission(std::make_shared<DeliveryMission>(offered.emplace_back(*terms)), district.Id);
    }
}

void DeliveryMissionsSystem::AddCustomMission(Delivery mission, int districtId)
{
    // Owns the point on the map and the expiry subscription, so erasing the entry withdraws both.
    // An entry here also marks a delivery as still on offer, which `OnStartEntered` relies on.
    DisposableGroup& offer = _offerDisposables[mission];
    InputParams().Runner->ShowPoint(*mission, mission->Terms().StartPointData).AddTo(offer);
    mission->Expired().Subscribe([this, mission] { Remove(mission); }).AddTo(offer);
    // Started only after the subscription above, so that the expiry has its listener.
    mission->BeginOffer();
    _missionsOnClient[districtId].push_back(mission);
    _changedCountMissions.Execute(Type());
}

// Takes its own reference by value: the steps below clear the lists, the subscriptions and the
// property that the caller may have got the delivery from.
void DeliveryMissionsSystem::Remove(Delivery mission)
{
    for (auto& [district, missions] : _missionsOnClient)
        std::erase(missions, mission);
    _offerDisposables.erase(mission);
    // Stops the clocks, so that a removed delivery can no longer expire or fail.
    mission->Dispose();

    // An offer that runs out elsewhere must not disturb the current ride.
    if (mission == _missionOnPoint.Value())
    {
        // The record of one that was completed goes when it has been paid.
        if (_run && mission->State().Value() != MissionStates::Completed)
        {
            // The server may not hear of it before this game is killed.
            TakenDelivery().SetValue(mission->ID() + " ");
            // Not left to the next regular save, because without this mark on disk the dropped
            // ride could be resumed from the server's record.
            Preferences::SaveInBackground();
            InputParams().UserMissions->RemoveDeliveryActiveMission(mission->ID());
        }
        // Must come before `LeaveOffer`, which keeps `_missionOnPoint` as long as there is a run.
        _run = nullptr;
        LeaveOffer();
        _runDisposables.Clear();
        _isMissionActive.SetValue(false);
    }
    _changedCountMissions.Execute(Type());
    // Comes after the delivery has left the lists, so that its place counts as free.
    Refill();
    _missionsUpdated.Execute();
}

void DeliveryMissionsSystem::RemoveAll()
{
    _run = nullptr;
    LeaveOffer();
    _runDisposables.Clear();
    _isMissionActive.SetValue(false);
    _offerDisposables.clear();
    // The lists are emptied first, so nothing that runs during the disposal finds a delivery in
    // them.
    for (const auto& [district, missions] : std::exchange(_missionsOnClient, {}))
        for (const Delivery& mission : missions)
            mission->Dispose();
}

// At a start point

void DeliveryMissionsSystem::WatchStartPoints()
{
    const DeliveryWorld& world = InputParams().Runner->World();
    _stop.Make(FollowBike(*world.Player, &BikePhysics::IsMoving));
    _stop->Interact().Subscribe([this] { ShowOffer(); }).AddTo(Disposables());

    using Point = Ref<DeliveryMissionPoint>;
    world.Points->Entered<DeliveryMissionPoint>(CityPointKind::Delivery)
        .Filter([](const Point& point) { return point->IsStartPoint(); })
        .Subscribe([this](const Point& point) { OnStartEntered(*point); })
        .AddTo(Disposables());

    // Leaving some other delivery's point does not withdraw the offer the player is at.
    const auto exited =
        world.Points->Exited<DeliveryMissionPoint>(CityPointKind::Delivery).Filter([this](const Point& point) {
            return Mission() && Mission()->ID() == point->MissionId();
        });
    // The current delivery's own start also raises this signal, and that must not count as another
    // mission.
    const auto otherHasBegun = world.Observer->HasActiveMissionReactive().Filter(
        [this, &world](bool hasOne) { return hasOne && world.Observer->CurrentActiveMission() != Mission(); });
    // A change of bike ends the stop as well. During a ride these signals are harmless, since
    // `LeaveOffer` then keeps the current delivery.
    Streams::Merge(exited, world.Player->Bike(), otherHasBegun)
        .Subscribe([this] { LeaveOffer(); })
        .AddTo(Disposables());
}

void DeliveryMissionsSystem::OnStartEntered(const DeliveryMissionPoint& point)
{
    // Only one mission runs at a time, so the player gets a notice in place of the offer.
    if (InputParams().Runner->World().Observer->HasActiveMission())
    {
        GetNotificationWindow()->InfoNotifier(InputParams().Runner->World().Observer->RefusalPhrase());
        return;
    }
    const auto isHere = [&point](const auto& offer) { return offer.first->ID() == point.MissionId(); };
    const auto offer = std::ranges::find_if(_offerDisposables, isHere);
    // A point whose delivery has been taken or removed has no entry here. The stop must also be
    // waiting for the bike to halt, or the interaction is not begun.
    if (offer == _offerDisposables.end() || _stop->PointState() != PointStates::AwaitingForCompleteStop)
        return;
    // Set before the interaction starts, because `ShowOffer` reads it without a check.
    _missionOnPoint.SetValue(offer->first);
    _stop->StartInteracting();
}

/// The player is no longer at the offer. That changes nothing for a delivery which is being ridden.
void DeliveryMissionsSystem::LeaveOffer()
{
    _stop->StopInteracting();
    // Ends the wait for an answer, and also a forced start that is still waiting for time to run.
    _answer.Clear();
    if (!_run)
        _missionOnPoint.SetValue(nullptr);
}

void DeliveryMissionsSystem::ShowOffer()
{
    const DeliveryRunner& runner = *InputParams().Runner;
    const Delivery mission = _missionOnPoint.Value();
    MissionOffer offer = DeliveryWindows::OfferOf(*mission, runner.World().Cargo->Template(), *runner.World().Content);
    // Only a yes leads to `Take`. The subscription is kept in `_answer`, so moving away from the
    // point cancels it.
    _answer = OfferMission(InputParams().Windows, InputParams().Tutorial, std::move(offer))
                  .When(true)
                  .Subscribe([this, mission] { Take(mission, std::nullopt); });
}

// The ride

void DeliveryMissionsSystem::ForceMissionStart(Delivery mission)
{
    // Skips the stop and the offer window, but waits until the tutorial no longer freezes time.
    // `First` makes it a single start, however often time is frozen later.
    const Observable<bool> timeRuns = InputParams().Tutorial->TimeFreeze().When(false).First();
    _answer = timeRuns.Subscribe([this, mission] { Take(mission, std::nullopt); });
}

void DeliveryMissionsSystem::AskRestoreActiveMissionFromServer()
{
    UserMissions& server = *InputParams().UserMissions;
    const DeliveryMissionGeneratedData record = server.ActiveMission().Value();
    // The server may still hold the record of a ride from this session, which must not be started
    // a second time. A mission already under way also comes first.
    if (record.Id.empty() || _takenIds.contains(record.Id) ||
        InputParams().Runner->World().Observer->CurrentActiveMission())
        return;
    // Its doors are not here, and it would keep the player from all other missions.
    const std::string taken = TakenDelivery().Value();
    const bool hasEnded = taken == record.Id + " ";
    // With "d7 Docks" noted and record d7, any world but Docks leaves the record for later. If the
    // note is about another id, it says nothing of this record and the checks go on.
    if (!hasEnded && taken.starts_with(record.Id + " ") && taken != record.Id + " " + InputParams().World)
        return;

    const std::optional<StoredDelivery> stored = StoredDelivery::FromRecord(record);
    // A ride that has ended, cannot be read or has run out of time is deleted, so that it is not
    // considered again.
    if (hasEnded || !stored || !CanGoOn(*stored))
    {
        server.RemoveDeliveryActiveMission(record.Id);
        return;
    }
    const auto mission = std::make_shared<DeliveryMission>(stored->Terms);
    // Listed like any other offer first, so that `Remove` later finds it and its district counts
    // it. `Take` then ends its life as an offer.
    AddCustomMission(mission, DistrictIdAt(mission->Position()));
    Take(mission, stored->Progress);
}

void DeliveryMissionsSystem::Take(Delivery mission, const std::optional<DeliveryProgress>& stored)
{
    DeliveryRunner& runner = *InputParams().Runner;
    // Another mission may have begun between the question and the answer.
    if (runner.World().Observer->CurrentActiveMission())
        return;

    // Withdraws the start point and the expiry, while the delivery stays in its district's list.
    _offerDisposables.erase(mission);
    _takenIds.insert(mission->ID());
    // Each ride may report one end, so the mark of the last one is cleared.
    _isFinished = false;
    _stop->StopInteracting();
    _missionOnPoint.SetValue(mission);
    // Handed to the run as its way to give up the ride, so that the end is reported and the record
    // removed as for any other drop.
    const auto drop = [this] { DropCurrentMission(); };
    _run = runner.Start(mission, stored, drop, _runDisposables);
    _isMissionActive.SetValue(true);
    // Sent after `_run` and the active flag are set, so listeners find the ride in place.
    _missionStarted.Execute(mission);
    // A listener may have dropped it.
    if (!_run)
        return;

    TakenDelivery().SetValue(mission->ID() + " " + InputParams().World);
    // At once: a game that is killed before the next save would take it up in any world.
    Preferences::SaveInBackground();
    // It is paid for only once the server knows of it, so this save waits for none of the last ride.
    _saving = {};
    Save();
    // Ordinary progress is saved at most every half second: after a save at 10.0, progress at 10.3
    // is skipped and progress at 10.5 is saved. Served end points are merged in after the filter,
    // so they are saved without that limit.
    _run->Progressed()
        .Filter([this] { return Time::RealNow() - _lastSyncTime >= SyncTimeInterval; })
        .Merge(mission->MissionPointPassed())
        .Subscribe([this] { Save(); })
        .AddTo(_runDisposables);
    mission->MissionPointPassed().Subscribe([this] { _missionPointPassed.Execute(); }).AddTo(_runDisposables);
    mission->ClosestEndPointChanged().Subscribe([this] { _targetChanged.Execute(); }).AddTo(_runDisposables);
    // Needs `_run` to be set, as `OnStateChanged` reads it without a check.
    mission->State().Subscribe([this](MissionStates state) { OnStateChanged(state); }).AddTo(_runDisposables);
}

void DeliveryMissionsSystem::Save()
{
    _lastSyncTime = Time::RealNow();
    // If a save is already on its way, the flag is enough: the running loop sees it once the
    // answer is in. A second loop would let two calls overlap.
    _isSaveDue = true;
    if (_saving.IsDone())
        _saving = SaveWhileDue();
}

/// On a slow link only the newest state waits for the answer to the last.
Task<> DeliveryMissionsSystem::SaveWhileDue()
{
    // The flag is cleared before the call, so a save requested during the wait causes another
    // round. Three requests during one call lead to a single further call. The ride may also have
    // ended meanwhile, hence the check of the run and its state in each round.
    while (_run && _run->Mission()->State().Value() == MissionStates::Taken && std::exchange(_isSaveDue, false))
    {
        // One call, which replaces the record: a game that ended between a removal and this would have lost the ride.
        const StoredDelivery stored{_run->Mission()->Terms(), _run->Progress()};
        const RpcCall save = InputParams().UserMissions->SetDeliveryActiveMission(stored.ToRecord());
        co_await save;
    }
}

void DeliveryMissionsSystem::OnStateChanged(MissionStates state)
{
    // A reference of its own, because `Remove` lets go of the run.
    const Delivery mission = _run->Mission();
    if (state == MissionStates::Failed)
    {
        // Comes before the removal, since the report and the window need the current delivery.
        ShowMissionFailedWindow(mission->FailureReason());
        Remove(mission);
    }
    else if (state == MissionStates::Completed)
    {
        // The side task needs a mechanism and a tutorial that has reached it. Otherwise its share
        // and its progress are both sent as 0 and its line is left out.
        const bool sideTaskCounts =
            _run->MechanismModel() && InputParams().Tutorial->IsAllowedOnStep(TutorialIndex::Nitro);
        DeliveryReward reward = _run->Reward();
        if (!sideTaskCounts)
            reward.Mechanism = 0;
        ShowReward(reward, sideTaskCounts, Pay(reward, sideTaskCounts ? _run->Progress().MechanismProgress : 0));
        // Reported at once, while the ride stays current until the callback given to the reward
        // window removes it.
        Finish(MissionWon);
    }
}

/// A run's end is reported once; false if it has been.
bool DeliveryMissionsSystem::Finish(std::string_view result)
{
    // The mark is only used when there is a run. If the player leaves the world while the reward
    // is still shown, the win has been reported already and no "lose_leave" follows.
    if (!Mission() || (_run && std::exchange(_isFinished, true)))
        return false;
    _missionFinished.Execute({Mission(), std::string(result)});
    return true;
}

std::shared_ptr<RewardClaim> DeliveryMissionsSystem::Pay(const DeliveryReward& reward, int mechanismProgress)
{
    const Delivery mission = _run->Mission();
    // An itemised list of the payment. A delivery without a timer gets no time line.
    std::vector<MoneyChange> changes{{"base_reward", reward.Base}, {"driving_reward", reward.Mechanism}};
    if (mission->Terms().HasTimer())
        changes.push_back({"time_reward", reward.Time});

    const Ref<UserMissions> server = InputParams().UserMissions;
    // The side task goes to the server as progress and not as a sum: with 100 base, 20 time and 30
    // for the mechanism, the amount sent is 120, while the list above names all three.
    const RpcCall claim = server->RewardMission(reward.Base + reward.Time, mission->Terms().MechanismId,
                                                mechanismProgress, {"quest_reward", mission, std::move(changes)});
    // One that is refused must not come back either.
    const auto forget = [server, id = mission->ID()] {
        // Uses a captured id and server, because the ride may have been removed by the time the
        // answer arrives.
        if (server)
            server->RemoveDeliveryActiveMission(id);
    };
    claim.Completed().Subscribe(forget).AddTo(Disposables());
    return RewardClaim::Follow(claim, KeptCalls::ThingOf(Calls::MissionComplete, {}));
}

void DeliveryMissionsSystem::ShowReward(const DeliveryReward& reward, bool hasSideTaskLine,
                                        std::shared_ptr<RewardClaim> claim)
{
    const std::string code = SoftMoneyCode(*InputParams().Runner);
    // `Remove` reads `_run` here, so the run must stay set until this callback is called.
    ShowMissionRewards(InputParams().Windows, InputParams().MoneyViews, DeliveryMission::TitleCode,
                       DeliveryWindows::LinesOf(reward, hasSideTaskLine, code), std::move(claim), _runDisposables,
                       [this] { Remove(_run->Mission()); });
}

void DeliveryMissionsSystem::ShowMissionFailedWindow(MissionFailureReasons reason)
{
    const Delivery mission = CurrentMission();
    // No window is shown for an end that has been reported before.
    if (mission && Finish(EnumText(reason)))
        InputParams().Windows->Show<MissionFailureWindow>(DeliveryWindows::FailureOf(*mission, reason));
}

bool DeliveryMissionsSystem::RejectCurrentMission()
{
    if (!Mission())
        return false;
    // Removes without reporting a result; `DropCurrentMission` does that first.
    Remove(_missionOnPoint.Value());
    _missionRejected.Execute();
    return true;
}

bool DeliveryMissionsSystem::DropCurrentMission()
{
    if (!Mission())
        return false;
    // Must precede the removal, after which there is no current delivery to report. If the ride
    // has already been won this does nothing, and the removal below keeps its record until it is
    // paid.
    Finish(EnumText(MissionFailureReasons::PlayerReject));
    RejectCurrentMission();
    return true;
}
}

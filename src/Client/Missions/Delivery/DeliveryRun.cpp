/*
 * Plays one ride from acceptance to its end. The constructor takes the mission, then puts the
 * cargo, the side task, the end points and the stop detection into the world, each tied to
 * `_riding`. Events flow from there into the mission: destroyed cargo fails it, a finished stop
 * passes a checkpoint. As soon as the mission's state changes again, clearing `_riding` undoes all
 * of that at once. The mission, the side task's model and the cargo's health are kept outside it,
 * so `Progress` and `Reward` still work afterwards.
 */
#include "Client/Missions/Delivery/DeliveryRun.h"

#include "Client/Missions/Delivery/Cargo/Cargo.h"
#include "Client/Missions/Delivery/Cargo/CargoSystem.h"
#include "Client/Missions/Delivery/DeliveryMissionPoint.h"
#include "Client/Missions/Delivery/DeliveryRunner.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismController.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismModel.h"
#include "Client/Missions/PlayerMissionPointsInteractor.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Engine/Base/Text.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
/// Seconds between two searches for the end point that the arrow shows.
constexpr float ClosestEndPointInterval = 1;
}

DeliveryRun::DeliveryRun(DeliveryRunner& runner, std::shared_ptr<DeliveryMission> mission,
                         const std::optional<DeliveryProgress>& stored)
    : _runner(runner), _mission(std::move(mission)), _stop(FollowBike(*runner.World().Player, &BikePhysics::IsMoving))
{
    // With the stored start time, the time that passed before the restart counts too. The mission
    // may therefore not be `Taken` afterwards, and then nothing is put into the world.
    _mission->Take(stored ? std::optional(stored->StartTime) : std::nullopt);
    if (_mission->State().Value() != MissionStates::Taken)
        return;

    // The current state is `Taken` here; without skipping it the ride would be disposed of at
    // once.
    _mission->State().SkipCurrent().Subscribe([this] { Dispose(); }).AddTo(_riding);
    LoadCargo();
    StartMechanism();
    ShowEndPoints();
    WatchForStops();
    FollowClosestEndPoint();
    if (stored)
        Restore(*stored);
}

void DeliveryRun::LoadCargo()
{
    CargoSystem& cargo = *_runner.World().Cargo;
    // Both subscriptions come before `ResetCargo`, so that they also hear what the reset itself
    // reports.
    cargo.CargoHealthChanged().Subscribe([this](float health) { _cargoHealth.SetValue(health); }).AddTo(_riding);
    cargo.CargoDestroyed().Subscribe([this] { _mission->Fail(MissionFailureReasons::CargoDestroyed); }).AddTo(_riding);
    cargo.ResetCargo(*_mission).AddTo(_riding);
}

void DeliveryRun::StartMechanism()
{
    const DeliveryTerms& terms = _mission->Terms();
    const WebContent::Mechanisms* mechanism = _runner.World().Content->Mechanisms.Find(terms.MechanismId);
    // An id without content means no side task: the model stays null, and progress and reward
    // count as 0.
    if (!mechanism)
        return;
    _mechanismModel = std::make_shared<Game::MechanismModel>(*mechanism);
    // The route runs to the last end point, whatever lies between, so the terms need at least one.
    const MechanismRoute route{terms.StartPointData.Point, terms.EndPointsData.back().Point, terms.Walls};
    _runner.World().Mechanisms->StartTracking(_mechanismModel, route).AddTo(_riding);
}

void DeliveryRun::ShowEndPoints()
{
    for (const MissionPointData& end : _mission->Terms().EndPointsData)
    {
        Disposable point = _runner.ShowPoint(*_mission, end).AddTo(_riding);
        // Each point goes when its own end is delivered: with two ends, passing the second leaves
        // the first in place. The reference to `end` stays valid because `_mission` owns the
        // terms.
        _mission->MissionPointPassed()
            .First([&end] { return end.IsDelivered(); })
            .Subscribe([point]() mutable { point.Dispose(); })
            .AddTo(_riding);
    }
}

void DeliveryRun::WatchForStops()
{
    const PlayerMissionPointsInteractor& points = *_runner.World().Points;
    const auto isOwnEnd = [this](const Ref<DeliveryMissionPoint>& point) {
        return !point->IsStartPoint() && point->MissionId() == _mission->ID();
    };
    const auto entered = points.Entered<DeliveryMissionPoint>(CityPointKind::Delivery).Filter(isOwnEnd);
    const auto exited = points.Exited<DeliveryMissionPoint>(CityPointKind::Delivery).Filter(isOwnEnd);
    entered.Subscribe([this] { _stop.StartInteracting(); }).AddTo(_riding);
    // Leaving the point or changing the bike breaks off a stop that has begun.
    Streams::Merge(exited, _runner.World().Player->Bike())
        .Subscribe([this] { _stop.StopInteracting(); })
        .AddTo(_riding);

    // The stop is ended first, because passing a checkpoint can end the mission, which clears
    // `_riding` from within this call.
    const auto deliver = [this, &points] {
        _stop.StopInteracting();
        _mission->PassCheckpoint(points.Position());
    };
    _stop.Interact().Subscribe(deliver).AddTo(_riding);
    // `_stop` outlives `_riding`, so a stop still in progress must be broken off with the ride.
    Disposable::FromAction([this] { _stop.StopInteracting(); }).AddTo(_riding);
}

void DeliveryRun::FollowClosestEndPoint()
{
    // `StartWith` makes the first search happen at once instead of after one interval.
    Streams::Interval(ClosestEndPointInterval)
        .StartWith()
        .Subscribe([this] { _mission->UpdateClosestEndPoint(_runner.World().Points->Position()); })
        .AddTo(_riding);
}

// Needs the cargo and the side task in place, so it runs last in the constructor.
void DeliveryRun::Restore(const DeliveryProgress& stored)
{
    // This replaces the progress that the side task begins with.
    if (_mechanismModel)
        _mechanismModel->SetProgress(stored.MechanismProgress);
    // Health is restored as damage to fresh cargo: from an initial 100, a stored 70 means 30
    // damage.
    if (const Ref<Cargo> cargo = _runner.World().Cargo->ActiveCargo().Value())
        cargo->ApplyDamage(Cargo::InitialHealth - stored.CargoHealth);
}

Observable<> DeliveryRun::Progressed() const
{
    // Current values are skipped, so that subscribing alone doesn't count as progress.
    const Observable<int> sideTask = _mechanismModel ? _mechanismModel->Progress().SkipCurrent() : Observable<int>();
    return Streams::Merge(_cargoHealth.SkipCurrent(), sideTask);
}

DeliveryProgress DeliveryRun::Progress() const
{
    return {.StartTime = Math::TruncateToLong(_mission->StartTime()),
            .MechanismProgress = _mechanismModel ? _mechanismModel->Progress().Value() : 0,
            .CargoHealth = _cargoHealth.Value()};
}

DeliveryReward DeliveryRun::Reward() const
{
    const WebContent::MissionGeneratorSettings& settings = DeliverySettings(*_runner.World().Content);
    const DeliveryTerms& terms = _mission->Terms();
    // The time part depends on the moment of the call, so two calls during a ride can differ.
    return {.Base = DeliveryRewards::GetMissionBaseReward(settings, terms, _cargoHealth.Value()),
            .Time = DeliveryRewards::GetMissionTimeReward(settings, terms, _mission->SinceStartMissionTime()),
            .Mechanism = _mechanismModel ? _mechanismModel->Reward() : 0};
}

AnalyticsTask DeliveryRun::GetAnalyticsTask() const
{
    if (!_mechanismModel)
        return {};
    // A share of 0.456 is reported as 45.
    return {Text::ToLower(_mechanismModel->MechanismContent().Type),
            Math::TruncateToInt(_mechanismModel->NormalizedProgress() * 100)};
}

int DeliveryRun::GetAnalyticsProgress() const
{
    return Math::TruncateToInt(_cargoHealth.Value());
}
}

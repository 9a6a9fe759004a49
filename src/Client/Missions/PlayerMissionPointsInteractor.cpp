/*
 * Turns the trigger events of the player's present bike into two streams of city points, one for
 * entering and one for leaving. Each change of bike moves the watch to the new one, while
 * listeners stay subscribed to the same two streams and filter them by kind.
 */
#include "Client/Missions/PlayerMissionPointsInteractor.h"

#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Engine/Physics/Collider.h"

namespace Game
{
PlayerMissionPointsInteractor::PlayerMissionPointsInteractor(Ref<IPlayer> player) : _player(player)
{
    player->Bike().Subscribe([this](const Ref<PlayerBike>& bike) { Watch(bike); }).AddTo(_disposables);
}

void PlayerMissionPointsInteractor::Watch(const Ref<PlayerBike>& bike)
{
    // Comes before the null check, so that the loss of a bike also ends the watch on the old one.
    _bikeDisposables.Clear();
    if (!bike)
        return;

    // The bike must carry this mark, active or not, with a collider on the same object; neither is
    // checked.
    const auto* mark = bike->GetSceneObject().FindBelow<BikeInteractionCollider>(Inactive::Include);
    Collider& body = *mark->GetSceneObject().Find<Collider>();
    body.OnTriggerEntered()
        .Subscribe([this](const Ref<Collider>& trigger) { Report(trigger, _entered); })
        .AddTo(_bikeDisposables);
    body.OnTriggerLeft()
        .Subscribe([this](const Ref<Collider>& trigger) { Report(trigger, _exited); })
        .AddTo(_bikeDisposables);
}

void PlayerMissionPointsInteractor::Report(const Ref<Collider>& trigger, Points& points)
{
    // One trigger object may hold several points, and each is reported.
    if (trigger)
        for (const Ref<ICityPoint>& point : trigger->GetSceneObject().FindAll<ICityPoint>())
            points.Execute(point);
}

Observable<Ref<ICityPoint>> PlayerMissionPointsInteractor::OfKind(const Points& points, CityPointKind kind)
{
    return points.Filter([kind](const Ref<ICityPoint>& point) { return point && point->Kind() == kind; });
}

Vector3 PlayerMissionPointsInteractor::Position() const
{
    const Ref<PlayerBike> bike = _player->Bike().Value();
    return bike ? bike->GetTransform().Position() : Vector3::Zero;
}
}

/*
 * Turns the contacts of a trigger into a stream of the local player's bike. A collider counts if
 * its scene object carries a mark that names an initialised bike of the local network type; the
 * rest are dropped. Enter and exit also leave out a crashed bike.
 */
#include "Client/Player/Bike/BikeColliderDetector.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Engine/Physics/Collider.h"

namespace Game
{
DESCRIBE_TYPE(BikeInteractionCollider, Component, FIELD(Bike));
DESCRIBE_TYPE(BikeColliderDetector, Component);

namespace
{
Observable<Ref<PlayerBike>> OwnBikeAmong(const Observable<Ref<Collider>>& colliders)
{
    const auto bikeOf = [](Ref<Collider> collider) {
        const auto* mark = collider ? collider->GetSceneObject().Find<BikeInteractionCollider>() : nullptr;
        return mark ? mark->Bike : nullptr;
    };
    return colliders.Map(bikeOf).Filter([](Ref<PlayerBike> bike) {
        return bike && bike->IsInitialized().Value() && bike->GetNetworkType() == NetworkType::Local;
    });
}

bool IsOnItsWheels(Ref<PlayerBike> bike)
{
    return !bike->Physics().IsCrashed().Value();
}
}

Observable<Ref<PlayerBike>> BikeColliderDetector::OnBikeEnter() const
{
    return OwnBikeAmong(GetSceneObject().Find<Collider>()->OnTriggerEntered()).Filter(IsOnItsWheels);
}

Observable<Ref<PlayerBike>> BikeColliderDetector::OnBikeExit() const
{
    // A bike that leaves while crashed is not reported here, so a caller that has to undo what an
    // entry did needs OnBikeExitEvenCrashed.
    return OnBikeExitEvenCrashed().Filter(IsOnItsWheels);
}

Observable<Ref<PlayerBike>> BikeColliderDetector::OnBikeExitEvenCrashed() const
{
    return OwnBikeAmong(GetSceneObject().Find<Collider>()->OnTriggerLeft());
}
}

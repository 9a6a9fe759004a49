#pragma once

#include "Engine/Reactive/Observable.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
class PlayerBike;

/// Marks the one collider by which triggers know a bike, so that it enters and leaves them once.
class BikeInteractionCollider final : public Component
{
    OBJECT_TYPE(BikeInteractionCollider)

    Ref<PlayerBike> Bike;
};

/// Beside a trigger: tells of the own bike, unless that has crashed.
class BikeColliderDetector final : public Component
{
    OBJECT_TYPE(BikeColliderDetector)

    Observable<Ref<PlayerBike>> OnBikeEnter() const;
    Observable<Ref<PlayerBike>> OnBikeExit() const;
    Observable<Ref<PlayerBike>> OnBikeExitEvenCrashed() const;
};
}

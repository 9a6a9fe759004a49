#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class BikeColliderDetector;
class PlayerBike;

/// The layer that turns any zone into one to stop in: between `Enter` and `Leave` it tells each time the bike stands. A
/// stop under a window is told once that is closed, so that nothing opens over it.
class BikeStopWatch
{
public:
    /// A bike that stands already is told of inside this call.
    void Enter(PlayerBike& bike);
    void Leave() { _movement.Clear(); }
    Observable<Ref<PlayerBike>> Stopped() const { return _stopped; }

private:
    ReactiveCommand<Ref<PlayerBike>> _stopped;
    DisposableSlot _movement;
    /// Each stop is told once.
    bool _isStopDue = false;
};

/// Beside a trigger and its `BikeColliderDetector`: also tells when the own bike stops inside.
class BikeStopDetector final : public InitializableComponent<>
{
    GAME_COMPONENT(BikeStopDetector, Unit)

    Observable<Ref<PlayerBike>> ObserveBikeEnter() const { return _bikeEntered; }
    /// Fires for a bike that has crashed inside and slides out, too, or it could stop anywhere.
    Observable<Ref<PlayerBike>> ObserveBikeExit() const { return _bikeExited; }
    /// For a bike that enters at a standstill, this comes before the entry.
    Observable<Ref<PlayerBike>> OnBikeStopped() const { return _stop.Stopped(); }

protected:
    void Init() override;
    void OnDisabled() override { Forget(); }

private:
    void Forget();

    /// None: the one on the same object.
    Ref<BikeColliderDetector> _colliderDetector;

    Ref<PlayerBike> _detectedBike;
    BikeStopWatch _stop;
    ReactiveCommand<Ref<PlayerBike>> _bikeEntered;
    ReactiveCommand<Ref<PlayerBike>> _bikeExited;
};
}

#include "Client/Player/Bike/BikeStopDetector.h"

#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/UI/Windows/MenuKeys.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
DESCRIBE_TYPE(BikeStopDetector, Component, FIELD(_colliderDetector));

void BikeStopWatch::Enter(PlayerBike& bike)
{
    // A listener may leave the zone inside the first call, so the subscription is in its slot before that is made.
    const ReadOnlyProperty<bool>& isMoving = bike.Physics().IsMoving();
    const auto isBusy = [&isMoving] { return isMoving.Value() || MenuKeys::AreTaken().Value(); };
    const auto tell = [this, bike = Ref(&bike)] { _stopped.Execute(bike); };
    _movement = Streams::Merge(isMoving.SkipCurrent(), MenuKeys::AreTaken().SkipCurrent())
                    .Filter([isBusy](bool) { return !isBusy(); })
                    .Subscribe(tell);
    if (!isBusy())
        tell();
}

void BikeStopDetector::Init()
{
    if (!_colliderDetector)
        _colliderDetector = GetSceneObject().Find<BikeColliderDetector>();
    _colliderDetector->OnBikeEnter()
        .Subscribe([this](Ref<PlayerBike> bike) {
            _detectedBike = bike;
            _stop.Enter(*bike);
            _bikeEntered.Execute(bike);
        })
        .AddTo(Disposables());
    _colliderDetector->OnBikeExitEvenCrashed()
        .Filter([this](Ref<PlayerBike> bike) { return bike == _detectedBike || !bike->Physics().IsCrashed().Value(); })
        .Subscribe([this](Ref<PlayerBike> bike) {
            Forget();
            _bikeExited.Execute(bike);
        })
        .AddTo(Disposables());
    AtDispose([this] { Forget(); });
}

void BikeStopDetector::Forget()
{
    _detectedBike = nullptr;
    _stop.Leave();
}
}

#include "Client/Player/Bike/BikeStopDetector.h"

#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/UI/Windows/KeyFocus.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
DESCRIBE_TYPE(BikeStopDetector, Component, FIELD(_colliderDetector));

void BikeStopWatch::Enter(PlayerBike& bike)
{
    _isStopDue = true;
    const auto follow = [this, bike = Ref(&bike)] {
        // What a bike does under the window of its offer makes no new stop.
        if (!bike || KeyFocus::IsTaken().Value())
            return;
        if (bike->Physics().IsMoving().Value())
            _isStopDue = true;
        else if (std::exchange(_isStopDue, false))
            _stopped.Execute(bike);
    };
    // A listener may leave the zone inside the first call, so the subscription is in its slot before that is made.
    _movement =
        Streams::Merge(bike.Physics().IsMoving().SkipCurrent(), KeyFocus::IsTaken().SkipCurrent()).Subscribe(follow);
    follow();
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

/*
 * Attaches the three synced parts of a car under their component ids, and shows or hides the car
 * by its position.
 */
#include "RealtimeNetwork/Tree/NetworkCar.h"

#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(NetworkCar, RootNetworkContainerComponent, FIELD(_carAi));

void NetworkCar::Init()
{
    RootNetworkContainerComponent::Init();
    // This must go on while the object is inactive, because the same check shows the car again
    // once it leaves the origin.
    Streams::EveryFrame()
        .Subscribe([this] { GetSceneObject().SetActive(GetTransform().Position() != Vector3::Zero); })
        .AddTo(Disposables());
}

void NetworkCar::AttachComponents()
{
    Attach(_params, Realtime::CarComponentId::Params);
    Attach(_position, Realtime::CarComponentId::Position);
    Attach(_waypoints, Realtime::CarComponentId::Waypoints);
}

void NetworkCar::Dispose()
{
    if (_carAi)
        _carAi->Dispose();
    RootNetworkContainerComponent::Dispose();
}
}

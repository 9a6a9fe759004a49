#pragma once

#include "Engine/Reactive/Observable.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Game
{
class BikePhysicsInputHandler;
class IPlayer;

enum class StopAreaType
{
    None,
    StuntCheck,
    Garage,
    Mission,
};

/// Stops the bike dead when the player brakes inside an area that is meant to be stopped in, once for each entry.
class BikeFastBrakeController final
{
public:
    /// `areas` tells each area that the bike enters, and `None` when it leaves one or the area has done its job.
    BikeFastBrakeController(const Observable<StopAreaType>& areas, Ref<BikePhysicsInputHandler> handler,
                            Ref<IPlayer> player);

private:
    void TryFastBraking();
    Task<> FastBrake();

    Ref<BikePhysicsInputHandler> _handler;
    Ref<IPlayer> _player;
    StopAreaType _stopArea = StopAreaType::None;
    DisposableGroup _disposables;
};
}

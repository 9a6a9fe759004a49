#pragma once

#include "Engine/Reactive/Observable.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Game
{
class IPlayer;

enum class StopAreaType
{
    None,
    StuntCheck,
    Garage,
    Mission,
};

/// Stops the bike dead when the player brakes inside an area that is meant to be stopped in, once for each entry.
class BikeFastBrakeController final : public Object
{
public:
    /// `areas` tells each area that the bike enters, and `None` when it leaves one or the area has done its job.
    /// `fastBrake` is that of the input handler.
    BikeFastBrakeController(const Observable<StopAreaType>& areas, std::function<Task<>()> fastBrake,
                            Ref<IPlayer> player);

    void Dispose() { _disposables.Clear(); }

private:
    void TryFastBraking();
    Task<> FastBrake();

    std::function<Task<>()> _fastBrake;
    Ref<IPlayer> _player;
    StopAreaType _stopArea = StopAreaType::None;
    DisposableGroup _disposables;
};
}

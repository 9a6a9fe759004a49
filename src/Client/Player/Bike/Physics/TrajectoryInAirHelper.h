#pragma once

#include "Client/Player/Bike/Effects/BikeFx.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Game
{
/// Foresees how long a jump will last, by following its arc until it meets something. The answer allows generously
/// for slow motion: it is two and a half times the seconds of the bare fall.
class TrajectoryInAirHelper final : public BikeFx
{
    GAME_COMPONENT(TrajectoryInAirHelper, BikeFxParams)

    /// At each take-off.
    Observable<float> CalculatedJumpTime() const { return _calculatedJumpTime; }
    /// From where the bike is now; 0 while this is not initialised.
    float GetTimeInAir() const;

protected:
    void Init() override;

private:
    ReactiveCommand<float> _calculatedJumpTime;
};
}

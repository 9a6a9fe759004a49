#pragma once

#include "Client/Player/Bike/Effects/BikeFx.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Game
{
class BikeSlowMotionSettings;

/// Foresees how long a jump will last, by following its arc until it meets something. The answer allows generously
/// for slow motion: it is two and a half times the seconds of the bare fall.
class TrajectoryInAirHelper final : public BikeFx
{
    GAME_COMPONENT(TrajectoryInAirHelper, BikeFxParams)

    /// Fires at each take-off.
    Observable<float> CalculatedJumpTime() const { return _calculatedJumpTime; }
    /// Seconds in the air from where the bike is now; 0 while this is not initialised, switched off or without its
    /// settings.
    float GetTimeInAir() const;

protected:
    void Init() override;

private:
    bool _calculateTrajectoryInAir = true;
    Ref<BikeSlowMotionSettings> _slowMotionSettings;

    ReactiveCommand<float> _calculatedJumpTime;
};
}

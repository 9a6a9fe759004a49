#pragma once

#include "Client/City/TrafficCity.h"

namespace Game
{
/// How one driver drives one car.
struct TrafficCarBehaviour
{
    TrafficCarBehaviour(const TrafficCarPreset& car, const TrafficDriverPreset& driver);

    /// What `speed` has become after so many seconds of driving on, or of braking.
    float SpeedAfter(float seconds, float speed, bool mayDrive) const;

    /// Metres a second.
    float MaxSpeed;
    /// Rates at which the speed nears its goal: at 50 it is there at once.
    float PositiveAcceleration;
    float NegativeAcceleration;
    float LaneShiftRatio;
};
}

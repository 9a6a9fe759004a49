#include "Client/Traffic/TrafficCarBehaviour.h"

#include "Engine/Base/Time.h"

namespace Game
{
namespace
{
/// The rates are meant for frames of this length. Were they applied once in a frame of any length, cars on a slow
/// device would overrun the stop line.
constexpr float UsualFrameSeconds = 1 / 60.0f;
}

TrafficCarBehaviour::TrafficCarBehaviour(const TrafficCarPreset& car, const TrafficDriverPreset& driver)
    : MaxSpeed(car.MaxSpeed * driver.MaxSpeedRatio),
      PositiveAcceleration(car.MaxPositiveVelocity * driver.PositiveVelocityRatio),
      NegativeAcceleration(car.MaxNegativeVelocity * driver.NegativeVelocityRatio), LaneShiftRatio(car.LaneShiftRatio)
{
}

float TrafficCarBehaviour::SpeedAfter(float seconds, float speed, bool mayDrive) const
{
    const float goal = mayDrive ? MaxSpeed : 0;
    const float step =
        Math::Clamp01((mayDrive ? PositiveAcceleration : NegativeAcceleration) * Time::DefaultPhysicsStep);
    const float shareOfFrame = step * step * (3 - 2 * step);
    return goal + (speed - goal) * std::pow(1 - shareOfFrame, seconds / UsualFrameSeconds);
}
}

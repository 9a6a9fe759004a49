#pragma once

#include "Client/City/TrafficCity.h"

#include <span>

namespace Game
{
class ITimeProvider;

struct TrafficLightState
{
    /// Whole seconds that the colour still shows, this one included.
    int SecondsToChange = 0;
    LightType State = LightType::Green;

    bool operator==(const TrafficLightState&) const = default;
};

/// What the traffic lights show. It follows from the room's clock alone, so all riders agree without any message.
class TrafficStateModel
{
public:
    /// Both must outlive it. Throws `std::invalid_argument` if two lights share an id or a schedule is empty.
    TrafficStateModel(const ITimeProvider& timeProvider, const TrafficCity& trafficCity);

    /// A light without a schedule is green for as long as a crossing takes.
    TrafficLightState GetTrafficLightState(Ref<TrafficLight> light) const;
    /// Whether a car at the waypoint may go on: not at red, nor if the colour ends before it is halfway across.
    bool CheckTrafficLight(const TrafficWaypoint& waypoint) const;
    /// Empty if there is none.
    std::span<const LightType> GetLightSchedule(Ref<TrafficLight> light) const;

    /// The time may be negative, as it is on a device whose clock is behind the room's.
    static LightType GetStateAtTime(int64_t timeIndex, std::span<const LightType> schedule);
    /// Seconds until the light changes; one more than the schedule's length if it has only one colour.
    static int GetNextStateTime(int64_t timeIndex, std::span<const LightType> schedule);

private:
    const ITimeProvider& _timeProvider;
    const TrafficCity& _trafficCity;
    std::unordered_map<int, std::span<const LightType>> _trafficLightMap;
};
}

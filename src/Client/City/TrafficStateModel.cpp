/*
 * Derives each light's colour from the clock and a repeating schedule with one entry a second. The
 * constructor indexes the city's schedules by light id; queries round the time to a second, look
 * up the entry and count ahead to the next change.
 */
#include "Client/City/TrafficStateModel.h"

#include "Client/ServerTime/ClientTimeProvider.h"
#include "Engine/Base/Format.h"

namespace Game
{
TrafficStateModel::TrafficStateModel(const ITimeProvider& timeProvider, const TrafficCity& trafficCity)
    : _timeProvider(timeProvider), _trafficCity(trafficCity)
{
    // The map keeps spans into these schedules, not copies, so the clusters must not change while
    // the model lives. Lights with id 0 are passed over.
    for (const TrafficLightCluster& cluster : trafficCity.LightClusters)
        for (const auto& [light, colors] : cluster.LightMap.Lights)
            if (light && light->Id != 0 && (colors.empty() || !_trafficLightMap.emplace(light->Id, colors).second))
                throw std::invalid_argument(Format("Expected one schedule for the traffic light {0}", light->Id));
}

TrafficLightState TrafficStateModel::GetTrafficLightState(Ref<TrafficLight> light) const
{
    const std::span<const LightType> schedule = GetLightSchedule(light);
    if (schedule.empty())
        return {_trafficCity.TimeToCross, LightType::Green};
    // Read once, so that colour and remaining time belong to the same second.
    const int64_t timeIndex = Math::RoundToLong(_timeProvider.GetCurrentTime());
    return {GetNextStateTime(timeIndex, schedule), GetStateAtTime(timeIndex, schedule)};
}

bool TrafficStateModel::CheckTrafficLight(const TrafficWaypoint& waypoint) const
{
    const Ref<TrafficLight> light = _trafficCity.GetTrafficLight(waypoint);
    if (!light)
        return true;
    const auto [secondsToChange, state] = GetTrafficLightState(light);
    // The halving is in whole numbers: if crossing takes 5 seconds, 2 are enough.
    return state != LightType::Red && secondsToChange >= _trafficCity.TimeToCross / 2;
}

std::span<const LightType> TrafficStateModel::GetLightSchedule(Ref<TrafficLight> light) const
{
    const auto entry = light ? _trafficLightMap.find(light->Id) : _trafficLightMap.end();
    return entry != _trafficLightMap.end() ? entry->second : std::span<const LightType>();
}

LightType TrafficStateModel::GetStateAtTime(int64_t timeIndex, std::span<const LightType> schedule)
{
    const int64_t length = std::ssize(schedule);
    // The schedule must not be empty. Time -1 with four entries gives (-1 + 4) % 4 = 3, the last
    // one.
    return schedule[(timeIndex % length + length) % length];
}

int TrafficStateModel::GetNextStateTime(int64_t timeIndex, std::span<const LightType> schedule)
{
    const LightType now = GetStateAtTime(timeIndex, schedule);
    int seconds = 1;
    // For red, red, green at time 0 the count stops at 2. The bound ends the search when no other
    // colour exists.
    while (seconds <= std::ssize(schedule) && GetStateAtTime(timeIndex + seconds, schedule) == now)
        ++seconds;
    return seconds;
}
}

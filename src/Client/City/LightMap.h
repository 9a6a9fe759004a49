#pragma once

#include "Client/City/TrafficLight.h"

namespace Game
{
struct LightSettings
{
    RECORD(LightSettings)

    Ref<TrafficLight> Light;
    /// The colour during each second of the cycle.
    std::vector<LightType> Colors;
};

/// The schedules of the lights of one intersection.
struct LightMap
{
    RECORD(LightMap)

    std::vector<LightSettings> Lights;
};

struct TrafficLightCluster
{
    RECORD(TrafficLightCluster)

    Game::LightMap LightMap;
};
}

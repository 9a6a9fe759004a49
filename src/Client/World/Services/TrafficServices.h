#pragma once

#include "Client/Traffic/CarSpawner.h"
#include "Client/Traffic/PedestrianSpawner.h"

namespace Game
{
/// Who else is on the streets.
struct TrafficServices
{
    std::unique_ptr<CarSpawner> Cars;
    std::unique_ptr<PedestrianSpawner> Pedestrians;
};
}

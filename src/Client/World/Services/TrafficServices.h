#pragma once

#include "Client/Traffic/CarSpawner.h"
#include "Client/Traffic/PedestrianSpawner.h"
#include "Runtime/Made.h"

namespace Game
{
/// Who else is on the streets.
struct TrafficServices
{
    Made<CarSpawner> Cars;
    Made<PedestrianSpawner> Pedestrians;
};
}

#pragma once

#include "Client/ServerMaintenance/TelemetryReceiver.h"
#include "Client/World/WorldServices.h"

namespace Game
{
/// What the pages of the debug window are given of a world, from its load to its unload.
struct WorldDebugContext
{
    const WorldServices& World;
    TelemetryReceiver Telemetry;
};
}

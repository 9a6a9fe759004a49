#pragma once

#include "Runtime/Game.h"

namespace Game
{
/// The switch for the telemetry of the room server. That sends none yet, so nothing listens to it.
struct TelemetryReceiver
{
    bool IsEnabled = false;
};
}

/*
 * Sets a target of 20 frames a second, 50 ms each, when the component starts.
 */
#include "Client/ServerMaintenance/TelemetryEntryPoint.h"

#include "Engine/Rendering/Presentation.h"

namespace Game
{
DESCRIBE_TYPE(TelemetryEntryPoint, Component);

void TelemetryEntryPoint::OnStarted()
{
    constexpr int FrameRate = 20;
    Presentation::Settings().TargetFrameRate = FrameRate;
}
}

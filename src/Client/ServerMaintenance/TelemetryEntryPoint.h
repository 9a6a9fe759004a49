#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
/// For a scene that nobody watches: it needs few frames.
class TelemetryEntryPoint final : public Component
{
    OBJECT_TYPE(TelemetryEntryPoint)

private:
    void OnStarted() override;
};
}

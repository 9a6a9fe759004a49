/*
 * Picks the atmosphere in force: the last in the running list, or a default-built one when none
 * runs.
 */
#include "Engine/Rendering/Atmosphere.h"

namespace Engine
{
DESCRIBE_TYPE(Atmosphere, Component, FIELD(Zenith), FIELD(Horizon), FIELD(Clouds), FIELD(SkyLight), FIELD(GroundLight),
              FIELD(FogStart), FIELD(FogEnd), FIELD(ShadowDistance));

const Atmosphere& Atmosphere::Current()
{
    static const Atmosphere standard;
    return Running().empty() ? standard : *Running().back();
}
}

#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Rendering/ListedComponent.h"

namespace Engine
{
/// Sky, fog, and the light that comes from all around. The one enabled last counts; the defaults are a fair afternoon.
class Atmosphere final : public ListedComponent<Atmosphere>
{
    OBJECT_TYPE(Atmosphere)

    static const Atmosphere& Current();

    Color Zenith = Color::FromBytes(58, 128, 214);
    /// The fog has the colour of the sky behind it, so that what is far melts away.
    Color Horizon = Color::FromBytes(208, 226, 240);
    /// 0 is a clear sky, 1 an overcast one.
    float Clouds = 0.45f;
    /// What falls on faces in the shade that look up.
    Color SkyLight = Color::FromBytes(164, 180, 212);
    Color GroundLight = Color::FromBytes(150, 140, 134); ///< The same for those that look down.
    /// Metres at which the fog begins.
    float FogStart = 20;
    float FogEnd = 450; ///< Metres at which it hides everything.
    /// How far ahead of the camera there are shadows. Less makes them sharper.
    float ShadowDistance = 70;
};
}

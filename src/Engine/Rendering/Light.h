#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Rendering/ListedComponent.h"

namespace Engine
{
enum class LightKind
{
    Sun, ///< shines along z from infinitely far; the one enabled last counts, and it alone casts shadows
    Point,
    Spot, ///< shines along z
};
DESCRIBE_ENUM(LightKind, Sun, Point, Spot)

/// Of the point and spot lights in view, the nearest `DrawList::MaxLamps` shine.
class Light final : public ListedComponent<Light>
{
    OBJECT_TYPE(Light)

    LightKind Kind = LightKind::Sun;
    Engine::Color Color = Engine::Color::FromBytes(255, 240, 214);
    float Intensity = 1;
    /// Metres at which a point or spot light has faded out.
    float Range = 10;
    /// The whole width of a spot's cone, in degrees.
    float SpotAngle = 60;
    bool CastsShadows = true;
};
}

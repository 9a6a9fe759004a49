#include "Engine/Rendering/Device/FrameValues.h"

#include "Engine/Base/Time.h"
#include "Engine/Rendering/Atmosphere.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Presentation.h"
#include "Engine/Scene/Transform.h"

namespace Engine
{
namespace
{
/// The sun's share of full light; sky and ground give the rest.
constexpr float SunShare = 0.85f;
/// A float is too coarse for the seconds of a long run, so the shaders' clock starts over.
constexpr double ClockPeriod = 3600;

Vector4 With(Vector3 vector, float w = 0)
{
    return {vector.X, vector.Y, vector.Z, w};
}

Vector3 Shown(Color color)
{
    return {color.R, color.G, color.B};
}

/// Light adds up as the squares of what a screen shows, nearly.
Vector3 Linear(Color color)
{
    return Scale(Shown(color), Shown(color));
}
}

FrameValues::FrameValues(const Camera& camera, const DrawList& list, int shadowMapSize)
    : WorldToClip(camera.WorldToClip()), WorldToShadow(list.WorldToShadow()), Sight(list.Sight())
{
    const Transform& eye = camera.GetTransform();
    const float slope = std::tan(Math::Radians(camera.FieldOfView / 2));
    Eye = With(eye.Position(), static_cast<float>(std::fmod(Time::Now(), ClockPeriod)));
    EyeRight = With(eye.Right() * (slope * camera.PixelSize().X / camera.PixelSize().Y));
    EyeUp = With(eye.Up() * slope);
    EyeForward = With(eye.Forward());

    const Atmosphere& air = Atmosphere::Current();
    SkyLight = With(Linear(air.SkyLight), static_cast<float>(list.Lamps().size()));
    GroundLight = With(Linear(air.GroundLight));
    Zenith = With(Shown(air.Zenith), air.Clouds);
    Horizon = With(Shown(air.Horizon));
    if (!camera.Background)
    {
        const float end = std::min(air.FogEnd, Presentation::ViewDistance());
        Fog = {air.FogStart, 1 / std::max(end - air.FogStart, 1.0f)};
    }

    if (const Light* sun = list.Sun())
    {
        ToSun = With(-sun->GetTransform().Forward());
        SunLight = With(Linear(sun->Color) * (sun->Intensity * SunShare));
    }
    if (list.HasShadows())
    {
        const float radius = 1 / WorldToShadow.Transposed().Columns[0].XYZ().Length();
        Shadow = {1.0f / shadowMapSize, 2 * radius / shadowMapSize};
    }

    for (size_t i = 0; i < list.Lamps().size(); ++i)
    {
        const Light& lamp = *list.Lamps()[i];
        constexpr float AllAround = -2; // below every cosine, with room for the soft edge
        const float edge = lamp.Kind == LightKind::Spot ? std::cos(Math::Radians(lamp.SpotAngle / 2)) : AllAround;
        const float sharpness = lamp.Kind == LightKind::Spot ? 2 / std::max(1 - edge, 1e-4f) : 1;
        Lamps[i] = {With(lamp.GetTransform().Position(), 1 / lamp.Range), With(lamp.GetTransform().Forward(), edge),
                    With(Linear(lamp.Color) * lamp.Intensity, sharpness)};
    }
}
}

#pragma once

#include "Engine/Rendering/DrawList.h"

namespace Engine
{
/// What all shaders know about a picture, laid out like the block of shaders/engine/Frame, which explains each.
struct FrameValues
{
    struct Lamp
    {
        Vector4 Place;
        Vector4 Axis;
        Vector4 Light;
    };

    FrameValues(const Camera& camera, const DrawList& list, int shadowMapSize);

    Matrix4 WorldToClip;
    Matrix4 WorldToShadow;
    Vector4 Eye;
    Vector4 EyeRight;
    Vector4 EyeUp;
    Vector4 EyeForward;
    Vector4 ToSun{0, 1, 0, 0};
    Vector4 SunLight;
    Vector4 SkyLight;
    Vector4 GroundLight;
    Vector4 Zenith;
    Vector4 Horizon;
    Vector4 Fog;
    Vector4 Shadow;
    Vector4 Sight;
    std::array<Lamp, DrawList::MaxLamps> Lamps;
};
}

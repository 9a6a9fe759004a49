#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Base/Gradient.h"
#include "Engine/Geometry/Mesh.h"
#include "Engine/Rendering/Visuals/Visual.h"

#include <deque>

namespace Engine
{
/// A band through points, which lines and trails share. A texture's u runs along it. Without a material it is unlit.
class RibbonVisual : public Visual
{
    RECORD(RibbonVisual)

    /// Metres.
    float Width = 0.1f;
    /// A factor for the width over 0..1: along a line, or over the life of a trail. Without keys the width is even.
    Curve WidthFactor;
    Gradient Colors;
    /// Lies across the object's up axis, like a skid mark, instead of facing the camera.
    bool LiesFlat = false;

protected:
    struct Joint
    {
        Vector3 Position;
        Vector3 Up;
        /// 0..1
        float Along = 0;
        /// False where the band begins anew.
        bool IsJoined = true;
    };

    void AddRibbon(DrawList& list, std::span<const Joint> joints);

private:
    Mesh _mesh;
};

class LineVisual final : public RibbonVisual
{
    OBJECT_TYPE(LineVisual)

    std::vector<Vector3> Points;
    /// Otherwise the points move with the object.
    bool IsInWorld = true;

private:
    void AddTo(DrawList& list) override;
};

/// The way its object came. It is forgotten when the trail is switched off.
class TrailVisual final : public RibbonVisual
{
    OBJECT_TYPE(TrailVisual)

    void Clear() { _marks.clear(); }

    /// While it is off, what was laid stays and fades.
    bool IsEmitting = true;
    /// Seconds.
    float Lifetime = 1;
    /// Metres between two points.
    float Spacing = 0.2f;

private:
    struct Mark
    {
        Joint Place;
        double Time = 0;
    };

    void OnDisabled() override;
    void OnLateFrame() override;
    void AddTo(DrawList& list) override;

    /// The oldest first; while emitting, the last one moves with the object.
    std::deque<Mark> _marks;
    bool _wasEmitting = false;
};
}

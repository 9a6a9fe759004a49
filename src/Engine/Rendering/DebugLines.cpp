/*
 * Keeps lines with an expiry time and, while there is a main camera, rebuilds them all as one mesh
 * of thin quads turned towards it. Line adds to the list, Sphere draws three circles through Line,
 * and loop hooks drop the lines that have run out or clear the whole list.
 */
#include "Engine/Rendering/DebugLines.h"

#include "Engine/Base/Time.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Overlay.h"
#include "Engine/Scene/Transform.h"

namespace Engine
{
namespace
{
constexpr float PixelsWide = 2;
constexpr int CircleSides = 24;

struct ShownLine
{
    Vector3 From;
    Vector3 To;
    Engine::Color Color;
    double Until;
};

constinit std::vector<ShownLine> lines;
constinit OverlayMesh mesh;

void Collect(OverlayFrame& frame)
{
    const Camera* camera = Camera::Main();
    if (!camera || lines.empty())
        return;
    const Vector3 eye = camera->GetTransform().Position();
    // One pixel at one metre spans 2 * tan(half the angle) / height, and taking half the line's
    // width cancels the 2. At 60 degrees and 1080 pixels this is about 0.00107 metres; scaling it
    // by each end's distance keeps the width steady on the screen.
    const float halfWidthAtOneMetre =
        PixelsWide * std::tan(Math::Radians(camera->FieldOfView / 2)) / camera->PixelSize().Y;
    mesh = {};
    for (const ShownLine& line : lines)
    {
        const auto first = static_cast<uint32_t>(mesh.Vertices.size());
        const Vector3 across = Cross(line.To - line.From, eye - line.From).Normalized() * halfWidthAtOneMetre;
        for (const Vector3 end : {line.From, line.To})
            for (const float side : {-1.0f, 1.0f})
                mesh.Vertices.push_back({end + across * (side * Distance(eye, end)), {}, line.Color.ToBytes()});
        mesh.Indices.insert(mesh.Indices.end(), {first, first + 1, first + 2, first + 2, first + 1, first + 3});
    }
    mesh.Batches = {{.IndexCount = static_cast<uint32_t>(mesh.Indices.size())}};
    // The frame is given a pointer, so the mesh has to outlive this call.
    frame.InWorld.push_back(&mesh);
}

const OverlaySource source(Collect);
const LoopHook expiry(Phase::Input,
                      [] { std::erase_if(lines, [](const ShownLine& line) { return line.Until <= Time::Now(); }); });
const LoopHook reset(Phase::EndSystems, [] { lines.clear(); });
}

void DebugLines::Line(Vector3 from, Vector3 to, Color color, float seconds)
{
    lines.push_back({from, to, color, Time::Now() + seconds});
}

void DebugLines::Sphere(Vector3 center, float radius, Color color, float seconds)
{
    for (int axis = 0; axis < 3; ++axis)
    {
        const auto pointAt = [&](int corner) {
            Vector3 point = center;
            point[axis] += radius * std::cos(2 * Math::Pi * corner / CircleSides);
            // The three axes pair up as XY, YZ and ZX.
            point[(axis + 1) % 3] += radius * std::sin(2 * Math::Pi * corner / CircleSides);
            return point;
        };
        for (int corner = 0; corner < CircleSides; ++corner)
            Line(pointAt(corner), pointAt(corner + 1), color, seconds);
    }
}
}

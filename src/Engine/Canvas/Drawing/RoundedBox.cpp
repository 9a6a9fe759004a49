/*
 * Builds boxes out of nested outlines, from the outermost inwards. Equal point counts let two
 * outlines join point by point into a ring of quads, and the innermost is filled as a fan. Nothing
 * else may add vertices in between, as a ring finds its partner by counting back from its own
 * first vertex.
 */
#include "Engine/Canvas/Drawing/RoundedBox.h"

namespace Engine
{
namespace
{
constexpr int MostCornerSteps = 48;

/// As many as keep a corner within `tolerance` of its circle, both in pixels.
int CornerSteps(float radius, float tolerance)
{
    // A chord strays from its circle by about radius * angle * angle / 8, solved here for the
    // steps of a quarter turn: radius 10 and tolerance 0.2 give 3.93, so 4 steps. A radius of 0
    // gives none.
    const float steps = Math::Pi * std::sqrt(radius / tolerance / 32);
    return std::min(Math::CeilToInt(steps), MostCornerSteps);
}

/// Rings closer than that are lost between the pixels, and more than the most look no softer.
int BlurRings(float pixels)
{
    constexpr float PixelsApart = 1.5f;
    return std::clamp(Math::CeilToInt(pixels / PixelsApart), 4, 6);
}
}

// The members build on each other in the order of their declaration. A box of 100 by 40 caps a
// radius of 30 at 20.
RoundedBox::RoundedBox(const Rect& area, float radius, float pixelsPerUnit, float tolerance)
    : _area(area), _deepestInset(std::max(std::min(area.Width, area.Height) / 2, 0.0f)),
      _radius(Math::Clamp(radius, 0, _deepestInset)), _halfPixel(0.5f / pixelsPerUnit),
      _cornerSteps(CornerSteps(_radius * pixelsPerUnit, tolerance))
{
}

Vector2 RoundedBox::PointAt(int index, float inset) const
{
    constexpr Vector2 Corners[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
    inset = std::min(inset, _deepestInset);
    const int corner = index / (_cornerSteps + 1);
    const Vector2 sharp = _area.Center() + Scale(_area.Size() / 2 - Vector2::One * inset, Corners[corner]);
    if (_cornerSteps == 0)
        return sharp;

    const float radius = std::max(_radius - inset, 0.0f);
    // Neighbouring corners share an angle, hence the subtraction: with 4 steps, points 4 and 5
    // both lie at 90 degrees.
    const float angle = Math::Pi / 2 * static_cast<float>(index - corner) / static_cast<float>(_cornerSteps);
    return sharp + (Vector2{std::cos(angle), std::sin(angle)} - Corners[corner]) * radius;
}

void RoundedBox::AddSolid(CanvasMesh& mesh, Color color, float inset) const
{
    AddOutline(mesh, inset - _halfPixel, color.WithAlpha(0));
    FillOutline(mesh, AddRing(mesh, inset + _halfPixel, color));
}

void RoundedBox::AddBand(CanvasMesh& mesh, Color color, float thickness) const
{
    if (thickness >= _deepestInset)
        return AddSolid(mesh, color);
    const float pixel = 2 * _halfPixel;
    // Whole pixels, and at least one: at 0.5 units per pixel, 0.8 units become 2 pixels, which is
    // 1 unit.
    thickness = std::max(Math::Round(thickness / pixel), 1.0f) * pixel;
    AddOutline(mesh, -_halfPixel, color.WithAlpha(0));
    AddRing(mesh, _halfPixel, color);
    AddRing(mesh, thickness - _halfPixel, color);
    AddRing(mesh, thickness + _halfPixel, color.WithAlpha(0));
}

void RoundedBox::AddBlurred(CanvasMesh& mesh, Color color, float blur) const
{
    blur = std::max(blur, _halfPixel);
    uint32_t innermost = AddOutline(mesh, -blur, color.WithAlpha(0));
    const int rings = BlurRings(blur / _halfPixel);
    for (int ring = 1; ring <= rings; ++ring)
    {
        // A box smaller than the blur ends the fade early: with a blur of 10 and a deepest inset
        // of 5, the middle is only 0.75 of the way through and stays paler.
        const float inset =
            Math::Lerp(-blur, std::min(blur, _deepestInset), static_cast<float>(ring) / static_cast<float>(rings));
        innermost = AddRing(mesh, inset, color.WithAlpha(Math::SmoothStep(0, color.A, (inset / blur + 1) / 2)));
    }
    FillOutline(mesh, innermost);
}

uint32_t RoundedBox::AddOutline(CanvasMesh& mesh, float inset, Color color) const
{
    const auto first = static_cast<uint32_t>(mesh.Vertices.size());
    for (int i = 0; i < PointCount(); ++i)
        mesh.AddVertex(PointAt(i, inset), color);
    return first;
}

uint32_t RoundedBox::AddRing(CanvasMesh& mesh, float inset, Color color) const
{
    const uint32_t count = PointCount();
    const uint32_t inner = AddOutline(mesh, inset, color);
    const uint32_t outer = inner - count;
    for (uint32_t i = 0; i < count; ++i)
        mesh.AddQuad(outer + i, inner + i, inner + (i + 1) % count, outer + (i + 1) % count);
    return inner;
}

void RoundedBox::FillOutline(CanvasMesh& mesh, uint32_t first) const
{
    for (int i = 2; i < PointCount(); ++i)
        mesh.AddTriangle(first, first + i - 1, first + i);
}
}

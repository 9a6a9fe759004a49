/*
 * Adds rectangles to a mesh for the glyphs and underlines of a text block. Places are worked out
 * in pixels of the surface, where lines and glyphs are snapped, and turned back into canvas units
 * as the last step before the mesh. The coat gives offset, rim and colour, which mark-up may
 * replace.
 */
#include "Engine/Canvas/Typesetting/TextMesh.h"

#include "Engine/Canvas/Typesetting/Typeface.h"

namespace Engine
{
namespace
{
/// Larger glyphs are magnified.
constexpr float LargestPixelSize = 320;
/// Smaller glyphs are drawn for several places within a pixel, which keeps their spacing even.
constexpr float LargestShiftedPixelSize = 32;
constexpr float ShiftsPerPixel = 3;
constexpr float SizesPerPixel = 4;
// As fractions of the font size.
constexpr float UnderlineDepth = 0.16f;
constexpr float UnderlineThickness = 0.06f;

/// In pixels from the lower left corner of the surface.
void AddPixelRect(CanvasMesh& mesh, const Graphic::Surface& surface, const Rect& pixels, Color color, const Rect& uv)
{
    const Vector2 min = surface.Area.Min() + pixels.Min() / surface.PixelsPerUnit;
    mesh.AddRect(Rect::FromMinSize(min, pixels.Size() / surface.PixelsPerUnit), color, uv);
}

void AddGlyph(CanvasMesh& mesh, const Graphic::Surface& surface, const Font::Glyph& glyph, Vector2 pen,
              Typeface::Look look, Color color)
{
    // At 640 pixels the picture is made at 320 and its box doubled; the rim is halved beforehand,
    // so it comes out as wide as asked.
    const float magnification = std::max(look.PixelSize / LargestPixelSize, 1.0f);
    const float shifts = look.PixelSize <= LargestShiftedPixelSize ? ShiftsPerPixel : 1;
    const float x = Math::Round(pen.X * shifts) / shifts;
    // A small glyph with its pen at 10.4 goes to 10.33: the rectangle is placed from the whole
    // pixel 10, and the look carries the remaining third.
    look.Shift = x - std::floor(x);
    // Nearby sizes share a look: 20.1 becomes 20.
    look.PixelSize = std::max(Math::Round(look.PixelSize / magnification * SizesPerPixel) / SizesPerPixel, 1.0f);
    look.Rim /= magnification;

    const SpriteSheet::Entry picture = glyph.Face->Picture(glyph.Index, look);
    const Vector2 min = Vector2{std::floor(x), pen.Y} + picture.Box.Min() * magnification;
    if (!picture.Box.IsEmpty())
        AddPixelRect(mesh, surface, Rect::FromMinSize(min, picture.Box.Size() * magnification), color, picture.Uv);
}
}

void AddText(CanvasMesh& mesh, const TextBlock& block, std::span<const Markup::Style> styles,
             const Graphic::Surface& surface, Vector2 alignment, const TextCoat& coat)
{
    const float scale = surface.PixelsPerUnit;
    for (const TextBlock::Line& line : block.Lines)
    {
        const Vector2 start = (block.StartOf(line, surface.Area, alignment) - surface.Area.Min()) * scale;
        // `AddGlyph` snaps x itself but takes y as it is, so the vertical offset is rounded here.
        const Vector2 origin{Math::Round(start.X) + coat.Offset.X * scale,
                             Math::Round(start.Y) + Math::Round(coat.Offset.Y * scale)};
        for (const TextBlock::Letter& letter : std::span(block.Letters).subspan(line.First, line.End - line.First))
        {
            const Markup::Style& style = styles[letter.StyleIndex];
            const bool isRecoloured = coat.FollowsMarkup && style.Color;
            // The coat's alpha still fades a colour from mark-up.
            const Color color = isRecoloured ? *style.Color * Color::White.WithAlpha(coat.Color.A) : coat.Color;
            const Vector2 pen = origin + Vector2{letter.X * scale, 0};
            const float size = letter.Size * scale;
            AddGlyph(mesh, surface, letter.Glyph, pen,
                     {.PixelSize = size, .Rim = coat.Rim * scale, .IsSlanted = coat.IsItalic || style.IsItalic}, color);
            // Spaces at the end of a line begin where its width ends, so they are not underlined.
            // At 20 pixels the underline's rectangle starts 4 pixels below the baseline and is 1
            // thick.
            if (style.IsUnderlined && letter.X < line.Width)
                AddPixelRect(mesh, surface,
                             {pen.X, pen.Y - std::ceil(size * UnderlineDepth), letter.Advance * scale,
                              std::max(Math::Round(size * UnderlineThickness), 1.0f)},
                             color, {});
        }
    }
}
}

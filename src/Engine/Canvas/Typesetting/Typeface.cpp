/*
 * Loads fonts through FreeType, measures glyphs as fractions of the font size and renders them to
 * bitmaps for the shared sprite sheet. Picture turns glyph and look into a key and gives the sheet
 * a callback to Draw, which slants, shifts, widens and renders outlines, or resamples coloured
 * pictures from the one size that Open selected. Drawing overwrites the glyph slot inside the
 * face, so two threads must not draw from one typeface at once.
 */
#include "Engine/Canvas/Typesetting/Typeface.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace Engine
{
namespace
{
constexpr FT_Fixed One = 0x10000;

/// The library counts pixels in 64ths.
int ToSubpixels(float pixels)
{
    return Math::RoundToInt(pixels * 64);
}

FT_Library Library()
{
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made) != 0)
            throw std::runtime_error("The font library could not be started");
        return made;
    }();
    return library;
}

void Widen(FT_Glyph& glyph, float pixels)
{
    FT_Stroker stroker = nullptr;
    if (FT_Stroker_New(Library(), &stroker) != 0)
        return;
    // The radius reaches outwards from the outline, so a rim of 2 pixels makes the glyph 4 wider
    // and 4 higher. The next call replaces the glyph by its outer border and frees the old one.
    FT_Stroker_Set(stroker, ToSubpixels(pixels), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
}

/// With a clear pixel all round.
Bitmap ToBitmap(const FT_BitmapGlyphRec& glyph)
{
    const auto width = static_cast<int>(glyph.bitmap.width);
    const auto height = static_cast<int>(glyph.bitmap.rows);
    if (width == 0 || height == 0)
        return {0, 0};
    Bitmap bitmap(width + 2, height + 2);
    bitmap.Offset = {static_cast<float>(glyph.left - 1), static_cast<float>(glyph.top - height - 1)};
    // FreeType's rows run downwards here and those of the bitmap upwards: with a height of 10, row
    // 0 lands in 10 and row 9 in 1, which leaves 0 and 11 clear.
    for (int row = 0; row < height; ++row)
        for (int x = 0; x < width; ++x)
            bitmap.At(x + 1, height - row)[3] = glyph.bitmap.buffer[row * glyph.bitmap.pitch + x];
    return bitmap;
}
}

std::unique_ptr<Typeface> Typeface::Open(const std::string& path)
{
    FT_Face face = nullptr;
    if (FT_New_Face(Library(), path.c_str(), 0, &face) != 0)
        return nullptr;
    // Owned before the check, so that a refused face is closed too.
    std::unique_ptr<Typeface> typeface(new Typeface(face));
    const bool isUsable = FT_IS_SCALABLE(face) || (FT_HAS_COLOR(face) && FT_Select_Size(face, 0) == 0);
    return isUsable ? std::move(typeface) : nullptr;
}

Typeface::~Typeface()
{
    FT_Done_Face(_face);
}

uint32_t Typeface::GlyphOf(char32_t character) const
{
    return FT_Get_Char_Index(_face, character);
}

float Typeface::Advance(uint32_t glyph) const
{
    FT_Fixed advance = 0;
    FT_Get_Advance(_face, glyph, HasPictures() ? FT_LOAD_COLOR : FT_LOAD_NO_SCALE, &advance);
    // A scaled advance comes in 65536ths of a pixel: 160 pixels at 128 pixels per em give 1.25.
    return HasPictures() ? static_cast<float>(advance) / One / _face->size->metrics.y_ppem : ToFraction(advance);
}

float Typeface::Kerning(uint32_t left, uint32_t right) const
{
    FT_Vector kerning{};
    if (HasPictures())
        return 0;
    FT_Get_Kerning(_face, left, right, FT_KERNING_UNSCALED, &kerning);
    return ToFraction(kerning.x);
}

float Typeface::ToFraction(long fontUnits) const
{
    return static_cast<float>(fontUnits) / _face->units_per_EM;
}

SpriteSheet::Entry Typeface::Picture(uint32_t glyph, const Look& look) const
{
    // Measures are rounded to 64ths, so looks that differ by less can share a picture. The slant
    // takes the lowest bit below the doubled shift: 0.25 and slanted gives 16 * 2 + 1 = 33.
    const SpriteSheet::Key key{GetObjectId(),
                               {static_cast<int>(glyph), ToSubpixels(look.PixelSize), ToSubpixels(look.Rim),
                                ToSubpixels(look.Shift) * 2 + look.IsSlanted}};
    return SpriteSheet::Shared().FindOrAdd(key, [&] { return Draw(glyph, look); });
}

Bitmap Typeface::Draw(uint32_t index, const Look& look) const
{
    if (HasPictures())
        return DrawPicture(index, look.PixelSize);

    // Light hinting moves outlines onto pixel rows only, which leaves the widths as they were measured.
    FT_Glyph glyph = nullptr;
    if (FT_Set_Char_Size(_face, 0, ToSubpixels(look.PixelSize), 0, 0) != 0 ||
        FT_Load_Glyph(_face, index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0 ||
        FT_Get_Glyph(_face->glyph, &glyph) != 0)
        return {0, 0};

    // Moves x by a fifth of the height: a point 10 pixels up goes 2 to the right. The rim comes
    // after the slant, as a slanted rim would not be equally wide on all sides.
    const FT_Matrix slant{One, look.IsSlanted ? One / 5 : 0, 0, One};
    const FT_Vector shift{ToSubpixels(look.Shift), 0};
    FT_Glyph_Transform(glyph, &slant, &shift);
    if (look.Rim > 0)
        Widen(glyph, look.Rim);

    const bool isDrawn = FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0;
    // On success the call above has replaced the outline by a bitmap, on failure the outline is
    // still there. Taking ownership only now frees whichever is left.
    const std::unique_ptr<FT_GlyphRec, void (*)(FT_Glyph)> owner(glyph, FT_Done_Glyph);
    return isDrawn ? ToBitmap(*reinterpret_cast<FT_BitmapGlyph>(glyph)) : Bitmap(0, 0);
}

bool Typeface::HasPictures() const
{
    return !FT_IS_SCALABLE(_face);
}

Bitmap Typeface::DrawPicture(uint32_t glyph, float pixelSize) const
{
    constexpr int Channels = 4;
    const FT_GlyphSlotRec& slot = *_face->glyph;
    if (FT_Load_Glyph(_face, glyph, FT_LOAD_COLOR) != 0 || slot.bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
        return {0, 0};

    // With a clear pixel all round.
    const float scale = pixelSize / _face->size->metrics.y_ppem;
    const int width = std::max(Math::RoundToInt(slot.bitmap.width * scale), 1);
    const int height = std::max(Math::RoundToInt(slot.bitmap.rows * scale), 1);
    Bitmap bitmap(width + 2, height + 2);
    bitmap.Offset = {slot.bitmap_left * scale - 1, Math::Round(slot.bitmap_top * scale) - height - 1};
    for (int row = 0; row < height; ++row)
        for (int x = 0; x < width; ++x)
        {
            // The mean of all that it covers, whose colours are weighted by their opacity already.
            const int left = x * slot.bitmap.width / width;
            // When a picture is enlarged the range can be empty, so it takes one source pixel at
            // least: from 10 columns to 30, x = 4 gives 1 to 1, which becomes 1 to 2.
            const int right = std::max<int>((x + 1) * slot.bitmap.width / width, left + 1);
            const int top = row * slot.bitmap.rows / height;
            const int bottom = std::max<int>((row + 1) * slot.bitmap.rows / height, top + 1);
            std::array<int, Channels> sums{};
            for (int y = top; y < bottom; ++y)
                for (int byte = left * Channels; byte < right * Channels; ++byte)
                    sums[byte % Channels] += slot.bitmap.buffer[y * slot.bitmap.pitch + byte];
            const auto [blue, green, red, alpha] = sums;
            if (alpha == 0)
                continue;
            // Dividing by the summed alpha undoes the weighting: four pixels of red 100 and alpha
            // 200 give 400 * 255 / 800 = 127, with an alpha of 800 / 4 = 200.
            const int bytes[] = {red * 255 / alpha, green * 255 / alpha, blue * 255 / alpha,
                                 alpha / ((right - left) * (bottom - top))};
            std::ranges::copy(bytes, bitmap.At(x + 1, height - row));
        }
    return bitmap;
}
}

#pragma once

#include "Engine/Canvas/Drawing/SpriteSheet.h"

struct FT_FaceRec_;

namespace Engine
{
/// One font file. Its measures are fractions of the font size and the same at every size, so that lines break at the
/// same words on every screen.
class Typeface final : public Object
{
public:
    /// How one glyph is drawn.
    struct Look
    {
        float PixelSize = 0;
        /// How far right of a whole pixel the glyph starts, 0..1.
        float Shift = 0;
        /// In pixels; widens the glyph on all sides.
        float Rim = 0;
        bool IsSlanted = false;
    };

    /// Null if the file is no font, or one of pictures in a single colour.
    static std::unique_ptr<Typeface> Open(const std::string& path);
    ~Typeface() override;

    /// 0 if it lacks the character.
    uint32_t GlyphOf(char32_t character) const;
    float Advance(uint32_t glyph) const;
    float Kerning(uint32_t left, uint32_t right) const;

    /// Draws it into the shared sheet unless it is there.
    SpriteSheet::Entry Picture(uint32_t glyph, const Look& look) const;

private:
    explicit Typeface(FT_FaceRec_* face) : _face(face) {}
    float ToFraction(long fontUnits) const;
    Bitmap Draw(uint32_t glyph, const Look& look) const;
    /// Emoji may be coloured pictures of one size.
    bool HasPictures() const;
    Bitmap DrawPicture(uint32_t glyph, float pixelSize) const;

    FT_FaceRec_* _face;
};
}

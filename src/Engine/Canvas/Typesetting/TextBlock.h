#pragma once

#include "Engine/Base/Rect.h"
#include "Engine/Canvas/Font.h"
#include "Engine/Canvas/Markup.h"

namespace Engine
{
struct TextFormat
{
    Engine::Font* Font = nullptr;
    float Size = 0;
    /// Multiplies all sizes, also those that mark-up gives outright.
    float Shrink = 1;
    bool IsBold = false;
    float LineSpacing = 1;
    float LetterSpacing = 0;
};

/// Text broken into lines, in canvas units from its upper left corner.
struct TextBlock
{
    /// One for each character, also for those that draw nothing.
    struct Letter
    {
        char32_t Code = 0;
        uint32_t StyleIndex = 0;
        Font::Glyph Glyph;
        float Size = 0;
        /// From the start of its line.
        float X = 0;
        /// Includes spacing and kerning.
        float Advance = 0;
    };

    struct Line
    {
        size_t First = 0;
        size_t End = 0;
        /// Leaves out the spaces at its end.
        float Width = 0;
        /// Downwards.
        float Baseline = 0;
        float Ascent = 0;
        float Descent = 0;
    };

    /// There is always at least one line.
    static TextBlock Set(const Markup::StyledText& text, const TextFormat& format, float maxWidth);

    Vector2 Size() const;
    bool FitsIn(Vector2 room) const;
    /// Drops the lines and letters that do not fit, and ends each line that lost something in "…".
    void Cut(Vector2 room, const TextFormat& format);
    /// Where the line's baseline begins when the block is aligned in `area`, y up.
    Vector2 StartOf(const Line& line, const Rect& area, Vector2 alignment) const;

    std::vector<Letter> Letters;
    std::vector<Line> Lines;
    bool HasBrokenWord = false;
};
}

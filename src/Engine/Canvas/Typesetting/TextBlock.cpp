/*
 * Breaks styled text into lines and places them. `Set` measures the letters, then finds the end of
 * a line and adds that line by turns until the letters are used up; `Cut` shortens the result to a
 * given room. Lines are index ranges into one list of letters, so whatever changes that list must
 * renumber them.
 */
#include "Engine/Canvas/Typesetting/TextBlock.h"

#include "Engine/Canvas/Typesetting/Typeface.h"

namespace Engine
{
namespace
{
using Letter = TextBlock::Letter;
using Line = TextBlock::Line;

/// Text that was measured fits the rectangle that was made for it, whatever rounding did in between.
constexpr float Slack = 0.05f;
constexpr float LargestSize = 1000;
constexpr char32_t ZeroWidthSpace = 0x200B;
constexpr char32_t Ellipsis = 0x2026;

bool IsSpace(char32_t code)
{
    return code <= ' ' || code == ZeroWidthSpace;
}

/// Scripts that are written without spaces.
bool BreaksAnywhere(char32_t code)
{
    return (code >= 0x3040 && code <= 0x30FF) || (code >= 0x4E00 && code <= 0x9FFF);
}

std::vector<Letter> Measure(const Markup::StyledText& text, const TextFormat& format)
{
    std::vector<Letter> letters;
    letters.reserve(text.Characters.size());
    for (const auto [code, styleIndex] : text.Characters)
    {
        const Markup::Style& style = text.Styles[styleIndex];
        // The offset shrinks too: size 20, factor 1.5, offset 2 and shrink 0.5 give 16.
        const float size =
            Math::Clamp((format.Size * style.SizeFactor + style.SizeOffset) * format.Shrink, 1, LargestSize);
        // Line breaks and zero-width spaces borrow the glyph of a space, but get no width below.
        const Font::Glyph glyph = format.Font->GlyphFor(IsSpace(code) ? ' ' : code, format.IsBold || style.IsBold);
        const bool hasWidth = !IsSpace(code) || code == ' ' || code == '\t';
        // Kerning belongs to a pair, so it is added to the letter before, which moves this one.
        if (!letters.empty() && letters.back().Glyph.Face == glyph.Face && !IsSpace(code) &&
            !IsSpace(letters.back().Code))
            letters.back().Advance += glyph.Face->Kerning(letters.back().Glyph.Index, glyph.Index) * size;
        letters.push_back(
            {code, styleIndex, glyph, size, 0, hasWidth ? (glyph.Advance + format.LetterSpacing) * size : 0});
    }
    return letters;
}

// `index` must be above 0. There is no break before a space, so spaces stay at the end of the line
// they follow.
bool MayBreakBefore(size_t index, const Markup::StyledText& text)
{
    const auto& before = text.Characters[index - 1];
    const auto& after = text.Characters[index];
    if (text.Styles[before.StyleIndex].IsUnbreakable && text.Styles[after.StyleIndex].IsUnbreakable)
        return false;
    return !IsSpace(after.Code) && (IsSpace(before.Code) || before.Code == '-' || BreaksAnywhere(after.Code));
}

/// The index after the last letter of the line that begins at `first`.
size_t EndOfLine(TextBlock& block, const Markup::StyledText& text, size_t first, float maxWidth)
{
    size_t lastBreak = first;
    float width = 0;
    for (size_t i = first; i < block.Letters.size(); ++i)
    {
        const Letter& letter = block.Letters[i];
        if (letter.Code == '\n')
            return i + 1;
        if (i > first && MayBreakBefore(i, text))
            lastBreak = i;
        width += letter.Advance;
        // The first letter is taken however wide it is, so that the line gets on, and spaces may
        // hang over the edge. With letters and spaces 10 wide and room for 40, "ab cd" overflows
        // at d and breaks before c.
        if (i == first || IsSpace(letter.Code) || width <= maxWidth + Slack)
            continue;
        block.HasBrokenWord = block.HasBrokenWord || lastBreak == first;
        return lastBreak > first ? lastBreak : i;
    }
    return block.Letters.size();
}

void AddLine(TextBlock& block, size_t first, size_t end, const TextFormat& format)
{
    Line line{first, end};
    float size = first == end ? format.Size * format.Shrink : 0;
    float x = 0;
    for (Letter& letter : std::span(block.Letters).subspan(first, end - first))
    {
        letter.X = x;
        x += letter.Advance;
        size = std::max(size, letter.Size);
        if (!IsSpace(letter.Code))
            line.Width = x;
    }

    line.Ascent = format.Font->Ascent() * size;
    line.Descent = format.Font->Descent() * size;
    line.Baseline = line.Ascent;
    // With ascent 8, descent 2 and spacing 1.5, the first two baselines lie at 8 and 23.
    if (!block.Lines.empty())
        line.Baseline = block.Lines.back().Baseline + (block.Lines.back().Descent + line.Ascent) * format.LineSpacing;
    block.Lines.push_back(line);
}

void EndInEllipsis(std::vector<Letter>& letters, Line& line, float maxWidth, const TextFormat& format)
{
    Letter dots = letters.size() > line.First ? letters.back() : Letter{.Size = format.Size * format.Shrink};
    dots.Code = Ellipsis;
    dots.Glyph = format.Font->GlyphFor(Ellipsis, format.IsBold);
    dots.Advance = dots.Glyph.Advance * dots.Size;

    const auto end = [&] { return letters.size() > line.First ? letters.back().X + letters.back().Advance : 0; };
    while (letters.size() > line.First && (IsSpace(letters.back().Code) || end() + dots.Advance > maxWidth + Slack))
        letters.pop_back();
    // With all other letters gone, the dots are added even if they alone are too wide.
    dots.X = end();
    letters.push_back(dots);
    line.Width = end();
}
}

TextBlock TextBlock::Set(const Markup::StyledText& text, const TextFormat& format, float maxWidth)
{
    TextBlock block{Measure(text, format)};
    const size_t count = block.Letters.size();
    for (size_t first = 0; first < count; first = block.Lines.back().End)
        AddLine(block, first, EndOfLine(block, text, first, maxWidth), format);
    // Empty text, or a line break at the end, leaves a line without letters: "a\n" has two lines.
    // `Size`, `Cut` and `StartOf` rely on there being a last line.
    if (count == 0 || block.Letters.back().Code == '\n')
        AddLine(block, count, count, format);
    return block;
}

Vector2 TextBlock::Size() const
{
    return {std::ranges::max(Lines, {}, &Line::Width).Width, Lines.back().Baseline + Lines.back().Descent};
}

bool TextBlock::FitsIn(Vector2 room) const
{
    const Vector2 size = Size();
    // A word that was broken to keep the width counts as not fitting, even when the size does.
    return !HasBrokenWord && size.X <= room.X + Slack && size.Y <= room.Y + Slack;
}

void TextBlock::Cut(Vector2 room, const TextFormat& format)
{
    const size_t lineCount = Lines.size();
    while (Lines.size() > 1 && Lines.back().Baseline + Lines.back().Descent > room.Y + Slack)
        Lines.pop_back();

    std::vector<Letter> kept;
    for (Line& line : Lines)
    {
        const size_t first = kept.size();
        kept.insert(kept.end(), Letters.begin() + line.First, Letters.begin() + line.End);
        // `EndInEllipsis` looks for the line's letters from `First` on in the new list, so this
        // comes before it; `End` comes after, as letters may go.
        line.First = first;
        if (line.Width > room.X + Slack || (&line == &Lines.back() && Lines.size() < lineCount))
            EndInEllipsis(kept, line, room.X, format);
        line.End = kept.size();
    }
    Letters = std::move(kept);
}

Vector2 TextBlock::StartOf(const Line& line, const Rect& area, Vector2 alignment) const
{
    const float height = Lines.back().Baseline + Lines.back().Descent;
    // Lines run downwards but `area` upwards, so the baseline is measured from the block's lower
    // edge. An area of 100 by 50, a width of 40, a height of 20, a baseline of 8 and alignment 0.5
    // on both axes give (30, 15) + (0, 12) from the area's lower left.
    return area.Min() + Scale(area.Size() - Vector2{line.Width, height}, alignment) +
           Vector2{0, height - line.Baseline};
}
}

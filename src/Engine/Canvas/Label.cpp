/*
 * Lays out a label's text and answers questions about the outcome: its natural size, the caret
 * places, the link under a point and the mesh. Work is done on demand in two steps that share one
 * cache: `Prepared` reads the text and its tags, and `Block` sets it in the rectangle's present
 * size. Setters that touch the layout only drop the cache, so several changes in a row cost one
 * layout. `ContentWidth` and `ContentHeight` go around `Block`, because layouts ask them before
 * the rectangle has its size.
 */
#include "Engine/Canvas/Label.h"

#include "Engine/Base/Text.h"
#include "Engine/Canvas/Typesetting/TextMesh.h"

namespace Engine
{
/// What was worked out from the text and its format, each with the room it was worked out for.
struct Label::Cache
{
    Markup::StyledText Text;
    /// Holds the typefaces that the block points to.
    Ref<Font> UsedFont;
    // Does not depend on the rectangle, so it lasts as long as the text and format do.
    std::optional<Vector2> UnwrappedSize;
    // X is the width last asked for, Y the height at that width. Only one width is remembered.
    std::optional<Vector2> WidthAndHeight;
    // The rectangle's size for which `Block` and `Shrink` were made; empty until the first call of
    // `Label::Block`.
    std::optional<Vector2> Room;
    TextBlock Block;
    float Shrink = 1;
};

DESCRIBE_TYPE(Label, Graphic, FIELD(_text), FIELD(_plain), FIELD(_font), FIELD(_size), FIELD(_minSize), FIELD(_bold),
              FIELD(_italic), FIELD(_capitals), FIELD(_align), FIELD(_wrap), FIELD(_ellipsis), FIELD(_lineSpacing),
              FIELD(_letterSpacing), FIELD(_outline), FIELD(_shadow), FIELD(_edgeColor));

Label::Label()
{
    // `Pointer::HitTest` skips the label, so a press on a button's caption reaches the button's
    // own graphic.
    SetTouchTarget(false);
}

Label::~Label() = default;

void Label::Show(std::string_view text, bool isPlain)
{
    if (_text == text && _plain == isPlain)
        return;
    _text = text;
    _plain = isPlain;
    InvalidateText();
}

void Label::InvalidateText()
{
    _cache.reset();
    Invalidate();
    GetRect().InvalidateContent();
}

Label::Cache& Label::Prepared() const
{
    // A cache whose font has gone is not used again, since its block points to that font's
    // typefaces.
    if (_cache && _cache->UsedFont)
        return *_cache;
    _cache.reset(new Cache{_plain ? Markup::Plain(_text) : Markup::Parse(_text), _font ? _font : Font::Default()});
    // Each character is converted alone and stays one character, so style indices and caret places
    // still match the text.
    if (_capitals)
        for (Markup::StyledText::Character& character : _cache->Text.Characters)
            character.Code = Text::Decode(Text::ToUpper(Text::Encode({&character.Code, 1})))[0];
    return *_cache;
}

TextFormat Label::GetFormat() const
{
    return {.Font = Prepared().UsedFont.Get(),
            .Size = _size,
            .IsBold = _bold,
            .LineSpacing = _lineSpacing,
            .LetterSpacing = _letterSpacing};
}

const TextBlock& Label::Block() const
{
    // Only the size counts, so a label that merely moves keeps its block. Alignment is not part of
    // it either: `StartOf` applies it afterwards.
    const Vector2 room = GetRect().Size();
    Cache& cache = Prepared();
    if (cache.Room == room)
        return cache.Block;

    TextFormat format = GetFormat();
    const auto set = [&] { return TextBlock::Set(cache.Text, format, _wrap ? room.X : Math::Infinity); };
    cache.Block = set();
    // In few and even steps, so that labels which shrink tend to share a size.
    constexpr float ShrinkStep = 0.94f;
    constexpr float SmallestShrink = 0.05f;
    // A size of 28 with a minimum of 14 gives 0.5, and with a minimum of 1 the floor of 0.05
    // instead of 0.036. Without a minimum, or with one not below the size, it is 1 and nothing
    // shrinks.
    const float smallest = _minSize > 0 && _minSize < _size ? std::max(_minSize / _size, SmallestShrink) : 1;
    // The text is set anew each time because its line breaks change with the size. The last step
    // lands exactly on `smallest`, which ends the loop even if the text still does not fit.
    while (format.Shrink > smallest && !cache.Block.FitsIn(room))
    {
        format.Shrink = std::max(format.Shrink * ShrinkStep, smallest);
        cache.Block = set();
    }
    // Cutting comes after shrinking, so letters are dropped only when the smallest size allowed is
    // still too large.
    if (_ellipsis)
        cache.Block.Cut(room, format);
    cache.Shrink = format.Shrink;
    cache.Room = room;
    return cache.Block;
}

std::string Label::ShownText() const
{
    std::string text;
    for (const TextBlock::Letter& letter : Block().Letters)
        Text::AppendCharacter(text, letter.Code);
    return text;
}

int Label::LineCount() const
{
    return static_cast<int>(Block().Lines.size());
}

float Label::ShownFontSize() const
{
    // Called for what it leaves in the cache: only then does `Shrink` belong to the present
    // rectangle.
    Block();
    return _size * _cache->Shrink;
}

std::optional<std::string> Label::LinkAt(Vector2 screenPoint) const
{
    const Vector2 point = GetRect().ScreenToLocal(screenPoint);
    const TextBlock& block = Block();
    for (const TextBlock::Line& line : block.Lines)
    {
        const Vector2 start = block.StartOf(line, GetRect().LocalRect(), _align.Point);
        // Letters are placed relative to the start of their line. The first one that contains the
        // point decides: if its style has no link, the result is empty.
        for (const TextBlock::Letter& letter : std::span(block.Letters).subspan(line.First, line.End - line.First))
            if (Rect{letter.X, -line.Descent, letter.Advance, line.Ascent + line.Descent}.Contains(point - start))
                return _cache->Text.Styles[letter.StyleIndex].Link;
    }
    return std::nullopt;
}

Rect Label::CaretAt(int index) const
{
    const TextBlock& block = Block();
    const size_t place = std::min<size_t>(std::max(index, 0), block.Letters.size());
    // Finds the last line that starts at or before the place. With lines starting at 0 and 6,
    // place 5 is on the first and place 6 on the second. This relies on a line that starts at 0,
    // even in an empty text.
    const TextBlock::Line& line = *(std::ranges::upper_bound(block.Lines, place, {}, &TextBlock::Line::First) - 1);
    float x = 0;
    if (place > line.First)
        x = block.Letters[place - 1].X + block.Letters[place - 1].Advance;
    const Vector2 start = block.StartOf(line, GetRect().LocalRect(), _align.Point);
    return {start.X + x, start.Y - line.Descent, 0, line.Ascent + line.Descent};
}

int Label::CaretNear(Vector2 localPoint) const
{
    const TextBlock& block = Block();
    const auto startOf = [&](const TextBlock::Line& line) {
        return block.StartOf(line, GetRect().LocalRect(), _align.Point);
    };
    // Takes the first line from the top whose lower edge is not above the point. The last line is
    // left out of the search and so is the answer for a point below them all.
    const auto line = std::find_if(block.Lines.begin(), block.Lines.end() - 1, [&](const TextBlock::Line& candidate) {
        return localPoint.Y >= startOf(candidate).Y - candidate.Descent;
    });

    // The place after a line's last letter belongs to the next line.
    const size_t last = line + 1 == block.Lines.end() ? line->End : line->End - 1;
    const float x = localPoint.X - startOf(*line).X;
    size_t place = line->First;
    // A letter is passed once the point is beyond its middle: one at 10 with an advance of 8 is
    // passed when x exceeds 14.
    while (place < last && x > block.Letters[place].X + block.Letters[place].Advance / 2)
        ++place;
    return static_cast<int>(place);
}

float Label::ContentWidth() const
{
    Cache& cache = Prepared();
    if (!cache.UnwrappedSize)
        cache.UnwrappedSize = TextBlock::Set(cache.Text, GetFormat(), Math::Infinity).Size();
    return cache.UnwrappedSize->X;
}

float Label::ContentHeight(float width) const
{
    Cache& cache = Prepared();
    // `ContentWidth` must be called first, as it also fills the `UnwrappedSize` that the next line
    // reads.
    if (ContentWidth() <= width || !_wrap)
        return cache.UnwrappedSize->Y;
    if (!cache.WidthAndHeight || cache.WidthAndHeight->X != width)
        cache.WidthAndHeight = {width, TextBlock::Set(cache.Text, GetFormat(), width).Size().Y};
    return cache.WidthAndHeight->Y;
}

void Label::BuildMesh(CanvasMesh& mesh, const Surface& surface)
{
    const TextBlock& block = Block();
    const auto add = [&](TextCoat coat) {
        coat.IsItalic = _italic;
        AddText(mesh, block, _cache->Text.Styles, surface, _align.Point, coat);
    };
    // The edge fades along with the text: an alpha of 0.7 on a label at half alpha becomes 0.35.
    const Color edge = _edgeColor.WithAlpha(_edgeColor.A * GetColor().A);
    // The coats go from back to front: shadow, rim, then the text itself. The shadow gets the
    // rim's width too, so that it has the shape of the outlined text.
    if (_shadow != Vector2::Zero)
        add({.Color = edge, .Rim = _outline, .Offset = _shadow});
    if (_outline > 0)
        add({.Color = edge, .Rim = _outline});
    add({.Color = GetColor(), .FollowsMarkup = true});
}
}

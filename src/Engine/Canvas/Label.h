#pragma once

#include "Engine/Canvas/Font.h"
#include "Engine/Canvas/Graphic.h"

namespace Engine
{
struct TextBlock;
struct TextFormat;

/// Text. Lines break between words, in Korean too, and inside a word only if it is longer than the line.
class Label : public Graphic
{
    OBJECT_TYPE(Label)

    Label();
    ~Label() override;

    const std::string& GetText() const { return _text; }
    /// Shows our own text, with its mark-up (see Markup.h).
    void SetText(std::string_view text) { Show(text, false); }
    /// Shows text letter for letter: the way for whatever a player wrote.
    void SetPlainText(std::string_view text) { Show(text, true); }
    /// What the eye sees: without tags, and cut where the label cuts it.
    std::string ShownText() const;

    float FontSize() const { return _size; }
    void SetFontSize(float size) { Restyle(_size, size); }
    /// Above 0, the text shrinks as far as this to fit the rectangle.
    void SetMinFontSize(float size) { Restyle(_minSize, size); }
    void SetWrap(bool wraps) { Restyle(_wrap, wraps); }
    /// Whether text that does not fit is cut and ends in "…" instead of running over.
    void SetEllipsis(bool cuts) { Restyle(_ellipsis, cuts); }
    void SetAlignment(Alignment alignment) { Change(_align, alignment); }

    int LineCount() const;
    /// The size after shrinking to fit.
    float ShownFontSize() const;
    /// The id of the link under the point.
    std::optional<std::string> LinkAt(Vector2 screenPoint) const;
    /// In local space and without width: the place before the character of that index, or after the last.
    Rect CaretAt(int index) const;
    /// The index of the caret place nearest to a local point.
    int CaretNear(Vector2 localPoint) const;

    float ContentWidth() const override;
    float ContentHeight(float width) const override;

protected:
    void BuildMesh(CanvasMesh& mesh, const Surface& surface) override;

private:
    struct Cache;

    template <class T>
    void Restyle(T& field, const T& value)
    {
        if (field == value)
            return;
        field = value;
        InvalidateText();
    }
    void Show(std::string_view text, bool isPlain);
    void InvalidateText();
    Cache& Prepared() const;
    TextFormat GetFormat() const;
    const TextBlock& Block() const;

    std::string _text;
    bool _plain = false;
    /// None for the default.
    Ref<Font> _font;
    float _size = 28;
    float _minSize = 0;
    bool _bold = false;
    bool _italic = false;
    bool _capitals = false;
    Alignment _align{{0, 0.5f}};
    bool _wrap = true;
    bool _ellipsis = false;
    /// Times the font's own line height.
    float _lineSpacing = 1;
    /// As a fraction of the font size.
    float _letterSpacing = 0;
    /// A rim or a dropped copy in `_edgeColor` keeps text readable over the scene.
    float _outline = 0;
    Vector2 _shadow;
    Color _edgeColor{0, 0, 0, 0.7f};

    mutable std::unique_ptr<Cache> _cache;
};
}

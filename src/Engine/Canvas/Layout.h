#pragma once

#include "Engine/Canvas/UiRect.h"

namespace Engine
{
/// Places the active children that have a rectangle, whatever their anchors and positions say.
class Layout : public UiElement
{
    RECORD(Layout)

    Insets Padding() const { return _padding; }
    void SetAlignment(Alignment alignment);

    /// What the children need, with the padding.
    virtual float ContentWidth() const = 0;
    virtual float ContentHeight(float width) const = 0;
    /// Calls `UiRect::Place` on each child. Neither this nor `ContentWidth` and `ContentHeight` may read a rectangle's
    /// size or position.
    virtual void Arrange(Vector2 size) const = 0;

protected:
    std::vector<UiRect*> Children() const;

    Insets _padding;
    Alignment _align{{0, 1}};
};

/// Children one after the other. Along the line each has its own size, what it needs if that is 0, or its share of
/// the spare room if it grows. Across the line a child of size 0 is stretched.
class LineLayout : public Layout
{
    RECORD(LineLayout)

    float Spacing() const { return _spacing; }
    void SetSpacing(float spacing);

protected:
    float Gaps(size_t childCount) const;
    /// Hands what `lengths` leave of `room` to the children that grow.
    void ShareSpareRoom(std::span<UiRect* const> children, std::vector<float>& lengths, float room) const;

    float _spacing = 0;
    /// Whether a child of size 0 fills the room across the line. Otherwise it gets only what it needs there.
    bool _stretch = true;
};

/// Places its children from left to right. When room is short, those of width 0 give way.
class HorizontalLayout final : public LineLayout
{
    OBJECT_TYPE(HorizontalLayout)

    HorizontalLayout() { _align = {{0, 0.5f}}; }

    float ContentWidth() const override;
    float ContentHeight(float width) const override;
    void Arrange(Vector2 size) const override;

private:
    std::vector<float> Widths(std::span<UiRect* const> children, float room) const;
};

/// Places its children from top to bottom.
class VerticalLayout final : public LineLayout
{
    OBJECT_TYPE(VerticalLayout)

    float ContentWidth() const override;
    float ContentHeight(float width) const override;
    void Arrange(Vector2 size) const override;

private:
    float WidthOf(const UiRect& child, float room) const;
};

/// Cells of one size, row by row from the top.
class GridLayout final : public Layout
{
    OBJECT_TYPE(GridLayout)

    Vector2 CellSize() const { return _cellSize; }
    void SetSpacing(Vector2 spacing);

    float ContentWidth() const override;
    float ContentHeight(float width) const override;
    void Arrange(Vector2 size) const override;

private:
    int ColumnsIn(float width) const;
    Vector2 BlockSize(int cellCount, int columns) const;

    Vector2 _cellSize{100, 100};
    Vector2 _spacing;
    /// 0 for as many as fit.
    int _columns = 0;
};

/// Gives its rectangle the size that the layout or the graphic on the same object needs.
class ContentFitter final : public UiElement
{
    OBJECT_TYPE(ContentFitter)

    bool FitsWidth() const { return _width; }
    bool FitsHeight() const { return _height; }
    /// Beyond it a label wraps.
    float MaxWidth() const { return _maxWidth.value_or(Math::Infinity); }

private:
    bool _width = false;
    bool _height = true;
    std::optional<float> _maxWidth;
};
}

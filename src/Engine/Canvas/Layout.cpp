/*
 * Works out how much room a group of children needs and gives each of them its rectangle. The
 * content methods report the need for a given width, and `Arrange` then repeats the same sums with
 * the size actually granted, so both must follow the same rules. Nothing is remembered between
 * calls; the setters store a value and invalidate the rectangle. Heights depend on widths, since
 * text wraps, and so widths are settled first throughout. Y points upwards, which is why columns
 * and grids start at the top edge and subtract.
 */
#include "Engine/Canvas/Layout.h"

#include <numeric>

namespace Engine
{
namespace
{
float Sum(const std::vector<float>& lengths)
{
    // The start value must be a float: with a plain 0 the sum would be kept as an int and lose its
    // fractions.
    return std::accumulate(lengths.begin(), lengths.end(), 0.0f);
}
}

DESCRIBE_DERIVED(Layout, UiElement, FIELD(_padding), FIELD(_align));
DESCRIBE_DERIVED(LineLayout, Layout, FIELD(_spacing), FIELD(_stretch));
DESCRIBE_TYPE(HorizontalLayout, LineLayout);
DESCRIBE_TYPE(VerticalLayout, LineLayout);
DESCRIBE_TYPE(GridLayout, Layout, FIELD(_cellSize), FIELD(_spacing), FIELD(_columns));
DESCRIBE_TYPE(ContentFitter, UiElement, FIELD(_width), FIELD(_height), FIELD(_maxWidth));

void Layout::SetAlignment(Alignment alignment)
{
    _align = alignment;
    GetRect().Invalidate();
}

std::vector<UiRect*> Layout::Children() const
{
    std::vector<UiRect*> children;
    // The order of the scene's children is the order of placing. A child that is skipped here
    // takes no gap either.
    for (const SceneObject* child : GetSceneObject().Children())
        if (UiRect* rect = UiRect::Find(*child); rect && child->IsActive() && !rect->IgnoresLayout())
            children.push_back(rect);
    return children;
}

void LineLayout::SetSpacing(float spacing)
{
    _spacing = spacing;
    GetRect().Invalidate();
}

float LineLayout::Gaps(size_t childCount) const
{
    // Three children with a spacing of 10 have gaps of 20. None is a case of its own because the
    // count is unsigned, and 0 - 1 would be a huge number.
    return childCount == 0 ? 0 : _spacing * static_cast<float>(childCount - 1);
}

// A growing child first gives up its own length, so it ends with a share and not with its need
// plus a share. In a room of 300 with a spacing of 10, a child of 80 and two that grow by 1 and 3
// leave 300 - 20 - 80 = 200, which becomes 50 and 150.
void LineLayout::ShareSpareRoom(std::span<UiRect* const> children, std::vector<float>& lengths, float room) const
{
    float shares = 0;
    for (size_t i = 0; i < children.size(); ++i)
    {
        shares += children[i]->Grow();
        if (children[i]->Grow() > 0)
            lengths[i] = 0;
    }
    // Never below 0: if the other children already overrun the room, those that grow get no length
    // instead of a negative one.
    const float spare = std::max(room - Gaps(children.size()) - Sum(lengths), 0.0f);
    for (size_t i = 0; i < children.size(); ++i)
        if (children[i]->Grow() > 0)
            lengths[i] = spare * children[i]->Grow() / shares;
}

float HorizontalLayout::ContentWidth() const
{
    const std::vector<UiRect*> children = Children();
    float width = _padding.Total().X + Gaps(children.size());
    // Growing children count with what they want here, although `Widths` later gives them only a
    // share.
    for (const UiRect* child : children)
        width += child->WantedWidth();
    return width;
}

float HorizontalLayout::ContentHeight(float width) const
{
    const std::vector<UiRect*> children = Children();
    // The padding is taken off the width before the children are measured, as `Arrange` does, or
    // text would wrap differently in the two.
    const std::vector<float> widths = Widths(children, width - _padding.Total().X);
    float height = 0;
    for (size_t i = 0; i < children.size(); ++i)
        height = std::max(height, children[i]->WantedHeight(widths[i]));
    return height + _padding.Total().Y;
}

std::vector<float> HorizontalLayout::Widths(std::span<UiRect* const> children, float room) const
{
    std::vector<float> widths;
    for (const UiRect* child : children)
        widths.push_back(child->WantedWidth());
    ShareSpareRoom(children, widths, room);

    // What is still too much after sharing is taken from the children without a width of their
    // own, in proportion. In a room of 200 without gaps, a fixed 100 and a yielding 150 exceed it
    // by 50, so the second is scaled by 1 - 50 / 150 to 100. If the yielding ones cannot cover the
    // excess, they end at 0 and the row overruns.
    const float excess = Sum(widths) + Gaps(children.size()) - room;
    float yielding = 0;
    for (size_t i = 0; i < children.size(); ++i)
        yielding += children[i]->ExtraSize().X <= 0 ? widths[i] : 0;
    if (excess > 0 && yielding > 0)
        for (size_t i = 0; i < children.size(); ++i)
            widths[i] *= children[i]->ExtraSize().X <= 0 ? Math::Clamp01(1 - excess / yielding) : 1;
    return widths;
}

void HorizontalLayout::Arrange(Vector2 size) const
{
    const Rect room = _padding.Shrink(Rect::FromMinSize({}, size));
    const std::vector<UiRect*> children = Children();
    const std::vector<float> widths = Widths(children, room.Width);
    // The room left over is split by the alignment: 0 puts the row at the left, 0.5 in the middle,
    // 1 at the right. If the row overruns, the rest is negative and it sticks out in the same
    // proportion.
    float x = room.X + (room.Width - Sum(widths) - Gaps(children.size())) * _align.Point.X;
    for (size_t i = 0; i < children.size(); ++i)
    {
        UiRect& child = *children[i];
        const float height = _stretch && child.ExtraSize().Y <= 0 ? room.Height : child.WantedHeight(widths[i]);
        child.Place({x, room.Y + (room.Height - height) * _align.Point.Y, widths[i], height});
        x += widths[i] + _spacing;
    }
}

float VerticalLayout::ContentWidth() const
{
    float width = 0;
    for (const UiRect* child : Children())
        width = std::max(width, child->WantedWidth());
    return width + _padding.Total().X;
}

float VerticalLayout::ContentHeight(float width) const
{
    const std::vector<UiRect*> children = Children();
    float height = _padding.Total().Y + Gaps(children.size());
    for (const UiRect* child : children)
        height += child->WantedHeight(WidthOf(*child, width - _padding.Total().X));
    return height;
}

float VerticalLayout::WidthOf(const UiRect& child, float room) const
{
    // A width of its own is kept even where it exceeds the room; any other child is held within
    // it.
    if (child.ExtraSize().X > 0)
        return child.WantedWidth();
    return _stretch ? room : std::min(child.WantedWidth(), room);
}

void VerticalLayout::Arrange(Vector2 size) const
{
    const Rect room = _padding.Shrink(Rect::FromMinSize({}, size));
    const std::vector<UiRect*> children = Children();
    std::vector<float> heights;
    for (const UiRect* child : children)
        heights.push_back(child->WantedHeight(WidthOf(*child, room.Width)));
    // Unlike a row, a column does not squeeze its children: when they need more than the room, it
    // overruns.
    ShareSpareRoom(children, heights, room.Height);

    // An alignment of 1 hangs the column from the top edge; 0 leaves the spare room above it, so
    // that it rests on the bottom.
    float top = room.Max().Y - (room.Height - Sum(heights) - Gaps(children.size())) * (1 - _align.Point.Y);
    for (size_t i = 0; i < children.size(); ++i)
    {
        const float width = WidthOf(*children[i], room.Width);
        children[i]->Place({room.X + (room.Width - width) * _align.Point.X, top - heights[i], width, heights[i]});
        top -= heights[i] + _spacing;
    }
}

void GridLayout::SetSpacing(Vector2 spacing)
{
    _spacing = spacing;
    GetRect().Invalidate();
}

int GridLayout::ColumnsIn(float width) const
{
    constexpr float RoundingAllowance = 0.01f;
    if (_columns > 0)
        return _columns;
    // One more spacing is added because the last cell has no gap after it. Cells of 100 with a
    // spacing of 10 in a width of 320 give 330 / 110 = 3 columns. The allowance keeps a width that
    // rounding left a hair short from losing a column.
    const float room = width - _padding.Total().X + _spacing.X + RoundingAllowance;
    return std::max(Math::FloorToInt(room / (_cellSize.X + _spacing.X)), 1);
}

Vector2 GridLayout::BlockSize(int cellCount, int columns) const
{
    // Without this, the gap subtracted at the end would make an empty grid negative in width.
    if (cellCount == 0)
        return {};
    // Rounds up: 7 cells in 3 columns make (7 - 1) / 3 + 1 = 3 rows.
    const int rows = (cellCount - 1) / columns + 1;
    const Vector2 counts{static_cast<float>(std::min(cellCount, columns)), static_cast<float>(rows)};
    return Scale(_cellSize + _spacing, counts) - _spacing;
}

float GridLayout::ContentWidth() const
{
    return BlockSize(std::ssize(Children()), ColumnsIn(Math::Infinity)).X + _padding.Total().X;
}

float GridLayout::ContentHeight(float width) const
{
    return BlockSize(std::ssize(Children()), ColumnsIn(width)).Y + _padding.Total().Y;
}

void GridLayout::Arrange(Vector2 size) const
{
    const Rect room = _padding.Shrink(Rect::FromMinSize({}, size));
    const std::vector<UiRect*> children = Children();
    // Takes the whole width, not that of `room`, since `ColumnsIn` subtracts the padding itself.
    const int columns = ColumnsIn(size.X);
    const Vector2 block = BlockSize(std::ssize(children), columns);
    // The lower left corner of the top left cell: the block is aligned in the room, then the
    // corner is raised from the bottom row to the top one.
    const Vector2 first = room.Min() + Scale(room.Size() - block, _align.Point) + Vector2{0, block.Y - _cellSize.Y};
    for (int i = 0; i < std::ssize(children); ++i)
    {
        // Rows go downwards, hence the minus. With 3 columns, the child of index 4 stands one
        // column to the right and one row down.
        const Vector2 steps{static_cast<float>(i % columns), -static_cast<float>(i / columns)};
        children[i]->Place(Rect::FromMinSize(first + Scale(_cellSize + _spacing, steps), _cellSize));
    }
}
}

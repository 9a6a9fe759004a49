/*
 * Reads and writes the layout values of the canvas as JSON. Reading accepts a word from one of the
 * two tables or a few numbers, tells the forms apart by how many numbers there are, and throws
 * with a sample of the valid forms when nothing fits. Writing gives the full list of numbers,
 * which reading accepts again, so a word does not survive a round trip.
 */
#include "Engine/Canvas/Anchors.h"

#include <optional>

namespace Engine
{
namespace
{
constexpr std::pair<std::string_view, Vector2> Points[] = {
    {"TopLeft", {0, 1}},    {"Top", {0.5f, 1}},       {"TopRight", {1, 1}},
    {"Left", {0, 0.5f}},    {"Center", {0.5f, 0.5f}}, {"Right", {1, 0.5f}},
    {"BottomLeft", {0, 0}}, {"Bottom", {0.5f, 0}},    {"BottomRight", {1, 0}},
};

// Each entry is the minimum and maximum corner. An edge or a middle line has no extent on one
// axis: TopEdge runs from (0, 1) to (1, 1).
constexpr std::pair<std::string_view, Anchors> Spans[] = {
    {"Fill", {{0, 0}, {1, 1}}},         {"TopEdge", {{0, 1}, {1, 1}}},   {"BottomEdge", {{0, 0}, {1, 0}}},
    {"LeftEdge", {{0, 0}, {0, 1}}},     {"RightEdge", {{1, 0}, {1, 1}}}, {"Row", {{0, 0.5f}, {1, 0.5f}}},
    {"Column", {{0.5f, 0}, {0.5f, 1}}},
};

/// One number or a list of them; empty for anything else.
std::vector<float> NumbersOf(const Json& json)
{
    std::vector<float> numbers;
    // A lone value is viewed as a list of one, so both forms share the loop. One item that is no
    // number discards the whole list, and callers then see a count that they reject.
    for (const Json& item : json.IsList() ? json.Items() : std::span(&json, 1))
    {
        if (item.GetKind() != Json::Kind::Integer && item.GetKind() != Json::Kind::Number)
            return {};
        numbers.push_back(static_cast<float>(item.AsNumber()));
    }
    return numbers;
}

std::optional<Vector2> PointOf(const Json& json)
{
    for (const auto& [name, point] : Points)
        if (json.IsText() && json.AsText() == name)
            return point;
    if (const std::vector<float> numbers = NumbersOf(json); numbers.size() == 2)
        return Vector2{numbers[0], numbers[1]};
    return std::nullopt;
}
}

Anchors Anchors::FromStored(const Json& json)
{
    for (const auto& [name, span] : Spans)
        if (json.IsText() && json.AsText() == name)
            return span;
    // A point makes both corners equal, so [0.5, 1] reads like [0.5, 1, 0.5, 1].
    if (const std::optional<Vector2> point = PointOf(json))
        return At(*point);
    if (const std::vector<float> numbers = NumbersOf(json); numbers.size() == 4)
        return {{numbers[0], numbers[1]}, {numbers[2], numbers[3]}};
    throw std::invalid_argument("anchors like \"Fill\", \"TopEdge\", \"BottomLeft\" or [0, 0, 0.5, 1]");
}

Json Anchors::ToStored() const
{
    return Json::List({Min.X, Min.Y, Max.X, Max.Y});
}

Alignment Alignment::FromStored(const Json& json)
{
    if (const std::optional<Vector2> point = PointOf(json))
        return {*point};
    throw std::invalid_argument("a point like \"Center\", \"TopLeft\" or [0.5, 1]");
}

Json Alignment::ToStored() const
{
    return Json::List({Point.X, Point.Y});
}

Insets Insets::FromStored(const Json& json)
{
    const std::vector<float> numbers = NumbersOf(json);
    const size_t count = numbers.size();
    if (count != 1 && count != 2 && count != 4)
        throw std::invalid_argument("one distance, [horizontal, vertical] or [left, top, right, bottom]");
    // The remainder repeats a short list: one number serves all four edges, and [10, 4] gives left
    // 10, top 4, right 10, bottom 4. The check above also keeps the count from being zero here.
    return {numbers[0], numbers[1 % count], numbers[2 % count], numbers[3 % count]};
}

Json Insets::ToStored() const
{
    return Json::List({Left, Top, Right, Bottom});
}
}

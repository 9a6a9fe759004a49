/*
 * Paints a sprite's shapes into a bitmap, a band of rows at a time. For each shape in turn,
 * Cover() brings the outlines into the band's pixels and fills or strokes them into shares of
 * coverage, and Paint() lays the colour over what is there by those shares. PaintSprite() turns
 * the colours into bytes and repeats the outermost pixels as a rim.
 */
#include "Engine/Canvas/Drawing/SpritePainter.h"

namespace Engine
{
namespace
{
using Segment = std::pair<Vector2, Vector2>;

/// How much of each pixel one shape covers.
class Coverage
{
public:
    Coverage(int width, int height) : _width(width), _height(height), _shares(static_cast<size_t>(width) * height) {}

    float& At(int x, int y) { return _shares[static_cast<size_t>(y) * _width + x]; }
    const std::vector<float>& Shares() const { return _shares; }

    /// What an odd number of outlines enclose; exact along a row, sampled across it.
    void Fill(std::span<const Segment> segments)
    {
        constexpr int LinesPerRow = 8;
        std::vector<float> crossings;
        for (int line = 0; line < _height * LinesPerRow; ++line)
        {
            const float y = (static_cast<float>(line) + 0.5f) / LinesPerRow;
            crossings.clear();
            // Each segment counts only one of its ends, so a line through a corner between two of
            // them is not counted twice. Level segments drop out, which would divide by zero.
            for (const auto& [from, to] : segments)
                if ((from.Y <= y) != (to.Y <= y))
                    crossings.push_back(Math::Lerp(from.X, to.X, (y - from.Y) / (to.Y - from.Y)));
            std::ranges::sort(crossings);
            // Filled outlines are closed, so the crossings come in pairs with the inside between
            // them.
            for (size_t i = 1; i < crossings.size(); i += 2)
                AddSpan(line / LinesPerRow, crossings[i - 1], crossings[i], 1.0f / LinesPerRow);
        }
    }

    void Stroke(const Segment& segment, float radius)
    {
        const auto& [from, to] = segment;
        const Vector2 along = to - from;
        const Vector2 min = Min(from, to) - Vector2::One * (radius + 1);
        const Vector2 max = Max(from, to) + Vector2::One * (radius + 1);
        const auto [left, right] = PixelsBetween(min.X, max.X, _width);
        const auto [top, bottom] = PixelsBetween(min.Y, max.Y, _height);
        for (int y = top; y < bottom; ++y)
            for (int x = left; x < right; ++x)
            {
                const Vector2 centre{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
                const float t = Math::InverseLerp(0, along.LengthSquared(), Dot(centre - from, along));
                // A radius of 2 covers fully up to a distance of 1.5, by half at 2 and not at all
                // from 2.5. The larger share wins, since a sum would count the overlap at a joint
                // twice.
                At(x, y) = std::max(At(x, y), Math::Clamp01(radius + 0.5f - Distance(centre, from + along * t)));
            }
    }

private:
    /// The first that reaches into the range, and the one after the last.
    static std::pair<int, int> PixelsBetween(float from, float to, int count)
    {
        return {std::max(Math::FloorToInt(from), 0), std::min(Math::CeilToInt(to), count)};
    }

    void AddSpan(int y, float left, float right, float weight)
    {
        const auto [first, end] = PixelsBetween(left, right, _width);
        if (first >= end)
            return;
        // From 1.3 to 3.6, pixels 1 to 3 first get the whole weight, then the ends lose 0.3 and
        // 0.4 of it, which leaves 0.7, 1 and 0.6.
        float* const row = &At(0, y);
        for (int x = first; x < end; ++x)
            row[x] += weight;
        // Less what lies outside of the first and the last.
        row[first] -= weight * std::max(left - static_cast<float>(first), 0.0f);
        row[end - 1] -= weight * std::max(static_cast<float>(end) - right, 0.0f);
    }

    int _width;
    int _height;
    std::vector<float> _shares;
};

/// Some rows of a picture. What is worked on stays small that way, however large the picture is.
struct Band
{
    static constexpr int MostRows = 32;

    int Width;
    int Rows;
    /// From the first row to the picture's lower edge.
    int Height;
    Vector2 PixelsPerUnit;
};

Coverage Cover(const SpriteShape& shape, const Band& band)
{
    const Vector2 scale = band.PixelsPerUnit;
    // Sprites count upwards and rows downwards. In a picture of 100 rows, the band from row 32 has
    // a Height of 68, so a point at 0 lands 68 rows below the band's top.
    const auto toPixels = [&](Vector2 point) {
        return Vector2{point.X * scale.X, static_cast<float>(band.Height) - point.Y * scale.Y};
    };
    std::vector<Segment> segments;
    // A filled or closed outline also gets the segment from its last point to its first; an open
    // stroke starts at its second point.
    for (const auto& [points, isClosed] : shape.Path.Contours)
        for (size_t i = isClosed || shape.Stroke <= 0 ? 0 : 1; i < points.size(); ++i)
            segments.emplace_back(toPixels(i == 0 ? points.back() : points[i - 1]), toPixels(points[i]));

    Coverage coverage(band.Width, band.Rows);
    if (shape.Stroke <= 0)
        coverage.Fill(segments);
    else
        for (const Segment& segment : segments)
            coverage.Stroke(segment, shape.Stroke * std::min(scale.X, scale.Y) / 2);
    return coverage;
}

Color Paint(Color below, const SpriteShape& shape, float coverage)
{
    const float alpha = shape.Color.A * Math::Clamp01(coverage);
    const float rest = below.A * (1 - alpha);
    // Erasing keeps the colour and lowers only the alpha. An alpha of 0 must leave here, as over a
    // clear pixel the division below would be 0 / 0.
    if (shape.Erase || alpha == 0)
        return below.WithAlpha(rest);
    // Colours are not premultiplied, so the shape weighs by its part of the joint alpha: 0.5 over
    // 0.5 gives 0.5 + 0.25 = 0.75, of which the shape has 2/3.
    return LerpUnclamped(below, shape.Color, alpha / (alpha + rest)).WithAlpha(alpha + rest);
}

std::vector<Color> Paint(const Sprite& sprite, Color clear, const Band& band)
{
    std::vector<Color> colors(static_cast<size_t>(band.Width) * band.Rows, clear);
    for (const SpriteShape& shape : sprite.Shapes)
    {
        const Coverage coverage = Cover(shape, band);
        // Most of a large picture is clear.
        for (size_t i = 0; i < colors.size(); ++i)
            if (const float share = coverage.Shares()[i]; share > 0)
                colors[i] = Paint(colors[i], shape, share);
    }
    return colors;
}
}

Bitmap PaintSprite(const Sprite& sprite, int width, int height)
{
    // Clear pixels get a colour of the sprite, or smoothing would give it a fringe of another.
    const Color clear = (sprite.Shapes.empty() ? Color::White : sprite.Shapes[0].Color).WithAlpha(0);
    // Most pixels have the colour of the one before, which need not be converted again.
    Color last = clear;
    std::array<uint8_t, 4> bytes = last.ToBytes();

    Bitmap bitmap(width + 2, height + 2);
    for (int top = 0; top < height; top += Band::MostRows)
    {
        const Band band{.Width = width,
                        .Rows = std::min(Band::MostRows, height - top),
                        .Height = height - top,
                        .PixelsPerUnit = {width / sprite.Size.X, height / sprite.Size.Y}};
        const std::vector<Color> colors = Paint(sprite, clear, band);
        for (int y = 0; y < band.Rows; ++y)
            for (int x = 0; x < bitmap.Width; ++x)
            {
                // Repeats the outer columns: at a width of 10, columns 0 and 1 read colour 0, and
                // columns 10 and 11 read colour 9.
                const Color& nearest = colors[y * width + std::clamp(x - 1, 0, width - 1)];
                if (nearest != last)
                    bytes = (last = nearest).ToBytes();
                std::ranges::copy(bytes, bitmap.At(x, top + y + 1));
            }
    }
    const int rowSize = bitmap.Width * 4;
    // The rim's rows come last, as they copy finished rows, whose side rims fill the corners.
    std::copy_n(bitmap.At(0, 1), rowSize, bitmap.At(0, 0));
    std::copy_n(bitmap.At(0, height), rowSize, bitmap.At(0, height + 1));
    return bitmap;
}
}

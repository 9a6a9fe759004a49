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
            for (const auto& [from, to] : segments)
                if ((from.Y <= y) != (to.Y <= y))
                    crossings.push_back(Math::Lerp(from.X, to.X, (y - from.Y) / (to.Y - from.Y)));
            std::ranges::sort(crossings);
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
        for (int y = std::max(Math::FloorToInt(min.Y), 0); y < std::min(Math::CeilToInt(max.Y), _height); ++y)
            for (int x = std::max(Math::FloorToInt(min.X), 0); x < std::min(Math::CeilToInt(max.X), _width); ++x)
            {
                const Vector2 centre{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
                const float t = Math::InverseLerp(0, along.LengthSquared(), Dot(centre - from, along));
                At(x, y) = std::max(At(x, y), Math::Clamp01(radius + 0.5f - Distance(centre, from + along * t)));
            }
    }

private:
    void AddSpan(int y, float left, float right, float weight)
    {
        for (int x = std::max(Math::FloorToInt(left), 0); x < std::min(Math::CeilToInt(right), _width); ++x)
            At(x, y) += weight * (std::min(right, static_cast<float>(x + 1)) - std::max(left, static_cast<float>(x)));
    }

    int _width;
    int _height;
    std::vector<float> _shares;
};

Coverage Cover(const SpriteShape& shape, Vector2 scale, int width, int height)
{
    const auto toPixels = [&](Vector2 point) {
        return Vector2{point.X * scale.X, static_cast<float>(height) - point.Y * scale.Y};
    };
    std::vector<Segment> segments;
    for (const auto& [points, isClosed] : shape.Path.Contours)
        for (size_t i = isClosed || shape.Stroke <= 0 ? 0 : 1; i < points.size(); ++i)
            segments.emplace_back(toPixels(i == 0 ? points.back() : points[i - 1]), toPixels(points[i]));

    Coverage coverage(width, height);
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
    if (shape.Erase || alpha == 0)
        return below.WithAlpha(rest);
    return LerpUnclamped(below, shape.Color, alpha / (alpha + rest)).WithAlpha(alpha + rest);
}
}

Bitmap PaintSprite(const Sprite& sprite, int width, int height)
{
    const Vector2 scale{static_cast<float>(width) / sprite.Size.X, static_cast<float>(height) / sprite.Size.Y};
    // Clear pixels get a colour of the sprite, or smoothing would give it a fringe of another.
    const Color clear = (sprite.Shapes.empty() ? Color::White : sprite.Shapes[0].Color).WithAlpha(0);
    std::vector<Color> colors(static_cast<size_t>(width) * height, clear);
    for (const SpriteShape& shape : sprite.Shapes)
    {
        Coverage coverage = Cover(shape, scale, width, height);
        // Most of a large picture is clear.
        for (size_t i = 0; i < colors.size(); ++i)
            if (const float share = coverage.Shares()[i]; share > 0)
                colors[i] = Paint(colors[i], shape, share);
    }

    Bitmap bitmap(width + 2, height + 2);
    for (int y = 0; y < bitmap.Height; ++y)
        for (int x = 0; x < bitmap.Width; ++x)
        {
            const int nearest = std::clamp(y - 1, 0, height - 1) * width + std::clamp(x - 1, 0, width - 1);
            std::ranges::copy(colors[nearest].ToBytes(), bitmap.At(x, y));
        }
    return bitmap;
}
}

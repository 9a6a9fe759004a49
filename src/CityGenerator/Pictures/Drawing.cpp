/*
 * Rasterizes triangles on a texture, with four samples to a pixel for smooth edges; lines and dots
 * are turned into triangles first. FillTriangles has Cover mark the samples that the triangles of
 * one call hit, then blends each touched pixel once by its share of marked samples. Blending also
 * sets the marks back to zero, so the next call starts afresh.
 */
#include "CityGenerator/Pictures/Drawing.h"

#include <bit>

namespace Game::CityGenerator
{
namespace
{
/// Samples along each side of a pixel.
constexpr int Fine = 2;
}

Drawing::Drawing(Texture& picture, Rect area)
    : _picture(picture), _area(area), _covered(static_cast<size_t>(picture.Width()) * picture.Height())
{
}

void Drawing::FillTriangles(PointSpan corners, Color color)
{
    const Vector2 samplesInMetre{static_cast<float>(Fine * _picture.Width()) / _area.Width,
                                 static_cast<float>(Fine * _picture.Height()) / _area.Height};
    const auto sampleOf = [&](Vector3 place) { return Scale(place.XZ() - _area.Min(), samplesInMetre); };
    for (size_t i = 0; i + 2 < corners.size(); i += 3)
        Cover({sampleOf(corners[i]), sampleOf(corners[i + 1]), sampleOf(corners[i + 2])});

    for (const int pixel : std::exchange(_touched, {}))
    {
        const int x = pixel % _picture.Width();
        const int y = pixel / _picture.Width();
        const float share = static_cast<float>(std::popcount(std::exchange(_covered[pixel], 0))) / (Fine * Fine);
        _picture.SetPixel(x, y, share == 1 ? color : Lerp(_picture.GetPixel(x, y), color, share));
    }
}

void Drawing::Cover(std::array<Vector2, 3> corners)
{
    std::ranges::sort(corners, {}, &Vector2::Y);
    const auto [low, middle, high] = corners;
    // The first sample whose centre lies at or past the edge: 3.2 gives 3, with its centre at 3.5.
    // As the end is found the same way and left out, neighbours meet without a gap. The clamp
    // drops what lies outside the picture.
    const auto firstFrom = [](float edge, int count) {
        return Math::Clamp(Math::CeilToInt(edge - 0.5f), 0, Fine * count);
    };
    const int width = _picture.Width();
    for (int row = firstFrom(low.Y, _picture.Height()), end = firstFrom(high.Y, _picture.Height()); row < end; ++row)
    {
        const float y = static_cast<float>(row) + 0.5f;
        const auto xOn = [y](Vector2 a, Vector2 b) { return Math::Lerp(a.X, b.X, Math::InverseLerp(a.Y, b.Y, y)); };
        const float longSide = xOn(low, high);
        // Rows stop short of high.Y, so the side taken here has a height and can be interpolated.
        const float shortSide = y < middle.Y ? xOn(low, middle) : xOn(middle, high);
        const int right = firstFrom(std::max(longSide, shortSide), width);
        for (int column = firstFrom(std::min(longSide, shortSide), width); column < right; ++column)
        {
            const int pixel = row / Fine * width + column / Fine;
            if (_covered[pixel] == 0)
                _touched.push_back(pixel);
            _covered[pixel] |= 1 << (row % Fine * Fine + column % Fine);
        }
    }
}

void Drawing::DrawLine(PointSpan line, float width, Color color)
{
    // From pixels to metres by the horizontal scale: a width of 4 on 256 pixels that show 512 m
    // gives 4 m.
    const float half = width / 2 * _area.Width / static_cast<float>(_picture.Width());
    Points corners;
    for (size_t i = 1; i < line.size(); ++i)
    {
        const Vector3 side = ZeltUtils::RightOf(line[i] - line[i - 1]) * half;
        corners.insert(corners.end(), {line[i - 1] - side, line[i] - side, line[i] + side, line[i] + side,
                                       line[i - 1] + side, line[i - 1] - side});
    }
    // All segments go in one call, so that their overlap at a bend is blended once.
    FillTriangles(corners, color);
}

void Drawing::DrawDot(Vector3 center, float width, Color color)
{
    const Vector3 half = Vector3::Right * (width / 2 * _area.Width / static_cast<float>(_picture.Width()));
    DrawLine(Points{center - half, center + half}, width, color);
}
}

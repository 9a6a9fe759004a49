/*
 * Builds the mesh of an image: a sprite cut from a texture or painted into the shared sheet, or
 * else a rounded box with shadow and outline. `BuildMesh` picks one of the two, which tints its
 * vertices with the gradient, and then cuts the finished mesh down to the fill amount. Sizes are
 * in local units; `PixelsPerUnit` converts them where something must meet whole pixels or be one
 * pixel wide.
 */
#include "Engine/Canvas/Image.h"

#include "Engine/Canvas/Drawing/Clipping.h"
#include "Engine/Canvas/Drawing/RoundedBox.h"
#include "Engine/Canvas/Drawing/SpritePainter.h"

namespace Engine
{
namespace
{
/// Larger vector sprites are magnified.
constexpr int LongestPaintedSide = 512;

/// Degrees are clockwise from up.
Vector2 DirectionAt(float degrees)
{
    return {std::sin(Math::Radians(degrees)), std::cos(Math::Radians(degrees))};
}

Rect UvOfTexture(const Sprite& sprite)
{
    if (!sprite.Region)
        return {0, 0, 1, 1};
    const auto [x, y, width, height] = *sprite.Region;
    const auto across = static_cast<float>(sprite.Texture->Width());
    const auto down = static_cast<float>(sprite.Texture->Height());
    // The region counts down from the top, v counts up from the bottom. In a texture 100 high, a
    // region at y 10 with height 20 starts at v = 1 - 30 / 100 = 0.7 and reaches 0.9.
    return {x / across, 1 - (y + height) / down, width / across, height / down};
}

Rect UvOfShapes(const Sprite& sprite, Vector2 pixels)
{
    // Each side is limited on its own, so 1024 by 256 is painted as 512 by 256 and stretched back
    // by the mesh.
    const int width = std::clamp(Math::RoundToInt(pixels.X), 1, LongestPaintedSide);
    const int height = std::clamp(Math::RoundToInt(pixels.Y), 1, LongestPaintedSide);
    const SpriteSheet::Entry entry = SpriteSheet::Shared().FindOrAdd(
        {sprite.GetObjectId(), {width, height}}, [&] { return PaintSprite(sprite, width, height); });
    if (entry.Box.IsEmpty())
        return {};
    // The size of one pixel in the sheet's coordinates. A box 34 pixels wide loses one on each
    // side, and 32 are shown.
    const Vector2 rim{entry.Uv.Width / entry.Box.Width, entry.Uv.Height / entry.Box.Height};
    return Rect::FromMinMax(entry.Uv.Min() + rim, entry.Uv.Max() - rim);
}

void AddNineSlices(CanvasMesh& mesh, const Rect& area, const Rect& uv, const Sprite& sprite, Color color)
{
    // Borders that do not fit shrink alike, so that corners keep their shape.
    const Insets& border = sprite.Border;
    const Vector2 total = border.Total();
    // Borders of 20 and 20 in a width of 30 give 0.75, so each takes 15. Without borders the
    // division gives infinity and 1 wins.
    const float fit = std::min({1.0f, area.Width / total.X, area.Height / total.Y});
    const Vector2 uvPerUnit{uv.Width / sprite.NaturalSize().X, uv.Height / sprite.NaturalSize().Y};
    const Vector2 stops[] = {area.Min(), area.Min() + border.Lower() * fit, area.Max() - border.Upper() * fit,
                             area.Max()};
    const Vector2 uvStops[] = {uv.Min(), uv.Min() + Scale(border.Lower(), uvPerUnit),
                               uv.Max() - Scale(border.Upper(), uvPerUnit), uv.Max()};
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column)
        {
            const uint32_t last =
                mesh.AddVertex({stops[column].X, stops[row].Y}, color, {uvStops[column].X, uvStops[row].Y});
            // Vertices run row by row, four to a row, so `last - 4` lies one row below. In an
            // empty mesh the first quad joins 0, 4, 5 and 1.
            if (row > 0 && column > 0)
                mesh.AddQuad(last - 5, last - 1, last, last - 4);
        }
}

/// Leaves the angles from `start` to `end`, clockwise. It is cut in two halves, since one wedge must be convex.
void ClipToWedge(CanvasMesh& mesh, Vector2 centre, float start, float end, float feather)
{
    const auto keepAfter = [&](float angle, float width) {
        return ClipEdge::Through(centre, DirectionAt(angle + 90), width);
    };
    const auto keepBefore = [&](float angle, float width) {
        return ClipEdge::Through(centre, -DirectionAt(angle + 90), width);
    };
    // From 0 to 270 the halves are 0 to 135 and 135 to 270. Neither exceeds 180 degrees, and the
    // cut between them has no feather, or a soft seam would show.
    const float middle = (start + end) / 2;
    CanvasMesh second = mesh;
    ClipMesh(mesh, std::array{keepBefore(middle, 0), keepAfter(start, feather)});
    ClipMesh(second, std::array{keepAfter(middle, 0), keepBefore(end, feather)});
    // Indices first: they are moved by the vertex count of the first half, which the insertion
    // below changes.
    for (const uint32_t index : second.Indices)
        mesh.Indices.push_back(index + static_cast<uint32_t>(mesh.Vertices.size()));
    mesh.Vertices.insert(mesh.Vertices.end(), second.Vertices.begin(), second.Vertices.end());
}
}

DESCRIBE(ImageGradient, FIELD(From), FIELD(To), FIELD(Angle));
DESCRIBE(ImageOutline, FIELD(Width), FIELD(Color));
DESCRIBE(ImageShadow, FIELD(Color), FIELD(Offset), FIELD(Blur));
DESCRIBE_TYPE(Image, Graphic, FIELD(_sprite), FIELD(_keepAspect), FIELD(_cornerRadius), FIELD(_thickness),
              FIELD(_outline), FIELD(_shadow), FIELD(_gradient), FIELD(_fill), FIELD(_fillAmount), FIELD(_fillStart));

void Image::SetSprite(Ref<Sprite> sprite)
{
    Change(_sprite, sprite);
    GetRect().InvalidateContent();
}

float Image::ContentWidth() const
{
    return _sprite ? _sprite->NaturalSize().X : 0;
}

float Image::ContentHeight(float) const
{
    return _sprite ? _sprite->NaturalSize().Y : 0;
}

void Image::BuildMesh(CanvasMesh& mesh, const Surface& surface)
{
    if (surface.Area.IsEmpty() || GetColor().A <= 0 || (_fill != ImageFill::None && _fillAmount <= 0))
        return;
    if (_sprite)
        AddSprite(mesh, surface);
    else
        AddBox(mesh, surface);
    if (_fillAmount < 1)
        ApplyFill(mesh, surface);
}

void Image::AddBox(CanvasMesh& mesh, const Surface& surface) const
{
    // Only the alpha is passed on; the image's colour does not tint shadow and outline.
    const Color fade = Color::White.WithAlpha(GetColor().A);
    if (_shadow)
    {
        // Blurring rounds a corner at least as much as it reaches.
        const Rect area = Rect::FromMinSize(surface.Area.Min() + _shadow->Offset, surface.Area.Size());
        constexpr float ToleranceInBlurs = 0.12f;
        const float tolerance =
            std::max(_shadow->Blur * surface.PixelsPerUnit * ToleranceInBlurs, RoundedBox::SharpTolerance);
        RoundedBox(area, std::max(_cornerRadius, _shadow->Blur), surface.PixelsPerUnit, tolerance)
            .AddBlurred(mesh, _shadow->Color * fade, _shadow->Blur);
    }

    const RoundedBox box(surface.Area, _cornerRadius, surface.PixelsPerUnit);
    // The gradient starts here, so the shadow before it and the outline after it keep their own
    // colours.
    const size_t firstVertex = mesh.Vertices.size();
    // Drawn back under a solid outline, or its colour would show in the outline's soft edge.
    const bool isEdgeCovered = _outline.Width > 0 && _outline.Color.A >= 1;
    if (_thickness > 0)
        box.AddBand(mesh, GetColor(), _thickness);
    else
        box.AddSolid(mesh, GetColor(), isEdgeCovered ? 0.5f / surface.PixelsPerUnit : 0);
    ApplyGradient(mesh, firstVertex, surface.Area);
    if (_outline.Width > 0)
        box.AddBand(mesh, _outline.Color * fade, _outline.Width);
}

Rect Image::SpriteArea(const Surface& surface) const
{
    const Rect& area = surface.Area;
    if (!_sprite || !_keepAspect || _sprite->Border != Insets())
        return area;
    const auto toPixels = [&](Vector2 length) {
        const Vector2 pixels = length * surface.PixelsPerUnit;
        return Vector2{Math::Round(pixels.X), Math::Round(pixels.Y)} / surface.PixelsPerUnit;
    };
    const Vector2 natural = _sprite->NaturalSize();
    // A sprite of 100 by 50 in 80 by 80 takes the smaller ratio, 0.8, and becomes 80 by 40, moved
    // up by 20. Size and offset are whole pixels, so its edges stay on pixel edges.
    const Vector2 size = toPixels(natural * std::min(area.Width / natural.X, area.Height / natural.Y));
    return Rect::FromMinSize(area.Min() + toPixels((area.Size() - size) / 2), size);
}

void Image::AddSprite(CanvasMesh& mesh, const Surface& surface) const
{
    const Sprite& sprite = *_sprite;
    if (sprite.NaturalSize().X <= 0 || sprite.NaturalSize().Y <= 0)
        return;
    const Rect area = SpriteArea(surface);
    const bool isSliced = sprite.Border != Insets();
    // A sliced sprite is painted at its natural size, since its borders are measured in that; the
    // mesh then stretches the middle.
    const Vector2 paintedSize = isSliced ? sprite.NaturalSize() : area.Size();
    const Rect uv = sprite.Texture ? UvOfTexture(sprite) : UvOfShapes(sprite, paintedSize * surface.PixelsPerUnit);
    if (uv.IsEmpty())
        return;

    mesh.Texture = sprite.Texture;
    if (isSliced)
        AddNineSlices(mesh, area, uv, sprite, GetColor());
    else
        mesh.AddRect(area, GetColor(), uv);
    ApplyGradient(mesh, 0, area);
}

void Image::ApplyGradient(CanvasMesh& mesh, size_t firstVertex, const Rect& area) const
{
    if (!_gradient)
        return;
    const Vector2 direction = DirectionAt(_gradient->Angle);
    // Half the extent of the area along the direction, so that the outermost corners get 0 and 1.
    // At 180 degrees and a height of 100 the top is at -50 and takes `From`, the bottom at 50 and
    // takes `To`.
    const float reach = Dot(Abs(direction), area.Size()) / 2;
    for (CanvasMesh::Vertex& vertex : std::span(mesh.Vertices).subspan(firstVertex))
    {
        const float t = Math::InverseLerp(-reach, reach, Dot(vertex.Position - area.Center(), direction));
        vertex.Tint = vertex.Tint * Lerp(_gradient->From, _gradient->To, t);
    }
}

void Image::ApplyFill(CanvasMesh& mesh, const Surface& surface) const
{
    // Measured on the sprite as shown, so the empty margins of a kept aspect take no share of the
    // amount.
    const Rect area = SpriteArea(surface);
    const float pixel = 1 / surface.PixelsPerUnit;
    const auto fillTowards = [&](Vector2 direction) {
        // Rightwards at 0.25 in a width of 200 puts the front 50 left of the centre, and what lies
        // behind it stays.
        const Vector2 front = area.Center() + Scale(direction, area.Size()) * (_fillAmount - 0.5f);
        ClipMesh(mesh, std::array{ClipEdge::Through(front, -direction, pixel)});
    };
    const float sweep = 360 * _fillAmount;
    switch (_fill)
    {
    case ImageFill::None: break;
    case ImageFill::Rightwards: fillTowards(Vector2::Right); break;
    case ImageFill::Leftwards: fillTowards(Vector2::Left); break;
    case ImageFill::Upwards: fillTowards(Vector2::Up); break;
    case ImageFill::Downwards: fillTowards(Vector2::Down); break;
    case ImageFill::Clockwise: ClipToWedge(mesh, area.Center(), _fillStart, _fillStart + sweep, pixel); break;
    case ImageFill::Anticlockwise: ClipToWedge(mesh, area.Center(), _fillStart - sweep, _fillStart, pixel); break;
    }
}
}

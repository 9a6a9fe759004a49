/*
 * Turns the shapes of a sprite into contours and, when a texture is asked for, into pixels. Path
 * text goes through a reader that moves a pen and flattens curves and arcs into straight pieces;
 * circles and boxes become closed contours by way of a rounded box. `AsTexture` paints the shapes
 * once and keeps the result, unless the sprite has a texture of its own.
 */
#include "Engine/Canvas/Sprite.h"

#include "Engine/Canvas/Drawing/RoundedBox.h"
#include "Engine/Canvas/Drawing/SpritePainter.h"
#include "Engine/Rendering/Texture.h"

#include <charconv>

namespace Engine
{
namespace
{
constexpr int CurveSteps = 20;
constexpr float ArcStepDegrees = 5;

class PathReader
{
public:
    explicit PathReader(std::string_view text) : _rest(text) {}

    std::vector<VectorPath::Contour> Read()
    {
        char command = 0;
        while (SkipSeparators())
        {
            // Further numbers repeat a command; after a move they are lines.
            if (IsLetter(_rest[0]))
                command = TakeLetter();
            else if (Capital(command) == 'M')
                command = command == 'M' ? 'L' : 'l';
            else if (Capital(command) == 'Z')
                throw Expected("a command after Z");
            // Set once for a command, so the control points and the end of a relative curve are
            // all measured from where the curve began. At the start of a path, "m 10 10 5 0" moves
            // to (10, 10) and then draws to (15, 10).
            _origin = command == Capital(command) ? Vector2::Zero : _pen;
            Run(Capital(command));
        }
        return std::move(_contours);
    }

private:
    static char Capital(char letter) { return letter >= 'a' ? static_cast<char>(letter - ('a' - 'A')) : letter; }
    static bool IsLetter(char letter) { return Capital(letter) >= 'A' && Capital(letter) <= 'Z'; }

    void Run(char command)
    {
        if (command != 'M' && _contours.empty())
            throw Expected("M first");
        switch (command)
        {
        case 'M':
            _pen = Point();
            _contours.push_back({{_pen}});
            break;
        case 'L': LineTo(Point()); break;
        case 'H': LineTo({_origin.X + Number(), _pen.Y}); break;
        case 'V': LineTo({_pen.X, _origin.Y + Number()}); break;
        // Braces evaluate from left to right, so the points are read in the order of the text.
        case 'Q': Curve({_pen, Point(), Point()}); break;
        case 'C': Curve({_pen, Point(), Point(), Point()}); break;
        case 'A': Arc(); break;
        case 'Z':
            _contours.back().IsClosed = true;
            _pen = _contours.back().Points.front();
            break;
        default: throw Expected("only the commands M, L, H, V, Q, C, A and Z");
        }
    }

    void LineTo(Vector2 point)
    {
        // Z left the pen at the start of the closed contour; drawing on from there needs a contour
        // of its own.
        if (_contours.back().IsClosed)
            _contours.push_back({{_pen}});
        _contours.back().Points.push_back(point);
        _pen = point;
    }

    // Repeated interpolation between neighbours (de Casteljau) leaves one point for each step.
    // Halfway along (0, 0), (10, 0), (10, 10) the pairs give (5, 0) and (10, 5), and these give
    // (7.5, 2.5). Step 0 is left out because it is the pen's own place.
    void Curve(const std::vector<Vector2>& controls)
    {
        for (int step = 1; step <= CurveSteps; ++step)
        {
            std::vector<Vector2> points = controls;
            for (; points.size() > 1; points.pop_back())
                for (size_t i = 0; i + 1 < points.size(); ++i)
                    points[i] = Lerp(points[i], points[i + 1], static_cast<float>(step) / CurveSteps);
            LineTo(points[0]);
        }
    }

    void Arc()
    {
        const Vector2 radii = Abs(Vector2{Number(), Number()});
        const float tilt = Math::Radians(Number());
        const bool isLong = Number() != 0;
        const bool isClockwise = Number() != 0;
        const Vector2 end = Point();
        // Also keeps zero out of the divisions below: by the radii, and by `half`, which is 0
        // without a chord.
        if (radii.X == 0 || radii.Y == 0 || end == _pen)
            return LineTo(end);

        // Worked out where the ellipse is the unit circle; one that is too small for the chord grows.
        const Vector2 start = _pen;
        const Vector2 axis{std::cos(tilt), std::sin(tilt)};
        const Vector2 chord{Dot(end - start, axis) / radii.X, Dot(end - start, Perpendicular(axis)) / radii.Y};
        const float half = chord.Length() / 2;
        // The distance from the middle of the chord to the centre, by Pythagoras with radius 1;
        // its sign picks one of the two possible circles. With `half` above 1 it is 0, so the
        // centre lies on the chord, and its distance from the start, `half`, serves as the larger
        // radius.
        const float rise = std::sqrt(std::max(1 - half * half, 0.0f)) * (isLong == isClockwise ? -1.0f : 1.0f);
        const Vector2 centre = chord / 2 + Perpendicular(chord / (2 * half)) * rise;
        const float shortWay = 2 * Math::Degrees(std::asin(std::min(half, 1.0f)));
        const float sweep = isLong ? 360 - shortWay : shortWay;
        // A sweep of 92 degrees gives 19 pieces of about 4.8 degrees.
        const int steps = Math::CeilToInt(sweep / ArcStepDegrees);
        for (int step = 1; step < steps; ++step)
        {
            const float angle = Math::Radians(isClockwise ? sweep : -sweep) * static_cast<float>(step) / steps;
            const Vector2 point = centre - centre * std::cos(angle) - Perpendicular(centre) * std::sin(angle);
            LineTo(start + axis * (point.X * radii.X) + Perpendicular(axis) * (point.Y * radii.Y));
        }
        // Taken as it was read, so rounding within the arc does not shift what follows.
        LineTo(end);
    }

    bool SkipSeparators()
    {
        _rest.remove_prefix(std::min(_rest.find_first_not_of(" ,\t\n"), _rest.size()));
        return !_rest.empty();
    }

    char TakeLetter()
    {
        const char letter = _rest[0];
        _rest.remove_prefix(1);
        return letter;
    }

    float Number()
    {
        SkipSeparators();
        float number = 0;
        // Stops at the first character that cannot belong to the number, so "10-5" gives 10 and
        // then -5. It also accepts "inf" and "nan", hence the check for a finite number.
        const auto [end, error] = std::from_chars(_rest.data(), _rest.data() + _rest.size(), number);
        if (error != std::errc() || !std::isfinite(number))
            throw Expected("a number");
        _rest.remove_prefix(end - _rest.data());
        return number;
    }

    Vector2 Point() { return _origin + Vector2{Number(), Number()}; }

    std::invalid_argument Expected(const std::string& what) const
    {
        constexpr size_t ShownLength = 12;
        return std::invalid_argument("a path with " + what + " at \"" + std::string(_rest.substr(0, ShownLength)) +
                                     "\"");
    }

    std::string_view _rest;
    std::vector<VectorPath::Contour> _contours;
    Vector2 _pen;
    /// What the numbers of the present command are measured from.
    Vector2 _origin;
};

VectorPath::Contour ContourOf(const Rect& area, float radius)
{
    constexpr float FinestPixelsPerUnit = 16;
    const RoundedBox box(area, radius, FinestPixelsPerUnit);
    VectorPath::Contour contour{.IsClosed = true};
    for (int i = 0; i < box.PointCount(); ++i)
        contour.Points.push_back(box.PointAt(i, 0));
    return contour;
}
}

DESCRIBE(SpriteShape, FIELD(Path), FIELD(Circle), FIELD(Box), FIELD(Color), FIELD(Stroke), FIELD(Erase));
DESCRIBE_TYPE(Sprite, Asset, FIELD(Shapes), FIELD(Size), FIELD(Texture), FIELD(Region), FIELD(Border));

VectorPath VectorPath::FromStored(const std::string& text)
{
    return {PathReader(text).Read(), text};
}

void SpriteShape::OnLoaded()
{
    if (Circle)
    {
        const auto [x, y, radius] = *Circle;
        // A square whose corner radius is half its side: 12, 12, 10 becomes the square from (2, 2)
        // with side 20.
        Path.Contours = {ContourOf({x - radius, y - radius, 2 * radius, 2 * radius}, radius)};
    }
    else if (Box)
    {
        const auto [x, y, width, height, radius] = *Box;
        Path.Contours = {ContourOf({x, y, width, height}, radius)};
    }
}

const Texture& Sprite::AsTexture() const
{
    if (Texture)
        return *Texture;
    // Later changes to the shapes or the size do not reach a picture that is already painted.
    if (!_painted)
    {
        constexpr float LongerSide = 128;
        // The longer side gets 128 pixels, so a size of 64 by 32 gives 128 by 64.
        const Vector2 pixels = Size * (LongerSide / std::max(Size.X, Size.Y));
        const Bitmap bitmap = PaintSprite(*this, Math::CeilToInt(pixels.X), Math::CeilToInt(pixels.Y));
        _painted = std::make_shared<Engine::Texture>(bitmap.Width, bitmap.Height);
        _painted->HasMipmaps = true;
        _painted->SetPixels(0, 0, bitmap.Width, bitmap.Height, bitmap.Pixels);
    }
    return *_painted;
}

// One pixel of a texture counts as one canvas unit.
Vector2 Sprite::NaturalSize() const
{
    if (!Texture)
        return Size;
    if (Region)
        return {(*Region)[2], (*Region)[3]};
    return {static_cast<float>(Texture->Width()), static_cast<float>(Texture->Height())};
}
}

/*
 * Builds the roof of a wing on top of its walls: a flat one with a parapet, a hipped one from
 * nested rings, or a ridged one by drawing a profile out along its ridge. Gable, chimneys and
 * dormers follow. All steps work in a frame whose origin is the middle of the wing at the eaves,
 * and they share one mesh builder, whose placement and colour stay as the last step left them, so
 * each step sets its own.
 */
#include "Client/City/Scenery/WingRoof.h"

#include "Client/City/Scenery/WingWall.h"
#include "Engine/Geometry/MeshBuilder.h"

namespace Game
{
namespace
{
/// Metres. A roof overhangs only at the front and the back, since the next house may touch its sides.
constexpr float Overhang = 0.4f;
constexpr float Thickness = 0.2f;
constexpr float GableThickness = 0.4f;
constexpr float SawTooth = 7;

constexpr Color Gravel = Color::FromBytes(150, 150, 152);
constexpr Color Casing = Finished(Color::FromBytes(196, 200, 204), Coat::Plain, Pattern::Ribs);
constexpr Color Brick = Finished(Color::FromBytes(168, 100, 78), Coat::Plain, Pattern::Bricks);
constexpr Color Soot = Color::FromBytes(96, 92, 90);
constexpr Color Skylight = Finished(Color::FromBytes(130, 168, 196), Coat::Glass);

/// A cut through a roof from left to right, with x from -1 to 1 and y from 0 to 1.
using Profile = std::vector<Vector2>;
/// Four corners, from the front's left one to the right.
using Ring = std::array<Vector3, 4>;

// Walks back from the ridge and appends each point with its x negated. A point at x = 0 is
// skipped, so the ridge is not doubled: {-1, 0}, {0, 1} gains only {1, 0}. A half that stops short
// of 0 gets a level top.
Profile Mirrored(Profile leftHalf)
{
    for (size_t i = leftHalf.size(); i-- > 0;)
        if (leftHalf[i].X < 0)
            leftHalf.push_back({-leftHalf[i].X, leftHalf[i].Y});
    return leftHalf;
}

Profile ProfileOf(RoofKind roof, float span)
{
    if (roof == RoofKind::Mansard)
        return Mirrored({{-1, 0}, {-0.76f, 0.76f}, {0, 1}});
    if (roof == RoofKind::Barrel)
        return Mirrored({{-1, 0}, {-0.75f, 0.53f}, {-0.4f, 0.88f}, {0, 1}});
    if (roof != RoofKind::Saw)
        return Mirrored({{-1, 0}, {0, 1}});
    // A span of 20 m gives 20 / 7, rounded to 3 teeth. The first rises slowly from -1 to its peak
    // at -0.43 and drops steeply to 0 at -0.33; the last ends at exactly 1.
    const float teeth = std::max(1.0f, Math::Round(span / SawTooth));
    Profile profile{{-1, 0}};
    for (float tooth = 1; tooth <= teeth; ++tooth)
        profile.insert(profile.end(), {{2 * (tooth - 0.15f) / teeth - 1, 1}, {2 * tooth / teeth - 1, 0}});
    return profile;
}

/// It stands a little higher than the roof behind it.
Profile OutlineOf(GableKind gable)
{
    if (gable == GableKind::Bell)
        return Mirrored(
            {{-1, 0}, {-1, 0.16f}, {-0.74f, 0.34f}, {-0.52f, 0.62f}, {-0.42f, 0.98f}, {-0.26f, 1.14f}, {0, 1.2f}});
    return Mirrored({{-1, 0},
                     {-1, 0.33f},
                     {-0.72f, 0.33f},
                     {-0.72f, 0.61f},
                     {-0.44f, 0.61f},
                     {-0.44f, 0.89f},
                     {-0.16f, 0.89f},
                     {-0.16f, 1.15f}});
}

class Roof
{
public:
    Roof(const Wing& wing, Nearness nearness, MeshBuilder& mesh)
        : _wing(wing), _nearness(nearness), _mesh(mesh), _half(wing.Size / 2), _height(wing.RoofHeight),
          _eaves(Matrix4::FromPose(wing.Position + Vector3::Up * wing.Height(), wing.Rotation))
    {
    }

    // Chimneys stay in every level because they shape the skyline, while dormers are left out of
    // the far one. Chimneys alternate between the two sides of the ridge.
    void Add()
    {
        if (_wing.Roof == RoofKind::Flat)
            AddFlat();
        else if (_wing.Roof == RoofKind::Hipped)
            AddHipped();
        else
            AddRidged();
        if (_wing.Gable != GableKind::None)
            AddGable();
        for (int i = 0; i < _wing.Chimneys; ++i)
            AddChimney(Spread(i, _wing.Chimneys), i % 2 == 0 ? 1 : -1);
        for (int i = 0; !IsFar() && i < _wing.Dormers; ++i)
            AddDormer(Spread(i, _wing.Dormers));
    }

private:
    bool IsFar() const { return _nearness == Nearness::Far; }
    /// The x of one of several things in a row.
    float Spread(int index, int count) const
    {
        // Gives the middles of equal sections: for 3 things on a half width of 4 it yields -2.67,
        // 0 and 2.67, and a single thing lands at 0.
        return _half.X * static_cast<float>(2 * index + 1 - count) / static_cast<float>(count);
    }

    void AddBox(Vector3 center, Vector3 size, Color color)
    {
        _mesh.At(_eaves * Matrix4::FromPose(center, {})).Colored(color).AddBox(size);
    }

    void AddFlat()
    {
        const Ring outer = RingAt(_half, 0), top = RingAt(_half, _height);
        const Ring inner = RingAt(_half - Vector2::One * GableThickness, _height);
        _mesh.At(_eaves).Colored(_wing.TrimColor);
        AddBand(outer, top);
        AddBand(top, inner);
        // The gravel lies level with the parapet's top. Its corners run clockwise seen from above,
        // so that it faces up; the underside in `AddHipped` runs the other way.
        _mesh.Colored(Gravel).AddQuad(inner[0], inner[3], inner[2], inner[1]);
    }

    void AddHipped()
    {
        const Vector2 eaves = _half + Vector2::One * Overhang;
        const Ring lower = RingAt(eaves, 0), upper = RingAt(eaves, Thickness);
        _mesh.At(_eaves).Colored(_wing.TrimColor).AddQuad(lower[0], lower[1], lower[2], lower[3]);
        AddBand(lower, upper);
        _mesh.Colored(_wing.RoofColor);
        // Shrinks both half lengths by the shorter one, so the upper ring collapses to a ridge.
        // Eaves of 4.4 by 5.4 leave 0 by 1, a ridge 2 m long; a square leaves a point.
        AddBand(upper, RingAt(eaves - Vector2::One * std::min(eaves.X, eaves.Y), _height));
    }

    /// Made with its ridge along z, and then turned.
    void AddRidged()
    {
        // Without a gable the ridge follows the street. The half lengths are swapped so that the
        // profile spans the depth, and a quarter turn then puts it in place.
        const bool isTurned = _wing.Gable == GableKind::None;
        const Vector2 half = isTurned ? Vector2{_half.Y, _half.X} : _half;
        // Only a plain gable lets the roof reach past its ends. A shaped one stands in front of
        // the roof, and a turned roof ends at the sides, where a neighbour may touch.
        const float over = _wing.Gable == GableKind::Plain ? Overhang : 0;
        const Profile profile = ProfileOf(_wing.Roof, 2 * half.X);
        const Matrix4 placement = _eaves * Matrix4::FromPose({}, Quaternion::FromEuler(0, isTurned ? 90 : 0, 0));
        // A turned roof is widened across its profile instead, so that its eaves hang over the
        // front and the back.
        const Vector2 size{half.X + (isTurned ? Overhang : 0), _height};

        _mesh.Colored(_wing.WallFinish());
        for (const float end : {1.0f, -1.0f})
        {
            // The same end wall serves both ends, mirrored by a z scale of -1.
            _mesh.At(placement * Matrix4::FromPose({}, {}, {1, 1, end}));
            for (size_t i = 1; i < profile.size(); ++i)
            {
                // One upright strip below each step of the profile; where the profile starts at 0
                // it shrinks to a triangle.
                const Vector2 a = Scale(profile[i - 1], size), b = Scale(profile[i], size);
                _mesh.AddQuad({a.X, 0, -half.Y}, {a.X, a.Y, -half.Y}, {b.X, b.Y, -half.Y}, {b.X, 0, -half.Y});
            }
        }

        _mesh.At(placement);
        const Vector3 ahead{0, 0, half.Y + over}, up{0, Thickness, 0};
        for (size_t i = 1; i < profile.size(); ++i)
        {
            const Vector3 a = Vector3::FromXY(Scale(profile[i - 1], size)),
                          b = Vector3::FromXY(Scale(profile[i], size));
            // Only the falling steps of a saw roof are glass, which are the steep ones.
            const bool isGlazed = _wing.Roof == RoofKind::Saw && b.Y < a.Y;
            _mesh.Colored(isGlazed ? Skylight : _wing.RoofColor)
                .AddQuad(a + up - ahead, a + up + ahead, b + up + ahead, b + up - ahead);
            // From far away the upper surface is enough; the edges and undersides below are
            // dropped.
            if (IsFar())
                continue;
            _mesh.Colored(_wing.TrimColor).AddQuad(a - ahead, a + up - ahead, b + up - ahead, b - ahead);
            _mesh.AddQuad(b + ahead, b + up + ahead, a + up + ahead, a + ahead);
            // With the ridge towards the street the whole underside is closed here. A turned roof
            // needs only the strips under its eaves, which follow the loop.
            if (!isTurned)
                _mesh.AddQuad(b - ahead, b + ahead, a + ahead, a - ahead);
            // The first and last steps also close the roof's edge along the eaves.
            if (i == 1)
                _mesh.AddQuad(a + ahead, a + up + ahead, a + up - ahead, a - ahead);
            if (i + 1 == profile.size())
                _mesh.AddQuad(b - ahead, b + up - ahead, b + up + ahead, b + ahead);
        }
        if (!isTurned || IsFar())
            return;
        // From the eaves to the wall, which is lower than the roof over it.
        for (const float side : {-half.X, size.X})
            _mesh.AddQuad({side, 0, -half.Y}, {side, 0, half.Y}, {side - Overhang, 0, half.Y},
                          {side - Overhang, 0, -half.Y});
    }

    /// Its ornament, and a window where there is room for one.
    void AddGable()
    {
        constexpr float Proud = 0.06f;
        constexpr Vector2 Window{2.2f, 2.3f};
        const bool isShaped = _wing.Gable != GableKind::Plain;
        if (isShaped)
        {
            const auto addOutline = [&](float scale, float z, float thickness, Color color) {
                Profile outline = OutlineOf(_wing.Gable);
                for (Vector2& point : outline)
                    point = Scale(point, {_half.X, _height * scale});
                _mesh.At(_eaves * Matrix4::FromPose({0, 0, z}, Quaternion::FromEuler(0, 90, 0))).Colored(color);
                _mesh.AddPrism(outline, thickness);
            };
            addOutline(1, GableThickness / 2 - _half.Y - Proud, GableThickness, _wing.WallFinish());
            // A slightly taller but thinner copy in the trim's colour shows above the gable as a
            // coping.
            if (_nearness == Nearness::Near)
                addOutline(1.04f, GableThickness / 2 - _half.Y - Proud, GableThickness / 2, _wing.TrimColor);
        }
        // Treats the roof as a triangle and takes its half width at the window's top. A half width
        // of 4 and a height of 4.6 leave 2, enough for 1.1. A roof lower than the window gives a
        // negative value and gets none. Mansard and barrel roofs are wider than that, so the test
        // is cautious for them.
        const float halfWidthAtTop = _half.X * (1 - Window.Y / _height);
        if (_wing.Windows != WindowKind::None && _wing.Roof != RoofKind::Saw && halfWidthAtTop >= Window.X / 2)
            AddWindowedWall(_mesh.At(_eaves), {-Window.X / 2, 0, Window.X, Window.Y}, -_half.Y - 2 * Proud,
                            _wing.WallFinish(), _wing.Windows, 1, 1);
    }

    void AddChimney(float x, float side)
    {
        if (_wing.Roof == RoofKind::Flat)
            return AddBox({x * 0.7f, _height + 0.7f, side * _half.Y * 0.3f}, {2.6f, 1.4f, 2}, Casing);
        // The top is 0.9 m above the ridge. The box starts at the eaves, so it meets the roof
        // whatever its slope.
        const Vector3 top{x * 0.8f + _half.X * 0.3f * side, _height + 0.9f, side * _half.Y * 0.2f};
        AddBox(top.WithY(top.Y / 2), {0.7f, top.Y, 1}, Brick);
        if (_nearness == Nearness::Near)
            AddBox(top, {0.9f, 0.16f, 1.2f}, Soot);
    }

    /// A small wing of its own, which reaches back into the roof.
    void AddDormer(float x)
    {
        const float depth = _half.Y * 0.6f, setback = _wing.Roof == RoofKind::Mansard ? 0.1f : 0.7f;
        // Relative to the wing's floor, not the eaves, hence the added height. With a half depth
        // of 5 and a setback of 0.7 the dormer is 3 m deep and its front is at z = -4.3.
        const Vector3 place{x, _wing.Height() + 0.45f, setback + depth / 2 - _half.Y};
        const Wing dormer{.Position = _wing.Position + _wing.Rotation * place,
                          .Rotation = _wing.Rotation,
                          .Size = {1.5f, depth},
                          .Storeys = 1,
                          .StoreyHeight = 1.7f,
                          .WallColor = _wing.TrimColor,
                          .Bay = depth,
                          .Roof = RoofKind::Pitched,
                          .Gable = GableKind::Plain,
                          .RoofHeight = 0.55f,
                          .RoofColor = _wing.RoofColor};
        // The far level keeps it cheap at every nearness. The dormer has no dormers itself, so the
        // recursion ends here.
        dormer.AddTo(_mesh, Nearness::Far);
    }

    static Ring RingAt(Vector2 half, float y)
    {
        return {{{-half.X, y, -half.Y}, {half.X, y, -half.Y}, {half.X, y, half.Y}, {-half.X, y, half.Y}}};
    }

    // Joins two rings with one quad a side, using the placement and colour already set. Both must
    // start at the same corner and run the same way, or the quads twist.
    void AddBand(const Ring& lower, const Ring& upper)
    {
        for (size_t i = 0; i < lower.size(); ++i)
            _mesh.AddQuad(lower[i], upper[i], upper[(i + 1) % upper.size()], lower[(i + 1) % lower.size()]);
    }

    const Wing& _wing;
    const Nearness _nearness;
    MeshBuilder& _mesh;
    const Vector2 _half;
    const float _height;
    // Declared last, yet it needs no other member, as the constructor computes it from the wing.
    const Matrix4 _eaves;
};
}

void AddRoof(const Wing& wing, Nearness nearness, MeshBuilder& mesh)
{
    Roof(wing, nearness, mesh).Add();
}
}

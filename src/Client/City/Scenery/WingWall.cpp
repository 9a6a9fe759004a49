/*
 * Builds the walls of a wing as quads in a mesh, one side after the other, with less detail the
 * farther away they are seen. Each side first sets the mesh's placement, so that all its parts can
 * be given in the wall's own axes, where a larger distance out means nearer to the viewer. A front
 * other than a plain wall takes the lowest storey, and one quad with painted windows covers the
 * storeys above. Ornaments and the sign then go on the front alone. Parts that overlap are kept
 * apart by whole multiples of `Layer`, and the sign, awning and gates share the same few measures
 * so that they do not run into each other.
 */
#include "Client/City/Scenery/WingWall.h"

#include "Client/City/Scenery/Lettering.h"
#include "Client/City/Scenery/ShopGoods.h"
#include "Engine/Geometry/MeshBuilder.h"

namespace Game
{
namespace
{
/// Texture coordinates count bays and storeys, and each kind of window has this many storeys to itself.
constexpr float StoreysOfKind = 64;
/// Metres.
constexpr float CellarDepth = 2.5f;
constexpr float PlinthHeight = 0.45f;
constexpr float CorniceHeight = 0.3f;
/// How far balconies reach below their floor.
constexpr float BalconyDrop = 0.2f;
/// Between two flat things that lie on each other, so that they do not flicker where they are still seen.
constexpr float Layer = 0.03f;
/// Where the painted windows begin and end, as shares of a storey's height.
constexpr float SillShare = 0.27f;
constexpr float LintelShare = 0.81f;

constexpr Color Stone = Color::FromBytes(158, 152, 143);
constexpr Color Iron = Color::FromBytes(57, 65, 77);
constexpr Color Timber = Color::FromBytes(104, 72, 52);
constexpr Color Leaves = Color::FromBytes(84, 146, 72);
constexpr Color Steel = Finished(Color::FromBytes(206, 210, 214), Coat::Plain, Pattern::Boards);
constexpr Color Warning = Color::FromBytes(240, 194, 60);
constexpr Color ShopGlass = Finished(Color::FromBytes(112, 150, 178), Coat::Glass);
constexpr Color BalconyGlass = Finished(Color::FromBytes(160, 208, 216), Coat::Glass);
constexpr Color Accent = Finished(Color::White, Coat::Accent);
constexpr Color DarkAccent = Finished(Color::FromBytes(170, 170, 170), Coat::Accent);
constexpr Color SignPaint = Finished(Color::FromBytes(255, 244, 214), Coat::Lamp);
constexpr std::array Blossoms{Color::FromBytes(228, 72, 96), Color::FromBytes(246, 200, 76),
                              Color::FromBytes(238, 140, 190)};

// `x` is the middle, while `bottom` and `top` are both heights: (0, 4, 1, 3) gives a rectangle
// from x = -2 and y = 1 that is 4 wide and 2 high.
Rect Around(float x, float width, float bottom, float top)
{
    return {x - width / 2, bottom, width, top - bottom};
}

/// How far below the next floor a shop's sign ends: under the cornice or the balconies, which stand out before it.
float FasciaDrop(const Wing& wing)
{
    // The only storey ends at the eaves, where the cornice takes up the last 0.3 m.
    if (wing.Storeys == 1)
        return CorniceHeight;
    // Negative, so without balconies the sign runs 0.15 m past the next floor.
    constexpr float OverTheFloor = -0.15f;
    const bool hasBalconies = std::ranges::find(wing.Ornaments, Ornament::Balconies) != wing.Ornaments.end();
    return hasBalconies ? BalconyDrop : OverTheFloor;
}

/// Metres from the floor to the foot of the sign's board.
float FasciaFoot(const Wing& wing)
{
    // Leaves the board at least 0.45 m high. A drop of 0.3 puts the foot 0.75 below the next
    // floor, and balconies put it at 0.65. With the drop of -0.15 the 0.55 wins, and the board is
    // 0.7 high.
    return wing.StoreyHeight - std::max(0.55f, FasciaDrop(wing) + 0.45f);
}

/// In the axes of the front wall.
Bounds AwningBefore(const Wing& wing)
{
    // The box hangs from the foot of the sign and is as wide as the sign, which is 0.5 m narrower
    // than the wall. Its z runs from -1.25 to 0, the wall itself.
    constexpr float Reach = 1.25f, Height = 0.6f;
    const Vector3 right{(wing.Size.X - 0.5f) / 2, 0, 0};
    const Vector3 top = Vector3::Up * FasciaFoot(wing);
    return Bounds::FromMinMax(top - right - Vector3(0, Height, Reach), top + right);
}

/// One wall. Its x runs to the right from its middle as seen from outside, and `out` is the way from it towards -z.
class Wall
{
public:
    /// The front is side 0.
    Wall(const Wing& wing, int side, Nearness nearness, MeshBuilder& mesh)
        : _wing(wing), _nearness(nearness), _mesh(mesh), _isFront(side == 0),
          _width(side % 2 == 0 ? wing.Size.X : wing.Size.Y), _bays(std::max(1, Math::RoundToInt(_width / wing.Bay))),
          _bay(_width / static_cast<float>(_bays)), _storey(wing.StoreyHeight),
          _placement(Matrix4::FromPose(wing.Position, wing.Rotation) *
                     Matrix4::FromPose({}, Quaternion::FromEuler(0, 90.0f * static_cast<float>(side), 0)) *
                     Matrix4::FromPose({0, 0, -(side % 2 == 0 ? wing.Size.Y : wing.Size.X) / 2}, {}))
    {
    }

    void Add()
    {
        // Must come first, since everything below is given in this wall's axes.
        _mesh.At(_placement);
        const FrontKind front = _isFront ? _wing.Front : FrontKind::Wall;
        // Storeys that the front takes from the windowed wall. With a shop under four storeys, the
        // windows start one storey up and fill three rows.
        const int blank = front == FrontKind::Wall ? 0 : 1;
        if (blank > 0)
            AddFront(front);
        // A wing of one storey with a front has no rows left for windows.
        if (_wing.Storeys > blank)
            AddWindowedWall(_mesh, Around(0, _width, _storey * static_cast<float>(blank), _wing.Height()), 0,
                            _wing.WallFinish(), _wing.Windows, _bays, _wing.Storeys - blank);
        // Only a wing that stands on the ground has a plinth. It goes on below the ground, so that
        // the wall does not end in the air on a slope. It is a layer wider at each end because the
        // plinths of the neighbouring sides stand out by as much, and so they meet at the corners.
        if (_wing.Position.Y == 0)
            Panel(Around(0, _width + 2 * Layer, -CellarDepth, IsFar() ? 0 : PlinthHeight), Layer, Stone);
        // On the other sides the cornice is one layer deep, which `Ledge` draws as a single flat
        // quad.
        if (!IsFar())
            Ledge(Around(0, _width, _wing.Height() - CorniceHeight, _wing.Height()), _isFront ? 0.2f : Layer,
                  _wing.TrimColor);
        if (!_isFront)
            return;
        // On the ground, storey 0 belongs to the front and gets no ornaments. A wing that is
        // raised has them from its lowest storey.
        for (const Ornament ornament : _wing.Ornaments)
            for (int storey = _wing.Position.Y == 0 ? 1 : 0; storey < _wing.Storeys; ++storey)
                AddOrnament(ornament, storey);
        if (!IsFar() && !_wing.Sign.empty())
            AddSign();
    }

private:
    bool IsFar() const { return _nearness == Nearness::Far; }
    bool IsNear() const { return _nearness == Nearness::Near; }
    // Four bays of 3 m have their middles at -4.5, -1.5, 1.5 and 4.5.
    float MiddleOf(int bay) const { return (static_cast<float>(bay) + 0.5f) * _bay - _width / 2; }
    // The strip for the sign above a shop or lobby. Its lower edge is also where the shop windows
    // end.
    Rect Fascia() const { return Around(0, _width - 0.5f, FasciaFoot(_wing), _storey - FasciaDrop(_wing)); }

    // The corners run clockwise as seen from outside. The colour stays set in the mesh, and
    // `Ledge` and `AddAwning` count on that for the quads they add next.
    void Panel(Rect area, float out, Color color)
    {
        const Vector2 min = area.Min(), max = area.Max();
        _mesh.Colored(color).AddQuad({min.X, min.Y, -out}, {min.X, max.Y, -out}, {max.X, max.Y, -out},
                                     {max.X, min.Y, -out});
    }

    /// A box that stands out of the wall, with only the faces that show at this distance.
    void Ledge(Rect area, float out, Color color)
    {
        Panel(area, out, color);
        const auto [left, bottom] = area.Min();
        const auto [right, top] = area.Max();
        // At this depth the sides would be too thin to see.
        if (out <= Layer)
            return;
        // The underside stays even at a far distance, while the top and both ends are left out
        // there.
        _mesh.AddQuad({left, bottom, 0}, {left, bottom, -out}, {right, bottom, -out}, {right, bottom, 0});
        if (IsFar())
            return;
        _mesh.AddQuad({left, top, -out}, {left, top, 0}, {right, top, 0}, {right, top, -out});
        _mesh.AddQuad({left, bottom, 0}, {left, top, 0}, {left, top, -out}, {left, bottom, -out});
        _mesh.AddQuad({right, bottom, -out}, {right, top, -out}, {right, top, 0}, {right, bottom, 0});
    }

    void AddFront(FrontKind front)
    {
        // Returns before the blank panel is added, as the door brings its own wall with windows
        // beside it.
        if (front == FrontKind::Door)
            return AddHouseDoor();
        Panel(Around(0, _width, 0, _storey), 0, _wing.WallFinish());
        switch (front)
        {
        case FrontKind::Arcade: return AddArcade();
        case FrontKind::Gates: return AddGates();
        case FrontKind::Lobby: return AddLobby();
        // An awning hangs over an ordinary shop, so this goes on into `AddShop`.
        case FrontKind::Awning: AddAwning(); [[fallthrough]];
        default: return AddShop();
        }
    }

    /// In the middle bay, in place of its window.
    void AddHouseDoor()
    {
        // Five bays leave two on each side of the door. Four leave two on the left and one on the
        // right, and a single bay leaves none, which `addBays` skips.
        const int bay = _bays / 2, right = _bays - bay - 1;
        const float x = MiddleOf(bay);
        const auto addBays = [&](float from, int count, WindowKind windows) {
            if (count > 0)
                AddWindowedWall(_mesh, {from, 0, _bay * static_cast<float>(count), _storey}, 0, _wing.WallFinish(),
                                windows, count, 1);
        };
        // The three pieces together fill the width of the storey, and only the middle one has no
        // windows.
        addBays(-_width / 2, bay, _wing.Windows);
        addBays(x - _bay / 2, 1, WindowKind::None);
        addBays(x + _bay / 2, right, _wing.Windows);
        // What counts is the layer and not the order of the calls: the frame is added later but
        // lies at 3 layers, behind the door at 4.
        Panel(Around(x, 1.1f, 0, 2.2f), 4 * Layer, Accent);
        if (IsFar())
            return;
        Ledge(Around(x, 1.45f, 0, 2.75f), 3 * Layer, _wing.TrimColor);
        Panel(Around(x, 1.1f, 2.28f, 2.62f), 4 * Layer, ShopGlass);
        if (!IsNear())
            return;
        for (const float side : {-0.25f, 0.25f})
            Panel(Around(x + side, 0.34f, 0.4f, 1.95f), 5 * Layer, DarkAccent);
        Ledge(Around(x, 1.8f, 2.75f, 2.88f), 0.45f, _wing.TrimColor);
        // The step goes 1 m into the ground, so that it still rests on it where the street falls.
        Ledge(Around(x, 1.7f, -1, 0.1f), 0.35f, Stone);
    }

    void AddShop()
    {
        const float width = Fascia().Width, top = Fascia().Y;
        if (IsFar())
        {
            Panel(Fascia(), 4 * Layer, DarkAccent);
            return Panel(Around(0, width, 0, top), 4 * Layer, ShopGlass);
        }
        // The dark front lies one layer behind the panes and shows between them as their frame.
        Ledge(Around(0, width, -1, top), 3 * Layer, DarkAccent);
        Ledge(Fascia(), 6 * Layer, DarkAccent);
        // At least three, so that the door has a pane on either side. A width of 11.5 m gives six
        // panes.
        const int panes = std::max(3, Math::RoundToInt(width / 2));
        const float pane = (width - 0.2f) / static_cast<float>(panes);
        for (int i = 0; i < panes; ++i)
        {
            // Spreads the panes evenly about the middle: with five, the factors are -4, -2, 0, 2
            // and 4 half panes.
            const float x = (static_cast<float>(2 * i + 1 - panes)) * pane / 2;
            // With an even number of panes the door is the one just right of the middle.
            const bool isDoor = i == panes / 2;
            Panel(Around(x, isDoor ? 1 : pane - 0.16f, isDoor ? 0.2f : 0.65f, top - 0.15f), 4 * Layer, ShopGlass);
            // The goods get a z one layer before the glass, which would otherwise cover them.
            if (IsNear() && !isDoor && _wing.Goods)
                _wing.Goods->AddTo(_mesh, Around(x, pane - 0.3f, 0.7f, top - 0.2f), -5 * Layer, i);
        }
    }

    void AddAwning()
    {
        constexpr float Hem = 0.2f;
        const Bounds area = AwningBefore(_wing);
        const Vector3 low = area.Min(), high = area.Max();
        // An odd number, so that both outer stripes have the accent colour. A width of 11.5 m
        // gives 10 * 2 + 1 = 21 stripes of about 0.55 m.
        const int stripes = IsFar() ? 1 : Math::RoundToInt(area.Size.X / 1.2f) * 2 + 1;
        const float stripe = area.Size.X / static_cast<float>(stripes);
        for (int i = 0; i < stripes; ++i)
        {
            const float left = low.X + stripe * static_cast<float>(i), right = left + stripe;
            const Vector3 a{left, low.Y + Hem, low.Z}, b{left, high.Y, 0}, c{right, high.Y, 0},
                d{right, low.Y + Hem, low.Z};
            // The hem hangs straight down at the outer edge. This call also sets the colour of the
            // slope that follows.
            Panel({left, low.Y, stripe, Hem}, -low.Z, i % 2 == 0 ? Accent : _wing.TrimColor);
            _mesh.AddQuad(a, b, c, d);
            // The same corners in reverse order give the underside, which someone standing below
            // would see.
            if (IsNear())
                _mesh.AddQuad(d, c, b, a);
        }
    }

    void AddArcade()
    {
        // Quads in each arch. Each spans two steps of the curve, so a near arch has 12 straight
        // pieces and a far one has 2.
        const int steps = IsFar() ? 1 : 6;
        const auto addArch = [&](float x, float radius, float out, Color color) {
            // The height at which the curve begins. It is measured from the larger radius, that of
            // the trim, whose top so ends 0.25 m below the next floor.
            const float spring = _storey - _bay * 0.42f - 0.25f;
            Panel(Around(x, 2 * radius, 0, spring), out, color);
            const auto onArch = [&](int step) {
                const float angle = Math::Pi * static_cast<float>(step) / static_cast<float>(2 * steps);
                return Vector3{x - radius * std::cos(angle), spring + radius * std::sin(angle), -out};
            };
            // Each quad starts at the middle of the arch and takes in three points of the curve,
            // hence the step of two.
            for (int step = 0; step < 2 * steps; step += 2)
                _mesh.AddQuad({x, spring, -out}, onArch(step), onArch(step + 1), onArch(step + 2));
        };
        for (int bay = 0; bay < _bays; ++bay)
        {
            // The opening lies two layers before the wider trim, which is left visible as a band
            // around it.
            addArch(MiddleOf(bay), _bay * 0.35f, 4 * Layer, bay == _bays / 2 ? DarkAccent : ShopGlass);
            if (!IsFar())
                addArch(MiddleOf(bay), _bay * 0.42f, 2 * Layer, _wing.TrimColor);
        }
    }

    void AddGates()
    {
        // Over each gate is a small roof, which ends below the sign.
        constexpr float RoofAbove = 0.37f;
        // About one gate for every 9 m. A wall of 20 m gets two, 10 m apart, and each is 5 m wide
        // because 55% of 10 is over the limit.
        const int gates = std::max(1, Math::RoundToInt(_width / 9));
        const float pitch = _width / static_cast<float>(gates), width = std::min(pitch * 0.55f, 5.0f);
        const float sign = _wing.Sign.empty() ? _wing.Height() : SignBoard().Y;
        // The lowest limit wins: the next floor, the sign less the room for the small roof, or 4.4
        // m. Without a sign the wing's height takes its place.
        const float top = std::min({_storey - 0.4f, sign - RoofAbove, 4.4f});
        for (int i = 0; i < gates; ++i)
        {
            const float x = (static_cast<float>(i) + 0.5f) * pitch - _width / 2;
            Panel(Around(x, width, -1, top), 5 * Layer,
                  i % 2 == 0 ? Finished(Color::White, Coat::Accent, Pattern::Boards) : Steel);
            if (IsFar())
                continue;
            // One layer behind the gate and wider by 0.25 m on each side, so it shows as a frame.
            Ledge(Around(x, width + 0.5f, -1, top + 0.25f), 4 * Layer, Iron);
            Panel(Around(x + width / 2 + 1.1f, 0.95f, 0, 2.1f), 3 * Layer, DarkAccent);
            if (!IsNear())
                continue;
            Ledge(Around(x, width + 1, top + 0.25f, top + RoofAbove), 1, Iron);
            for (const float side : {-1.0f, 1.0f})
                Ledge(Around(x + side * (width / 2 + 0.13f), 0.26f, 0, 1.1f), 0.25f, Warning);
        }
    }

    void AddLobby()
    {
        const float width = Fascia().Width;
        // Curtained windows about 2 m wide, up to the foot of the sign and before the blank panel
        // that `AddFront` has added.
        AddWindowedWall(_mesh, Around(0, width, 0, Fascia().Y), -4 * Layer, Iron, WindowKind::Curtain,
                        Math::RoundToInt(width / 2), 1);
        // Serves as a canopy too. `AddSign` uses the same 1.2 m to put the letters on its face.
        Ledge(Fascia(), 1.2f, DarkAccent);
    }

    void AddOrnament(Ornament ornament, int storey)
    {
        const float floor = _storey * static_cast<float>(storey);
        // Balconies are large enough to be kept at a far distance, so they come before the check
        // below.
        if (ornament == Ornament::Balconies)
        {
            constexpr float Reach = 1.3f;
            Ledge(Around(0, _width - 0.6f, floor - BalconyDrop, floor + 0.25f), Reach, _wing.TrimColor);
            return Panel(Around(0, _width - 0.6f, floor + 0.25f, floor + 1), Reach, BalconyGlass);
        }
        if (IsFar())
            return;
        if (ornament == Ornament::Timbers || ornament == Ornament::Pilasters)
            return AddFrame(floor, ornament == Ornament::Timbers);
        // The sum of bay and storey changes by one from a window to the next, both sideways and
        // upwards, so what alternates forms a chequered pattern.
        for (int bay = 0; bay < _bays; ++bay)
            AddAtWindow(ornament, MiddleOf(bay), floor, bay + storey);
    }

    /// A beam along the floor, and posts between the bays.
    void AddFrame(float floor, bool isTimber)
    {
        const Color color = isTimber ? Timber : _wing.TrimColor;
        const float post = isTimber ? 0.2f : 0.4f, sill = floor + _storey * SillShare;
        Ledge(Around(0, _width, floor - 0.1f, floor + 0.14f), IsNear() ? 0.16f : Layer, color);
        // One post more than there are bays, as both ends of the wall have one.
        for (int i = 0; i <= _bays; ++i)
        {
            // The left edge of bay `i`, which for the last post is the right end of the wall. The
            // clamp keeps the outer posts inside: on a 12 m wall, posts of 0.4 m stop at -5.8 and
            // 5.8.
            const float x = Math::Clamp(MiddleOf(i) - _bay / 2, (post - _width) / 2, (_width - post) / 2);
            Ledge(Around(x, post, floor, floor + _storey), IsNear() && !isTimber ? 0.12f : Layer, color);
        }
        if (!isTimber)
            return;
        Panel(Around(0, _width, sill - 0.14f, sill), Layer, color);
        // Two braces in each bay lean from beside the posts to the middle, just under the sill.
        for (int bay = 0; bay < _bays; ++bay)
            for (const float lean : {-_bay / 2, _bay / 2})
            {
                const Vector3 foot{MiddleOf(bay) + lean * 0.9f, floor, -Layer},
                    head{MiddleOf(bay), sill - 0.1f, -Layer};
                const Vector3 half = Vector3::Right * 0.13f;
                _mesh.AddQuad(foot - half, head - half, head + half, foot + half);
            }
    }

    /// `count` tells neighbouring windows apart.
    void AddAtWindow(Ornament ornament, float x, float floor, int count)
    {
        // Follows the windows painted on the wall: in a storey of 3 m the sill is at 0.81 m and
        // the lintel at 2.43 m.
        const float width = _bay * 0.56f, sill = floor + _storey * SillShare, lintel = floor + _storey * LintelShare;
        if (ornament == Ornament::Sills && IsNear())
        {
            Ledge(Around(x, width, sill - 0.1f, sill), 0.16f, _wing.TrimColor);
            Ledge(Around(x, width, lintel + 0.04f, lintel + 0.18f), 0.14f, _wing.TrimColor);
        }
        if (ornament == Ornament::FlowerBoxes)
        {
            Ledge(Around(x, width * 0.9f, sill, sill + 0.16f), IsNear() ? 0.22f : Layer,
                  Blossoms[count % Blossoms.size()]);
            Ledge(Around(x, width, sill - 0.2f, sill), IsNear() ? 0.28f : Layer, count % 2 == 0 ? Timber : Leaves);
        }
        // Every second window has one, as `count` is even at only one of two neighbours.
        if (ornament == Ornament::Railings && count % 2 == 0)
        {
            constexpr float Reach = 0.55f;
            constexpr int Bars = 7;
            const float span = _bay * 0.72f, foot = floor + 0.35f, rail = foot + 0.85f;
            Ledge(Around(x, span, foot - 0.14f, foot), Reach, _wing.TrimColor);
            Panel(Around(x, span, rail - 0.07f, rail), Reach, Iron);
            // The shares run from -0.5 to 0.5, and the width of a bar is taken off the span, so
            // the outer bars end flush with the rail.
            for (int bar = 0; IsNear() && bar < Bars; ++bar)
                Panel(Around(x + (span - 0.05f) * (static_cast<float>(bar) / (Bars - 1) - 0.5f), 0.05f, foot, rail),
                      Reach, Iron);
        }
    }

    // Whether the front has a strip for the sign. Other fronts get a board of their own near the
    // eaves.
    bool HasFascia() const
    {
        const FrontKind front = _wing.Front;
        return front == FrontKind::Shop || front == FrontKind::Awning || front == FrontKind::Lobby;
    }

    Rect SignBoard() const
    {
        if (HasFascia())
            return Fascia();
        const float height = Math::Clamp(_width / 12, 0.7f, 1.8f);
        // On a wall without windows the board stays 0.6 m below the eaves. Otherwise its foot is
        // 0.5 m below them and the rest rises above: a wall of 18 m has a board of 1.5 m that ends
        // 1 m over the eaves.
        const float top = _wing.Height() + (_wing.Windows == WindowKind::None ? -0.6f : height - 0.5f);
        return Around(0, _width * 0.8f, top - height, top);
    }

    /// Letters are many triangles, so only large ones are painted at a middle distance.
    void AddSign()
    {
        constexpr float LargeLetters = 0.6f;
        const FrontKind front = _wing.Front;
        const bool hasFascia = HasFascia();
        const Rect board = SignBoard();
        // Has to match the depth at which `AddLobby` or `AddShop` built the strip, or the letters
        // would float or sink in.
        const float out = front == FrontKind::Lobby ? 1.2f : hasFascia ? 6 * Layer : 0.6f;

        Lettering letters{.Text = _wing.Sign,
                          .Position = Vector3::FromXY(board.Center()).WithZ(-out - Layer),
                          .Height = board.Height * 0.55f,
                          .Color = SignPaint};
        // Shrinks a long text to 90% of the board and never enlarges a short one. Letters 10 m
        // wide on a board of 8 m are scaled by 0.72.
        letters.Height *= std::min(1.0f, 0.9f * board.Width / letters.Width());
        // Made to fit the letters, so it comes after they have their final size.
        if (!hasFascia)
            Ledge(Around(0, letters.Width() + board.Height, board.Y, board.Max().Y), out, DarkAccent);
        // The strips over shops and lobbies are at most 0.7 m high, which gives letters under 0.4
        // m, so those are painted only when near.
        if (IsNear() || letters.Height >= LargeLetters)
            letters.AddTo(_mesh, _placement);
    }

    // Only referred to, so the wing and the mesh must outlive the wall.
    const Wing& _wing;
    const Nearness _nearness;
    MeshBuilder& _mesh;
    const bool _isFront;
    const float _width;
    // Whole bays, at least one, and `_bay` is stretched to fill the wall: 10 m at 3 m a bay gives
    // three bays of 3.33 m.
    const int _bays;
    const float _bay;
    const float _storey;
    // Moves the wall from the wing's middle out to its side, turns it by 90 degrees for each side,
    // and then applies the wing's pose.
    const Matrix4 _placement;
};
}

void AddWalls(const Wing& wing, Nearness nearness, MeshBuilder& mesh)
{
    for (int side = 0; side < 4; ++side)
        Wall(wing, side, nearness, mesh).Add();
    // One that stands out over what carries it is seen from below.
    if (wing.Position.Y > 0 && nearness != Nearness::Far)
    {
        const auto [x, z] = wing.Size / 2;
        // The mesh still has the placement of the last side, so the wing's own must be set before
        // the floor is added.
        mesh.At(Matrix4::FromPose(wing.Position, wing.Rotation)).Colored(wing.TrimColor);
        mesh.AddQuad({x, 0, -z}, {x, 0, z}, {-x, 0, z}, {-x, 0, -z});
    }
}

// Uses the placement that the mesh has at the time, and leaves `finish` set as its colour.
void AddWindowedWall(MeshBuilder& mesh, Rect area, float z, Color finish, WindowKind windows, int bays, int storeys)
{
    mesh.Colored(finish);
    const uint32_t first = mesh.VertexCount();
    // One storey up, so that no rounding at the lower edge reaches into the kind before.
    const float lowest = StoreysOfKind * static_cast<float>(windows) + 1;
    // The kind of window picks the range of the vertical coordinate: value 2 with three storeys
    // runs from 129 to 132. More than 63 storeys would reach into the next kind.
    for (const Vector2 corner : {Vector2{0, 0}, {0, 1}, {1, 1}, {1, 0}})
        mesh.AddVertex(Vector3::FromXY(area.PointAt(corner)).WithZ(z), Vector3::Back,
                       {corner.X * static_cast<float>(bays), lowest + corner.Y * static_cast<float>(storeys)});
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
}
}

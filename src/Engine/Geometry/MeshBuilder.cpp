/*
 * Builds meshes from simple shapes. Vertices go through `AddVertex`, which applies the placement,
 * colour and bone set last, so these must be set before the shape they are for; triangles go
 * through `AddTriangle`, which fits their order to the placement. Boxes and wedges are prisms, and
 * cylinders, capsules and wheels are lathed profiles; most round shapes are rings joined by
 * `AddStrip`. `Take` hands the lists over and leaves them empty, but the placement, colour and
 * bone stay set.
 */
#include "Engine/Geometry/MeshBuilder.h"

namespace Engine
{
DESCRIBE(LoftSection, FIELD(Center), FIELD(Size), FIELD(Taper));

namespace
{
/// Faces that meet at less than this are shaded as one curved surface.
constexpr float CreaseDegrees = 40;

// Counts in whole turns: 0.25 gives (0, 1).
Vector2 OnCircle(float turns)
{
    return {std::cos(turns * 2 * Math::Pi), std::sin(turns * 2 * Math::Pi)};
}

// Above 0 if `b` is turned from `a` in the sense from x towards y: (1, 0) and (0, 1) give 1.
float Cross(Vector2 a, Vector2 b)
{
    return a.X * b.Y - a.Y * b.X;
}

/// To the right of the way from `from` to `to`: outwards on an outline that runs from x towards y.
Vector2 EdgeNormal(Vector2 from, Vector2 to)
{
    return -Perpendicular(to - from).Normalized();
}

struct OutlinePoint
{
    Vector2 Position;
    Vector2 Normal;
    /// The matching corner of the flat side.
    size_t Corner = 0;
};

// `EdgeNormal` and `Triangulate` rely on this direction. The sum is twice the signed area: (0, 0),
// (0, 1), (1, 1), (1, 0) gives -2 and is reversed.
std::vector<Vector2> FromXTowardsY(std::span<const Vector2> outline)
{
    std::vector<Vector2> points(outline.begin(), outline.end());
    float area = 0;
    for (size_t i = 0; i < points.size(); ++i)
        area += Cross(points[i], points[(i + 1) % points.size()]);
    if (area < 0)
        std::reverse(points.begin(), points.end());
    return points;
}

/// Cuts off one convex corner after the other. The triangles run like the outline.
std::vector<std::array<size_t, 3>> Triangulate(std::span<const Vector2> outline)
{
    std::vector<size_t> left(outline.size());
    for (size_t i = 0; i < left.size(); ++i)
        left[i] = i;

    std::vector<std::array<size_t, 3>> triangles;
    // `failures` counts the corners tried in a row without a cut. Once all that are left have
    // failed, the loop ends with the triangles it has instead of going round forever.
    for (size_t at = 0, failures = 0; left.size() >= 3 && failures < left.size(); at = (at + 1) % left.size())
    {
        const std::array corners{left[(at + left.size() - 1) % left.size()], left[at], left[(at + 1) % left.size()]};
        const Vector2 a = outline[corners[0]], b = outline[corners[1]], c = outline[corners[2]];
        const auto isInside = [&](size_t index) {
            const Vector2 point = outline[index];
            // The strict tests leave out the three corners themselves. A point on the new edge
            // from `c` to `a` does count, as the cut would run through it.
            return Cross(b - a, point - a) > 0 && Cross(c - b, point - b) > 0 && Cross(a - c, point - c) >= 0;
        };
        // Only a corner that bends inwards fails the first test. One on a straight line is cut off
        // with a triangle without area.
        if (Cross(b - a, c - b) < 0 || std::any_of(left.begin(), left.end(), isInside))
        {
            ++failures;
            continue;
        }
        triangles.push_back(corners);
        left.erase(left.begin() + at);
        // The cut changed the angles at both neighbours, so corners that failed before may now
        // pass.
        failures = 0;
    }
    return triangles;
}
}

MeshBuilder& MeshBuilder::At(Vector3 position, Quaternion rotation, Vector3 scale)
{
    return At(Matrix4::FromPose(position, rotation, scale));
}

// Replaces the placement before it rather than adding to it.
MeshBuilder& MeshBuilder::At(const Matrix4& placement)
{
    _placement = placement;
    // Normals need the inverse transpose: under a scale of (2, 1, 1) the normal (1, 1, 0) must
    // become (0.5, 1, 0) to stay upright on its surface.
    _normalPlacement = placement.Inverse().Transposed();
    const auto& axes = placement.Columns;
    // A negative triple product of the axes means that the placement mirrors, which turns
    // clockwise triangles around.
    _isMirrored = Dot(Cross(axes[0].XYZ(), axes[1].XYZ()), axes[2].XYZ()) < 0;
    return *this;
}

MeshBuilder& MeshBuilder::Colored(Color color)
{
    _color = color;
    return *this;
}

MeshBuilder& MeshBuilder::OnBone(uint8_t bone)
{
    _bone = bone;
    // Vertices added before the first bone was set get the default, bone 0 at full weight, so that
    // the list is as long as `Positions`.
    _data.Skin.resize(_data.Positions.size());
    return *this;
}

// Works on the vertices from `first` to the last, which need a bone from `OnBone` already; that
// one keeps the rest of the weight. `from` and `to` must differ and are in the mesh's space, as
// the positions are already placed.
void MeshBuilder::BlendToBone(int first, uint8_t bone, Vector3 from, Vector3 to)
{
    for (int vertex = first; vertex < VertexCount(); ++vertex)
    {
        // How far the vertex lies along the way, 0 at `from` and 1 at `to`. Half way both bones
        // get 0.5.
        const float along = Dot(_data.Positions[vertex] - from, to - from) / Dot(to - from, to - from);
        const float share = Math::SmoothStep(0, 1, along);
        _data.Skin.at(vertex) = {.Bones = {_data.Skin[vertex].Bones[0], bone}, .Weights = {1 - share, share, 0, 0}};
    }
}

void MeshBuilder::BeginSection()
{
    // Triangles added from now on belong to the new section: after 12 triangles it starts at 36.
    _data.SectionStarts.push_back(static_cast<uint32_t>(_data.Indices.size()));
}

// Lengthens all vertex lists together, as they must stay equally long; weights are kept only once
// a bone is set. The index returned is the one for `AddTriangle`.
uint32_t MeshBuilder::AddVertex(Vector3 position, Vector3 normal, Vector2 uv)
{
    _data.Positions.push_back(_placement.TransformPoint(position));
    _data.Normals.push_back(_normalPlacement.TransformVector(normal).Normalized());
    _data.Uvs.push_back(uv);
    _data.Colors.push_back(_color);
    if (_bone)
        _data.Skin.push_back({.Bones = {*_bone}});
    return VertexCount() - 1;
}

void MeshBuilder::AddTriangle(uint32_t a, uint32_t b, uint32_t c)
{
    const std::vector<Vector3>& at = _data.Positions;
    // Drops triangles with two corners in one place, as lathes make them at their poles, where a
    // whole ring is one point. The vertices must have been added before.
    if (Approximately(at.at(a), at.at(b)) || Approximately(at[b], at.at(c)) || Approximately(at[c], at[a]))
        return;
    _data.Indices.insert(_data.Indices.end(), {a, _isMirrored ? c : b, _isMirrored ? b : c});
}

void MeshBuilder::AddQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
{
    // The cross product of the diagonals gives a bent quad a mean normal. The corners run
    // clockwise from the lower left, as the texture coordinates show.
    const Vector3 normal = Cross((c - a).Normalized(), (d - b).Normalized());
    const uint32_t first = AddVertex(a, normal, {0, 0});
    AddVertex(b, normal, {0, 1});
    AddVertex(c, normal, {1, 1});
    AddVertex(d, normal, {1, 0});
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first, first + 2, first + 3);
}

// Copies the vertices from the lowest to the highest index used, so that one section of a big mesh
// does not bring all the others along.
void MeshBuilder::AddMesh(const MeshData& mesh, std::span<const uint32_t> indices)
{
    if (indices.empty())
        return;
    const auto [lowest, highest] = std::ranges::minmax(indices);
    // May wrap below 0, which the additions below undo: with 2 vertices here and a lowest index of
    // 10, index 12 becomes 12 - 8 = 4.
    const uint32_t shift = VertexCount() - lowest;
    for (size_t i = lowest; i <= highest; ++i)
    {
        AddVertex(mesh.Positions.at(i), mesh.Normals.empty() ? Vector3::Up : mesh.Normals[i],
                  mesh.Uvs.empty() ? Vector2::Zero : mesh.Uvs[i]);
        if (!mesh.Colors.empty())
            _data.Colors.back() = _color * mesh.Colors[i];
        // The mesh's own weights replace the bone that `AddVertex` has just written. Without a
        // bone set they are left out, since the builder keeps no list of weights then.
        if (_bone && !mesh.Skin.empty())
            _data.Skin.back() = mesh.Skin[i];
    }
    for (size_t i = 0; i + 2 < indices.size(); i += 3)
        AddTriangle(shift + indices[i], shift + indices[i + 1], shift + indices[i + 2]);
}

void MeshBuilder::AddPanel(Vector2 size)
{
    const auto [x, y] = size / 2;
    // Faces -z: the diagonals run like (1, 1) and (1, -1), whose cross product is -2 along z.
    AddQuad({-x, -y, 0}, {-x, y, 0}, {x, y, 0}, {x, -y, 0});
}

void MeshBuilder::AddBox(Vector3 size, float bevel)
{
    const auto [x, y, z] = size / 2;
    // In an outline x stands for the mesh's z; the width runs along the mesh's x.
    AddPrism(std::array<Vector2, 4>{{{-z, -y}, {z, -y}, {z, y}, {-z, y}}}, size.X, bevel);
}

void MeshBuilder::AddWedge(Vector3 size, float bevel)
{
    const auto [x, y, z] = size / 2;
    // The slope rises from the lower edge at -z to full height at +z.
    AddPrism(std::array<Vector2, 3>{{{-z, -y}, {z, -y}, {z, y}}}, size.X, bevel);
}

void MeshBuilder::AddPrism(std::span<const Vector2> outline, float width, float bevel)
{
    const std::vector<Vector2> points = FromXTowardsY(outline);
    const size_t count = points.size();
    if (count < 3)
        throw std::invalid_argument("The outline of a prism needs at least 3 points");
    // At half the width the bevels of both sides meet: width 1 and bevel 0.8 give 0.5.
    bevel = std::min(bevel, width / 2);

    // The flat sides are the outline drawn in by the bevel; the band around them has two points at each corner.
    std::vector<Vector2> side;
    std::vector<OutlinePoint> band;
    Vector2 min = points[0], max = points[0];
    for (size_t i = 0; i < count; ++i)
    {
        const Vector2 before = EdgeNormal(points[(i + count - 1) % count], points[i]);
        const Vector2 after = EdgeNormal(points[i], points[(i + 1) % count]);
        // Moving a corner by this moves both its edges inwards by exactly 1: the normals (1, 0)
        // and (0, 1) give (1, 1). The lower limit of the divisor keeps very sharp corners from
        // shooting far off.
        const Vector2 mitre = (before + after) / std::max(1 + Dot(before, after), 0.05f);
        side.push_back(points[i] - mitre * bevel);
        const bool isCurve = Angle(before, after) < CreaseDegrees;
        // Only sharp corners that point outwards are cut. With a bevel of 0.1 the corner (1, 1)
        // has the flat side's corner at (0.9, 0.9) and the band's two points at (1, 0.9) and (0.9,
        // 1).
        const bool isCut = !isCurve && Cross(before, after) > 0;
        for (const Vector2 normal : {before, after})
            band.push_back({isCut ? side[i] + normal * bevel : points[i], isCurve ? mitre.Normalized() : normal, i});
        min = Min(min, points[i]);
        max = Max(max, points[i]);
    }
    // The repeated first point closes the band, since `AddStrip` does not wrap around.
    band.push_back(band.front());

    const auto addPoint = [&](float x, Vector2 point, Vector3 normal, bool isSide) {
        const Vector2 share{Math::InverseLerp(min.X, max.X, point.X), Math::InverseLerp(min.Y, max.Y, point.Y)};
        // Runs the other way on faces towards +z, so that the texture is not mirrored when seen
        // from there.
        const float across = Math::InverseLerp(-width / 2, width / 2, normal.Z > 0.5f ? -x : x);
        const Vector2 onBand{across, std::abs(normal.Y) > 0.7f ? share.X : share.Y};
        const Vector2 onSide{x > 0 ? share.X : 1 - share.X, share.Y};
        AddVertex({x, point.Y, point.X}, normal, isSide ? onSide : onBand);
    };
    const uint32_t leftBand = VertexCount();
    const uint32_t rightBand = leftBand + band.size();
    for (const float sign : {-1.0f, 1.0f})
        for (const OutlinePoint& point : band)
            addPoint(sign * (width / 2 - bevel), point.Position, {0, point.Normal.Y, point.Normal.X}, false);
    AddStrip(leftBand, rightBand, static_cast<int>(band.size()));

    for (const bool isRight : {false, true})
    {
        const float sign = isRight ? 1 : -1;
        const uint32_t flat = VertexCount();
        const uint32_t rim = isRight ? rightBand : leftBand;
        // The two flat sides look in opposite directions, so the corners of one must run the other
        // way.
        const auto addFace = [&](uint32_t a, uint32_t b, uint32_t c) {
            AddTriangle(a, isRight ? c : b, isRight ? b : c);
        };
        for (const Vector2 point : side)
            addPoint(sign * width / 2, point, {sign, 0, 0}, true);
        // Triangulates the full outline, whose corner numbers are those of the drawn-in side.
        for (const auto& [a, b, c] : Triangulate(points))
            addFace(flat + a, flat + b, flat + c);
        // Between the two band points of one corner the second triangle uses the same flat corner
        // twice, and `AddTriangle` drops it.
        for (size_t i = 0; bevel > 0 && i + 1 < band.size(); ++i)
        {
            addFace(rim + i, rim + i + 1, flat + band[i + 1].Corner);
            addFace(rim + i, flat + band[i + 1].Corner, flat + band[i].Corner);
        }
    }
}

void MeshBuilder::AddCylinder(float bottomRadius, float topRadius, float height, float bevel, int sides)
{
    const float top = height / 2;
    // Limited so that the bevel passes neither the axis nor half the height. A radius of 0 makes a
    // cone, whose repeated points `AddLathe` removes.
    const float lower = std::min({bevel, bottomRadius, top});
    const float upper = std::min({bevel, topRadius, top});
    AddLathe(std::array<Vector2, 6>{{{0, -top},
                                     {bottomRadius - lower, -top},
                                     {bottomRadius, lower - top},
                                     {topRadius, top - upper},
                                     {topRadius - upper, top},
                                     {0, top}}},
             sides);
}

void MeshBuilder::AddCapsule(float radius, float height, int sides)
{
    const int steps = std::max(3, sides / 4);
    // The height includes the round ends: radius 0.5 and height 2 leave 0.5 on each side of the
    // middle. Below twice the radius nothing is left, and the capsule is a sphere.
    const float straight = std::max(0.0f, height / 2 - radius);
    std::vector<Vector2> profile;
    for (int step = -steps; step <= 0; ++step)
        profile.push_back(OnCircle(0.25f * step / steps) * radius + Vector2::Down * straight);
    for (int step = 0; step <= steps; ++step)
        profile.push_back(OnCircle(0.25f * step / steps) * radius + Vector2::Up * straight);
    AddLathe(profile, sides);
}

void MeshBuilder::AddWheel(float radius, float innerRadius, float width, int sides)
{
    constexpr int Steps = 6;
    const float shoulder = std::min(width / 2, radius - innerRadius);
    std::vector<Vector2> profile{{innerRadius, -width / 2}};
    for (int step = 0; step <= Steps; ++step)
    {
        // Goes from -y through +x to +y, which makes the tread a half ellipse.
        const Vector2 around = OnCircle(0.5f * step / Steps - 0.25f);
        profile.push_back({radius - shoulder + around.X * shoulder, around.Y * width / 2});
    }
    profile.push_back({innerRadius, width / 2});
    // Closing the profile adds the wall of the hole.
    profile.push_back(profile.front());

    const Matrix4 placement = _placement;
    // A lathe turns around y and a wheel around x. The caller's placement is put back afterwards.
    At(placement * Matrix4::FromPose({}, Quaternion::FromEuler(0, 0, 90))).AddLathe(profile, sides);
    At(placement);
}

void MeshBuilder::AddLathe(std::span<const Vector2> profile, int sides)
{
    std::vector<Vector2> points(profile.begin(), profile.end());
    // An edge without length would have no normal. Only neighbours are compared, so the closing
    // point of a wheel's profile stays.
    points.erase(std::unique(points.begin(), points.end(), [](Vector2 a, Vector2 b) { return Approximately(a, b); }),
                 points.end());

    const auto addRing = [&](size_t index, Vector2 normal) {
        const uint32_t first = VertexCount();
        const Vector2 point = points[index];
        // The first point is repeated at the end with u at 1, so that the texture closes without
        // running backwards.
        for (int side = 0; side <= sides; ++side)
        {
            const Vector2 uv{static_cast<float>(side) / sides, static_cast<float>(index) / (points.size() - 1)};
            const Vector2 out = OnCircle(uv.X);
            // On a nearly flat pole all copies of the point get the same upright normal. The tip
            // of a steep cone keeps one for each side.
            const bool isPole = point.X < Math::ShortestDirection && std::abs(normal.Y) > 0.9f;
            AddVertex(Vector3::FromXZ(out * point.X, point.Y), Vector3::FromXZ(out * (isPole ? 0 : normal.X), normal.Y),
                      uv);
        }
        return first;
    };

    uint32_t lower = 0;
    bool startsAtCrease = true;
    for (size_t i = 0; i + 1 < points.size(); ++i)
    {
        const Vector2 normal = EdgeNormal(points[i], points[i + 1]);
        const Vector2 next = i + 2 < points.size() ? EdgeNormal(points[i + 1], points[i + 2]) : normal;
        if (startsAtCrease)
            lower = addRing(i, normal);
        // At a crease the next edge begins with a ring of its own, so both faces keep their
        // normals; otherwise they share one ring with the sum of both. A cylinder without bevels
        // thus has three edges and six rings.
        startsAtCrease = Angle(normal, next) >= CreaseDegrees;
        const uint32_t upper = addRing(i + 1, startsAtCrease ? normal : normal + next);
        AddStrip(std::exchange(lower, upper), upper, sides + 1);
    }
}

void MeshBuilder::AddTube(std::span<const Vector3> path, float radius, int sides)
{
    if (path.size() < 2)
        throw std::invalid_argument("The path of a tube needs at least 2 points");
    Vector3 across = Perpendicular(path[1] - path[0]);
    for (size_t i = 0; i < path.size(); ++i)
    {
        const bool isLast = i + 1 == path.size();
        const Vector3 in = i > 0 ? (path[i] - path[i - 1]).Normalized() : Vector3::Zero;
        const Vector3 out = isLast ? Vector3::Zero : (path[i + 1] - path[i]).Normalized();
        const Vector3 along = (in + out).Normalized();
        // Carries the direction on from the ring before, so that the tube does not twist along a
        // bent path.
        across = ProjectOnPlane(across, along).Normalized();

        std::vector<Vector3> ring;
        const uint32_t first = VertexCount();
        for (int side = 0; side <= sides; ++side)
        {
            const Vector2 around = OnCircle(static_cast<float>(side) / sides);
            const Vector3 normal = across * around.X + Cross(across, along) * around.Y;
            ring.push_back(path[i] + normal * radius);
            AddVertex(ring.back(), normal);
        }
        // The first ring is followed by its cap, which has just as many vertices, so the second
        // ring finds it two blocks back.
        if (i > 0)
            AddStrip(first - (sides + 1) * (i == 1 ? 2 : 1), first, sides + 1);
        if (i == 0 || isLast)
            AddCap(ring, isLast ? along : -along);
    }
}

void MeshBuilder::AddLoft(std::span<const LoftSection> sections, float roundness, int sides)
{
    if (sections.size() < 2)
        throw std::invalid_argument("A loft needs at least 2 sections");
    // Roundness 1 gives an ellipse. At 0 the power of 0.2 lifts 0.71 to 0.93, which pushes the
    // points out towards the corners of a rectangle.
    const float power = Math::Lerp(0.2f, 1, roundness);
    const auto pointOf = [&](size_t index, int side) {
        const LoftSection& section = sections[std::min(index, sections.size() - 1)];
        // The half step puts points on the diagonals: with 4 sides the first is at an eighth of a
        // turn, a corner of the rectangle.
        const Vector2 around = OnCircle(-(side + 0.5f) / sides);
        const Vector2 squared{std::copysign(std::pow(std::abs(around.X), power), around.X),
                              std::copysign(std::pow(std::abs(around.Y), power), around.Y)};
        // A taper of 0.5 halves the width at the top and makes it 1.5 times as wide at the bottom.
        const Vector2 size{section.Size.X * (1 - section.Taper * squared.Y), section.Size.Y};
        return section.Center + Vector3::FromXY(Scale(squared, size) / 2);
    };

    for (size_t i = 0; i < sections.size(); ++i)
    {
        const uint32_t first = VertexCount();
        for (int side = 0; side <= sides; ++side)
        {
            // The normal comes from the neighbours on all sides, which shades the sections as one
            // surface. At the ends `pointOf` and the test for 0 use the end section itself.
            const Vector3 along = pointOf(i + 1, side) - pointOf(i > 0 ? i - 1 : 0, side);
            const Vector3 around = pointOf(i, side + 1) - pointOf(i, side - 1);
            AddVertex(pointOf(i, side), Cross(along.Normalized(), around.Normalized()));
        }
        if (i > 0)
            AddStrip(first - (sides + 1), first, sides + 1);
    }
    // The caps expect the sections to run from back to front. They get vertices of their own,
    // which keeps the rim sharp.
    for (const size_t end : {size_t{0}, sections.size() - 1})
    {
        std::vector<Vector3> ring;
        for (int side = 0; side <= sides; ++side)
            ring.push_back(pointOf(end, side));
        AddCap(ring, end == 0 ? Vector3::Back : Vector3::Forward);
    }
}

/// Seen from outside with the upper ring above, the rings run to the right.
void MeshBuilder::AddStrip(uint32_t lowerRing, uint32_t upperRing, int ringSize)
{
    // Rings of n points give n - 1 quads, so a closed ring must repeat its first point at the end.
    for (int i = 0; i + 1 < ringSize; ++i)
    {
        AddTriangle(lowerRing + i, upperRing + i, upperRing + i + 1);
        AddTriangle(lowerRing + i, upperRing + i + 1, lowerRing + i + 1);
    }
}

/// The ring is convex and may run either way.
void MeshBuilder::AddCap(std::span<const Vector3> ring, Vector3 normal)
{
    const uint32_t first = VertexCount();
    for (const Vector3 point : ring)
        AddVertex(point, normal);
    for (uint32_t i = 1; i + 1 < ring.size(); ++i)
    {
        // Tested against the normal for each triangle, so callers need not care how their ring
        // runs. The last triangle of a closed ring has its first point twice and is dropped.
        const bool isClockwise = Dot(Cross(ring[i] - ring[0], ring[i + 1] - ring[0]), normal) > 0;
        AddTriangle(first, first + (isClockwise ? i : i + 1), first + (isClockwise ? i + 1 : i));
    }
}

// Lists grow by doubling, and a city's meshes are kept for as long as it is played in.
MeshData MeshBuilder::Take()
{
    _data.Positions.shrink_to_fit();
    _data.Normals.shrink_to_fit();
    _data.Uvs.shrink_to_fit();
    _data.Colors.shrink_to_fit();
    _data.Skin.shrink_to_fit();
    _data.Indices.shrink_to_fit();
    return std::exchange(_data, {});
}
}

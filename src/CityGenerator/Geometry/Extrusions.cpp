/*
 * Turns outlines and paths into meshes: a profile swept along a line, a footprint raised to a
 * prism, and sidewalks as a flat surface or with a curb. The sweeps first place the profile at
 * every point of the path, then join neighbouring places into faces and close both ends. Most
 * faces pass through `FlatMesh`, which settles their winding before it computes normals, while the
 * long faces of the detailed sidewalk come from `CreateStrip`. The pieces are joined by `Append`.
 */
#include "CityGenerator/Geometry/Extrusions.h"

#include "CityGenerator/Geometry/Triangulation.h"
#include "CityGenerator/Geometry/ZeltTriangulator.h"
#include "Engine/Base/Format.h"

namespace Game::CityGenerator
{
DESCRIBE(SideWalkSection, FIELD(Height), FIELD(Width), FIELD(EdgeWidth), FIELD(EdgeHeight));

namespace ZeltUtils
{
namespace
{
constexpr float WidestBevel = 0.1618f;

// Both sweeps call this first, because the direction at the last point is taken from the point
// before it.
void RequireLine(PointSpan line)
{
    if (line.size() < 2)
        throw std::invalid_argument(Format("A sweep needs at least 2 points, got {0}", line.size()));
}

MeshData FlatMesh(Points positions, std::vector<Vector2> uvs, std::vector<uint32_t> indices, Winding winding)
{
    // Reversing the whole list turns each triangle over: 0 1 2, 0 2 3 becomes 3 2 0, 2 1 0. It has
    // to happen before the normals are computed, as they follow the winding.
    if (winding == Winding::Reversed)
        std::ranges::reverse(indices);
    MeshData mesh{.Positions = std::move(positions), .Uvs = std::move(uvs), .Indices = std::move(indices)};
    mesh.RecalculateNormals();
    return mesh;
}

/// Every quad has vertices of its own, so that the profile keeps its edges.
MeshData TubeThrough(const std::vector<Points>& rings)
{
    MeshData tube;
    Points& vertices = tube.Positions;
    for (size_t t = 0; t + 1 < rings.size(); ++t)
        for (size_t k = 0; k < rings[t].size(); ++k)
        {
            // Wraps round to the first corner, which closes the profile.
            const size_t next = (k + 1) % rings[t].size();
            const auto n = static_cast<uint32_t>(vertices.size());
            // Two vertices on this ring, then the same two on the next. The texture loop below
            // walks the vertices in pairs and relies on this order.
            vertices.insert(vertices.end(), {rings[t][k], rings[t][next], rings[t + 1][k], rings[t + 1][next]});
            tube.Indices.insert(tube.Indices.end(), {n + 1, n + 2, n, n + 1, n + 3, n + 2});
        }

    float v = 0;
    for (size_t i = 0; i < vertices.size(); i += 2)
    {
        // Half the distance between the sums of two pairs is the distance between their midpoints,
        // so `v` grows by a quad's length from its near pair to its far one. It is never set back,
        // and also grows on the way from one quad to the next.
        v += i == 0 ? 0 : Distance(vertices[i - 2] + vertices[i - 1], vertices[i] + vertices[i + 1]) / 2;
        tube.Uvs.insert(tube.Uvs.end(), {{0, v}, {Distance(vertices[i], vertices[i + 1]), v}});
    }
    tube.RecalculateNormals();
    return tube;
}

/// The way a footprint is extruded, which chooses the two axes that its lid's texture follows.
enum class Facing
{
    Right,
    Up,
    Forward,
};

MeshData LidOf(PointSpan footprint, Vector3 outward, float depth, Facing facing)
{
    const Vector3 first = facing == Facing::Forward ? Vector3::Up : Vector3::Forward;
    const Vector3 second = Cross(-outward, first).Normalized();
    // The flat outline serves only to find the triangles. The texture uses the footprint's own
    // coordinates, so one unit of it is one metre and lids side by side continue each other.
    std::vector<Vector2> outline;
    std::vector<Vector2> uvs;
    for (const Vector3 p : footprint)
    {
        outline.push_back({Dot(first, p), Dot(second, p)});
        uvs.push_back(facing == Facing::Up ? p.XZ() : facing == Facing::Forward ? p.XY() : Vector2{p.Z, p.Y});
    }
    // The triangles index the outline, which works for the raised corners because both keep the
    // order of the footprint.
    return FlatMesh(Moved(footprint, outward * depth), uvs, ZeltTriangulator(outline).Triangulate(), Winding::Plain);
}

/// A wall that shows no clear direction takes the texture's lie from the wall before it.
MeshData WallOf(Vector3 from, Vector3 to, Vector3 rise, bool& isTextureTurned)
{
    constexpr float Across = 0.2f;
    const Vector3 normal = Abs(Cross(rise, to - from).Normalized());
    // An upright wall has a normal with Y = 0 and is turned. A normal of (0.7, 0.7, 0) gives
    // unturned and (0, 0.7, 0.7) turned. With all three parts at 0.2 or more, as in (0.6, 0.6,
    // 0.5), the value handed in stays.
    if (normal.Y < Across || normal.Z < Across || normal.X < Across)
        isTextureTurned = normal.Y < Across || normal.Z >= Across;

    const float height = rise.Length();
    const float length = Distance(from, to);
    // Turned, the texture's first axis runs along the rise and its second along the wall;
    // otherwise the two change places.
    return FlatMesh({from, from + rise, to, to + rise},
                    isTextureTurned ? std::vector<Vector2>{{height, 0}, {0, 0}, {height, length}, {0, length}}
                                    : std::vector<Vector2>{{0, 0}, {0, height}, {length, 0}, {length, height}},
                    {0, 1, 3, 0, 3, 2}, Winding::Plain);
}

MeshData SideWalkCap(Vector3 center, Vector3 right, const SideWalkSection& section, float bevel, Winding winding)
{
    // The names bind by the order of the fields in `SideWalkSection`. All are floats, so
    // reordering the fields would still compile and would mix them up here.
    const auto [h, w, ew, e] = section;
    // Measures from the back edge: for a width of 5.4, 0 lies 2.7 to the left of the centre and
    // 5.4 lies 2.7 to its right.
    const auto at = [&](float fromBack, float up) { return center + right * (fromBack - w / 2) + Vector3::Up * up; };
    // Corner 7 lies on the ground below corner 2. The line between them parts the cap into a
    // rectangle under the walking surface and the outline of the curb.
    return FlatMesh({at(0, 0), at(0, h), at(w - ew, h), at(w - ew, h + e), at(w - bevel, h + e), at(w, h + e - bevel),
                     at(w, 0), at(w - ew, 0)},
                    {{0, 0},
                     {0, h},
                     {w - bevel - ew, h},
                     {w - bevel - ew, h + e},
                     {w - bevel, h + e},
                     {w, h - bevel},
                     {w, 0},
                     {w - ew, 0}},
                    {0, 1, 2, 0, 2, 7, 2, 3, 4, 2, 4, 5, 7, 2, 5, 7, 5, 6}, winding);
}
}

Quaternion HeadingOf(Vector3 direction)
{
    // This angle has no side, so the sign comes from `AngleDir`.
    const float angle = Angle(Vector3::Forward, direction);
    return Quaternion::FromAngleAxis(AngleDir(Vector3::Forward, direction) < 0 ? -angle : angle, Vector3::Up);
}

MeshData ExtrudeRail(PointSpan shape, PointSpan line)
{
    RequireLine(line);
    std::vector<Points> rings(line.size());
    for (size_t t = 0; t < line.size(); ++t)
    {
        // At a bend the ring stands square to the segment that leaves it, and the last ring to the
        // segment that arrives.
        const Quaternion heading = HeadingOf(StepAt(line, t).Normalized());
        for (const Vector3 point : shape)
            rings[t].push_back(line[t] + heading * point);
    }

    std::vector<Vector2> outline;
    for (const Vector3 point : shape)
        outline.push_back(point.XY());
    // Found once on the flat profile and used for both ends, since every ring keeps the profile's
    // order of corners. The far cap is reversed to face the other way.
    const std::vector<uint32_t> cap = ZeltTriangulator(outline).Triangulate();

    MeshData rail = TubeThrough(rings);
    Append(rail, FlatMesh(rings.front(), {}, cap, Winding::Plain));
    Append(rail, FlatMesh(rings.back(), {}, cap, Winding::Reversed));
    return rail;
}

MeshData ExtrudePrint(PointSpan footprint, float depth)
{
    if (footprint.size() < 3)
        throw std::invalid_argument(Format("A footprint needs at least 3 corners, got {0}", footprint.size()));
    // Rests on the first three corners alone, so they must not lie in one line. For (0, 0, 0), (1,
    // 0, 0), (1, 0, 1) the cross product is (0, -1, 0), and its negative points up.
    const Vector3 outward = -Cross(footprint[1] - footprint[0], footprint[2] - footprint[0]).Normalized();
    // `Right` also takes in every direction that is neither up nor forward, so the lid needs the
    // further test of `outward.X` below.
    const Facing facing = outward.Y == 1 ? Facing::Up : outward.Z == 1 ? Facing::Forward : Facing::Right;

    MeshData prism;
    if (facing != Facing::Right || outward.X == 1)
        prism = LidOf(footprint, outward, depth, facing);
    // The start value for the first wall. Each call can change it for the next, so the order of
    // the walls matters.
    bool isTextureTurned = facing != Facing::Right;
    for (size_t j = 0; j < footprint.size(); ++j)
        Append(prism, WallOf(footprint[j], footprint[(j + 1) % footprint.size()], outward * depth, isTextureTurned));
    return prism;
}

MeshData ExtrudeSideWalk(PointSpan outsideLine, PointSpan insideLine, float sideWalkHeight)
{
    const Vector3 rise = Vector3::Up * sideWalkHeight;
    const std::vector<Points> holes{Moved(insideLine, rise)};
    auto [vertices, indices] = Triangulation::TriangulatePolygon(Moved(outsideLine, rise), holes);
    std::vector<Vector2> uvs;
    // Taken from the vertices that the triangulation returns, so that each has its texture point
    // whatever their order.
    for (const Vector3 vertex : vertices)
        uvs.push_back(vertex.XZ());
    return FlatMesh(std::move(vertices), std::move(uvs), std::move(indices), Winding::Plain);
}

SideWalkMeshes ExtrudeDetailedSideWalk(PointSpan spline, bool leftFacing, const SideWalkSection& section,
                                       EndDirections ends)
{
    RequireLine(spline);
    // A curb on the left is a curb on the right of the reversed path, so all below deals with one
    // case. The end directions must be swapped along with the points.
    const Points path = leftFacing ? Reversed(spline) : Points(spline.begin(), spline.end());
    if (leftFacing)
        ends = ends.Swapped();
    SideWalkSection cut = section;
    const float half = cut.Width / 2;
    // The curb takes at most half the width: for a width of 0.6, an edge of 0.4 is cut to 0.3.
    cut.EdgeWidth = std::min(half, cut.EdgeWidth);
    // Half the height at most, so the foot of the bevel stays above the ground. A height of 0.1618
    // gives 0.0809.
    const float bevel = std::min(cut.Height / 2, WidestBevel);

    // Each line is one corner of the cross-section drawn along the path. With the default section,
    // `curbFoot` runs 2.3 to the right of the centre and `bevelFoot` 0.1809 above the path.
    const auto line = [&](float right, float up) { return Moved(OffsetPath(path, right, ends), Vector3::Up * up); };
    const Points backFoot = line(-half, 0);
    const Points backEdge = line(-half, cut.Height);
    const Points curbFoot = line(half - cut.EdgeWidth, cut.Height);
    const Points curbInner = line(half - cut.EdgeWidth, cut.Height + cut.EdgeHeight);
    const Points curbOuter = line(half - bevel, cut.Height + cut.EdgeHeight);
    const Points bevelFoot = line(half, cut.Height + cut.EdgeHeight - bevel);
    const Points roadFoot = line(half, 0);

    SideWalkMeshes meshes;
    Append(meshes.Body, CreateStrip(backEdge, curbFoot, StripTexture::Metres));
    // The other strips follow the section from the back over the curb to the road. This one goes
    // down from the back edge, against that order, so its winding is reversed.
    Append(meshes.Body, CreateStrip(backEdge, backFoot, StripTexture::Metres, Winding::Reversed));
    Append(meshes.Body, SideWalkCap(path.front(), RightAt(path, 0, ends), cut, bevel, Winding::Plain));
    // `RightAt` gets the same end directions as the lines above, so a slanting cut of the strips
    // and its cap fit together.
    Append(meshes.Body, SideWalkCap(path.back(), RightAt(path, path.size() - 1, ends), cut, bevel, Winding::Reversed));
    Append(meshes.Curb, CreateStrip(curbInner, curbOuter, StripTexture::Metres));
    Append(meshes.Curb, CreateStrip(curbOuter, bevelFoot, StripTexture::Metres));
    Append(meshes.Curb, CreateStrip(bevelFoot, roadFoot, StripTexture::Metres));
    Append(meshes.Curb, CreateStrip(curbFoot, curbInner, StripTexture::Metres));
    return meshes;
}
}
}

/*
 * Draws the ground as a quadtree of patches, each a grid of 16 by 16 squares whose vertices lie 8,
 * 4, 2 or 1 samples apart. A survey measures how far a patch strays from the heights; for each
 * picture, a walk down from the largest patches compares that error with what the view allows, and
 * draws the patch or goes on to its quarters. Surveys stay as long as the object and do not follow
 * the data's version, while meshes are built on first use and may be dropped and built again. The
 * terrain and its data must outlive the object.
 */
#include "Engine/Terrain/TerrainPatches.h"

#include "Engine/Rendering/DrawList.h"
#include "Engine/Scene/Transform.h"

namespace Engine
{
namespace
{
/// Up to so many squares a side are drawn as one where nobody sees them. Wider ones would lie too far below the ground.
constexpr int HiddenBlock = 4;
// Samples from one vertex to the next in the largest patches, which therefore span 16 * 8 = 128
// samples. Each level halves it down to 1, so it has to be a power of two.
constexpr int LongestStep = 8;
/// How far a patch may be from the true ground, as a share of the picture's height.
constexpr float Tolerance = 0.004f;
/// From this share of the tolerance on, the quarters of a patch are built ahead, so that no picture has all four to do.
constexpr float NearlyTooCoarse = 0.85f;
constexpr int MostMeshes = 768;
/// Over so many degrees and metres, grass turns into rock and shore.
constexpr float RockBlend = 8;
constexpr float ShoreBlend = 0.8f;

/// Calls `visit(x, z, height, drawn)` for the samples from one to another, where two triangles take their place.
template <class Visit>
void VisitSquare(const HeightField& field, int x0, int z0, int x1, int z1, Visit visit)
{
    // The square must be at least one sample wide both ways, or the shares below would divide by
    // zero.
    const float corners[] = {field.SampleHeight(x0, z0), field.SampleHeight(x1, z0), field.SampleHeight(x0, z1),
                             field.SampleHeight(x1, z1)};
    for (int z = z0; z <= z1; ++z)
        for (int x = x0; x <= x1; ++x)
            visit(x, z, field.SampleHeight(x, z),
                  HeightField::Interpolate(corners[0], corners[1], corners[2], corners[3],
                                           static_cast<float>(x - x0) / (x1 - x0),
                                           static_cast<float>(z - z0) / (z1 - z0)));
}
}

// The large patches are surveyed now: each would cost a frame several times its usual work when it comes into view.
TerrainPatches::TerrainPatches(const Terrain& terrain) : _terrain(terrain), _field(terrain.Data->Field())
{
    for (const int step : {LongestStep, LongestStep / 2})
        for (int z = 0; z < _field.Resolution() - 1; z += Squares * step)
            for (int x = 0; x < _field.Resolution() - 1; x += Squares * step)
                _patches.emplace(Place{x, z, step}, Survey({x, z, step}));
}

void TerrainPatches::AddTo(DrawList& list)
{
    // Has to come before the count goes up: a mesh that the last picture used is known by that
    // picture's number, and afterwards all of them would look unused. A mesh given to a list thus
    // stays at least until the next call.
    DropUnusedMeshes();
    ++_picture;
    _mayPrepare = true;
    for (int z = 0; z < _field.Resolution() - 1; z += Squares * LongestStep)
        for (int x = 0; x < _field.Resolution() - 1; x += Squares * LongestStep)
            Add(list, {x, z, LongestStep}, Surveyed({x, z, LongestStep}));
}

void TerrainPatches::Add(DrawList& list, Place place, Patch& patch)
{
    const Vector3 corner = _terrain.GetTransform().Position();
    if (!list.MayShow({corner + patch.Box.Center, patch.Box.Size}, _terrain.MaxDistance, false))
        return;

    const Vector3 nearest = corner + patch.Box.ClosestPoint(list.Eye() - corner);
    // If `HeightSeenAt` gives 100, an error of 0.4 is allowed, and above 0.34 the quarters are
    // built ahead. Step 1 has nothing finer below it, so there the error is never too large and
    // the quarters are left alone.
    const float allowedError = place.Step > 1 ? Tolerance * list.HeightSeenAt(nearest) : Math::Infinity;
    const std::array<Place, 4> quarters = QuartersOf(place);
    for (size_t i = 0; i < quarters.size(); ++i)
    {
        if (!IsInside(quarters[i]))
            continue;
        if (patch.Error > allowedError)
            Add(list, quarters[i], QuarterOf(patch, i, quarters[i]));
        else if (_mayPrepare && patch.Error > NearlyTooCoarse * allowedError)
            Use(quarters[i], QuarterOf(patch, i, quarters[i]));
    }
    // The quarters have taken its place.
    if (patch.Error > allowedError)
        return;
    Use(place, patch);
    list.Add(_terrain, {.Mesh = *patch.Geometry,
                        .Placement = _terrain.GetTransform().LocalToWorld(),
                        .CastsShadows = false,
                        .IsUnderlay = true});
}

std::array<TerrainPatches::Place, 4> TerrainPatches::QuartersOf(Place place)
{
    const auto [x, z, step] = place;
    // {128, 0, 8} gives step 4 at (128, 0), (192, 0), (128, 64) and (192, 64).
    const int half = Squares * step / 2;
    return {{{x, z, step / 2}, {x + half, z, step / 2}, {x, z + half, step / 2}, {x + half, z + half, step / 2}}};
}

TerrainPatches::Patch& TerrainPatches::Surveyed(Place place)
{
    // Looks first, because `emplace` would need a finished survey even for a known place. A
    // `std::map` does not move its entries, so references and the pointers in `Quarters` survive
    // the insertions made further down the walk.
    const auto known = _patches.find(place);
    return (known != _patches.end() ? known : _patches.emplace(place, Survey(place)).first)->second;
}

TerrainPatches::Patch& TerrainPatches::QuarterOf(Patch& patch, size_t quarter, Place place)
{
    Patch*& known = patch.Quarters[quarter];
    if (!known)
        known = &Surveyed(place);
    return *known;
}

void TerrainPatches::Use(Place place, Patch& patch)
{
    if (!patch.Geometry)
    {
        patch.Geometry = std::make_unique<Mesh>(Build(place, patch));
        ++_meshCount;
        // Any build uses up the allowance, so at most one mesh per picture is built ahead, and
        // none after one that was needed at once.
        _mayPrepare = false;
    }
    patch.LastUsed = _picture;
}

TerrainPatches::Patch TerrainPatches::Survey(Place place) const
{
    Patch patch{.Drops = std::vector<float>(Side * Side)};
    const TerrainData& data = *_terrain.Data;
    const int last = _field.Resolution() - 1;
    float lowest = Math::Infinity, highest = 0, mostAbove = 0, mostBelow = 0;
    // Squares that begin at or beyond the last sample are left out and keep `Seen` false.
    for (int row = 0; row < Squares && place.Z + row * place.Step < last; ++row)
        for (int column = 0; column < Squares && place.X + column * place.Step < last; ++column)
        {
            const int x0 = place.X + column * place.Step, z0 = place.Z + row * place.Step;
            float above = 0;
            bool isSeen = false;
            VisitSquare(_field, x0, z0, std::min(x0 + place.Step, last), std::min(z0 + place.Step, last),
                        [&](int x, int z, float height, float drawn) {
                            // Hidden samples count here too, whereas `mostBelow` takes only seen
                            // ones.
                            above = std::max(above, drawn - height);
                            lowest = std::min(lowest, height);
                            highest = std::max(highest, height);
                            if (data.IsHidden(x, z))
                                return;
                            isSeen = true;
                            mostBelow = std::max(mostBelow, height - drawn);
                        });
            patch.Seen[row * Squares + column] = isSeen;
            // A vertex takes the largest drop that any of its squares asks for. Once all corners
            // of a square are lowered by at least `above`, its triangles lie above none of its
            // samples.
            for (const int offset : SquareCorners)
            {
                float& drop = patch.Drops[row * Side + column + offset];
                drop = std::max(drop, above);
            }
        }
    // Needs a pass of its own, because a later square may still lower a vertex of an earlier one.
    for (int square = 0; square < Squares * Squares; ++square)
        for (const int offset : SquareCorners)
            if (patch.Seen[square])
                mostAbove = std::max(mostAbove, patch.Drops[square / Squares * Side + square % Squares + offset]);
    const int span = Squares * place.Step;
    patch.Box = Bounds::FromMinMax(_field.SamplePoint(place.X, place.Z).WithY(lowest),
                                   _field.SamplePoint(place.X + span, place.Z + span).WithY(highest));
    // A sum, since both can meet: a peak 0.2 above triangles whose vertices then drop by 0.3 ends
    // up 0.5 above the mesh.
    patch.Error = mostAbove + mostBelow;
    return patch;
}

MeshData TerrainPatches::Build(Place place, const Patch& patch) const
{
    // The grid goes in first, so that a vertex is found at row * Side + column; hidden blocks and
    // the skirt append theirs behind it.
    MeshData mesh;
    for (int row = 0; row < Side; ++row)
        for (int column = 0; column < Side; ++column)
            AddVertex(mesh, place.X + column * place.Step, place.Z + row * place.Step,
                      patch.Drops[row * Side + column]);
    for (int row = 0; row < Squares; row += HiddenBlock)
        for (int column = 0; column < Squares; column += HiddenBlock)
            AddBlock(mesh, place, patch, column, row, HiddenBlock);
    AddSkirt(mesh, patch, patch.Error + _field.Spacing().X * place.Step);
    return mesh;
}

void TerrainPatches::AddSkirt(MeshData& mesh, const Patch& patch, float depth)
{
    struct Edge
    {
        int Vertex, NextVertex, Square, NextSquare;
    };
    constexpr int LastRow = Squares * (Squares - 1);
    // The sides follow each other round the patch in one direction, so that all their triangles
    // face outwards.
    for (const Edge& edge : {Edge{0, 1, 0, 1},
                             {Squares, Side, Squares - 1, Squares},
                             {Side * Side - 1, -1, Squares * Squares - 1, -1},
                             {Squares * Side, -Side, LastRow, -Squares}})
    {
        const auto hem = static_cast<uint32_t>(mesh.Positions.size());
        for (uint32_t i = 0; i <= Squares; ++i)
        {
            // `i` is unsigned, so a negative stride wraps round and the sum still comes out right:
            // 272 + 2 * -17 = 238.
            const uint32_t vertex = edge.Vertex + i * edge.NextVertex;
            mesh.Positions.push_back(mesh.Positions[vertex] - Vector3::Up * depth);
            mesh.Normals.push_back(mesh.Normals[vertex]);
            mesh.Colors.push_back(mesh.Colors[vertex]);
            if (i < Squares && patch.Seen[edge.Square + i * edge.NextSquare])
                mesh.Indices.insert(mesh.Indices.end(), {hem + i, vertex, vertex + edge.NextVertex, hem + i,
                                                         vertex + edge.NextVertex, hem + i + 1});
        }
    }
}

void TerrainPatches::AddBlock(MeshData& mesh, Place place, const Patch& patch, int column, int row, int side) const
{
    const int last = _field.Resolution() - 1;
    const int x0 = place.X + column * place.Step, x1 = std::min(x0 + side * place.Step, last);
    const int z0 = place.Z + row * place.Step, z1 = std::min(z0 + side * place.Step, last);
    if (x0 >= last || z0 >= last)
        return;
    bool isSeen = false;
    for (int i = 0; i < side * side; ++i)
        isSeen |= patch.Seen[(row + i / side) * Squares + column + i % side];

    // Splits from 4 to 2 to 1, until a block is hidden as a whole or is a single square.
    if (isSeen && side > 1)
    {
        const int half = side / 2;
        for (const auto& [right, up] : {std::pair(0, 0), {half, 0}, {0, half}, {half, half}})
            AddBlock(mesh, place, patch, column + right, row + up, half);
        return;
    }
    uint32_t first = row * Side + column, nextRow = Side;
    // A wide block brings its own four vertices, since `Drops` allow for the samples within single
    // squares, not for all those between corners further apart.
    if (side > 1)
    {
        float above = 0;
        VisitSquare(_field, x0, z0, x1, z1,
                    [&](int, int, float height, float drawn) { above = std::max(above, drawn - height); });
        first = static_cast<uint32_t>(mesh.Positions.size());
        nextRow = 2;
        for (const int z : {z0, z1})
            for (const int x : {x0, x1})
                AddVertex(mesh, x, z, above);
    }
    mesh.Indices.insert(mesh.Indices.end(),
                        {first, first + nextRow, first + nextRow + 1, first, first + nextRow + 1, first + 1});
}

void TerrainPatches::AddVertex(MeshData& mesh, int x, int z, float drop) const
{
    const Vector3 point = _field.SamplePoint(x, z);
    const int last = _field.Resolution() - 1;
    mesh.Positions.push_back(point - Vector3::Up * drop);
    mesh.Normals.push_back(_field.SampleNormal(std::min(x, last), std::min(z, last)));
    mesh.Colors.push_back(ColorAt(_terrain.GetTransform().Position().Y + point.Y, mesh.Normals.back()));
}

Color TerrainPatches::ColorAt(float height, Vector3 normal) const
{
    Color color = _terrain.GroundColor;
    // The weight is a half at the shore height itself, 0 at 0.4 above it and 1 at 0.4 below. Rock
    // is blended in last, so it covers the shore where the ground is steep.
    if (_terrain.ShoreHeight)
        color = Lerp(color, _terrain.ShoreColor, 0.5f + (*_terrain.ShoreHeight - height) / ShoreBlend);
    return Lerp(color, _terrain.RockColor, 0.5f + (Angle(normal, Vector3::Up) - _terrain.RockSlope) / RockBlend);
}

void TerrainPatches::DropUnusedMeshes()
{
    if (_meshCount <= MostMeshes)
        return;
    // The surveys stay, so a mesh that is needed again costs only the build.
    for (auto& [place, patch] : _patches)
        if (patch.Geometry && patch.LastUsed != _picture)
        {
            patch.Geometry.reset();
            --_meshCount;
        }
}
}

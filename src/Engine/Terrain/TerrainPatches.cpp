#include "Engine/Terrain/TerrainPatches.h"

#include "Engine/Rendering/DrawList.h"
#include "Engine/Scene/Transform.h"

namespace Engine
{
namespace
{
/// Squares along the side of a patch.
constexpr int Squares = 16;
constexpr int Side = Squares + 1;
constexpr int Rim = 4 * Squares;
constexpr int LongestStep = 8;
/// How far a patch may be from the true ground, as a share of the picture's height.
constexpr float Tolerance = 0.004f;
/// From this share of the tolerance on, the quarters of a patch are built ahead, so that no picture has all four to do.
constexpr float NearlyTooCoarse = 0.85f;
constexpr int MostMeshes = 768;
/// Over so many degrees and metres, grass turns into rock and shore.
constexpr float RockBlend = 8;
constexpr float ShoreBlend = 0.8f;

/// Hangs a strip down from the rim, which closes the gaps towards coarser and finer neighbours.
void AddSkirt(MeshData& mesh, float depth)
{
    std::vector<uint32_t> rim;
    rim.reserve(Rim);
    for (const auto& [first, stride] :
         {std::pair(0, 1), {Squares, Side}, {Side * Side - 1, -1}, {Squares * Side, -Side}})
        for (int i = 0; i < Squares; ++i)
            rim.push_back(first + i * stride);

    const auto hem = static_cast<uint32_t>(mesh.Positions.size());
    for (uint32_t i = 0; i < rim.size(); ++i)
    {
        const uint32_t next = (i + 1) % rim.size();
        mesh.Positions.push_back(mesh.Positions[rim[i]] - Vector3::Up * depth);
        mesh.Normals.push_back(mesh.Normals[rim[i]]);
        mesh.Colors.push_back(mesh.Colors[rim[i]]);
        mesh.Indices.insert(mesh.Indices.end(), {hem + i, rim[i], rim[next], hem + i, rim[next], hem + next});
    }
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
    const int half = Squares * step / 2;
    return {{{x, z, step / 2}, {x + half, z, step / 2}, {x, z + half, step / 2}, {x + half, z + half, step / 2}}};
}

TerrainPatches::Patch& TerrainPatches::Surveyed(Place place)
{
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
        _mayPrepare = false;
    }
    patch.LastUsed = _picture;
}

TerrainPatches::Patch TerrainPatches::Survey(Place place) const
{
    Patch patch{.Drops = std::vector<float>(Side * Side)};
    const int last = _field.Resolution() - 1;
    float lowest = Math::Infinity, highest = 0, mostAbove = 0, mostBelow = 0;
    for (int row = 0; row < Squares && place.Z + row * place.Step < last; ++row)
        for (int column = 0; column < Squares && place.X + column * place.Step < last; ++column)
        {
            const int x0 = place.X + column * place.Step, x1 = std::min(x0 + place.Step, last);
            const int z0 = place.Z + row * place.Step, z1 = std::min(z0 + place.Step, last);
            const float corners[] = {_field.SampleHeight(x0, z0), _field.SampleHeight(x1, z0),
                                     _field.SampleHeight(x0, z1), _field.SampleHeight(x1, z1)};
            float above = 0;
            for (int z = z0; z <= z1; ++z)
                for (int x = x0; x <= x1; ++x)
                {
                    const float height = _field.SampleHeight(x, z);
                    const float drawn = HeightField::Interpolate(corners[0], corners[1], corners[2], corners[3],
                                                                 static_cast<float>(x - x0) / (x1 - x0),
                                                                 static_cast<float>(z - z0) / (z1 - z0));
                    above = std::max(above, drawn - height);
                    mostBelow = std::max(mostBelow, height - drawn);
                    lowest = std::min(lowest, height);
                    highest = std::max(highest, height);
                }
            for (const int offset : {0, 1, Side, Side + 1})
            {
                float& drop = patch.Drops[row * Side + column + offset];
                drop = std::max(drop, above);
            }
            mostAbove = std::max(mostAbove, above);
        }
    const int span = Squares * place.Step;
    patch.Box = Bounds::FromMinMax(_field.SamplePoint(place.X, place.Z).WithY(lowest),
                                   _field.SamplePoint(place.X + span, place.Z + span).WithY(highest));
    patch.Error = mostAbove + mostBelow;
    return patch;
}

MeshData TerrainPatches::Build(Place place, const Patch& patch) const
{
    MeshData mesh;
    mesh.Positions.reserve(Side * Side + Rim);
    mesh.Normals.reserve(Side * Side + Rim);
    mesh.Colors.reserve(Side * Side + Rim);
    mesh.Indices.reserve(6 * (Squares * Squares + Rim));
    const float base = _terrain.GetTransform().Position().Y;
    const int last = _field.Resolution() - 1;
    for (uint32_t row = 0; row < Side; ++row)
        for (uint32_t column = 0; column < Side; ++column)
        {
            const int x = place.X + column * place.Step, z = place.Z + row * place.Step;
            const uint32_t vertex = row * Side + column;
            const Vector3 point = _field.SamplePoint(x, z);
            mesh.Positions.push_back(point - Vector3::Up * patch.Drops[vertex]);
            mesh.Normals.push_back(_field.SampleNormal(std::min(x, last), std::min(z, last)));
            mesh.Colors.push_back(ColorAt(base + point.Y, mesh.Normals.back()));
            if (row < Squares && column < Squares && x < last && z < last)
                mesh.Indices.insert(mesh.Indices.end(),
                                    {vertex, vertex + Side, vertex + Side + 1, vertex, vertex + Side + 1, vertex + 1});
        }
    AddSkirt(mesh, patch.Error + _field.Spacing().X * place.Step);
    return mesh;
}

Color TerrainPatches::ColorAt(float height, Vector3 normal) const
{
    Color color = _terrain.GroundColor;
    if (_terrain.ShoreHeight)
        color = Lerp(color, _terrain.ShoreColor, 0.5f + (*_terrain.ShoreHeight - height) / ShoreBlend);
    return Lerp(color, _terrain.RockColor, 0.5f + (Angle(normal, Vector3::Up) - _terrain.RockSlope) / RockBlend);
}

void TerrainPatches::DropUnusedMeshes()
{
    if (_meshCount <= MostMeshes)
        return;
    for (auto& [place, patch] : _patches)
        if (patch.Geometry && patch.LastUsed != _picture)
        {
            patch.Geometry.reset();
            --_meshCount;
        }
}
}

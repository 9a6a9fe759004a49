#include "CityGenerator/Blocks/Solid.h"

#include "CityGenerator/Geometry/Surfaces.h"
#include "Client/City/Scenery/Scenery.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Terrain/Terrain.h"

namespace Game::CityGenerator
{
namespace
{
/// Metres, level in any direction, that a place must be inside: eaves and sills of neighbours may touch.
constexpr float Touching = 0.3f;
/// Metres above its origin from which on a thing is above its ground.
constexpr float AboveGround = 0.1f;
/// Metres that the rooms of a house reach below its floor.
constexpr float CellarDepth = 2.5f;

/// The share of the view all round that the back of a triangle fills, as seen from the origin; its front counts less
/// than nothing.
float ViewOfBack(Vector3 a, Vector3 b, Vector3 c)
{
    const float toA = a.Length(), toB = b.Length(), toC = c.Length();
    const float size = toA * toB * toC + Dot(a, b) * toC + Dot(b, c) * toA + Dot(c, a) * toB;
    return std::atan2(Dot(a, Cross(b, c)), size) / (2 * Math::Pi);
}
}

Solid::Solid(const Mesh& mesh, const Matrix4& toWorld)
{
    const auto* scenery = dynamic_cast<const Scenery*>(&mesh);
    const Mesh& look = scenery ? scenery->Level(Nearness::Middle) : mesh;
    Points corners;
    for (const Vector3 position : look.Positions())
        corners.push_back(toWorld.TransformPoint(position));
    for (const uint32_t index : look.Indices())
        _triangles.push_back(corners[index]);

    const Vector3 foot = toWorld.TransformPoint(Vector3::Zero) + Vector3::Up * AboveGround;
    _probes = {foot};
    _box = {foot, {}};
    for (const Vector3 corner : corners)
    {
        _box.Encapsulate(corner);
        if (corner.Y > foot.Y)
            _probes.push_back(corner);
    }
    for (const Wing& wing : scenery ? std::span<const Wing>(scenery->Wings) : std::span<const Wing>())
    {
        const float height = wing.Height() + CellarDepth;
        const Vector3 middle = wing.Position + Vector3::Up * (height / 2 - CellarDepth);
        _rooms.push_back({(toWorld * Matrix4::FromPose(middle, wing.Rotation)).Inverse(),
                          Vector3{wing.Size.X, height, wing.Size.Y} / 2,
                          wing.Roof == RoofKind::Flat ? 0 : wing.RoofHeight});
    }
}

Solid::Solid(Points triangles) : _triangles(std::move(triangles)), _probes(_triangles), _box{_triangles.at(0), {}}
{
    for (const Vector3 corner : _triangles)
        _box.Encapsulate(corner);
}

std::vector<Solid> Solid::AllOf(const SceneObject& object)
{
    std::vector<Solid> solids;
    for (const Ref<SceneryVisual>& visual : object.FindAllBelow<SceneryVisual>())
        if (visual->Mesh)
            solids.emplace_back(*visual->Mesh, visual->GetTransform().LocalToWorld());
    if (!solids.empty())
        return solids;
    for (const Ref<Collider>& collider : object.FindAllBelow<Collider>())
    {
        // What things stand on has no inside, and more triangles than all of them.
        const bool isGround = collider.As<TerrainCollider>() || SurfaceOf(collider->GetSceneObject());
        if (isGround || collider->IsTrigger())
            continue;
        Points triangles;
        collider->AppendTriangles(triangles);
        solids.emplace_back(std::move(triangles));
    }
    return solids;
}

std::optional<Vector3> Solid::MeetingWith(const Solid& other) const
{
    if (!_box.Intersects(other._box))
        return std::nullopt;
    const std::optional<Vector3> place = DeepPointOf(other);
    return place ? place : other.DeepPointOf(*this);
}

std::optional<Vector3> Solid::DeepPointOf(const Solid& other) const
{
    constexpr std::array Around{Vector3::Zero, Vector3::Left, Vector3::Right, Vector3::Forward, Vector3::Back};
    const auto isDeep = [&](Vector3 probe) {
        return std::ranges::all_of(Around, [&](Vector3 step) { return Contains(probe + step * Touching); });
    };
    const auto deep = std::ranges::find_if(other._probes, isDeep);
    return deep == other._probes.end() ? std::nullopt : std::optional(*deep);
}

bool Solid::Contains(Vector3 place) const
{
    if (!_box.Contains(place))
        return false;
    for (const Room& room : _rooms)
    {
        const Vector3 inside = room.FromWorld.TransformPoint(place);
        const float toWall =
            std::min(1 - std::abs(inside.X) / room.HalfSize.X, 1 - std::abs(inside.Z) / room.HalfSize.Z);
        // Whatever its kind, a roof is no lower than this between its eaves and its middle.
        if (toWall > 0 && inside.Y > -room.HalfSize.Y && inside.Y < room.HalfSize.Y + room.RoofHeight * toWall)
            return true;
    }
    // An outside is seen as often from behind as from the front. Inside, backs fill most of the view, also in a tank
    // that has no floor or a tower that is open to the sky.
    float backs = 0;
    for (size_t i = 0; i + 2 < _triangles.size(); i += 3)
        backs += ViewOfBack(_triangles[i] - place, _triangles[i + 1] - place, _triangles[i + 2] - place);
    return backs > 0.5f;
}

Solid SolidOf(const Terrain& terrain, const TreeInstance& tree)
{
    const Vector3 foot = terrain.GetTransform().Position() + Scale(tree.Position, terrain.Data->Size());
    const Vector3 size{tree.WidthScale, tree.HeightScale, tree.WidthScale};
    return {*terrain.TreePrototypes.at(tree.PrototypeIndex).Mesh,
            Matrix4::FromPose(foot, Quaternion::FromEuler(0, tree.Rotation, 0), size)};
}

bool DoMeet(std::span<const Solid> some, std::span<const Solid> others)
{
    return std::ranges::any_of(some, [&](const Solid& one) {
        return std::ranges::any_of(others, [&](const Solid& other) { return one.MeetingWith(other).has_value(); });
    });
}
}

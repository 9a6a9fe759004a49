/*
 * Builds three meshes from one description when it loads, and picks one of them for each draw.
 * Loading has to come first, because it fills the levels, the triangle counts that `Level`
 * compares and the reach. A visual derives the nearness from the view's height at its position and
 * adds that level to the draw list.
 */
#include "Client/City/Scenery/Scenery.h"

#include "Engine/Rendering/DrawList.h"
#include "Engine/Scene/Transform.h"

namespace Game
{
DESCRIBE_TYPE(Scenery, Mesh, FIELD(Wings), FIELD(Shapes), FIELD(Details), FIELD(Letters), FIELD(Trim), FIELD(StandIns),
              FIELD(MiddleFrom), FIELD(FarFrom));
DESCRIBE_TYPE(SceneryVisual, MeshVisual);

namespace
{
/// Metres that a view of 60 degrees is high for each metre of distance.
constexpr float ViewHeightPerMetre = 1.155f;

void AddShapes(const std::vector<Shape>& shapes, MeshBuilder& mesh)
{
    ShapeMesh part;
    part.Shapes = shapes;
    part.OnLoaded();
    mesh.At(Matrix4::Identity).Colored(Color::White).AddMesh(part.Data());
}
}

void Scenery::OnLoaded()
{
    _near.SetData(Build(Nearness::Near));
    _middle.SetData(Build(Nearness::Middle));
    SetData(Build(Nearness::Far));
    _reach = _near.GetBounds();
    _reach.Encapsulate(GetBounds());
}

MeshData Scenery::Build(Nearness nearness) const
{
    MeshBuilder mesh;
    for (const Wing& wing : Wings)
        wing.AddTo(mesh, nearness);
    AddShapes(Shapes, mesh);
    AddShapes(nearness == Nearness::Far ? StandIns : Details, mesh);
    if (nearness == Nearness::Near)
        AddShapes(Trim, mesh);
    if (nearness != Nearness::Far)
        for (const Lettering& letters : Letters)
            letters.AddTo(mesh);
    return mesh.Take();
}

const Mesh& Scenery::Level(Nearness nearness) const
{
    // A level that adds nothing to the next is left out, which saves its draw call.
    if (nearness == Nearness::Near && _near.TriangleCount() != _middle.TriangleCount())
        return _near;
    const bool isAllOne = StandIns.empty() && _middle.TriangleCount() == TriangleCount();
    return nearness == Nearness::Far || isAllOne ? *this : _middle;
}

Nearness Scenery::NearnessAt(float viewHeight) const
{
    // Turns the height back into metres for a 60 degree view: 57.75 / 1.155 = 50, which is
    // `Middle` by default. A narrower view sees less height, so it counts as nearer.
    const float distance = viewHeight / ViewHeightPerMetre;
    return distance < MiddleFrom ? Nearness::Near : distance < FarFrom ? Nearness::Middle : Nearness::Far;
}

const Scenery* SceneryVisual::Shown() const
{
    // A picture asks hundreds of them, for which a dynamic cast is slow.
    const Engine::Mesh* mesh = Mesh.Get();
    // `Scenery` is final, so comparing the exact type misses no subclass and makes the static cast
    // valid.
    return mesh && mesh->GetType() == &Scenery::RegisteredType ? static_cast<const Scenery*>(mesh) : nullptr;
}

void SceneryVisual::AddTo(DrawList& list)
{
    const Scenery* scenery = Shown();
    if (!scenery)
        return;
    const Nearness nearness = scenery->NearnessAt(list.HeightSeenAt(GetTransform().Position()));
    // A near object casts the shadow of its middle level, which saves the trim's triangles there.
    list.Add(*this, {.Mesh = scenery->Level(nearness),
                     .Placement = GetTransform().LocalToWorld(),
                     .ShadowMesh = nearness == Nearness::Near ? &scenery->Level(Nearness::Middle) : nullptr});
}

std::optional<Bounds> SceneryVisual::FixedBounds()
{
    // Uses the reach of all levels, so the bounds hold whichever level is drawn.
    const Scenery* scenery = Shown();
    return scenery ? std::optional(scenery->Reach().Transformed(GetTransform().LocalToWorld())) : std::nullopt;
}
}

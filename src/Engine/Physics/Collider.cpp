/*
 * Describes each kind of collider as a form at a given scale and keeps its counterpart in the
 * simulation informed. That shape exists only while the collider is enabled; setters store their
 * value and then note the change on the shape, if there is one. World bounds and triangles are
 * worked out from the form and the transform alone, so they do not need the shape.
 */
#include "Engine/Physics/Collider.h"

#include "Engine/Geometry/HeightField.h"
#include "Engine/Geometry/Mesh.h"
#include "Engine/Physics/Simulation/BodyState.h"
#include "Engine/Physics/Simulation/Shape.h"
#include "Engine/Scene/SceneObject.h"

namespace Engine
{
using namespace Simulation;

DESCRIBE_DERIVED(Collider, Component, FIELD(_isTrigger), FIELD(_material));
DESCRIBE_DERIVED(PrimitiveCollider, Collider, FIELD(_center));
DESCRIBE_TYPE(BoxCollider, PrimitiveCollider, FIELD(_size));
DESCRIBE_TYPE(SphereCollider, PrimitiveCollider, FIELD(_radius));
DESCRIBE_TYPE(CapsuleCollider, PrimitiveCollider, FIELD(_radius), FIELD(_height), FIELD(_axis));
DESCRIBE_TYPE(MeshCollider, Collider, FIELD(_mesh), FIELD(_isConvex));

namespace
{
/// Bits 0, 1 and 2 of a corner's number say whether it is on the far side along x, y and z.
constexpr std::array<int, 36> BoxCorners = {2, 6, 7, 2, 7, 3, 0, 1, 5, 0, 5, 4, 0, 2, 3, 0, 3, 1,
                                            4, 5, 7, 4, 7, 6, 0, 4, 6, 0, 6, 2, 1, 3, 7, 1, 7, 5};
}

// Both stand here because destroying the owned shape needs its complete type.
Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::SetTrigger(bool isTrigger)
{
    // The exchange stores the new value in any case; only a real change on an existing shape goes
    // further.
    if (std::exchange(_isTrigger, isTrigger) == isTrigger || !_shape)
        return;
    _shape->ForgetTouches();
    _shape->NoteChange();
}

// While running the answer comes from the simulation's own record, otherwise from a search up the
// scene. Null means that no body was found.
RigidBody* Collider::Body() const
{
    if (!IsRunning())
        return GetSceneObject().FindAbove<RigidBody>();
    const BodyState* body = BodyState::Above(GetSceneObject());
    return body ? &body->Owner() : nullptr;
}

Bounds Collider::WorldBounds() const
{
    const Transform& transform = GetTransform();
    const ShapeForm form = FormAt(transform.Scale());
    if (form.Source)
        return form.Source->GetBounds().Transformed(transform.LocalToWorld());
    // A height field follows only the position; rotation and scale have no effect on it here.
    if (form.Heights)
        return Bounds::FromMinMax(transform.Position(), transform.Position() + form.Heights->Size());

    // A round shape is a line with a radius around it, and only the line turns.
    const Vector3 half = form.HalfSize;
    // For a capsule with half size (0.5, 1, 0.5) the rounding is 0.5 and the core a line of length
    // 1 along y. Turned onto x, the bounds become (2, 1, 1). A box has no rounding and turns as a
    // whole.
    const Vector3 rounding =
        Vector3::One * (form.Kind == ShapeForm::Kinds::Round ? std::min({half.X, half.Y, half.Z}) : 0);
    const Bounds core = Bounds{{}, (half - rounding) * 2}.Transformed(Matrix4::FromPose({}, transform.Rotation()));
    return {transform.PointToWorld(form.Center), core.Size + rounding * 2};
}

void Collider::AppendTriangles(std::vector<Vector3>& corners) const
{
    const Transform& transform = GetTransform();
    const ShapeForm form = FormAt(transform.Scale());
    if (form.Kind == ShapeForm::Kinds::Heights)
    {
        const int squares = form.Heights ? form.Heights->Resolution() - 1 : 0;
        const Vector3 origin = transform.Position();
        // One counter runs over the grid row by row: with 4 squares a side, number 6 is column 2
        // of row 1. Without height data there are none.
        for (int square = 0; square < squares * squares; ++square)
            for (const Vector3 corner : form.Heights->Triangles(square % squares, square / squares))
                corners.push_back(origin + corner);
    }
    else if (!form.IsOfMesh())
    {
        // Round forms come out as the box around them too. Corner 6 has bits 1 and 2 set, which
        // gives the side (-1, 1, 1).
        for (const int corner : BoxCorners)
        {
            const Vector3 side{corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f};
            corners.push_back(transform.PointToWorld(form.Center) + transform.Rotation() * Scale(side, form.HalfSize));
        }
    }
    else if (form.Source)
    {
        // The list may already hold triangles of others, which the reversal below must not touch.
        const size_t first = corners.size();
        for (const uint32_t index : form.Source->Indices())
            corners.push_back(transform.PointToWorld(form.Source->Positions()[index]));
        // An odd number of negative scales mirrors the mesh and turns its triangles inside out;
        // reading the corners backwards turns them round again.
        if (form.MeshScale.X * form.MeshScale.Y * form.MeshScale.Z < 0)
            std::reverse(corners.begin() + first, corners.end());
    }
}

void Collider::Reshape()
{
    if (_shape)
        _shape->NoteChange();
}

void Collider::OnEnabled()
{
    WatchTransform();
    _shape = std::make_unique<Shape>(*this);
}

void Collider::OnDisabled()
{
    _shape.reset();
}

void Collider::OnTransformChanged()
{
    if (_shape)
        _shape->NoteMove();
}

// Under a new parent another body may be the one above it.
void Collider::OnParentChanged()
{
    Reshape();
}

void Collider::OnLayerChanged()
{
    Reshape();
}

void BoxCollider::SetSize(Vector3 size)
{
    _size = size;
    Reshape();
}

ShapeForm BoxCollider::FormAt(Vector3 scale) const
{
    // The absolute value keeps a mirrored object's size positive: size 2 at scale -3 has half size
    // 3.
    return {.Kind = ShapeForm::Kinds::Box, .Center = Center(), .HalfSize = Abs(Scale(_size, scale)) / 2};
}

void SphereCollider::SetRadius(float radius)
{
    _radius = radius;
    Reshape();
}

ShapeForm SphereCollider::FormAt(Vector3 scale) const
{
    // A sphere stays a sphere under uneven scale and takes the largest: radius 0.5 at (1, 2, -3)
    // becomes 1.5.
    const Vector3 radii = Abs(scale * _radius);
    return {.Kind = ShapeForm::Kinds::Round,
            .Center = Center(),
            .HalfSize = Vector3::One * std::max({radii.X, radii.Y, radii.Z})};
}

void CapsuleCollider::SetRadius(float radius)
{
    _radius = radius;
    Reshape();
}

void CapsuleCollider::SetHeight(float height)
{
    _height = height;
    Reshape();
}

ShapeForm CapsuleCollider::FormAt(Vector3 scale) const
{
    const int axis = static_cast<int>(_axis);
    const Vector3 radii = Abs(scale * _radius);
    // The two axes across the capsule set its radius, the larger one winning. With axis 1, radius
    // 0.5, height 2 and scale (1, 2, 3), the radius is 1.5 and the half size (1.5, 2, 1.5).
    const float radius = std::max(radii[(axis + 1) % 3], radii[(axis + 2) % 3]);
    Vector3 halfSize = Vector3::One * radius;
    // A height below the diameter leaves a sphere, as the half length is at least the radius.
    halfSize[axis] = std::max(radius, std::abs(_height * scale[axis]) / 2);
    return {.Kind = ShapeForm::Kinds::Round, .Center = Center(), .HalfSize = halfSize};
}

void MeshCollider::SetMesh(Ref<Mesh> mesh)
{
    _mesh = mesh;
    Reshape();
}

void MeshCollider::SetConvex(bool isConvex)
{
    _isConvex = isConvex;
    Reshape();
}

ShapeForm MeshCollider::FormAt(Vector3 scale) const
{
    // The scale travels beside the mesh, which itself stays unscaled. With no mesh set,
    // `AppendTriangles` adds nothing.
    return {
        .Kind = _isConvex ? ShapeForm::Kinds::Hull : ShapeForm::Kinds::Triangles, .Source = _mesh, .MeshScale = scale};
}
}

#pragma once

#include "Engine/Base/Bounds.h"
#include "Engine/Physics/PhysicsComponent.h"
#include "Engine/Physics/PhysicsMaterial.h"

namespace Engine::Simulation
{
class Shape;
class TriangleTree;
struct ShapeForm;
}

namespace Engine
{
class Mesh;

/// A solid or a trigger. It is a part of the nearest running `RigidBody` on its object or above; without one it is
/// static. Sizes are in the object's own space and follow its scale. Every change, also of the transform and the layer,
/// counts from the next query or step on.
class Collider : public PhysicsComponent
{
    RECORD(Collider)

    Collider();
    ~Collider() override;

    /// A trigger stops nothing; it reports what overlaps it.
    bool IsTrigger() const { return _isTrigger; }
    void SetTrigger(bool isTrigger);
    Ref<PhysicsMaterial> Material() const { return _material; }
    void SetMaterial(Ref<PhysicsMaterial> material) { _material = material; }

    /// Null for a static collider.
    RigidBody* Body() const;
    /// Also valid while the collider is not running.
    Bounds WorldBounds() const;
    /// Adds three corners in the world for each triangle of the surface; a round shape counts as its box.
    void AppendTriangles(std::vector<Vector3>& corners) const;

protected:
    /// Call it after each change of size.
    void Reshape();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class RigidBody;
    friend class Simulation::Shape;

    /// The geometry at a world scale.
    virtual Simulation::ShapeForm FormAt(Vector3 scale) const = 0;

    void OnTransformChanged() override;
    void OnParentChanged() override;
    void OnLayerChanged() override;

    bool _isTrigger = false;
    Ref<PhysicsMaterial> _material;
    /// Exists while the collider runs.
    std::unique_ptr<Simulation::Shape> _shape;
    /// The search tree of its mesh, which takes too long to build again whenever it is switched on.
    std::shared_ptr<Simulation::TriangleTree> _tree;
};

/// A collider that is given by a few numbers around a centre.
class PrimitiveCollider : public Collider
{
    RECORD(PrimitiveCollider)

    Vector3 Center() const { return _center; }

protected:
    explicit PrimitiveCollider(Vector3 center) : _center(center) {}

private:
    Vector3 _center;
};

class BoxCollider final : public PrimitiveCollider
{
    OBJECT_TYPE(BoxCollider)

    explicit BoxCollider(Vector3 size = Vector3::One, Vector3 center = {}) : PrimitiveCollider(center), _size(size) {}

    Vector3 Size() const { return _size; }
    void SetSize(Vector3 size);

private:
    Simulation::ShapeForm FormAt(Vector3 scale) const override;

    Vector3 _size;
};

/// Stays round under an uneven scale: the largest axis counts.
class SphereCollider final : public PrimitiveCollider
{
    OBJECT_TYPE(SphereCollider)

    explicit SphereCollider(float radius = 0.5f, Vector3 center = {}) : PrimitiveCollider(center), _radius(radius) {}

    float Radius() const { return _radius; }
    void SetRadius(float radius);

private:
    Simulation::ShapeForm FormAt(Vector3 scale) const override;

    float _radius;
};

enum class CapsuleAxis
{
    X,
    Y,
    Z,
};
DESCRIBE_ENUM(CapsuleAxis, X, Y, Z)

class CapsuleCollider : public PrimitiveCollider
{
    OBJECT_TYPE(CapsuleCollider)

    explicit CapsuleCollider(float radius = 0.5f, float height = 2, Vector3 center = {},
                             CapsuleAxis axis = CapsuleAxis::Y)
        : PrimitiveCollider(center), _radius(radius), _height(height), _axis(axis)
    {
    }

    float Radius() const { return _radius; }
    void SetRadius(float radius);
    /// From tip to tip.
    float Height() const { return _height; }
    void SetHeight(float height);
    CapsuleAxis Axis() const { return _axis; }

protected:
    Simulation::ShapeForm FormAt(Vector3 scale) const override;

private:
    float _radius;
    float _height;
    CapsuleAxis _axis;
};

/// The triangles of a mesh; it follows changes of the mesh. Rays and wheels meet only their front.
class MeshCollider final : public Collider
{
    OBJECT_TYPE(MeshCollider)

    explicit MeshCollider(Ref<Mesh> mesh = nullptr, bool isConvex = false) : _mesh(mesh), _isConvex(isConvex) {}

    Ref<Mesh> GetMesh() const { return _mesh; }
    void SetMesh(Ref<Mesh> mesh);
    /// Whether the hull around the mesh is used instead. It always is for a trigger and on a dynamic body.
    bool IsConvex() const { return _isConvex; }
    void SetConvex(bool isConvex);

private:
    Simulation::ShapeForm FormAt(Vector3 scale) const override;

    Ref<Mesh> _mesh;
    bool _isConvex;
};
}

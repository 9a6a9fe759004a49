#pragma once

#include "Engine/Physics/Simulation/Bullet.h"
#include "Engine/Physics/Simulation/ShapeForm.h"

#include <map>
#include <memory>
#include <tuple>

namespace Engine::Simulation
{
class TriangleTree;

/// Whether there is anything to build a tree or a hull of.
bool HasTriangles(const Mesh& mesh, Vector3 scale);
/// The slow part of making a tree. Any thread may call it; it is done once, at the latest when the tree is needed.
void Build(TriangleTree& tree);

/// Lets the colliders that use one mesh at one scale share its search tree.
class TriangleTreeCache
{
public:
    std::shared_ptr<TriangleTree> Get(const Mesh& mesh, Vector3 scale);

private:
    using Key = std::tuple<uint32_t, uint32_t, uint64_t, float, float, float>;

    std::map<Key, std::weak_ptr<TriangleTree>> _trees;
    size_t _sizeAfterPruning = 0;
};

/// A form as the library takes it.
class Solid
{
public:
    /// Null for a mesh without triangles and for sizes that are not finite.
    static std::unique_ptr<Solid> Make(const ShapeForm& form, TriangleTreeCache& trees);
    /// Makes boxes and round shapes.
    explicit Solid(const ShapeForm& form);
    ~Solid();

    btCollisionShape& Geometry() const { return *_geometry; }
    const std::shared_ptr<TriangleTree>& Tree() const { return _tree; }
    /// Null for triangles and heights.
    const btConvexShape* Convex() const
    {
        return _geometry->isConvex() ? static_cast<const btConvexShape*>(_geometry.get()) : nullptr;
    }
    /// The box around it, in its own space.
    const btVector3& Middle() const { return _middle; }
    const btVector3& HalfSize() const { return _halfSize; }

private:
    Solid(std::unique_ptr<btCollisionShape> geometry, std::shared_ptr<TriangleTree> tree);

    std::shared_ptr<TriangleTree> _tree;
    std::unique_ptr<btCollisionShape> _geometry;
    btVector3 _middle;
    btVector3 _halfSize;
};
}

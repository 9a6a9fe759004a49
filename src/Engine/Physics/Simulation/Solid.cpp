/*
 * Turns a form into the geometry that Bullet collides with and measures the box around it once.
 * Boxes, round shapes, hulls and height fields get geometry of their own, while triangle colliders
 * of one mesh version and scale share a scaled copy and its search tree. The cache holds such a
 * tree only weakly; the solids that use it keep it alive.
 */
#include "Engine/Physics/Simulation/Solid.h"

#include "Engine/Geometry/Mesh.h"
#include "Engine/Physics/Simulation/HeightShape.h"

#include <mutex>

namespace Engine::Simulation
{
/// A scaled copy of a mesh's triangles, in their order, with the tree that finds them.
class TriangleTree
{
public:
    TriangleTree(const Mesh& mesh, Vector3 scale) : _indices(mesh.Indices().begin(), mesh.Indices().end())
    {
        _positions.reserve(mesh.Positions().size());
        for (const Vector3 position : mesh.Positions())
            _positions.push_back(Scale(position, scale));
        // An odd number of negative axes turns the triangles inside out, so two corners trade
        // places: at scale (-1, 1, 1) the corners 0, 1, 2 become 0, 2, 1. Two negative axes cancel
        // out.
        const bool isMirrored = scale.X * scale.Y * scale.Z < 0;
        for (size_t i = 0; isMirrored && i < _indices.size(); i += 3)
            std::swap(_indices[i + 1], _indices[i + 2]);

        // Bullet keeps pointers into both vectors, so neither may change afterwards.
        _triangles =
            std::make_unique<btTriangleIndexVertexArray>(mesh.TriangleCount(), _indices.data(), 3 * sizeof(int),
                                                         _positions.size(), &_positions[0].X, sizeof(Vector3));
    }

    void Build()
    {
        // A second caller waits here until the first has finished, so the tree is complete on
        // return. The stored box spares each later geometry a pass over the vertices.
        std::call_once(_built, [this] {
            btVector3 min, max;
            _triangles->calculateAabbBruteForce(min, max);
            _triangles->setPremadeAabb(min, max);
            _tree.build(_triangles.get(), true, min, max);
        });
    }

    /// Each collider has a shape of its own, so that a contact leads back to it.
    std::unique_ptr<btCollisionShape> MakeGeometry()
    {
        Build();
        // The last argument stops Bullet from building a tree for this shape alone. The shared one
        // is only borrowed and must outlive the geometry.
        auto geometry = std::make_unique<btBvhTriangleMeshShape>(_triangles.get(), true, false);
        geometry->setOptimizedBvh(&_tree);
        return geometry;
    }

private:
    std::vector<Vector3> _positions;
    std::vector<int> _indices;
    std::unique_ptr<btTriangleIndexVertexArray> _triangles;
    btOptimizedBvh _tree;
    std::once_flag _built;
};

bool HasTriangles(const Mesh& mesh, Vector3 scale)
{
    return mesh.TriangleCount() > 0 && Scale(mesh.GetBounds().Size, scale).IsFinite();
}

void Build(TriangleTree& tree)
{
    tree.Build();
}

namespace
{
/// Distances are measured between inner cores; a shape is its core and this much around it. It rounds a box's edges.
constexpr float BoxMargin = 0.02f;
constexpr float HullMargin = 0.01f;
constexpr float SmallestHalfSize = 0.001f;

std::unique_ptr<btCollisionShape> MakeRound(const btVector3& halfSize)
{
    // The longest axis carries the straight part and the shortest gives the radius: half sizes
    // (0.3, 0.9, 0.3) make an upright capsule of radius 0.3 and straight length 1.2.
    const int axis = halfSize.maxAxis();
    const float radius = halfSize[halfSize.minAxis()];
    const float straightLength = 2 * (halfSize[axis] - radius);
    if (straightLength == 0)
        return std::make_unique<btSphereShape>(radius);
    if (axis == 0)
        return std::make_unique<btCapsuleShapeX>(radius, straightLength);
    if (axis == 1)
        return std::make_unique<btCapsuleShape>(radius, straightLength);
    return std::make_unique<btCapsuleShapeZ>(radius, straightLength);
}

std::unique_ptr<btCollisionShape> MakePrimitive(const ShapeForm& form)
{
    const btVector3 halfSize = ToBullet(Max(form.HalfSize, Vector3::One * SmallestHalfSize));
    if (form.Kind == ShapeForm::Kinds::Round)
        return MakeRound(halfSize);
    auto box = std::make_unique<btBoxShape>(halfSize);
    // The core must keep some thickness: a half size of 0.01 gets a margin of 0.005, and the full
    // 0.02 applies from 0.04 up. The outer size stays the same.
    box->setMargin(std::min(BoxMargin, halfSize[halfSize.minAxis()] / 2));
    return box;
}

std::unique_ptr<btCollisionShape> MakeHull(const Mesh& mesh, Vector3 scale)
{
    auto hull = std::make_unique<btConvexHullShape>();
    for (const Vector3 position : mesh.Positions())
        hull->addPoint(ToBullet(Scale(position, scale)), false);
    hull->optimizeConvexHull();
    hull->setMargin(HullMargin);
    hull->recalcLocalAabb();
    return hull;
}
}

std::shared_ptr<TriangleTree> TriangleTreeCache::Get(const Mesh& mesh, Vector3 scale)
{
    // Dead entries are swept out only when the map has more than doubled since the last sweep:
    // with 10 left over, the next one comes at 21.
    if (_trees.size() > 2 * _sizeAfterPruning)
    {
        std::erase_if(_trees, [](const auto& entry) { return entry.second.expired(); });
        _sizeAfterPruning = _trees.size();
    }

    const ObjectId id = mesh.GetObjectId();
    // The version makes an edited mesh miss its old tree. An absent key yields an empty pointer,
    // which fails to lock just like an expired one.
    std::weak_ptr<TriangleTree>& known = _trees[{id.Slot, id.Generation, mesh.Version(), scale.X, scale.Y, scale.Z}];
    std::shared_ptr<TriangleTree> tree = known.lock();
    if (!tree)
        known = tree = std::make_shared<TriangleTree>(mesh, scale);
    return tree;
}

std::unique_ptr<Solid> Solid::Make(const ShapeForm& form, TriangleTreeCache& trees)
{
    if (form.Kind == ShapeForm::Kinds::Heights)
        return std::unique_ptr<Solid>(form.Heights ? new Solid(std::make_unique<HeightShape>(form.Heights), nullptr)
                                                   : nullptr);
    if (!form.IsOfMesh())
        return form.HalfSize.IsFinite() ? std::make_unique<Solid>(form) : nullptr;

    const Mesh* mesh = form.Source.Get();
    if (!mesh || !HasTriangles(*mesh, form.MeshScale))
        return nullptr;
    if (form.Kind == ShapeForm::Kinds::Hull)
        return std::unique_ptr<Solid>(new Solid(MakeHull(*mesh, form.MeshScale), nullptr));
    const std::shared_ptr<TriangleTree> tree = trees.Get(*mesh, form.MeshScale);
    return std::unique_ptr<Solid>(new Solid(tree->MakeGeometry(), tree));
}

Solid::Solid(const ShapeForm& form) : Solid(MakePrimitive(form), nullptr) {}

// The geometry points into the tree, so it is declared after it and destroyed first.
Solid::Solid(std::unique_ptr<btCollisionShape> geometry, std::shared_ptr<TriangleTree> tree)
    : _tree(std::move(tree)), _geometry(std::move(geometry))
{
    const Extent extent = Extent::Of(*_geometry, btTransform::getIdentity());
    _middle = (extent.Min + extent.Max) / 2;
    _halfSize = (extent.Max - extent.Min) / 2;
}

Solid::~Solid() = default;
}

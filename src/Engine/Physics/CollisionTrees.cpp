/*
 * Collects the search trees of the mesh colliders at their current scales, then builds them
 * together in one background task and waits for it.
 */
#include "Engine/Physics/CollisionTrees.h"

#include "Engine/Geometry/Mesh.h"
#include "Engine/Physics/Simulation/PhysicsWorld.h"
#include "Engine/Physics/Simulation/Shape.h"
#include "Engine/Scene/Transform.h"
#include "Engine/Tasks/Waits.h"

namespace Engine::Physics
{
using namespace Simulation;

Task<> PrepareInBackground(std::vector<Ref<MeshCollider>> colliders)
{
    std::vector<std::shared_ptr<TriangleTree>> trees;
    for (const Ref<MeshCollider>& collider : colliders)
    {
        // Null references and colliders marked convex are passed over, as is a collider without a
        // mesh.
        const Mesh* mesh = collider && !collider->IsConvex() ? collider->GetMesh().Get() : nullptr;
        if (mesh && HasTriangles(*mesh, collider->GetTransform().Scale()))
            Shape::KeepTree(*collider, trees.emplace_back(
                                           PhysicsWorld::Get().Trees().Get(*mesh, collider->GetTransform().Scale())));
    }
    if (trees.empty())
        co_return;
    // The lambda copies the vector, so its shared pointers keep the trees alive for as long as the
    // task holds them.
    const Task<> building = RunInBackground([trees] {
        for (const std::shared_ptr<TriangleTree>& tree : trees)
            Build(*tree);
    });
    co_await building;
}
}

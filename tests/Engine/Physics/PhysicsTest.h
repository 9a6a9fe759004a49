/*
 * Builds the small scenes of the physics tests. Place makes a posed object, AddBlock gives it a
 * box collider, and AddCrate adds a body to such a block, so a crate is a block that moves. Mesh
 * colliders get meshes that the fixture owns, and the floor is one of them.
 */
#pragma once

#include "Engine/Base/Time.h"
#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Scene/SceneObject.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

namespace Testing
{
using namespace Engine;

class PhysicsTest : public EngineTest
{
protected:
    static SceneObject& Place(std::string name, Vector3 position, Quaternion rotation = {},
                              SceneObject* parent = nullptr)
    {
        SceneObject& object = SceneObject::Create(std::move(name), parent);
        object.GetTransform().SetLocalPose(position, rotation);
        return object;
    }

    static BoxCollider& AddBlock(Vector3 position, Vector3 size = Vector3::One, Quaternion rotation = {})
    {
        return Place("Block", position, rotation).AddComponent<BoxCollider>(size);
    }

    static RigidBody& AddCrate(Vector3 position, Vector3 size = Vector3::One)
    {
        // The 10 is the mass, so an impulse of 10 changes the speed by 1.
        return AddBlock(position, size).GetSceneObject().AddComponent<RigidBody>(10.0f);
    }

    MeshCollider& AddMesh(MeshData data, Vector3 position = {})
    {
        // The collider is given a bare pointer. Each mesh has its own allocation, so its address
        // holds when the vector grows.
        _meshes.push_back(std::make_unique<Mesh>(std::move(data)));
        return Place("Mesh", position).AddComponent<MeshCollider>(_meshes.back().get());
    }

    /// Level squares of two triangles each, around the origin, row by row along z.
    static MeshData Tiles(int across, int along, float size)
    {
        MeshBuilder builder;
        // With 20 by 20 squares of size 2 the corners run from -20 to 20. The order of a quad's
        // corners makes its upper side the front.
        for (int row = 0; row < along; ++row)
            for (int column = 0; column < across; ++column)
                builder.At(Vector3{column - across / 2.0f, 0, row - along / 2.0f} * size)
                    .AddQuad({0, 0, 0}, {0, 0, size}, {size, 0, size}, {size, 0, 0});
        return builder.Take();
    }

    /// Its top is at height 0.
    MeshCollider& AddFloor() { return AddMesh(Tiles(20, 20, 2)); }

    DisposableGroup _subscriptions;

private:
    std::vector<std::unique_ptr<Mesh>> _meshes;
};
}

#pragma once

#include "Engine/Geometry/Mesh.h"
#include "Engine/Rendering/Visuals/Visual.h"

namespace Engine
{
/// Shows a mesh at its object.
class MeshVisual : public Visual
{
    OBJECT_TYPE(MeshVisual)

    /// The box around it in the world.
    Bounds WorldBounds() const;

    Ref<Engine::Mesh> Mesh;

private:
    void AddTo(DrawList& list) override;
    std::optional<Bounds> FixedBounds() const override;
};

/// Shows a mesh at many places that need no scene objects: route marks, grass, a crowd.
class InstancedVisual final : public MeshVisual
{
    OBJECT_TYPE(InstancedVisual)

    struct Instance
    {
        /// In the world.
        Matrix4 Placement;
        Color Tint;
    };
    std::vector<Instance> Instances;

private:
    void AddTo(DrawList& list) override;
};

/// Shows a mesh that is bent by bones.
class SkinnedVisual final : public MeshVisual
{
    OBJECT_TYPE(SkinnedVisual)

    static constexpr size_t MaxBones = 60;

    /// Fills `Bones` with objects below this one, named and placed like the mesh's skeleton. Those that are missing
    /// are made, so a template lists only the ones it refers to. Happens at creation if no bones are given.
    void BuildSkeleton();

    /// In the order of the mesh's bind poses. A missing bone leaves its vertices as they were modelled.
    std::vector<Ref<Transform>> Bones;

private:
    void OnCreated() override;
    void AddTo(DrawList& list) override;

    /// From the mesh's space to the world, for each bone.
    std::vector<Matrix4> _poses;
};
}

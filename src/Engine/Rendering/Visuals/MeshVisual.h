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
    std::optional<Bounds> FixedBounds() override;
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
    /// While it is held the bones are not read, and their last pose moves with this object. Releasing it for one frame
    /// takes a new pose.
    void HoldPose(bool isHeld);
    /// Draws the bones below `trunk` at their joints, also while physics pulls those apart. None for where they are.
    void KeepJointed(const Ref<Transform>& trunk) { _jointedTrunk = trunk; }

    /// In the order of the mesh's bind poses. A missing bone leaves its vertices as they were modelled.
    std::vector<Ref<Transform>> Bones;

private:
    void OnCreated() override;
    void AddTo(DrawList& list) override;

    void ReadBones();
    void FindPlaces();

    /// From the bone's own space to the world, for each bone.
    std::vector<Matrix4> _places;
    /// From the mesh's space to the world, for each bone; the box around the bent mesh; and this object's place then.
    std::vector<Matrix4> _poses;
    Bounds _reach;
    Matrix4 _posedAt;
    bool _isPoseHeld = false;
    Ref<Transform> _jointedTrunk;
    /// The same bones at this object's present place.
    std::vector<Matrix4> _carriedPoses;
};
}

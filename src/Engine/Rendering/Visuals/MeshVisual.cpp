/*
 * Hands meshes to a draw list: once at the object, once for each instance, or bent by a matrix for
 * each bone. For a skinned mesh the data goes from the bones' transforms to `_places`, with the
 * bind poses to `_poses`, and then to the list with the box they reach. While a pose is held, the
 * stored `_poses`, `_reach` and `_posedAt` take the place of the bones.
 */
#include "Engine/Rendering/Visuals/MeshVisual.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Rendering/DrawList.h"
#include "Engine/Scene/SceneObject.h"

namespace Engine
{
DESCRIBE_TYPE(MeshVisual, Visual, FIELD(Mesh));
DESCRIBE_TYPE(InstancedVisual, MeshVisual);
DESCRIBE_TYPE(SkinnedVisual, MeshVisual, FIELD(Bones));

Bounds MeshVisual::WorldBounds() const
{
    return (Mesh ? Mesh->GetBounds() : Bounds()).Transformed(GetTransform().LocalToWorld());
}

void MeshVisual::AddTo(DrawList& list)
{
    if (Mesh)
        list.Add(*this, {.Mesh = *Mesh, .Placement = GetTransform().LocalToWorld()});
}

std::optional<Bounds> MeshVisual::FixedBounds()
{
    // The derived kinds draw elsewhere than at their objects.
    const bool isFixed = Mesh && GetSceneObject().IsStatic() && GetType() == &RegisteredType;
    return isFixed ? std::optional(WorldBounds()) : std::nullopt;
}

void InstancedVisual::AddTo(DrawList& list)
{
    if (!Mesh)
        return;
    for (const Instance& instance : Instances)
        list.Add(*this, {.Mesh = *Mesh, .Placement = instance.Placement, .Tint = instance.Tint});
}

void SkinnedVisual::OnCreated()
{
    if (Bones.empty())
        BuildSkeleton();
}

void SkinnedVisual::BuildSkeleton()
{
    Bones.clear();
    if (!Mesh)
        return;
    for (const RestingBone& bone : Mesh->Data().Skeleton)
    {
        // Parents are found by their index in `Bones`, so the skeleton has to list a parent before
        // its children. A bone without one hangs on this object.
        SceneObject& parent = bone.Parent ? Bones[*bone.Parent]->GetSceneObject() : GetSceneObject();
        SceneObject* const listed = parent.FindChild(bone.Name);
        Transform& joint = (listed ? *listed : SceneObject::Create(bone.Name, &parent)).GetTransform();
        // Joints that were there already are put into the resting pose too.
        joint.SetLocalPose(bone.Position, bone.Rotation);
        joint.SetLocalScale(bone.Scale);
        Bones.emplace_back(&joint);
    }
}

void SkinnedVisual::AddTo(DrawList& list)
{
    if (!Mesh)
        return;
    const std::vector<Matrix4>& bindPoses = Mesh->Data().BindPoses;
    const Matrix4& unbent = GetTransform().LocalToWorld();
    if (Mesh->Data().Skin.empty())
        return list.Add(*this, {.Mesh = *Mesh, .Placement = unbent});
    if (bindPoses.size() > MaxBones)
    {
        LogSink::Error(
            Format("{0}: expected at most {1} bones, got {2}", GetSceneObject().Path(), MaxBones, bindPoses.size()));
        // Without its mesh the visual returns early next time, so the error is not logged again
        // for every picture.
        Mesh = nullptr;
        return;
    }

    // Empty poses mean that there is nothing to hold yet, so the bones are read once even while
    // held.
    if (!_isPoseHeld || _poses.empty())
    {
        ReadBones();
        return list.Add(*this, {.Mesh = *Mesh, .Bones = _poses, .Reach = &_reach});
    }
    // Takes back the place where the pose was read, then applies the present one. If the object
    // went from x = 3 to x = 5 without turning, a bone read at x = 4 is drawn at x = 6.
    const Matrix4 carried = unbent * _posedAt.Inverse();
    _carriedPoses.clear();
    for (const Matrix4& pose : _poses)
        _carriedPoses.push_back(carried * pose);
    const Bounds reach = _reach.Transformed(carried);
    list.Add(*this, {.Mesh = *Mesh, .Bones = _carriedPoses, .Reach = &reach});
}

void SkinnedVisual::HoldPose(bool isHeld)
{
    _isPoseHeld = isHeld;
    if (!isHeld)
        _poses.clear();
}

void SkinnedVisual::ReadBones()
{
    const std::vector<Matrix4>& bindPoses = Mesh->Data().BindPoses;
    _posedAt = GetTransform().LocalToWorld();
    FindPlaces();
    // A vertex lies between the places its bones would take it to, so inside the box around all of those.
    _poses.clear();
    std::optional<Bounds> reach;
    for (size_t i = 0; i < bindPoses.size(); ++i)
    {
        // A missing bone moves its vertices with the object alone, as no bind pose is applied.
        _poses.push_back(i < Bones.size() && Bones[i] ? _places[i] * bindPoses[i] : _posedAt);
        const Bounds moved = Mesh->GetBounds().Transformed(_poses.back());
        reach = reach.value_or(moved);
        reach->Encapsulate(moved);
    }
    _reach = reach.value_or(Bounds());
}

void SkinnedVisual::FindPlaces()
{
    _places.clear();
    for (const Ref<Transform>& bone : Bones)
        _places.push_back(bone ? bone->LocalToWorld() : Matrix4::Identity);
    const std::vector<RestingBone>& skeleton = Mesh->Data().Skeleton;
    // Bones and skeleton are matched by index below, which needs lists of equal length.
    if (!_jointedTrunk || skeleton.size() != Bones.size())
        return;
    // Rebuilds each bone from its parent's place, its resting offset and its present rotation. A
    // joint that rests 0.4 m from its parent and was pulled to 0.5 m is drawn at 0.4 m again.
    // Going in skeleton order means that the parent's place is already corrected; the trunk keeps
    // its own.
    for (size_t i = 0; i < skeleton.size(); ++i)
        if (skeleton[i].Parent && Bones[i] && Bones[i] != _jointedTrunk &&
            Bones[i]->GetSceneObject().IsBelow(_jointedTrunk->GetSceneObject()))
            _places[i] = _places[*skeleton[i].Parent] *
                         Matrix4::FromPose(skeleton[i].Position, Bones[i]->LocalRotation(), skeleton[i].Scale);
}
}

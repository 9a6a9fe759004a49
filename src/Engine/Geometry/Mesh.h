#pragma once

#include "Engine/Base/Bounds.h"
#include "Engine/Base/Color.h"
#include "Engine/Base/Matrix4.h"
#include "Engine/Scene/Asset.h"

#include <span>
#include <vector>

namespace Engine
{
/// The bones that move one vertex. The weights add up to 1.
struct BoneWeights
{
    std::array<uint8_t, 4> Bones{};
    Vector4 Weights{1, 0, 0, 0};
};

/// One bone of a skeleton at rest, in the space of its parent.
struct RestingBone
{
    std::string Name;
    /// An earlier bone; none for one that hangs on the mesh's object.
    std::optional<uint8_t> Parent;
    Vector3 Position;
    Quaternion Rotation;
    Vector3 Scale = Vector3::One;
};

/// Triangles as plain data. Every list of vertex values is either empty or as long as `Positions`.
struct MeshData
{
    std::vector<Vector3> Positions;
    std::vector<Vector3> Normals;
    /// (0, 0) is the lower left corner of a texture.
    std::vector<Vector2> Uvs;
    std::vector<Color> Colors;
    std::vector<BoneWeights> Skin;
    /// Three for each triangle, clockwise as seen from its front.
    std::vector<uint32_t> Indices;
    /// Where in `Indices` the second and each further section begins. A renderer has one material for each section.
    std::vector<uint32_t> SectionStarts;
    /// For each bone, from the mesh's space to the bone's in the pose the mesh was modelled in.
    std::vector<Matrix4> BindPoses;
    /// Those bones, if the mesh brings them along.
    std::vector<RestingBone> Skeleton;

    /// Throws `std::invalid_argument` if the lists do not fit together.
    void Validate() const;
    /// Gives each vertex the mean normal of the triangles that share it, by area.
    void RecalculateNormals();
};

/// Geometry for renderers and colliders. It knows nothing of the graphics device: users compare `Version`.
class Mesh : public Asset
{
    OBJECT_TYPE(Mesh)

    Mesh() = default;
    explicit Mesh(MeshData data);

    const MeshData& Data() const { return _data; }
    const std::vector<Vector3>& Positions() const { return _data.Positions; }
    const std::vector<uint32_t>& Indices() const { return _data.Indices; }
    int TriangleCount() const { return static_cast<int>(_data.Indices.size() / 3); }
    int SectionCount() const { return static_cast<int>(_data.SectionStarts.size()) + 1; }
    std::span<const uint32_t> SectionIndices(int section) const;
    /// Follows every change.
    const Bounds& GetBounds() const { return _bounds; }

    /// Keeps what it had if `Validate` throws.
    void SetData(MeshData data);
    void Clear() { SetData({}); }
    void RecalculateNormals();

    /// Grows with every change.
    uint64_t Version() const { return _version; }
    /// From now on its changes count as watched ones.
    void Watch() const { _isWatched = true; }
    /// How many there were: while it stays the same, no watched mesh needs to be looked at.
    static uint64_t WatchedChanges();

private:
    void NoteChange();

    MeshData _data;
    Bounds _bounds;
    uint64_t _version = 0;
    mutable bool _isWatched = false;
};
}

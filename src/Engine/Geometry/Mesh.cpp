/*
 * Checks triangle data, derives bounds and normals from it, and numbers its changes. New data
 * passes `Validate` before a mesh can be used with it, and `SetData` and `RecalculateNormals` end
 * in `NoteChange`. That draws on counters shared by all meshes, so that users can compare one
 * number rather than the data.
 */
#include "Engine/Geometry/Mesh.h"

#include "Engine/Base/Format.h"

#include <utility>

namespace Engine
{
DESCRIBE_TYPE(Mesh, Asset);

namespace
{
/// 0 is left to meshes that were never filled.
constinit uint64_t latestVersion = 1;
// One sum for all watched meshes together.
constinit uint64_t watchedChanges = 0;

Bounds BoundsOf(std::span<const Vector3> points)
{
    if (points.empty())
        return {};
    Vector3 min = points[0];
    Vector3 max = min;
    for (const Vector3 point : points)
    {
        min = Min(min, point);
        max = Max(max, point);
    }
    return Bounds::FromMinMax(min, max);
}
}

void MeshData::Validate() const
{
    const size_t count = Positions.size();
    for (const size_t size : {Normals.size(), Uvs.size(), Colors.size(), Skin.size()})
        if (size != 0 && size != count)
            throw std::invalid_argument(Format("A mesh of {0} vertices has a list of {1} values", count, size));
    if (Indices.size() % 3 != 0)
        throw std::invalid_argument(Format("A mesh has {0} indices, not three for each triangle", Indices.size()));
    for (const uint32_t index : Indices)
        if (index >= count)
            throw std::invalid_argument(Format("A mesh of {0} vertices has the index {1}", count, index));

    uint32_t previous = 0;
    // Starts may repeat, which leaves a section empty: 6, 6 passes, but 6, 3 does not.
    for (const uint32_t start : SectionStarts)
        if (start < std::exchange(previous, start) || start > Indices.size() || start % 3 != 0)
            throw std::invalid_argument(Format("A mesh section cannot begin at index {0}", start));
    for (const BoneWeights& vertex : Skin)
        for (const uint8_t bone : vertex.Bones)
            if (bone >= BindPoses.size())
                throw std::invalid_argument(Format("A mesh of {0} bones uses bone {1}", BindPoses.size(), bone));
    for (size_t bone = 0; bone < Skeleton.size(); ++bone)
        if (Skeleton[bone].Parent >= bone)
            throw std::invalid_argument(Format("The bone {0} of a mesh comes before its parent", Skeleton[bone].Name));
}

void MeshData::RecalculateNormals()
{
    Normals.assign(Positions.size(), Vector3::Zero);
    for (size_t i = 0; i + 2 < Indices.size(); i += 3)
    {
        const Vector3 first = Positions.at(Indices[i]);
        // The cross product is twice as long as the triangle's area, so adding it up weighs the
        // triangles without a further step.
        const Vector3 area = Cross(Positions.at(Indices[i + 1]) - first, Positions.at(Indices[i + 2]) - first);
        for (size_t corner = i; corner < i + 3; ++corner)
            Normals[Indices[corner]] += area;
    }
    // Not `Normalized`: the areas of small triangles are below its limit.
    for (Vector3& normal : Normals)
        normal = normal.Length() > 0 ? normal / normal.Length() : Vector3::Up;
}

// It takes no new version, as nobody holds an older state of it.
Mesh::Mesh(MeshData data) : _data(std::move(data)), _bounds(BoundsOf(_data.Positions)), _version(latestVersion)
{
    // Throwing here leaves no mesh behind. The bounds were taken before, but they need nothing of
    // the other lists.
    _data.Validate();
}

std::span<const uint32_t> Mesh::SectionIndices(int section) const
{
    // The first section has no entry: with the starts 6 and 12, section 1 covers the indices 6 to
    // 11.
    const size_t begin = section == 0 ? 0 : _data.SectionStarts.at(section - 1);
    const size_t end = section + 1 < SectionCount() ? _data.SectionStarts[section] : _data.Indices.size();
    return std::span(_data.Indices).subspan(begin, end - begin);
}

void Mesh::SetData(MeshData data)
{
    // Must come before the move, while the old data is still in place.
    data.Validate();
    _data = std::move(data);
    _bounds = BoundsOf(_data.Positions);
    NoteChange();
}

void Mesh::RecalculateNormals()
{
    _data.RecalculateNormals();
    NoteChange();
}

void Mesh::NoteChange()
{
    // The counter is shared, so a change gives a number that no mesh has had before.
    _version = ++latestVersion;
    watchedChanges += _isWatched;
}

uint64_t Mesh::WatchedChanges()
{
    return watchedChanges;
}
}

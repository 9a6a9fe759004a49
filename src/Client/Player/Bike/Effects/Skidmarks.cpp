/*
 * Draws tyre marks as strips of quads. Each accepted point becomes a section in a fixed ring of
 * slots, and a section that continues a strip also gets a quad, kept at the same slot number in
 * the vertex arrays of its ground's mesh. Adding a point changes and flags those arrays; the late
 * frame hands the flagged ones to the meshes, once however many points came in.
 */
#include "Client/Player/Bike/Effects/Skidmarks.h"

#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE(SkidMarkGroundVFXData, FIELD(Color), FIELD(Material));
DESCRIBE_TYPE(Skidmarks, Component, FIELD(_vfxDatas), FIELD(_skidmarksDefaultMaterial), FIELD(_maxMarks),
              FIELD(_groundOffset), FIELD(_minDistance), FIELD(_maxOpacity));

namespace
{
constexpr float FaintestOpacity = 0.2f;
/// A strip breaks at this many times the least squared distance.
constexpr float LongestGap = 10;
// Corners 0 and 1 are the left and right of the older section, 2 and 3 those of the newer; both
// triangles wind the same way.
constexpr std::array<uint32_t, 6> QuadCorners{0, 2, 1, 2, 3, 1};
}

void Skidmarks::OnCreated()
{
    // Sections hold world positions and the visuals hang under this object, so any other pose
    // would shift the marks.
    GetTransform().SetPose(Vector3::Zero, Quaternion::Identity);
    SetMaxValue(_maxMarks);
}

void Skidmarks::SetMaxValue(int maxValue)
{
    _maxMarks = std::max(maxValue, 0);
    _markIndex = 0;
    _sections.assign(_maxMarks, {});
    for (auto& [groundType, data] : _groundTypeDatas)
        data.Quads = {};
}

int Skidmarks::AddSkidMark(const SkidPoint& point, float opacity, int lastIndex)
{
    const SkidMarkGroundVFXData* const looks = _vfxDatas.Find(point.GroundType);
    // The negated comparison refuses a NaN opacity too.
    if (!looks || !(opacity >= FaintestOpacity))
        return NoSection;
    Color color = looks->Color;
    color.A = std::min(opacity, 1.0f);
    return AddSkidMark(point, color, lastIndex);
}

int Skidmarks::AddSkidMark(const SkidPoint& point, Color color, int lastIndex)
{
    if (color.A <= 0 || _sections.empty())
        return NoSection;
    color.A *= _maxOpacity;
    MarkSection section{.Position = point.Position + point.Normal * _groundOffset,
                        .Normal = point.Normal,
                        .Color = color,
                        .GroundType = point.GroundType};

    // The caller's index may date from before the ring was made smaller; outside the ring it
    // counts as no last section.
    MarkSection* last = lastIndex >= 0 && lastIndex < std::ssize(_sections) ? &_sections[lastIndex] : nullptr;
    const Vector3 way = last ? section.Position - last->Position : Vector3::Zero;
    const float least = _minDistance * _minDistance;
    if (last && Dot(way, way) < least)
        return lastIndex;

    // Must come before the slot is overwritten: the old section tells which ground's mesh holds
    // the quad.
    EraseQuad(_markIndex);
    if (last && Dot(way, way) <= LongestGap * least)
    {
        const Vector3 half = Cross(way, point.Normal).Normalized() * (point.MarkWidth / 2);
        section.LastIndex = lastIndex;
        section.Left = section.Position + half;
        section.Right = section.Position - half;
        // The first section of a strip had no direction yet.
        if (last->LastIndex == NoSection)
            std::tie(last->Left, last->Right) = std::tie(section.Left, section.Right);
        WriteQuad(_markIndex, *last, section);
    }
    _sections[_markIndex] = section;
    return std::exchange(_markIndex, (_markIndex + 1) % _maxMarks);
}

void Skidmarks::WriteQuad(int slot, const MarkSection& last, const MarkSection& section)
{
    MarkGroundTypeData& data = DataOf(section.GroundType);
    MeshData& quads = data.Quads;
    const uint32_t first = 4 * slot;
    // The arrays grow only to the highest slot this ground has used. Slots skipped on the way get
    // vertices at the present mark rather than at the origin, and zero indices, which draw
    // nothing.
    if (const size_t count = first + 4; quads.Positions.size() < count)
    {
        quads.Positions.resize(count, section.Position);
        quads.Normals.resize(count);
        quads.Colors.resize(count);
        quads.Uvs.resize(count);
        quads.Indices.resize(QuadCorners.size() * (slot + 1));
    }
    for (uint32_t corner = 0; corner < 4; ++corner)
    {
        const bool isAhead = corner >= 2;
        const bool isRight = corner % 2 == 1;
        const MarkSection& end = isAhead ? section : last;
        quads.Positions[first + corner] = isRight ? end.Right : end.Left;
        quads.Normals[first + corner] = end.Normal;
        quads.Colors[first + corner] = end.Color;
        quads.Uvs[first + corner] = {isRight ? 1.0f : 0.0f, isAhead ? 1.0f : 0.0f};
    }
    // Slot 3 has vertices 12 to 15, and its indices 18 to 23 become 12, 14, 13, 14, 15, 13.
    for (size_t index = QuadCorners.size() * slot; const uint32_t corner : QuadCorners)
        quads.Indices[index++] = first + corner;
    data.IsChanged = true;
}

// A section with a LastIndex has a quad in its ground's mesh, and one without has none. Zeroed
// indices collapse both triangles onto vertex 0, so the vertices can stay.
void Skidmarks::EraseQuad(int slot)
{
    if (_sections[slot].LastIndex == NoSection)
        return;
    MarkGroundTypeData& data = DataOf(_sections[slot].GroundType);
    std::fill_n(data.Quads.Indices.begin() + std::ssize(QuadCorners) * slot, QuadCorners.size(), 0);
    data.IsChanged = true;
}

// Makes the mesh and its visual at a ground's first quad. The reference stays good when other
// grounds are added, as a std::map does not move its entries.
Skidmarks::MarkGroundTypeData& Skidmarks::DataOf(GroundPhysicMaterial groundType)
{
    MarkGroundTypeData& data = _groundTypeDatas[groundType];
    if (data.MarksMesh)
        return data;
    data.MarksMesh = std::make_unique<Mesh>();
    const SkidMarkGroundVFXData* const looks = _vfxDatas.Find(groundType);
    auto& visual = SceneObject::Create(std::string(EnumText(groundType)), &GetSceneObject()).AddComponent<MeshVisual>();
    visual.Mesh = data.MarksMesh.get();
    visual.Material = looks && looks->Material ? looks->Material : _skidmarksDefaultMaterial;
    visual.CastsShadows = false;
    return data;
}

void Skidmarks::OnLateFrame()
{
    for (auto& [groundType, data] : _groundTypeDatas)
        if (std::exchange(data.IsChanged, false))
            data.MarksMesh->SetData(data.Quads);
}

const Mesh* Skidmarks::MeshOf(GroundPhysicMaterial groundType) const
{
    const auto found = _groundTypeDatas.find(groundType);
    return found == _groundTypeDatas.end() ? nullptr : found->second.MarksMesh.get();
}
}

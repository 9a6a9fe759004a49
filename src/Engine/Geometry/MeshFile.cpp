// Files with the extension ".mesh": meshes that a tool made.

#include "Engine/Base/Bytes.h"
#include "Engine/Geometry/Mesh.h"
#include "Engine/Scene/AssetWriter.h"
#include "Engine/Scene/Catalogue.h"

namespace Engine
{
namespace
{
constexpr std::string_view FileMark = "MSH1";
constexpr int16_t NoParent = -1;

/// In the order of the file.
template <class Data, class Visit>
void VisitLists(Data& data, Visit visit)
{
    // `Write` and `Parse` both walk the lists through here, so a changed order or a list put in
    // between makes the meshes already saved unreadable.
    visit(data.Positions);
    visit(data.Normals);
    visit(data.Uvs);
    visit(data.Colors);
    visit(data.Skin);
    visit(data.Indices);
    visit(data.SectionStarts);
    visit(data.BindPoses);
}

std::optional<std::string> Write(const Asset& asset)
{
    // The exact type counts: a `ShapeMesh` is a `Mesh` too, but gets nothing here.
    if (typeid(asset) != typeid(Mesh)) // one that is made from a description is written as that
        return std::nullopt;
    const MeshData& data = static_cast<const Mesh&>(asset).Data();
    ByteWriter file;
    VisitLists(data, [&](const auto& list) { file.AddList(list); });
    // The bones come last and without a count, because `Parse` takes bones until the bytes run
    // out. Anything written after them would be read as another bone, and the order of the fields
    // must match there.
    for (const RestingBone& bone : data.Skeleton)
    {
        file.AddList(bone.Name);
        file.Add<int16_t>(bone.Parent ? *bone.Parent : NoParent);
        file.Add(bone.Position);
        file.Add(bone.Rotation);
        file.Add(bone.Scale);
    }
    return file.ToFile(FileMark);
}

Catalogue::FileFormat::Maker Parse(std::string bytes)
{
    ByteReader file(bytes, FileMark, "mesh");
    MeshData data;
    VisitLists(data, [&](auto& list) { file.TakeList(list); });
    while (!file.IsAtEnd())
    {
        RestingBone& bone = data.Skeleton.emplace_back();
        file.TakeList(bone.Name);
        if (const auto parent = file.Take<int16_t>(); parent != NoParent)
            bone.Parent = parent;
        bone.Position = file.Take<Vector3>();
        bone.Rotation = file.Take<Quaternion>();
        bone.Scale = file.Take<Vector3>();
    }
    // `mutable` lets the lists be moved into the mesh instead of copied, so the maker has them to
    // give only once.
    return [data = std::move(data)]() mutable { return std::make_unique<Mesh>(std::move(data)); };
}

const Catalogue::FileFormat reader(".mesh", Parse);
const AssetWriter::FileFormat writer(".mesh", Write);
}
}

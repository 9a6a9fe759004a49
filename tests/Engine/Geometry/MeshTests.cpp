#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Geometry/Mesh.h"
#include "Engine/Scene/Catalogue.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Engine;
using namespace Testing;

namespace
{
using Meshes = EngineTest;

/// Right only for a closed surface that faces outwards everywhere; measured from a point off to the side, so that a
/// hole shows. Also expects every normal on its triangle's front.
float VolumeOf(const Mesh& mesh)
{
    float volume = 0;
    int normalsBehind = 0;
    for (size_t i = 0; i < mesh.Indices().size(); i += 3)
    {
        const auto corner = [&](int n) { return mesh.Positions()[mesh.Indices()[i + n]]; };
        const Vector3 front = Cross(corner(1) - corner(0), corner(2) - corner(0));
        volume += Dot(corner(0) + Vector3{7, 11, 13}, front) / 6;
        for (int n = 0; n < 3; ++n)
            normalsBehind += Dot(mesh.Data().Normals[mesh.Indices()[i + n]], front) <= 0;
    }
    EXPECT_EQ(normalsBehind, 0);
    return volume;
}

// One triangle (0,0,0) (1,0,0) (0,1,0), in a node that is moved by 2 along x.
constexpr std::string_view Triangle = R"({ "asset": { "version": "2.0" }, "scenes": [{ "nodes": [0] }],
    "nodes": [{ "mesh": 0, "translation": [2, 0, 0] }],
    "meshes": [{ "primitives": [{ "attributes": { "POSITION": 0 }, "material": 0 }] }],
    "materials": [{ "pbrMetallicRoughness": { "baseColorFactor": [0.25, 0, 1, 1] } }],
    "accessors": [{ "bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3" }],
    "bufferViews": [{ "buffer": 0, "byteLength": 36 }],
    "buffers": [{ "byteLength": 36, "uri": "data:application/octet-stream;base64,AAAAAAAAAAAAAAAAAACAPwAAAAAAAAAAAAAAAAAAgD8AAAAA" }] })";
}

TEST_F(Meshes, EveryShapeIsClosedAndFacesOutwards)
{
    const std::pair<std::string, float> shapes[] = {
        {R"("Kind": "Box", "Size": [1, 2, 3])", 6},
        {R"("Kind": "Box", "Size": [1, 2, 3], "Bevel": 0.1)", 5.885f},
        {R"("Kind": "Wedge", "Size": [1, 2, 3], "Mirror": true, "Position": [2, 0, 0])", 6},
        {R"("Kind": "Prism", "Outline": [[0, 0], [0, 2], [1, 2], [1, 1], [2, 1], [2, 0]], "Bevel": 0.01)", 3},
        {R"("Kind": "Cylinder", "Radius": 1, "Bevel": 0.01)", Math::Pi},
        {R"("Kind": "Cylinder", "Radius": 1, "TopRadius": 0)", Math::Pi / 3},
        {R"("Kind": "Capsule", "Radius": 1, "Height": 3)", Math::Pi * 7 / 3},
        {R"("Kind": "Wheel", "Radius": 2, "InnerRadius": 1, "Width": 0.02)", Math::Pi * 0.06f},
        {R"("Kind": "Tube", "Radius": 1, "Path": [[0, 0, 0], [0, 0, 1], [0, 0, 2]])", Math::Pi * 2},
        {R"("Kind": "Loft", "Roundness": 1, "Sections": [{ "Size": [2, 4] }, { "Center": [0, 1, 1], "Size": [2, 4] }])",
         Math::Pi * 2},
        {R"("Repeat": [{ "Count": 3, "Move": [2, 0, 0] }, { "Count": 2, "Turn": [0, 90, 0] }])", 6},
    };
    int number = 0;
    for (const auto& [fields, volume] : shapes)
    {
        SCOPED_TRACE(fields);
        const std::string address = Format("meshes/Shape{0}", ++number);
        WriteAsset(address + ".json", R"({ "Type": "ShapeMesh", "Shapes": [{ "Sides": 64, )" + fields + "}] }");
        EXPECT_NEAR(VolumeOf(*Catalogue::Get<Mesh>(address)), volume, volume * 0.01f);
    }
}

TEST_F(Meshes, AChangeIsAnnouncedAndBadDataChangesNothing)
{
    Mesh mesh({.Positions = {{0, 0, 0}, {0, 2, 0}, {4, 0, 0}}, .Indices = {0, 1, 2}});
    const uint64_t filled = mesh.Version();
    EXPECT_THROW(mesh.SetData({.Positions = {{}}, .Indices = {0, 0, 1}}), std::invalid_argument);
    EXPECT_THROW(mesh.SetData({.Positions = {{}}, .Uvs = {{}, {}}}), std::invalid_argument);
    EXPECT_EQ(mesh.Version(), filled);
    EXPECT_EQ(mesh.GetBounds().Size, (Vector3{4, 2, 0}));

    mesh.RecalculateNormals();
    EXPECT_EQ(mesh.Data().Normals[0], Vector3::Back);
    EXPECT_GT(mesh.Version(), filled);
}

TEST_F(Meshes, AGltfModelKeepsItsLookInLeftHandedSpace)
{
    WriteAsset("meshes/Model.gltf", Triangle);
    Mesh& mesh = *Catalogue::Get<Mesh>("meshes/Model");
    EXPECT_THAT(mesh.GetBounds().Center, IsNear(Vector3{-2.5f, 0.5f, 0}));
    EXPECT_EQ(mesh.Data().Colors[0], (Color{0.5f, 0, 1}));
    EXPECT_THAT(mesh.Data().Normals[0], IsNear(Vector3::Forward));
    mesh.RecalculateNormals();
    EXPECT_THAT(mesh.Data().Normals[0], IsNear(Vector3::Forward)) << "by its winding";
}

TEST_F(Meshes, ADamagedGltfModelIsRefused)
{
    const std::pair<std::string_view, std::string_view> damages[] = {
        {R"("count": 3)", R"("count": 6)"},
        {R"("mesh": 0)", R"("mesh": 4)"},
        {R"("mesh": 0)", R"("children": [0])"},
        {"data:application/octet-stream;base64,", "../"},
        {"}] }", ""},
        {"CAPwAA", "DAfwAA"}, // not a number
    };
    for (const auto& [whole, damaged] : damages)
    {
        WriteAsset("meshes/Model.gltf", Text::Replace(Triangle, whole, damaged));
        EXPECT_THROW(Catalogue::Get<Mesh>("meshes/Model"), AssetError) << damaged;
    }
}

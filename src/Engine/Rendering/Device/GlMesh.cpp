#include "Engine/Rendering/Device/GlMesh.h"

namespace Engine
{
namespace
{
/// The locations in shaders/engine/Vertex.
enum VertexInput : GLuint
{
    PositionInput,
    NormalInput,
    UvInput,
    ColorInput,
    BonesInput,
    WeightsInput,
    FirstInstanceInput,
};
constexpr GLuint InstanceInputCount = sizeof(DrawList::Instance) / sizeof(Vector4);

struct Vertex
{
    Vector3 Position;
    Vector3 Normal;
    Vector2 Uv;
    std::array<uint8_t, 4> Color;
};

std::vector<Vertex> Interleave(const MeshData& data)
{
    std::vector<Vertex> vertices(data.Positions.size());
    for (size_t i = 0; i < vertices.size(); ++i)
        vertices[i] = {data.Positions[i], data.Normals.empty() ? Vector3::Up : data.Normals[i],
                       data.Uvs.empty() ? Vector2::Zero : data.Uvs[i],
                       (data.Colors.empty() ? Color::White : data.Colors[i]).ToBytes()};
    return vertices;
}
}

void GlMesh::Draw(const DrawList::Call& call, GLuint instances)
{
    const std::span<const uint32_t> indices = call.Mesh->SectionIndices(call.Section);
    if (indices.empty())
        return;
    glBindVertexArray(_array);
    if (std::exchange(_version, call.Mesh->Version()) != call.Mesh->Version())
        Upload(call.Mesh->Data());

    glBindBuffer(GL_ARRAY_BUFFER, instances);
    for (GLuint i = 0; i < InstanceInputCount; ++i)
        PointInputAt(FirstInstanceInput + i, 4, GL_FLOAT, sizeof(DrawList::Instance),
                     call.FirstInstance * sizeof(DrawList::Instance) + i * sizeof(Vector4));
    const size_t offset = (indices.data() - call.Mesh->Indices().data()) * sizeof(uint32_t);
    glDrawElementsInstanced(GL_TRIANGLES, indices.size(), GL_UNSIGNED_INT, reinterpret_cast<void*>(offset),
                            call.InstanceCount);
}

void GlMesh::Upload(const MeshData& data)
{
    const std::vector<Vertex> vertices = Interleave(data);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, std::span(data.Indices).size_bytes(), data.Indices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    glBufferData(GL_ARRAY_BUFFER, std::span(vertices).size_bytes(), vertices.data(), GL_STATIC_DRAW);
    PointInputAt(PositionInput, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, Position));
    PointInputAt(NormalInput, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, Normal));
    PointInputAt(UvInput, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, Uv));
    PointInputAt(ColorInput, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, Color));
    for (const GLuint input : {PositionInput, NormalInput, UvInput, ColorInput})
        glEnableVertexAttribArray(input);

    glBindBuffer(GL_ARRAY_BUFFER, _skin);
    glBufferData(GL_ARRAY_BUFFER, std::span(data.Skin).size_bytes(), data.Skin.data(), GL_STATIC_DRAW);
    glVertexAttribIPointer(BonesInput, 4, GL_UNSIGNED_BYTE, sizeof(BoneWeights), nullptr);
    PointInputAt(WeightsInput, 4, GL_FLOAT, sizeof(BoneWeights), offsetof(BoneWeights, Weights));
    for (const GLuint input : {BonesInput, WeightsInput})
        (data.Skin.empty() ? glDisableVertexAttribArray : glEnableVertexAttribArray)(input);

    for (GLuint input = FirstInstanceInput; input < FirstInstanceInput + InstanceInputCount; ++input)
    {
        glEnableVertexAttribArray(input);
        glVertexAttribDivisor(input, 1);
    }
}
}

/*
 * Sends a mesh to the device when its version has changed, and draws one call of the draw list
 * with it. Draw binds the vertex array, has Upload fill the buffers if needed, picks the plain or
 * the welded indices, and aims the instance inputs at the call's part of the shared instance
 * buffer. The vertex array remembers the mesh's own inputs, so Upload sets them once, while the
 * instance inputs move with each draw.
 */
#include "Engine/Rendering/Device/GlMesh.h"

#include <utility>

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
// Each four floats of an instance take one location, so its size must stay a multiple of a
// Vector4.
constexpr GLuint InstanceInputCount = sizeof(DrawList::Instance) / sizeof(Vector4);

struct Vertex
{
    Vector3 Position;
    Vector3 Normal;
    Vector2 Uv;
    std::array<uint8_t, 4> Color;
};

// Absent normals point up, absent Uvs are zero and absent colours white. An array that is there
// must be as long as the positions.
std::vector<Vertex> Interleave(const MeshData& data)
{
    std::vector<Vertex> vertices(data.Positions.size());
    for (size_t i = 0; i < vertices.size(); ++i)
        vertices[i] = {data.Positions[i], data.Normals.empty() ? Vector3::Up : data.Normals[i],
                       data.Uvs.empty() ? Vector2::Zero : data.Uvs[i],
                       (data.Colors.empty() ? Color::White : data.Colors[i]).ToBytes()};
    return vertices;
}

/// The same triangles, each corner being the first vertex that has its place.
std::vector<uint32_t> WeldedIndices(const MeshData& data)
{
    std::unordered_map<std::string_view, uint32_t> firstAt(data.Positions.size());
    std::vector<uint32_t> firsts;
    for (const Vector3& position : data.Positions)
    {
        const std::string_view bytes(reinterpret_cast<const char*>(&position), sizeof position);
        // Places A, B, A give firsts 0, 1, 0, so a corner with index 2 gets index 0. Places are
        // compared by their bytes.
        firsts.push_back(firstAt.try_emplace(bytes, firsts.size()).first->second);
    }
    std::vector<uint32_t> indices = data.Indices;
    for (uint32_t& index : indices)
        index = firsts[index];
    return indices;
}

template <class T>
void Fill(GLenum kind, GLuint buffer, const std::vector<T>& values)
{
    glBindBuffer(kind, buffer);
    glBufferData(kind, values.size() * sizeof(T), values.data(), GL_STATIC_DRAW);
}
}

void GlMesh::Draw(const DrawList::Call& call, GLuint instances, Use use)
{
    const std::span<const uint32_t> indices = call.Mesh->SectionIndices(call.Section);
    if (indices.empty())
        return;
    glBindVertexArray(_array);
    if (std::exchange(_version, call.Mesh->Version()) != call.Mesh->Version())
        Upload(call.Mesh->Data());
    const bool isWelded = use == Use::Depth && !call.Bones; // bones may pull vertices of one place apart
    // The exchange runs only for a welded draw, so a mesh that has none is not welded, and one
    // changed several times is welded once.
    if (isWelded && std::exchange(_weldedVersion, _version) != _version)
        Fill(GL_ELEMENT_ARRAY_BUFFER, _weldedIndices, WeldedIndices(call.Mesh->Data()));
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, isWelded ? _weldedIndices : _indices);

    glBindBuffer(GL_ARRAY_BUFFER, instances);
    // OpenGL 3.3 cannot start a draw at a later instance, so the inputs are moved to the call's
    // first one.
    for (GLuint i = 0; i < InstanceInputCount; ++i)
        PointInputAt(FirstInstanceInput + i, 4, GL_FLOAT, sizeof(DrawList::Instance),
                     call.FirstInstance * sizeof(DrawList::Instance) + i * sizeof(Vector4));
    // Welding keeps the number and order of indices, so one offset fits both buffers: a section
    // from index 36 starts at byte 144.
    const size_t offset = (indices.data() - call.Mesh->Indices().data()) * sizeof(uint32_t);
    glDrawElementsInstanced(GL_TRIANGLES, indices.size(), GL_UNSIGNED_INT, reinterpret_cast<void*>(offset),
                            call.InstanceCount);
}

void GlMesh::Upload(const MeshData& data)
{
    Fill(GL_ELEMENT_ARRAY_BUFFER, _indices, data.Indices);
    Fill(GL_ARRAY_BUFFER, _vertices, Interleave(data));
    PointInputAt(PositionInput, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, Position));
    PointInputAt(NormalInput, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, Normal));
    PointInputAt(UvInput, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, Uv));
    PointInputAt(ColorInput, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, Color));
    for (const GLuint input : {PositionInput, NormalInput, UvInput, ColorInput})
        glEnableVertexAttribArray(input);

    Fill(GL_ARRAY_BUFFER, _skin, data.Skin);
    // Bones are indices and must arrive as whole numbers; PointInputAt would turn their bytes into
    // 0..1.
    glVertexAttribIPointer(BonesInput, 4, GL_UNSIGNED_BYTE, sizeof(BoneWeights), nullptr);
    PointInputAt(WeightsInput, 4, GL_FLOAT, sizeof(BoneWeights), offsetof(BoneWeights, Weights));
    for (const GLuint input : {BonesInput, WeightsInput})
        (data.Skin.empty() ? glDisableVertexAttribArray : glEnableVertexAttribArray)(input);

    // A divisor of 1 moves these inputs on once per instance, not per vertex. Draw sets where they
    // point.
    for (GLuint input = FirstInstanceInput; input < FirstInstanceInput + InstanceInputCount; ++input)
    {
        glEnableVertexAttribArray(input);
        glVertexAttribDivisor(input, 1);
    }
}
}

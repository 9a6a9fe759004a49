#pragma once

#include "Engine/Geometry/Mesh.h"
#include "Engine/Rendering/Device/GlObject.h"
#include "Engine/Rendering/DrawList.h"

namespace Engine
{
/// The device's copy of a mesh.
class GlMesh
{
public:
    enum class Use
    {
        Color,
        Depth, ///< vertices in one place count as one: a box has 8 instead of 24
    };

    /// Sends the mesh first if it changed. `instances` holds the draw list's.
    void Draw(const DrawList::Call& call, GLuint instances, Use use);

private:
    void Upload(const MeshData& data);

    GlVertexArray _array;
    GlBuffer _vertices;
    GlBuffer _skin;
    GlBuffer _indices;
    uint64_t _version = 0;
    GlBuffer _weldedIndices;
    uint64_t _weldedVersion = 0;
};
}

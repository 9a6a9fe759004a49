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
    /// Sends the mesh first if it changed. `instances` holds the draw list's.
    void Draw(const DrawList::Call& call, GLuint instances);

private:
    void Upload(const MeshData& data);

    GlVertexArray _array;
    GlBuffer _vertices;
    GlBuffer _skin;
    GlBuffer _indices;
    uint64_t _version = 0;
};
}

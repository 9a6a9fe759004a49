#pragma once

#include "Engine/Base/Ref.h"
#include "Engine/Base/Vector3.h"

#include <memory>

namespace Engine
{
class HeightField;
class Mesh;
}

namespace Engine::Simulation
{

/// The geometry of a collider, in metres.
struct ShapeForm
{
    enum class Kinds
    {
        Box,
        Round, ///< a capsule; a sphere is one without a straight part
        Triangles,
        Hull,
        Heights,
    };

    bool IsOfMesh() const { return Kind == Kinds::Triangles || Kind == Kinds::Hull; }

    Kinds Kind = Kinds::Box;
    /// In the object's own space.
    Vector3 Center;
    /// Half the size of a box, or of the box around a round shape.
    Vector3 HalfSize;
    Ref<Mesh> Source;
    Vector3 MeshScale = Vector3::One;
    std::shared_ptr<const HeightField> Heights;
};
}

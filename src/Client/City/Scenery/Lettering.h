#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/Matrix4.h"
#include "Engine/Base/RecordDesc.h"
#include "Runtime/Game.h"

namespace Engine
{
class MeshBuilder;
}

namespace Game
{
/// A line of painted capitals and digits, read from -z.
struct Lettering
{
    RECORD(Lettering)

    float Width() const;
    /// Throws `std::invalid_argument` for a character that it cannot paint.
    void AddTo(MeshBuilder& mesh, const Matrix4& placement = Matrix4::Identity) const;

    std::string Text;
    /// Where its middle is.
    Vector3 Position;
    Quaternion Rotation;
    /// Metres.
    float Height = 0.5f;
    Engine::Color Color;
};
}

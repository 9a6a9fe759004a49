#include "Client/Environment/Skyline.h"

#include "Engine/Rendering/DrawList.h"

namespace Game
{
DESCRIBE_TYPE(Skyline, MeshVisual);

// Shrunk about the eye it looks the same, and lies before both the fog and the far plane. Its shader, which knows this
// factor, puts it behind everything else again.
void Skyline::AddTo(DrawList& list)
{
    constexpr float Shrinking = 0.005f;
    if (Mesh)
        list.Add(*this, {.Mesh = *Mesh,
                         .Placement = Matrix4::FromPose(list.Eye() * (1 - Shrinking), {}, Vector3::One * Shrinking),
                         .CastsShadows = false});
}
}

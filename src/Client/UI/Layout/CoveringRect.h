#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
/// Covers its parent with a rectangle of a fixed shape, for a picture in a masked frame.
class CoveringRect final : public Component
{
    OBJECT_TYPE(CoveringRect)

private:
    void OnFrame() override;

    /// Width by height.
    float _shape = 16.0f / 9;
};
}

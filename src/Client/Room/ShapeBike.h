#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Scene/SceneObject.h"
#include "Runtime/Game.h"

namespace Engine
{
class Visual;
}

namespace Game
{
/// Brings a bike's model to life without any physics: paint and rolling wheels.
class ShapeBike final : public Component
{
    OBJECT_TYPE(ShapeBike)

    /// A name has the same paint on every client.
    void PaintFor(std::string_view name);
    /// Once a frame: metres a second forwards.
    void Roll(float speed);

private:
    std::vector<Ref<Visual>> _paintwork;
    std::vector<Ref<Transform>> _wheels;
    std::vector<Color> _paints;
    float _wheelRadius = 0.32f;

    float _wheelAngle = 0;
};
}

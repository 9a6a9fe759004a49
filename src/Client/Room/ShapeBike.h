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
/// Brings a bike's model to life without any physics: paint, steering, wheelies and rolling wheels.
class ShapeBike final : public Component
{
    OBJECT_TYPE(ShapeBike)

    /// A name has the same paint on every client.
    void PaintFor(std::string_view name);
    /// Degrees, positive to the right.
    void Steer(float angle);
    /// Degrees: below 0 a wheelie, above 0 a stoppie. It moves the bike's object within its parent.
    void Lift(float angle);
    /// Metres forwards.
    void Roll(float distance);

private:
    void OnCreated() override;

    /// Stands in for the whole model from afar, where that would cost all its triangles for a few pixels.
    Ref<SceneObject> _farModel;
    std::vector<Ref<Visual>> _paintwork;
    std::vector<Ref<Transform>> _wheels;
    Ref<Transform> _fork;
    std::vector<Color> _paints;
    // Metres, from the model's origin.
    Vector3 _rearAxle{0, 0.32f, -0.68f};
    Vector3 _frontAxle{0, 0.32f, 0.72f};
    float _wheelRadius = 0.3f;

    float _wheelAngle = 0;
};
}

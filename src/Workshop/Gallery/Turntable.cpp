/*
 * Adds a small turn, degrees per second times frame time, to the local rotation each frame.
 */
#include "Engine/Base/Time.h"
#include "Engine/Scene/Transform.h"
#include "Runtime/Game.h"

namespace Game
{
/// Turns its object about its own axes.
class Turntable final : public Component
{
    OBJECT_TYPE(Turntable)

private:
    void OnFrame() override
    {
        const Quaternion turn = Quaternion::FromEuler(_degreesPerSecond * Time::Delta());
        // Normalized, as the rounding errors of one product per frame would otherwise add up.
        GetTransform().SetLocalRotation((GetTransform().LocalRotation() * turn).Normalized());
    }

    Vector3 _degreesPerSecond{0, 20, 0};
};

DESCRIBE_TYPE(Turntable, Component, FIELD(_degreesPerSecond));
}

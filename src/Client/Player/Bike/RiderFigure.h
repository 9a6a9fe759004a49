#pragma once

#include "Runtime/InitializableComponent.h"

namespace Game
{
class BikePhysics;

struct RiderFigureParams
{
    Ref<BikePhysics> Physics;
};

/// A jointed figure on the seat, for looks only. It tucks in with speed, leans into turns and is thrown off by a crash;
/// `TwoBoneIk`s keep its hands on the grips and its feet on the pegs.
class RiderFigure final : public InitializableComponent<RiderFigureParams>
{
    GAME_COMPONENT(RiderFigure, RiderFigureParams)

protected:
    void Init() override;

private:
    void OnFrame() override;
    void SetThrownOff(bool isThrownOff);
    void Throw(SceneObject& figure) const;

    /// The child that holds all that is seen.
    Ref<SceneObject> _figure;
    Ref<Transform> _torso;
    Ref<Transform> _head;
    /// Degrees that the torso bends forward at rest and at top speed.
    Vector2 _tuck{24, 46};

    /// Of the torso, in degrees.
    Vector3 _bend;
    Vector3 _bendVelocity;
    DisposableSlot _thrownCopy;
};
}

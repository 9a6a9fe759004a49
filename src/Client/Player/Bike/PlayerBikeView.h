#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class ParticleEmitter;
class TrailVisual;
}

namespace Game
{
class BikePhysics;
class RiderFigure;

struct PlayerBikeViewParams
{
    Ref<BikePhysics> Physics;
};

/// Moves the bike's model with its physics, and shows what the rear tyre does to the ground. It changes no physics.
class PlayerBikeView final : public InitializableComponent<PlayerBikeViewParams>
{
    GAME_COMPONENT(PlayerBikeView, PlayerBikeViewParams)

protected:
    void OnCreated() override;
    void Init() override;

private:
    /// What a physics step leaves of the parts that move. Frames show the way between two, as they do for the body.
    struct Posture
    {
        static Posture Of(const BikePhysics& bike);
        Posture Towards(const Posture& next, float share) const;

        // Degrees.
        float WheelLift = 0;
        float Steering = 0;
        // The hubs' way from mid-travel, and their spin.
        Vector3 FrontTravel;
        Vector3 RearTravel;
        Quaternion FrontSpin;
        Quaternion RearSpin;
    };

    void OnFrame() override;
    void Restart();
    void Show(const Posture& posture) const;
    void ShowTyreEffects(const BikePhysics& bike) const;

    // At the rear and at the front axle: a wheelie turns the first and a stoppie the second.
    Ref<Transform> _rotationRoot;
    Ref<Transform> _frontWheelRotationRoot;
    /// Turns about its y axis and slides along it.
    Ref<Transform> _fork;
    Ref<Transform> _frontWheel;
    /// Turns about x, with the rear wheel as its child.
    Ref<Transform> _swingarm;
    Ref<Transform> _rearWheel;
    Ref<RiderFigure> _rider;
    Ref<TrailVisual> _skidMark;
    Ref<ParticleEmitter> _smoke;
    Ref<ParticleEmitter> _dust;

    Vector3 _forkRestPosition;
    Posture _stepBefore;
    Posture _lastStep;
};
}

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
    void OnFrame() override;
    void MoveRunningGear(const BikePhysics& bike) const;
    void ShowTyreEffects(const BikePhysics& bike) const;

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
};
}

#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Base/Gradient.h"
#include "Engine/Base/Random.h"
#include "Engine/Geometry/Mesh.h"
#include "Engine/Rendering/Visuals/Visual.h"

namespace Engine
{
/// Throws particles along its object's z axis. They face the camera; without a material they are soft round puffs.
/// They are looks only: they meet nothing and take no number from the shared random generator.
class ParticleEmitter final : public Visual
{
    OBJECT_TYPE(ParticleEmitter)

    /// Begins to emit, with the burst. Nothing happens if it emits already.
    void Play();
    /// The particles in the air live on.
    void Stop() { _isEmitting = false; }
    void Clear() { _particles.clear(); }
    void Emit(int count);

    bool IsEmitting() const { return _isEmitting; }
    /// Emits, or still has particles.
    bool IsPlaying() const { return _isEmitting || !_particles.empty(); }
    int ParticleCount() const { return static_cast<int>(_particles.size()); }

    struct Look
    {
        Vector3 Position;
        float Size = 0;
        Engine::Color Color;
    };
    /// Given to whoever draws the particles in place of the cameras.
    Look LookOf(int index) const;
    bool IsSeenByCameras = true;

    bool PlaysWhenEnabled = true;
    /// Seconds after which it stops by itself; none goes on for ever.
    std::optional<float> Duration;
    /// Particles at the start.
    int Burst = 0;
    float RateOverTime = 10;    ///< Particles a second.
    float RateOverDistance = 0; ///< Particles for each metre that the object moves.
    int MaxParticles = 500;
    /// Otherwise the particles move with the object.
    bool IsInWorld = true;

    /// They start within this many metres.
    float Radius = 0;
    float Spread = 20; ///< They fly off within this many degrees of the axis; 180 is all around.
    // Each is drawn between its two numbers: seconds, metres a second, metres.
    Vector2 Lifetime{1, 1};
    Vector2 Speed{1, 1};
    Vector2 Size{0.2f, 0.2f};
    /// How fast the thing moves that they come from. Without it, what a vehicle throws up is behind the camera that
    /// follows it within a few frames.
    Vector3 SourceVelocity;
    float InheritedShare = 0; ///< The share of `SourceVelocity` that they start with.

    Vector3 Acceleration;
    /// The share of its speed that a particle loses in a second, as a rate.
    float Drag = 0;
    /// Draws a particle as long as the way it goes in this many seconds: sparks, rain.
    float Stretch = 0;
    /// The most turns a second with which a particle that is not stretched spins and flips over: paper, leaves.
    float Tumble = 0;
    /// A factor for the size over the particle's life, which is 0..1. Without keys the size stays.
    Curve SizeOverLife;
    Gradient ColorOverLife;

private:
    struct Particle
    {
        Vector3 Position;
        Vector3 Velocity;
        float Size = 0;
        float Age = 0;
        float Lifetime = 0;
        /// In radians, and radians a second.
        float Angle = 0;
        float Spin = 0;
    };

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;
    void AddTo(DrawList& list) override;
    void Spawn(Vector3 origin);
    void Age(float seconds);

    std::vector<Particle> _particles;
    Random _random{GetObjectId().Slot};
    Mesh _mesh;
    Vector3 _lastPosition;
    float _playedSeconds = 0;
    /// The part of a particle that the rates have asked for and that is not out yet.
    float _owed = 0;
    bool _isEmitting = false;
};
}

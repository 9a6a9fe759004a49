#pragma once

#include "Engine/Canvas/Graphic.h"
#include "Runtime/Game.h"

namespace Engine
{
class ParticleEmitter;
}

namespace Game
{
/// Draws the particles of the emitter on its object as sparkles on the canvas, around the pivot. The emitter's lengths
/// are canvas units, and its z axis, along which it throws, points up.
class UiParticles final : public Graphic
{
    OBJECT_TYPE(UiParticles)

    UiParticles() { SetTouchTarget(false); }
    void OnLoaded();

private:
    void OnLateFrame() override;
    void BuildMesh(CanvasMesh& mesh, const Surface& surface) override;

    Ref<ParticleEmitter> _emitter;
    bool _hadParticles = false;
};

/// Particle effects that start and stop together.
class UIVfxEffect final : public Component
{
    OBJECT_TYPE(UIVfxEffect)

    void Play();
    /// The particles in the air live on.
    void Stop();
    /// Plays from the next frame on, until the handle is disposed.
    [[nodiscard]] Disposable PlayAsDisposable();

private:
    std::vector<Ref<ParticleEmitter>> _particleEffects;
};
}

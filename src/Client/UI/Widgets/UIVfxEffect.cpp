#include "Client/UI/Widgets/UIVfxEffect.h"

#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"

namespace Game
{
DESCRIBE_TYPE(UiParticles, Graphic);
DESCRIBE_TYPE(UIVfxEffect, Component, FIELD(_particleEffects));

namespace
{
/// A star of four points, made of two narrow diamonds.
void AddSparkle(CanvasMesh& mesh, Vector2 centre, float size, Color color)
{
    constexpr float Waist = 0.3f;
    for (const Vector2 reach : {Vector2{1, Waist} * (size / 2), Vector2{Waist, 1} * (size / 2)})
    {
        const auto first = static_cast<uint32_t>(mesh.Vertices.size());
        for (const Vector2 direction : {Vector2::Right, Vector2::Up, -Vector2::Right, -Vector2::Up})
            mesh.AddVertex(centre + Scale(direction, reach), color);
        mesh.AddQuad(first, first + 1, first + 2, first + 3);
    }
}
}

void UiParticles::OnLoaded()
{
    Graphic::OnLoaded();
    _emitter = GetSceneObject().Find<ParticleEmitter>();
    if (!_emitter)
        throw std::invalid_argument("UiParticles needs a ParticleEmitter on its object");
    _emitter->IsInWorld = false;
    _emitter->IsSeenByCameras = false;
}

void UiParticles::OnLateFrame()
{
    const bool isPlaying = _emitter->IsPlaying();
    if (std::exchange(_hadParticles, isPlaying) || isPlaying)
        Invalidate();
}

void UiParticles::BuildMesh(CanvasMesh& mesh, const Surface&)
{
    for (int index = 0; index < _emitter->ParticleCount(); ++index)
    {
        const ParticleEmitter::Look look = _emitter->LookOf(index);
        AddSparkle(mesh, look.Position.XZ(), look.Size, look.Color * GetColor());
    }
}

void UIVfxEffect::Play()
{
    for (const Ref<ParticleEmitter>& effect : _particleEffects)
        if (effect)
            effect->Play();
}

void UIVfxEffect::Stop()
{
    for (const Ref<ParticleEmitter>& effect : _particleEffects)
        if (effect)
            effect->Stop();
}

Disposable UIVfxEffect::PlayAsDisposable()
{
    const Ref<UIVfxEffect> self = this;
    Disposable start = Streams::FrameTimer(1).Subscribe([self] {
        if (self)
            self->Play();
    });
    return Disposable::FromAction([self, start]() mutable {
        start.Dispose();
        if (self)
            self->Stop();
    });
}
}

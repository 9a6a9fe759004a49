#include "Client/UI/Widgets/UIVfxEffect.h"

#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"

namespace Game
{
DESCRIBE_TYPE(UiParticles, Graphic);
DESCRIBE_TYPE(UIVfxEffect, Component, FIELD(_particleEffects));

namespace
{
/// A star of four points whose edge fades over `feather` units.
void AddSparkle(CanvasMesh& mesh, const ParticleEmitter::Look& look, Color tint, float feather)
{
    constexpr float Waist = 0.22f;
    constexpr Vector2 Corners[] = {{1, 0},  {Waist, Waist},   {0, 1},  {-Waist, Waist},
                                   {-1, 0}, {-Waist, -Waist}, {0, -1}, {Waist, -Waist}};
    constexpr uint32_t CornerCount = std::size(Corners);
    const Color color = look.Color * tint;
    const uint32_t centre = mesh.AddVertex(look.Position.XZ(), color);
    for (const Vector2 corner : Corners)
    {
        const Vector2 point = look.Position.XZ() + corner * (look.Size / 2);
        mesh.AddVertex(point, color);
        mesh.AddVertex(point + corner * (feather / Waist), color.WithAlpha(0));
    }
    for (uint32_t corner = 0; corner < CornerCount; ++corner)
    {
        const uint32_t here = centre + 1 + 2 * corner;
        const uint32_t next = centre + 1 + 2 * ((corner + 1) % CornerCount);
        mesh.AddTriangle(centre, here, next);
        mesh.AddQuad(here, here + 1, next + 1, next);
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

void UiParticles::BuildMesh(CanvasMesh& mesh, const Surface& surface)
{
    for (int index = 0; index < _emitter->ParticleCount(); ++index)
        AddSparkle(mesh, _emitter->LookOf(index), GetColor(), 1 / surface.PixelsPerUnit);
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

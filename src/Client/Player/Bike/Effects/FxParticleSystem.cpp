/*
 * Runs the emitters of one effect in either of two ways: a timed play starts them and later
 * switches their objects off, while a loop stays on and is steered through its rate.
 * `_initialRates` is filled for loops alone, so `SetEmissionRate` changes nothing for the timed
 * kind.
 */
#include "Client/Player/Bike/Effects/FxParticleSystem.h"

#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE(FxParticleSystem, FIELD(_lifeCircleType), FIELD(_particleSystems));

namespace
{
void Start(ParticleEmitter& emitter)
{
    emitter.GetSceneObject().SetActive(true);
    emitter.Play();
}
}

void FxParticleSystem::Init()
{
    if (_lifeCircleType != LifeCircleTypes::Loop)
        return;
    if (_initialRates.empty())
        for (const Ref<ParticleEmitter>& emitter : _particleSystems)
            _initialRates.push_back(emitter->RateOverTime);
    SetEmissionRate(true, 0);
}

void FxParticleSystem::Play(DisposableGroup& owner)
{
    for (size_t index = 0; index < _particleSystems.size(); ++index)
    {
        const Ref<ParticleEmitter> emitter = _particleSystems[index];
        if (!emitter || emitter->IsPlaying())
            return;
        // A loop was set to the rate 0 by `Init`, so a play gives it its full rate back.
        if (index < _initialRates.size())
            emitter->RateOverTime = _initialRates[index];
        Start(*emitter);
        // Disposing of `owner` cancels the pending switch-off too, so whoever does that has to
        // switch the emitters off itself.
        if (_lifeCircleType == LifeCircleTypes::Duration)
            Streams::Timer(emitter->Duration.value_or(emitter->Lifetime.Y))
                .Subscribe([emitter] { emitter->GetSceneObject().SetActive(false); })
                .AddTo(owner);
    }
}

void FxParticleSystem::SetEmissionRate(bool isActive, float share)
{
    for (size_t index = 0; index < _initialRates.size(); ++index)
    {
        // An inactive loop gets the rate 0 but is not stopped here.
        _particleSystems[index]->RateOverTime = isActive ? _initialRates[index] * share : 0;
        if (isActive)
            Start(*_particleSystems[index]);
    }
}

void FxParticleSystem::SetSourceVelocity(Vector3 velocity)
{
    for (const Ref<ParticleEmitter>& emitter : _particleSystems)
        if (emitter)
            emitter->SourceVelocity = velocity;
}

void FxParticleSystem::SetActive(bool isActive)
{
    for (const Ref<ParticleEmitter>& emitter : _particleSystems)
        if (emitter)
            emitter->GetSceneObject().SetActive(isActive);
}
}

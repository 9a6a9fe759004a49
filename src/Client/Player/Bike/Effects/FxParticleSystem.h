#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Base/RecordDesc.h"
#include "Engine/Base/Ref.h"
#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

namespace Engine
{
class ParticleEmitter;
}

namespace Game
{
/// The emitters of one effect.
class FxParticleSystem
{
    RECORD(FxParticleSystem)

    enum class LifeCircleTypes
    {
        Duration, ///< each play runs once, and is switched off after the emitter's duration
        Loop,     ///< runs on, and is driven through its rate
    };

    bool IsEmpty() const { return _particleSystems.empty(); }
    LifeCircleTypes LifeCircleType() const { return _lifeCircleType; }

    /// Lets a loop run at the rate 0; it does nothing for the other kind.
    void Init();
    /// Stops at the first emitter that is still playing. What it leaves to do later belongs to `owner`.
    void Play(DisposableGroup& owner);
    /// A share of the rates that the template has; for loops.
    void SetEmissionRate(bool isActive, float share);
    void SetActive(bool isActive);
    void SetSourceVelocity(Vector3 velocity);

private:
    LifeCircleTypes _lifeCircleType = LifeCircleTypes::Duration;
    std::vector<Ref<ParticleEmitter>> _particleSystems;

    /// Read at the first `Init`: after it the emitters no longer have them.
    std::vector<float> _initialRates;
};

using FxLifeCircleTypes = FxParticleSystem::LifeCircleTypes;
DESCRIBE_ENUM(FxLifeCircleTypes, Duration, Loop)
}

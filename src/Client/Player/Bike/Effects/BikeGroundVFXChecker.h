#pragma once

#include "Client/Player/Bike/Effects/BikeFx.h"
#include "Client/Player/Bike/Physics/GroundPhysicMaterial.h"
#include "Engine/Base/OrderedMap.h"

namespace Engine
{
class AudioClip;
class ParticleEmitter;
}

namespace Game
{
/// What the rear tyre throws up of one kind of ground. Its object is off until it is first needed.
class BikeGroundFX final : public Component
{
    OBJECT_TYPE(BikeGroundFX)

    /// What is in the air when it is switched off still falls.
    void SetActive(bool isActive);
    bool IsActive() const;
    /// Multiplies the rates that follow a drift by 1 + `power`.
    void SetPower(float power);
    void SetSourceVelocity(Vector3 velocity);

private:
    Ref<ParticleEmitter> _particleSystem;
    /// Which rates follow a drift.
    bool _changesRateOverDistance = true;
    bool _changesRateOverTime = false;

    /// The emission over time and over distance, as the template has them.
    std::optional<Vector2> _baseRates;
};

struct VFXSoundAssociator
{
    RECORD(VFXSoundAssociator)

    /// Either may be none.
    Ref<BikeGroundFX> GroundVFX;
    Ref<AudioClip> Sound;
};

/// Shows the effect of the ground under the rear tyre while that rolls forwards on it.
class BikeGroundVFXChecker final : public BikeFx
{
    GAME_COMPONENT(BikeGroundVFXChecker, BikeFxParams)

    /// The sound of the ground that is shown, for the engine's sound to play; none otherwise.
    const ReadOnlyProperty<Ref<AudioClip>>& GroundSound() const { return _groundSound; }
    void HideAllEffects() { Show(nullptr); }

protected:
    void Init() override;

private:
    void OnFrame() override;
    void Show(const VFXSoundAssociator* effect);

    OrderedMap<GroundPhysicMaterial, VFXSoundAssociator> _grounds;

    const VFXSoundAssociator* _currentGroundEffect = nullptr;
    ReactiveProperty<Ref<AudioClip>> _groundSound;
};
}

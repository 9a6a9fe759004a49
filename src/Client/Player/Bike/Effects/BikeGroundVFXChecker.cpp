/*
 * Picks in each frame the particles and sound for the ground under a rear wheel that rolls
 * forwards, and scales the particles with the drift. `Show` is the one place where the current
 * entry changes: it stops the old particles and publishes the new sound. `OnFrame` then keeps the
 * new particles running.
 */
#include "Client/Player/Bike/Effects/BikeGroundVFXChecker.h"

#include "Client/Graphics/GraphicsSettingsController.h"
#include "Client/Player/Bike/Physics/LocalBikePhysics.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"

namespace Game
{
DESCRIBE_TYPE(BikeGroundFX, Component, FIELD(_particleSystem), FIELD(_changesRateOverDistance),
              FIELD(_changesRateOverTime));
DESCRIBE(VFXSoundAssociator, FIELD(GroundVFX), FIELD(Sound));
DESCRIBE_TYPE(BikeGroundVFXChecker, Component, FIELD(_grounds));

namespace
{
/// Degrees of a stoppie from which the rear tyre is off the ground.
constexpr float WheeleeVisualAngleThreshold = 0.1f;

bool RollsForwards(const BikePhysics& bike)
{
    return bike.RoundedSpeedKilometersPerHour() != 0 && bike.IsRearWheelGrounded().Value() &&
           !bike.IsMovingBackward().Value() && bike.WheeleeVisualAngle() <= WheeleeVisualAngleThreshold;
}
}

void BikeGroundFX::SetActive(bool isActive)
{
    if (!isActive)
        return _particleSystem->Stop();
    GetSceneObject().SetActive(true);
    _particleSystem->Play();
}

bool BikeGroundFX::IsActive() const
{
    return _particleSystem->IsEmitting();
}

void BikeGroundFX::SetPower(float power)
{
    // The rates are read before the first change and kept. Otherwise the calls would build on each
    // other: with a power of 0.5, a rate of 10 would become 15, then 22.5.
    if (!_baseRates)
        _baseRates = {_particleSystem->RateOverTime, _particleSystem->RateOverDistance};
    _particleSystem->RateOverTime = _baseRates->X * (_changesRateOverTime ? 1 + power : 1);
    _particleSystem->RateOverDistance = _baseRates->Y * (_changesRateOverDistance ? 1 + power : 1);
}

void BikeGroundFX::SetSourceVelocity(Vector3 velocity)
{
    _particleSystem->SourceVelocity = velocity;
}

void BikeGroundVFXChecker::Init()
{
    AtDispose([this] { HideAllEffects(); });
    // Or the way to the new place would be strewn with dust.
    InputParams().BikePhysics->OnReset().Subscribe([this] { HideAllEffects(); }).AddTo(Disposables());
}

void BikeGroundVFXChecker::OnFrame()
{
    const BikePhysics& bike = *InputParams().BikePhysics;
    // The cast gives null for a bike that is not a `LocalBikePhysics`, which lets the settings
    // tell the two kinds apart.
    const bool isAllowed = GraphicsSettingsController::AllowsGroundVFX(dynamic_cast<const LocalBikePhysics*>(&bike));
    Show(isAllowed && RollsForwards(bike) ? _grounds.Find(bike.IsOnGroundType().Value()) : nullptr);
    if (_currentGroundEffect && _currentGroundEffect->GroundVFX)
    {
        // Drifts to either side count alike: -0.4 and 0.4 both give 1.4 times the rates that
        // follow a drift.
        _currentGroundEffect->GroundVFX->SetPower(std::abs(bike.IsDrifting().Value()));
        _currentGroundEffect->GroundVFX->SetSourceVelocity(bike.Velocity());
        _currentGroundEffect->GroundVFX->SetActive(true);
    }
}

void BikeGroundVFXChecker::Show(const VFXSoundAssociator* effect)
{
    // Entries are compared by address and stay referenced between frames, so `_grounds` must not
    // change while one is shown. The same entry again leaves its particles and sound untouched.
    const VFXSoundAssociator* const before = std::exchange(_currentGroundEffect, effect);
    if (before == effect)
        return;
    if (before && before->GroundVFX)
        before->GroundVFX->SetActive(false);
    _groundSound.SetValue(effect ? effect->Sound : nullptr);
}
}

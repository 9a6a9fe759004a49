#pragma once

#include "Client/Player/Bike/Effects/BikeFx.h"
#include "Engine/Base/Curve.h"

namespace Engine
{
class ParticleEmitter;
}

namespace Game
{
/// An emitter that runs while its bike is ridden, at a share of its template's rates that follows the ride.
class BikeRateFx : public BikeFx
{
    RECORD(BikeRateFx)
    INITIALIZABLE(BikeRateFx, BikeFxParams)

protected:
    void Init() override;

    /// 0..1. Each use begins with 1.
    float Share() const { return _share; }
    void SetShare(float share);

private:
    Ref<ParticleEmitter> _particleSystem;

    /// The emission over time and over distance. Read once: after a use the emitter no longer has them.
    std::optional<Vector2> _initialRates;
    float _share = 1;
};

/// Exhaust smoke while the bike is slow.
class BikeSmokeFx final : public BikeRateFx
{
    OBJECT_TYPE(BikeSmokeFx)

private:
    void OnFrame() override;

    /// Seconds to fade in or out.
    float _changeDuration = 1;
    /// In km/h; a faster bike does not smoke.
    float _speedThreshold = 20;
};

/// Streaks that grow with speed, and fade in the air.
class BikeSpeedFx final : public BikeRateFx
{
    OBJECT_TYPE(BikeSpeedFx)

private:
    void OnFrame() override;

    /// The share by signed km/h.
    Curve _emissionRateCurve = Curve::Ease(0, 0, 100, 1);
    /// Seconds.
    float _timeToHideFxInAir = 0.1f;

    float _shareAtTakeOff = 1;
};
}

/*
 * Runs an emitter at a share of its first rates. The base class scales from the stored rates, so
 * shares do not pile up, and the two effects work out a new share in each frame, from speed or
 * from time in the air.
 */
#include "Client/Player/Bike/Effects/BikeRateFx.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Base/Time.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"

namespace Game
{
DESCRIBE_DERIVED(BikeRateFx, Component, FIELD(_particleSystem));
DESCRIBE_TYPE(BikeSmokeFx, BikeRateFx, FIELD(_changeDuration), FIELD(_speedThreshold));
DESCRIBE_TYPE(BikeSpeedFx, BikeRateFx, FIELD(_emissionRateCurve), FIELD(_timeToHideFxInAir));

void BikeRateFx::Init()
{
    if (!_initialRates)
        _initialRates = {_particleSystem->RateOverTime, _particleSystem->RateOverDistance};
    SetShare(1);
    _particleSystem->GetSceneObject().SetActive(true);
    AtDispose([emitter = _particleSystem] {
        if (emitter)
            emitter->GetSceneObject().SetActive(false);
    });
}

void BikeRateFx::SetShare(float share)
{
    _share = share;
    _particleSystem->RateOverTime = _initialRates->X * share;
    _particleSystem->RateOverDistance = _initialRates->Y * share;
}

void BikeSmokeFx::OnFrame()
{
    const bool isSlow = InputParams().BikePhysics->SignedSpeedKilometersPerHour() < _speedThreshold;
    // The share moves evenly: with a duration of 1 s, a frame of 0.02 s changes it by 0.02.
    SetShare(Math::MoveTowards(Share(), isSlow ? 1 : 0, Time::Delta() / _changeDuration));
}

void BikeSpeedFx::OnFrame()
{
    const BikePhysics& bike = *InputParams().BikePhysics;
    // The fade takes the same time from any share: from 0.8, frames of 0.02 s take off 0.16 each
    // and reach 0 after 0.1 s.
    if (bike.IsAnyWheelGrounded().Value())
        SetShare(_shareAtTakeOff = _emissionRateCurve.Evaluate(bike.SignedSpeedKilometersPerHour()));
    else
        SetShare(Math::MoveTowards(std::min(Share(), _shareAtTakeOff), 0,
                                   _shareAtTakeOff * Time::Delta() / _timeToHideFxInAir));
}
}

/*
 * Derives a stepless gear ratio from one curve over the engine's rpm. When the engine leads,
 * `SetEngineRpm` reads the ratio straight from that curve. When the wheel leads, `EngineRpmAt`
 * goes the other way, through two curves sampled from the first and rebuilt when the maximum rpm
 * changes.
 */
#include "Client/Player/Bike/Transmission/BikeContinuouslyVariableTransmission.h"

#include "Client/Player/Bike/Settings/BikeSettings.h"
#include "Engine/Base/Format.h"
#include "Runtime/Extensions/MathExtensions.h"

namespace Game
{
DESCRIBE_TYPE(BikeContinuouslyVariableTransmission, BikeTransmission, FIELD(_engineRpmToGearRatio));

namespace
{
constexpr int SampleCount = 20;

float ShareOf(int sample)
{
    // Divided by one less than the count, so that the samples hit both ends: 0 gives 0 and 19
    // gives 1.
    return static_cast<float>(sample) / (SampleCount - 1);
}
}

float BikeContinuouslyVariableTransmission::MinGearRatio() const
{
    float lowest = Math::Infinity;
    for (int sample = 0; sample < SampleCount; ++sample)
        lowest = std::min(lowest, _engineRpmToGearRatio.Evaluate(ShareOf(sample)));
    return lowest;
}

float BikeContinuouslyVariableTransmission::WheelRpmAfter(float seconds, const BikeSettings& settings) const
{
    const float idleRpm = settings.IdleEngineRpm;
    const float maxRpm = settings.MaxEngineRpm;
    const float rpm = std::min(idleRpm + seconds * settings.RpmIncreasePerSecond, maxRpm);
    // With idle at 1000, a maximum of 9000 and 4000 rpm a second, one second gives 5000 rpm,
    // halfway. The default curve has 12.5 there, so the wheel turns at 400 rpm.
    return rpm / _engineRpmToGearRatio.Evaluate(Math::InverseLerp(idleRpm, maxRpm, rpm));
}

std::string BikeContinuouslyVariableTransmission::ToMonitorString() const
{
    return Format("{0}, Gear ratio: {1:F1}", BikeTransmission::ToMonitorString(), _gearRatio);
}

void BikeContinuouslyVariableTransmission::SetEngineRpm(float rpm)
{
    BikeTransmission::SetEngineRpm(rpm);
    // Reads `EngineRpm()` and not `rpm`, as the base has just clamped it to the engine's limits.
    _gearRatio = _engineRpmToGearRatio.Evaluate(Math::InverseLerp(IdleEngineRpm(), GetMaxEngineRpm(), EngineRpm()));
}

float BikeContinuouslyVariableTransmission::EngineRpmAt(float wheelRpm)
{
    const float idleRpm = IdleEngineRpm();
    const float maxRpm = GetMaxEngineRpm();
    if (!_curvesMaxRpm || !Math::Approximately(*_curvesMaxRpm, maxRpm))
        RegenerateCurves(idleRpm, maxRpm);
    return Math::Lerp(idleRpm, maxRpm, _gearRatioToEngineRpm.Evaluate(_wheelRpmToGearRatio.Evaluate(wheelRpm)));
}

void BikeContinuouslyVariableTransmission::RegenerateCurves(float idleRpm, float maxRpm)
{
    Curve ratioByWheelRpm;
    for (int sample = 0; sample < SampleCount; ++sample)
    {
        const float ratio = _engineRpmToGearRatio.Evaluate(ShareOf(sample));
        // The key is the wheel's rpm at that ratio: 1000 / 20 = 50 at idle and 9000 / 5 = 1800 at
        // the top. As the ratio falls, the keys rise.
        ratioByWheelRpm.AddKey({Math::Lerp(idleRpm, maxRpm, ShareOf(sample)) / ratio, ratio});
    }
    _wheelRpmToGearRatio = WithSmoothTangents(ratioByWheelRpm);
    _gearRatioToEngineRpm = Inverse(_engineRpmToGearRatio, true, SampleCount);
    _curvesMaxRpm = maxRpm;
}
}

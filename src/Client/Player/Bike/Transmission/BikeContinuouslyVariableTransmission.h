#pragma once

#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Base/Curve.h"

namespace Game
{
/// One drive gear whose ratio follows the engine's rpm, as on a scooter.
class BikeContinuouslyVariableTransmission final : public BikeTransmission
{
    OBJECT_TYPE(BikeContinuouslyVariableTransmission)

    float MinGearRatio() const override;
    float WheelRpmAfter(float seconds, const BikeSettings& settings) const override;
    std::string ToMonitorString() const override;

private:
    void SetEngineRpm(float rpm) override;
    BikeGearSettings CurrentGearSettings() const override { return {.GearRatio = _gearRatio}; }
    int MaxGearNumber() const override { return FirstGear; }
    bool CanShiftUpDriveGear() const override { return false; }
    bool CanShiftDownDriveGear() const override { return EngineRpm() <= IdleEngineRpm(); }
    float FirstGearRatio() const override { return _engineRpmToGearRatio.Evaluate(0); }
    float EngineRpmAt(float wheelRpm) override;

    void RegenerateCurves(float idleRpm, float maxRpm);

    /// From idle at 0 to the maximum rpm at 1. It must fall all the way.
    Curve _engineRpmToGearRatio = Curve::Linear(0, 20, 1, 5);

    Curve _gearRatioToEngineRpm;
    Curve _wheelRpmToGearRatio;
    /// The maximum that the two curves were made for; nitro and upgrades change it.
    std::optional<float> _curvesMaxRpm;
    float _gearRatio = Math::Infinity;
};
}

/*
 * Describes a gearbox by its gears and two rpm limits, which the base class consults when it
 * shifts.
 */
#pragma once

#include "Client/Player/Bike/Transmission/BikeTransmission.h"

namespace Game
{
/// Fixed gears that shift by themselves.
class BikeGearBoxTransmission final : public BikeTransmission
{
    OBJECT_TYPE(BikeGearBoxTransmission)

    float MinGearRatio() const override;
    float WheelRpmAfter(float seconds, const BikeSettings& settings) const override;

private:
    BikeGearSettings CurrentGearSettings() const override;
    int MaxGearNumber() const override { return static_cast<int>(_driveGears.size()); }
    bool CanShiftUpDriveGear() const override { return EngineRpm() > _shiftUpRpm; }
    // Should lie below the rpm that a shift up leaves: from 8000 with ratios 20 and 10 that is
    // 4000, and a higher limit would drop the gear again once the throttle closes.
    bool CanShiftDownDriveGear() const override { return EngineRpm() < _shiftDownRpm; }
    // `at` throws on an empty list, so at least one drive gear is needed.
    float FirstGearRatio() const override { return _driveGears.at(0).GearRatio; }
    float EngineRpmAt(float wheelRpm) override;

    int _shiftUpRpm = 0;
    int _shiftDownRpm = 0;
    BikeGearSettings _reverseGear;
    /// First gear first.
    std::vector<BikeGearSettings> _driveGears;
};
}

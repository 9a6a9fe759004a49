#include "Client/Player/Bike/Transmission/BikeGearBoxTransmission.h"

namespace Game
{
DESCRIBE_TYPE(BikeGearBoxTransmission, BikeTransmission, FIELD(_shiftUpRpm), FIELD(_shiftDownRpm), FIELD(_reverseGear),
              FIELD(_driveGears));

float BikeGearBoxTransmission::MinGearRatio() const
{
    float lowest = std::numeric_limits<float>::max();
    for (const BikeGearSettings& gear : _driveGears)
        lowest = std::min(lowest, gear.GearRatio);
    return lowest;
}

BikeGearSettings BikeGearBoxTransmission::CurrentGearSettings() const
{
    if (CurrentGear() >= FirstGear)
        return _driveGears[CurrentGear() - FirstGear];
    return IsReverse() ? _reverseGear : BikeGearSettings();
}

float BikeGearBoxTransmission::EngineRpmAt(float wheelRpm)
{
    return ClutchPercent() * (CurrentGearSettings().GearRatio * wheelRpm);
}
}

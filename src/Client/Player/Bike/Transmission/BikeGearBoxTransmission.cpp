/*
 * Supplies the ratios and rpm of a gearbox with a list of fixed drive gears and one reverse gear.
 * The base class decides when to shift and asks here for the current gear and the engine's rpm at
 * a wheel speed.
 */
#include "Client/Player/Bike/Transmission/BikeGearBoxTransmission.h"

#include "Client/Player/Bike/Settings/BikeSettings.h"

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

float BikeGearBoxTransmission::WheelRpmAfter(float seconds, const BikeSettings& settings) const
{
    float wheelRpm = 0;
    for (const BikeGearSettings& gear : _driveGears)
    {
        const bool isTop = &gear == &_driveGears.back();
        // A new gear starts from the wheel speed reached in the last: leaving ratio 20 at 8000
        // rpm, the wheel turns at 400, so ratio 10 starts at 4000.
        const float from = std::max<float>(settings.IdleEngineRpm, wheelRpm * gear.GearRatio);
        const float to = isTop ? settings.MaxEngineRpm : _shiftUpRpm;
        const float gainPerSecond = settings.RpmIncreasePerSecond * gear.RpmIncreaseMultiplier;
        const float rpm = std::min(from + seconds * gainPerSecond, to);
        // Takes off the time this gear used; the next gets the rest.
        seconds -= (rpm - from) / gainPerSecond;
        wheelRpm = rpm / gear.GearRatio;
        if (rpm < to)
            break;
    }
    return wheelRpm;
}

BikeGearSettings BikeGearBoxTransmission::CurrentGearSettings() const
{
    if (CurrentGear() >= FirstGear)
        return _driveGears[CurrentGear() - FirstGear];
    // Neutral gets the default settings.
    return IsReverse() ? _reverseGear : BikeGearSettings();
}

float BikeGearBoxTransmission::EngineRpmAt(float wheelRpm)
{
    // An open clutch gives 0, which `SetEngineRpm` then raises to idle.
    return ClutchPercent() * (CurrentGearSettings().GearRatio * wheelRpm);
}
}

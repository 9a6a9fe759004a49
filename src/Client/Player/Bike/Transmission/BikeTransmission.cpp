/*
 * Couples the engine's rpm with the rear wheel's and shifts the gears, once per `Tick`. Under
 * throttle the engine leads and the wheel follows from ratio and clutch; when braking or coasting
 * the wheel leads and the engine follows. Derived classes supply the ratios and the shift
 * conditions. Shifts go through `ShiftUp` and `ShiftDown`, which move one gear, adjust the rpm and
 * then tell the subscribers.
 */
#include "Client/Player/Bike/Transmission/BikeTransmission.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"

namespace Game
{
DESCRIBE(BikeGearSettings, FIELD(GearRatio), FIELD(RpmIncreaseMultiplier), FIELD(RpmDecreaseMultiplier));
DESCRIBE_DERIVED(BikeTransmission, Component, FIELD(_clutchActivationDuration));

BikePhysics& BikeTransmission::Physics() const
{
    return *InputParams().Physics;
}

std::string BikeTransmission::GearText() const
{
    if (_currentGear >= FirstGear)
        return Format("{0}", _currentGear);
    return IsReverse() ? "R" : "N";
}

std::string BikeTransmission::ToMonitorString() const
{
    return Format("Gear: {0}, Clutch: {1:F0}", GearText(), _clutchPercent * 100);
}

float BikeTransmission::IdleEngineRpm() const
{
    // Without physics both limits are 0, so the engine's rpm can still be set and comes out as 0.
    return InputParams().Physics ? Physics().Settings().IdleEngineRpm : 0;
}

float BikeTransmission::GetMaxEngineRpm() const
{
    return InputParams().Physics ? Physics().Settings().MaxEngineRpm * MaxEngineRpmMultiplier : 0;
}

float BikeTransmission::RpmIncreasePerSecond() const
{
    return RpmIncreaseMultiplier * CurrentGearSettings().RpmIncreaseMultiplier *
           Physics().Settings().RpmIncreasePerSecond;
}

void BikeTransmission::SetEngineRpm(float rpm)
{
    _engineRpm = std::max(IdleEngineRpm(), std::min(rpm, GetMaxEngineRpm()));
}

void BikeTransmission::SetRearWheelRpm(float rpm)
{
    Physics().RearWheel().SetRpm(rpm);
    // In neutral the engine idles, however fast the wheel turns.
    SetEngineRpm(_currentGear == NeutralGear ? IdleEngineRpm() : EngineRpmAt(rpm));
}

void BikeTransmission::SetRearWheelRpmAndSyncEngine(float rpm)
{
    SetRearWheelRpm(rpm);
    // A loop, as a sudden loss of speed can pass several gears. A shift that stays in a drive gear
    // raises the engine's rpm, which can end it before neutral.
    while (_currentGear > NeutralGear && CanShiftDownDriveGear())
        ShiftDown();
}

// A bike that touches down askew reads as slow for a moment and shifts down, even into neutral. If it stayed there, the
// next throttle would pull the wheel to that gear's speed within one step, or through an open clutch to a dead stop.
void BikeTransmission::CatchUpWithRearWheel(float rpm)
{
    // True if the wheel would turn the engine above idle in first gear: with ratio 20 and idle at
    // 1000, from more than 50 rpm. A wheel that rolls backwards fails this.
    if (rpm * FirstGearRatio() > IdleEngineRpm())
    {
        while (_currentGear < FirstGear)
            ShiftUp();
        // Closed before the wheel's rpm is set, as `EngineRpmAt` may scale by the clutch.
        _clutchPercent = 1;
        // The engine's rpm is worked out anew after each shift, since the next test reads it. The
        // check against the top gear ends the loop where `ShiftUp` would do nothing.
        for (SetRearWheelRpm(rpm); _currentGear < MaxGearNumber() && CanShiftUpDriveGear(); SetRearWheelRpm(rpm))
            ShiftUp();
    }
    SetRearWheelRpmAndSyncEngine(rpm);
}

void BikeTransmission::SetEngineRpmAndSyncRearWheel(float rpm)
{
    SetEngineRpm(rpm);
    // Uses the clamped rpm: 5000 at ratio 10 with the clutch half closed turns the wheel at 250.
    Physics().RearWheel().SetRpm(_engineRpm / CurrentGearSettings().GearRatio * _clutchPercent);
}

void BikeTransmission::ResetState()
{
    SetEngineRpm(IdleEngineRpm());
    // Set directly, so that a reset raises no shift events.
    _currentGear = NeutralGear;
    _clutchPercent = 0;
}

void BikeTransmission::Tick()
{
    // The rpm comes first, so the gears are chosen by this step's speed.
    UpdateRpm();
    UpdateGears();
}

void BikeTransmission::UpdateRpm()
{
    const BikePhysics& bike = Physics();
    const float wheelRpm = bike.RearWheel().Rpm();
    const float coastingLoss =
        Time::PhysicsStep * CurrentGearSettings().RpmDecreaseMultiplier * bike.Settings().WheelRpmDecreasePerSecond;

    // Tested before the throttle: in neutral that merely makes `UpdateGears` engage first gear,
    // and the pull starts a step later.
    if (_currentGear == NeutralGear)
        SetRearWheelRpmAndSyncEngine(Math::MoveTowards(wheelRpm, 0, coastingLoss));
    else if (bike.AccelerationState() == AccelerationState::Accelerating)
        Accelerate();
    else if (bike.AccelerationState() == AccelerationState::Braking)
        Brake();
    else
        SetRearWheelRpm(
            Math::MoveTowards(wheelRpm, 0, coastingLoss * bike.CurrentGroundTraction().DecelerationCoefficient));
    bike.FrontWheel().SetRpm(bike.RearWheel().Rpm());
}

void BikeTransmission::Accelerate()
{
    const BikeSettings& settings = Physics().Settings();
    const float gain = Time::PhysicsStep * RpmIncreasePerSecond() *
                       settings.SlopeAngleAcceleration.Evaluate(Physics().SignedSlopeAngle());
    SetEngineRpmAndSyncRearWheel(_engineRpm + gain);
}

void BikeTransmission::Brake()
{
    const BikeSettings& settings = Physics().Settings();
    const BikeWheelPhysics& wheel = Physics().RearWheel();
    // In reverse the brake drives the bike: the target is a negative rpm, towards which the wheel
    // speeds up backwards. In other gears it ends at a standstill.
    const float target = IsReverse() ? -wheel.LinearSpeedToRpm(settings.MaxReverseSpeed) : 0;
    const int strength =
        FastBraking ? settings.WheelRpmBrakeDecreasePerSecondOnPoint : settings.WheelRpmBrakeDecreasePerSecond;
    const float rate = strength * Physics().CurrentGroundTraction().DecelerationCoefficient;
    SetRearWheelRpmAndSyncEngine(Math::MoveTowards(wheel.Rpm(), target, Time::PhysicsStep * rate));
}

void BikeTransmission::UpdateGears()
{
    const BikePhysics& bike = Physics();
    const bool isAccelerating = bike.AccelerationState() == AccelerationState::Accelerating;
    const bool isBraking = bike.AccelerationState() == AccelerationState::Braking;
    // A wheel that spins in the air may not climb through the gears.
    const bool canShiftUp = CanShiftUpDriveGear() && bike.IsRearWheelGrounded().Value();
    const bool canShiftDown = CanShiftDownDriveGear() && !isAccelerating;

    switch (_currentGear)
    {
    case ReverseGear:
        // Reverse lasts as long as the brake is held; letting go leads back to neutral.
        if (!isBraking)
            ShiftUp();
        break;
    case NeutralGear:
        if (isBraking)
            ShiftDown();
        else if (isAccelerating)
            ShiftUp();
        break;
    case FirstGear:
        // The clutch closes bit by bit for a soft start: over 0.5 s, a step of 0.02 s adds 0.04.
        _clutchPercent = Math::MoveTowards(_clutchPercent, 1, Time::PhysicsStep / _clutchActivationDuration);
        if (canShiftUp)
            ShiftUp();
        else if (canShiftDown && !bike.IsMovingForward())
            ShiftDown();
        break;
    default:
        if (canShiftDown)
            ShiftDown();
        else if (canShiftUp && isAccelerating)
            ShiftUp();
    }
}

void BikeTransmission::ShiftUp()
{
    if (_currentGear >= MaxGearNumber())
        return;
    // Read before the gear changes, as the new rpm needs both ratios.
    const float oldRatio = CurrentGearSettings().GearRatio;
    ++_currentGear;
    if (_currentGear > FirstGear)
    {
        // Keeps the wheel's speed across the shift: 8000 rpm from ratio 20 to 10 becomes 4000.
        SetEngineRpm(CurrentGearSettings().GearRatio / oldRatio * _engineRpm);
        _clutchPercent = 1;
    }
    else
        SetEngineRpm(IdleEngineRpm());
    // Comes last, so subscribers see the new gear and rpm.
    _gearShiftedUp.Execute();
}

void BikeTransmission::ShiftDown()
{
    if (IsReverse())
        return;
    const float oldRatio = CurrentGearSettings().GearRatio;
    --_currentGear;
    // Opened below first gear, so that the next start closes it from 0 again.
    if (_currentGear < FirstGear)
        _clutchPercent = 0;
    else
        SetEngineRpm(CurrentGearSettings().GearRatio * (_engineRpm / oldRatio));
    _gearShiftedDown.Execute();
}
}

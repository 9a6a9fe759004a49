#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class BikePhysics;
struct BikeSettings;

struct BikeGearSettings
{
    RECORD(BikeGearSettings)

    /// Engine rpm per wheel rpm. The default is neutral.
    float GearRatio = Math::Infinity;
    /// Multiplies what the throttle adds.
    float RpmIncreaseMultiplier = 1;
    float RpmDecreaseMultiplier = 1; ///< Multiplies what coasting loses.
};

struct BikeTransmissionParams
{
    Ref<BikePhysics> Physics;
};

/// Engine, clutch and gears. Under throttle the engine leads and the rear wheel follows; otherwise the wheel slows and
/// the engine follows. There is no throttle backwards: the brake, held at rest, reverses.
class BikeTransmission : public InitializableComponent<BikeTransmissionParams>
{
    RECORD(BikeTransmission)
    INITIALIZABLE(BikeTransmission, BikeTransmissionParams)

    static constexpr int ReverseGear = -1;
    static constexpr int NeutralGear = 0;
    static constexpr int FirstGear = 1;

    int CurrentGear() const { return _currentGear; }
    bool IsReverse() const { return _currentGear == ReverseGear; }
    /// "R", "N" or the number.
    std::string GearText() const;
    /// 0..1
    float ClutchPercent() const { return _clutchPercent; }
    /// Never below idle nor above `GetMaxEngineRpm`.
    float EngineRpm() const { return _engineRpm; }
    float GetMaxEngineRpm() const;
    /// What full throttle adds on level ground, in this gear and with nitro.
    float RpmIncreasePerSecond() const;
    /// The ratio of the top gear; valid before `Init` too.
    virtual float MinGearRatio() const = 0;
    /// Turns per minute of the rear wheel after so many seconds of full throttle from idle on level ground; valid
    /// before `Init` too.
    virtual float WheelRpmAfter(float seconds, const BikeSettings& settings) const = 0;
    virtual std::string ToMonitorString() const;
    Observable<> GearShiftedUp() const { return _gearShiftedUp; }
    Observable<> GearShiftedDown() const { return _gearShiftedDown; }

    /// One physics step on the ground.
    void Tick();
    /// Also shifts down as far as that rpm asks.
    void SetRearWheelRpmAndSyncEngine(float rpm);
    /// Does what `SetRearWheelRpmAndSyncEngine` does, for a wheel that the ground has spun to that rpm, and also
    /// engages a gear that is tall enough.
    void CatchUpWithRearWheel(float rpm);
    void SetEngineRpmAndSyncRearWheel(float rpm);
    /// Neutral, at idle.
    void ResetState();

    /// Selects the stronger brake.
    bool FastBraking = false;
    // Nitro raises these.
    float RpmIncreaseMultiplier = 1;
    float MaxEngineRpmMultiplier = 1;

protected:
    void Init() override { ResetState(); }

    float IdleEngineRpm() const;
    virtual void SetEngineRpm(float rpm);

private:
    virtual BikeGearSettings CurrentGearSettings() const = 0;
    virtual int MaxGearNumber() const = 0;
    virtual bool CanShiftUpDriveGear() const = 0;
    virtual bool CanShiftDownDriveGear() const = 0;
    /// The ratio at idle.
    virtual float FirstGearRatio() const = 0;
    /// Valid outside neutral.
    virtual float EngineRpmAt(float wheelRpm) = 0;

    BikePhysics& Physics() const;
    void SetRearWheelRpm(float rpm);
    void UpdateRpm();
    void Accelerate();
    void Brake();
    void UpdateGears();
    void ShiftUp();
    void ShiftDown();

    /// Seconds in which the clutch closes in first gear.
    float _clutchActivationDuration = 0.5f;

    int _currentGear = NeutralGear;
    float _clutchPercent = 0;
    float _engineRpm = 0;
    ReactiveCommand<> _gearShiftedUp;
    ReactiveCommand<> _gearShiftedDown;
};
}

/*
 * Three controllers that work together through NitroRuntimeModel and not by calling each other.
 * The first switches the activity and burns fuel on an interval. The second turns the activity
 * into a ramp on each frame, and from it sets the engine's multipliers and the model's power. The
 * third reads that power on physics steps and pushes the bike while it is in the air.
 */
#include "Client/Nitro/NitroControllers.h"

#include "Client/Nitro/NitroRuntimeModel.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Client/Presets/NitroRuntimeSettings.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Shared/User/Parts/NitroModel.h"
#include "WebContent/Records/CustomisationRecords.h"

namespace Game
{
namespace
{
/// Less power pushes nothing.
constexpr float LeastPower = 0.01f;
/// In m/s², at a power and a fly coefficient of 1.
constexpr float AirPush = 10;
}

NitroRuntimeController::NitroRuntimeController(Ref<IPlayer> player, NitroRuntimeModel& model,
                                               const WebContent::NitroSettings& settings)
    : _player(player), _model(model), _settings(settings)
{
    const auto stop = [this] { Stop(); };
    model.CurrentFuel().Filter([](int fuel) { return fuel < 1; }).Subscribe(stop).AddTo(_disposables);
    player->IsCrashed().When(true).Subscribe(stop).AddTo(_disposables);
    // Any change of the bike's physics ends the burn, so that it does not carry over to the next
    // bike.
    player->BikePhysicsProvider().Subscribe(stop).AddTo(_disposables);
}

bool NitroRuntimeController::CanStartNitro() const
{
    return _model.HasFuelToStart() && _player->BikePhysicsProvider().Value() && !_player->IsCrashed().Value();
}

void NitroRuntimeController::Start()
{
    // A second start during a burn is ignored, or it would begin the consumption period anew.
    if (_model.IsActive().Value() || !CanStartNitro())
        return;
    _consumption = Streams::Interval(_settings.NitroConsumptionPeriodMs.Seconds()).Subscribe([this] {
        // An empty tank ends the burn from here: with 12 in the tank and 5 a period it goes to 7,
        // 2 and 0, and the fuel subscription then calls Stop.
        _model.DecrementFuelAmount(_settings.NitroConsumptionAmount);
    });
    _model.SetActivity(true);
}

void NitroRuntimeController::Stop()
{
    _consumption.Clear();
    _model.SetActivity(false);
}

void NitroRuntimeController::Dispose()
{
    // Stops first, so that the model is not left active with nothing to burn its fuel.
    Stop();
    _disposables.Clear();
}

NitroAccelerationController::NitroAccelerationController(NitroRuntimeModel& model, Ref<IPlayer> player,
                                                         Ref<NitroRuntimeSettings> settings)
    : _model(model), _player(player), _settings(settings)
{
    _frames = Streams::EveryFrame().Subscribe([this] { Tick(); });
}

void NitroAccelerationController::Tick()
{
    const Ref<BikePhysics> bike = _player->BikePhysicsProvider().Value();
    if (!bike)
        return;
    const float rampSeconds = _settings->NitroFullPowerTimeSec();
    // For a ramp of 2 seconds, a frame of 0.02 moves it by 0.01. With no ramp time the step is 1,
    // which is the whole way at once.
    _ramp =
        Math::MoveTowards(_ramp, _model.IsActive().Value() ? 1 : 0, rampSeconds > 0 ? Time::Delta() / rampSeconds : 1);

    // Without a record both stay 0, which sets the multipliers below back to 1.
    float acceleration = 0;
    float speed = 0;
    if (const auto& record = _model.MetaModel())
    {
        const float power = _settings->NitroPowerByTimeCurve().Evaluate(_ramp);
        const float share = _settings->NitroAccelerationBySpeedCurve().Evaluate(bike->CurrentSpeedRatio());
        // The speed curve weakens only the acceleration, not the higher rev limit. A power of 0.5,
        // a share of 0.8 and a ratio of 0.5 give 0.2, and so a multiplier of 1.2.
        acceleration = power * share * record->NitroMaxAccelerationRatio();
        speed = power * record->NitroMaxSpeedRatio();
    }
    bike->Transmission().RpmIncreaseMultiplier = 1 + acceleration;
    bike->Transmission().MaxEngineRpmMultiplier = 1 + speed;
    _model.SetPowerMultiplier(acceleration);
}

// The model is captured by reference and must outlive the subscription. The push follows the power
// and not the activity, so it fades out after a stop.
NitroAirController::NitroAirController(const NitroRuntimeModel& model, Ref<IPlayer> player, float flyCoefficient)
{
    // In steps and not in frames, whose pushes would add up to more on a faster machine.
    _steps = Streams::EveryPhysicsStep().Subscribe([&model, player, flyCoefficient] {
        const Ref<BikePhysics> bike = player->BikePhysicsProvider().Value();
        const float power = model.PowerMultiplier().Value();
        if (!bike || bike->IsAnyWheelGrounded().Value() || power <= LeastPower)
            return;
        // A falling bike is pushed level: a velocity of (10,-5,0) gives the direction (1,0,0).
        const Vector3 way = bike->Velocity().WithY(std::max(bike->Velocity().Y, 0.0f)).Normalized();
        bike->Rigidbody().AddAcceleration(way * (power * flyCoefficient * AirPush));
    });
}
}

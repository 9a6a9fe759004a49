/*
 * Shows the readings of one given bike on every late frame, and plays a tween whenever the nitro
 * stream speaks. The bike is fixed at initialisation, so another bike needs a new one.
 */
#include "Client/UI/BikeControls/BikeSpeedometerUi.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(BikeSpeedometerUi, Component, FIELD(_speed), FIELD(_gear), FIELD(_rpmRing), FIELD(_fullFill),
              FIELD(_activeNitro), FIELD(_deactiveNitro));

namespace
{
/// The reading flatters only a bike that goes forwards.
int ShownSpeed(const BikePhysics& bike)
{
    // A crashed bike reads 0 even while it still slides.
    if (bike.IsCrashed().Value())
        return 0;
    // Forwards the physics' own rounded figure is shown; otherwise the fraction is simply cut off,
    // so 7.9 reads 7.
    return bike.IsMovingForward() ? bike.RoundedSpeedKilometersPerHour()
                                  : Math::TruncateToInt(bike.SpeedKilometersPerHour());
}
}

void BikeSpeedometerUi::Init()
{
    InputParams()
        .IsNitroActive.Subscribe([this](bool isActive) { RestartEither(isActive, _activeNitro, _deactiveNitro); })
        .AddTo(Disposables());
}

void BikeSpeedometerUi::OnLateFrame()
{
    const Ref<BikePhysics> bike = InputParams().Bike;
    if (!bike)
        return;
    const BikeTransmission& transmission = bike->Transmission();
    _speed->SetText(std::to_string(ShownSpeed(*bike)));
    _gear->SetText(transmission.GearText());
    // The rpm share is scaled by the full fill: 8000 of 10000 rpm gives 0.75 * 0.8 = 0.6.
    _rpmRing->SetFillAmount(_fullFill * Math::InverseLerp(0, transmission.GetMaxEngineRpm(), transmission.EngineRpm()));
}
}

/*
 * Copies speed, gear and engine rpm from the player's current bike to the display on every late
 * frame. The bike is looked up each time, so a change of bike needs no subscription.
 */
#include "Client/UI/BikeControls/BikeSpeedometer.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(BikeSpeedometer, Component, FIELD(_speed), FIELD(_gear), FIELD(_rpmRing), FIELD(_fullFill));

void BikeSpeedometer::OnLateFrame()
{
    const Ref<PlayerBike> bike = InputParams().LocalPlayer->Bike().Value();
    // Without a bike the last readings stay on show.
    if (!bike)
        return;
    const BikeTransmission& transmission = bike->Physics().Transmission();
    _speed->SetText(Format("{0}", bike->Physics().RoundedSpeedKilometersPerHour()));
    _gear->SetText(transmission.GearText());
    // With a full fill of 0.75, 5000 rpm of 10000 fills 0.375 of the ring.
    _rpmRing->SetFillAmount(_fullFill * Math::InverseLerp(0, transmission.GetMaxEngineRpm(), transmission.EngineRpm()));
}
}

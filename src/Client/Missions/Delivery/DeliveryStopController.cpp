/*
 * Brakes the bike shortly after it enters the end point of a delivery. Entries pass a filter for
 * ends and a short delay, and only then are the mission and the bike examined, so their state at
 * braking time decides.
 */
#include "Client/Missions/Delivery/DeliveryStopController.h"

#include "Client/Missions/Delivery/DeliveryMissionPoint.h"
#include "Client/Missions/Delivery/DeliveryMissionsSystem.h"
#include "Client/Missions/PlayerMissionPointsInteractor.h"
#include "Client/Nitro/NitroSystem.h"
#include "Client/Player/Bike/BikePhysicsInputHandler.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"

namespace Game
{
namespace
{
/// Seconds that the bike rolls on, to stand inside the point instead of on its rim.
constexpr float BrakeDelay = 0.1f;
/// In km/h; up to it the rider can stop unaided.
constexpr float UnaidedSpeed = 20;
}

void DeliveryStopController::Init()
{
    InputParams()
        .Points->Entered<DeliveryMissionPoint>(CityPointKind::Delivery)
        .Filter([](const Ref<DeliveryMissionPoint>& point) { return !point->IsStartPoint(); })
        .Delay(BrakeDelay)
        .Subscribe([this] { StopBike(); })
        .AddTo(Disposables());
}

void DeliveryStopController::StopBike()
{
    const auto mission = InputParams().DeliveryMissionsSystem->CurrentMission();
    const Ref<BikePhysics> bike = InputParams().LocalPlayer->BikePhysicsProvider().Value();
    // During the delay the mission may have ended or the bike may have gone. A bike that is
    // already fast braking is left alone.
    if (!mission || mission->State().Value() != MissionStates::Taken || !bike || bike->Input().FastBraking)
        return;

    InputParams().NitroSystem->StopNitro();
    // Nitro stops at any speed, the brake needs more than the limit: 20 km/h rolls on, 21 is
    // braked.
    if (bike->SpeedKilometersPerHour() > UnaidedSpeed)
        InputParams().InputHandler->FastBrake().AddTo(Disposables());
}
}

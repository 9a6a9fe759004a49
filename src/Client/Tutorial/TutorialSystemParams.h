#pragma once

#include "Client/Player/Bike/BikeFastBrakeController.h"

namespace Game
{
class BikeDeliveryMissionStartPoint;
class BikeDeliveryMissionsSceneController;
class BikeDeliveryMissionsSystem;
class CargoSystem;
class ClientFollowMissionSystem;
class CustomRespawner;
class DeliveryMissionsSystem;
class DeliveryRunner;
class GarageUiProvider;
class GaragesSystem;
class IServerTimeSystem;
class MarkerPointTracker;
class MissionsController;
class NitroRuntimeModel;
class SpeedCheck;
class StuntCheckModel;
class StuntControlView;
class TutorialDependencies;
class WorldUiProvider;
struct ClientServices;

/// The part of the world that the tutorial leads through.
struct TutorialSystemParams
{
    const ClientServices* Client = nullptr;
    /// None in a world without a tutorial.
    Ref<TutorialDependencies> Places;
    Ref<IPlayer> Player;
    Ref<CustomRespawner> Respawner;
    Ref<NitroRuntimeModel> Nitro;
    Observable<StopAreaType> StopAreas;

    Ref<GaragesSystem> Garages;
    Ref<MissionsController> Missions;
    Ref<MarkerPointTracker> Tracker;
    Ref<DeliveryMissionsSystem> Deliveries;
    Ref<DeliveryRunner> Runner;
    Ref<CargoSystem> Cargo;
    Ref<ClientFollowMissionSystem> Pursuits;
    Ref<BikeDeliveryMissionsSystem> BikeDeliveries;
    Ref<BikeDeliveryMissionsSceneController> BikeDealers;
    std::vector<Ref<BikeDeliveryMissionStartPoint>> BikeDeliveryPoints;
    std::vector<Ref<SpeedCheck>> SpeedChecks;
    /// Puts up the gate with that code.
    std::function<void(std::string_view code)> AddSpeedCheck;
    Ref<StuntCheckModel> StuntCheck;

    Ref<WorldUiProvider> Hud;
    Ref<GarageUiProvider> GarageHud;
    Ref<StuntControlView> StuntControls;
    Ref<IServerTimeSystem> ServerTime;
};
}

#pragma once

#include "Client/BikeDeliveryMissions/BikeDeliveryMissionsSceneController.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryMissionsSystem.h"
#include "Client/Collectables/CollectableController.h"
#include "Client/Collectables/RepeatableCollectableSystem.h"
#include "Client/FastTrackMissions/FastTrackMissionsSystem.h"
#include "Client/FastTrackMissions/FastTrackWindows.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Campaign/CampaignController.h"
#include "Client/Missions/Campaign/CampaignDeliverySystem.h"
#include "Client/Missions/Campaign/CampaignFollowSystem.h"
#include "Client/Missions/Campaign/CampaignStuntSystem.h"
#include "Client/Missions/DangerousDrivingSource.h"
#include "Client/Missions/Delivery/Cargo/CargoSystem.h"
#include "Client/Missions/Delivery/DeliveryMissionsSystem.h"
#include "Client/Missions/Delivery/DeliveryRunner.h"
#include "Client/Missions/Delivery/DeliveryStopController.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismController.h"
#include "Client/Missions/Follow/ClientFollowMissionSystem.h"
#include "Client/Missions/Follow/FollowTargetSpawner.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Missions/MissionsController.h"
#include "Client/Missions/PlayerMissionPointsInteractor.h"
#include "Client/StuntMissionSystem/StuntMissionPointsController.h"
#include "Shared/Missions/ServerFollowMissionSystem.h"

namespace Game
{
/// What all activities share, and the missions.
struct MissionServices
{
    MissionsController Controller;
    MarkerPointTracker Tracker{&Controller};
    std::optional<ActiveMissionObserver> Observer;
    std::optional<PlayerMissionPointsInteractor> Points;
    DangerousDrivingSource DangerousDriving;

    std::optional<RepeatableCollectableSystem> Repeatables;
    CollectableController Collectables;

    FastTrackMissionsSystem FastTracks;
    FastTrackMissionsTriggerSystem FastTrackOffers;
    FastTrackMissionsRewardSystem FastTrackRewards;
    BikeDeliveryMissionsSystem BikeDeliveries;
    BikeDeliveryMissionsSceneController BikeDealers;

    std::optional<FollowTargetSpawner> FollowTargets;
    std::optional<ServerFollowMissionSystem> FollowServer;
    /// Places pursuits by hand.
    std::optional<TutorialFollowMissionSystem> FollowTutorial;
    ClientFollowMissionSystem Pursuits;

    std::shared_ptr<const StuntMissionGenerator> StuntMissionDraw;
    StuntMissionSystem StuntMissions;
    StuntMissionPointsController StuntMissionPoints;

    std::optional<CargoSystem> Cargo;
    MechanismController Mechanisms;
    std::optional<DeliveryRunner> Runner;
    DeliveryMissionsSystem Deliveries;
    DeliveryStopController DeliveryStop;

    std::optional<CampaignDeliverySystem> CampaignDeliveries;
    std::optional<CampaignFollowSystem> CampaignPursuits;
    std::optional<CampaignStuntSystem> CampaignStunts;
    CampaignController Campaign;
};
}

/*
 * Keeps the mission systems of a world as direct members, built from top to bottom and destroyed
 * in reverse, so the shared parts at the top outlive the systems below. Steps such as
 * `InitCampaign` fill the members in and pass around pointers to them, so the struct has to stay
 * in place.
 */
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
#include "Runtime/Made.h"
#include "Shared/Missions/ServerFollowMissionSystem.h"

namespace Game
{
/// What all activities share, and the missions.
struct MissionServices
{
    MissionsController Controller;
    // Takes the address of the member above, which must therefore stay declared before it.
    MarkerPointTracker Tracker{&Controller};
    // Knows the running mission whatever its kind. Those interested in one kind cast what it
    // returns.
    Made<ActiveMissionObserver> Observer;
    Made<PlayerMissionPointsInteractor> Points;
    DangerousDrivingSource DangerousDriving;

    Made<RepeatableCollectableSystem> Repeatables;
    CollectableController Collectables;

    FastTrackMissionsSystem FastTracks;
    FastTrackMissionsTriggerSystem FastTrackOffers;
    FastTrackMissionsRewardSystem FastTrackRewards;
    BikeDeliveryMissionsSystem BikeDeliveries;
    BikeDeliveryMissionsSceneController BikeDealers;

    Made<FollowTargetSpawner> FollowTargets;
    Made<ServerFollowMissionSystem> FollowServer;
    /// Places pursuits by hand.
    Made<TutorialFollowMissionSystem> FollowTutorial;
    ClientFollowMissionSystem Pursuits;

    Made<std::shared_ptr<const StuntMissionGenerator>> StuntMissionDraw;
    StuntMissionSystem StuntMissions;
    StuntMissionPointsController StuntMissionPoints;

    Made<CargoSystem> Cargo;
    // The order of its point views gives the map marks their codes.
    MechanismController Mechanisms;
    // Also runs the campaign's deliveries, so it must be made before `CampaignDeliveries`, which
    // takes its address.
    Made<DeliveryRunner> Runner;
    DeliveryMissionsSystem Deliveries;
    DeliveryStopController DeliveryStop;

    // These three must be made before `Campaign` is initialized with pointers to them. As
    // `Campaign` stands last, it is destroyed first.
    Made<CampaignDeliverySystem> CampaignDeliveries;
    Made<CampaignFollowSystem> CampaignPursuits;
    Made<CampaignStuntSystem> CampaignStunts;
    CampaignController Campaign;
};
}

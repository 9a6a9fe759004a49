#include "Client/World/WorldSteps.h"

#include "Client/World/Steps/Campaign.h"
#include "Client/World/Steps/City.h"
#include "Client/World/Steps/Collectables.h"
#include "Client/World/Steps/Display.h"
#include "Client/World/Steps/EventMissions.h"
#include "Client/World/Steps/Garage.h"
#include "Client/World/Steps/Goals.h"
#include "Client/World/Steps/Loading.h"
#include "Client/World/Steps/Map.h"
#include "Client/World/Steps/Missions.h"
#include "Client/World/Steps/Players.h"
#include "Client/World/Steps/Pursuits.h"
#include "Client/World/Steps/Races.h"
#include "Client/World/Steps/Riding.h"
#include "Client/World/Steps/Room.h"
#include "Client/World/Steps/Session.h"
#include "Client/World/Steps/SideMissions.h"
#include "Client/World/Steps/Sound.h"
#include "Client/World/Steps/StuntMissions.h"
#include "Client/World/Steps/StuntShop.h"
#include "Client/World/Steps/Stunts.h"
#include "Client/World/Steps/Tournaments.h"
#include "Client/World/Steps/Traffic.h"
#include "Client/World/Steps/Tutorial.h"

namespace Game
{
namespace
{
using namespace Steps;

// The numbers leave room for the systems that are still to come.
constexpr WorldStep Table[] = {
    {"!!!!! 3.1. Asset Preloader Prewarm Assets.", PrewarmAssets},
    {"!!!!! 3.2.  Finding ZeltGraph on Scene.", FindCity},
    {"!!!!! 3.3. Finding Environment on Scene.", FindEnvironment},
    {"!!!!! 3.6.1. Active Mission Observer Setup.", CreateMissionGround},
    {"!!!!! 3.7. TimeProvider Setup.", SetRoomClock, RoomJoined},
    {"!!!!! 3.8. Bike Factory Setup.", InitPlayerFactories},
    {"!!!!! 3.13. Social System Setup.", InitSocialSystem},
    {"!!!!! 3.14. Local Player Setup.", InitLocalPlayer},
    {"!!!!! 3.15. Traffic State Setup.", SetUpTrafficState},
    {"!!!!! 3.16. Car Spawner Setup.", SetUpCarSpawner},
    {"!!!!! 3.17. Pedestrian Spawner Setup.", SetUpPedestrianSpawner},
    {"!!!!! 3.18. Mission Tracker Setup.", SetUpMissionTracker},
    {"!!!!! 3.18.1. Navigator Initialize.", InitNavigator},
    {"!!!!! 3.19.1. Watchers Create.", CreateWatchers},
    {"!!!!! 3.20. Custom Respawner Initialize.", InitCustomRespawner},
    {"!!!!! 3.21. Network Initialize.", InitNetwork},
    {"!!!!! 3.22. Collectables Initialize.", InitCommonCollectables},
    {"!!!!! 3.23. Jump Checks Initialize.", InitJumpChecks},
    {"!!!!! 3.24. Stunt Checks Initialize.", InitStuntChecks},
    {"!!!!! 3.25. Speed Checks Initialize.", InitSpeedChecks},
    {"!!!!! 3.26. Stunt System Initialize.", InitStuntSystem},
    {"!!!!! 3.27. Missions Initialize.", InitMissions},
    {"!!!!! 3.27.1. Follow Missions Initialize.", InitFollowMissions},
    {"!!!!! 3.27.2. Stunt Missions Initialize.", InitStuntMissions},
    {"!!!!! 3.27.9. Tournaments Initialize.", InitTournaments},
    {"!!!!! 3.28.1. Fast Track Missions Initialize.", InitFastTracks},
    {"!!!!! 3.28.2. Bike Delivery Missions Initialize.", InitBikeDeliveries},
    {"!!!!! 3.28.3. Event Mass Delivery Missions Initialize.", InitMassDeliverySystem},
    {"!!!!! 3.28.4. Campaign Initialize.", InitCampaign},
    {"!!!!! 3.29. Mission Systems Initialize.", InitMissionSystems},
    {"!!!!! 3.30. Create BikeFastBrakeController.", InitFastBrake},
    {"!!!!! 3.30.1. Stop Areas Initialize.", InitStopAreas},
    {"!!!!! 3.31. Event UI Initialize.", InitEventUi},
    {"!!!!! 3.31.1. Event Mastery Missions Initialize.", InitMasterySystem},
    {"!!!!! 3.32. Event City Races Initialize.", InitCityRaces},
    {"!!!!! 3.33. Event Race Track System Initialize.", InitTrackRaces},
    {"!!!!! 3.35. Nitro System Initialize.", InitNitroSystem},
    {"!!!!! 3.36. Tutorial Initialize.", InitTutorial},
    {"!!!!! 3.37. Rewards Initialize.", InitRewards},
    {"!!!!! 3.38. Map Initialize.", InitMapFactory},
    {"!!!!! 3.39. Event Mission Systems Initialize.", InitEventMissionSystems},
    {"!!!!! 3.40. Garage System Initialize.", InitGaragesSystem},
    {"!!!!! 3.40.1. First Bike Setup.", MakeFirstBike, FirstBikeDue},
    {"!!!!! 3.40.2. First Bike Missing.", ReportMissingBike, FirstBikeMissing},
    {"!!!!! 3.40.3. Player Ready.", HideLoadingScreen, PlayerReady},
    {"!!!!! 3.40.4. Sound Initialize.", InitSound, PlayerReady},
    {"!!!!! 3.41. Notification System Initialize.", InitLocalNotifications},
    {"!!!!! 3.42. UI Initialize.", InitUi},
    {"!!!!! 3.42.1. Stunt UI Initialize.", InitStuntUi},
    {"!!!!! 3.42.2. Stunt Mission UI Initialize.", InitStuntMissionUi},
    {"!!!!! 3.43. bikeDeliveryMissionsSceneController.RestartSystem.", ShowBikeDeliveries},
    {"!!!!! 3.44. Cargo System Initialize.", InitCargoSystem},
    {"!!!!! 3.46. Camera Initialize.", InitCamera},
    {"!!!!! 3.47. Traffic Initialize.", InitTrafficLights},
    {"!!!!! 3.48. Crash Auto Resetter Initialize.", InitCrashAutoReset},
    {"!!!!! 3.49. Mechanism Controller Initialize.", InitMechanismController},
    {"!!!!! 3.50. Exit Tracker Initialize.", InitExitTracker},
    {"!!!!! 3.51. Bike Mission Analytics Tracker Initialize.", InitBikeMissionAnalyticsTracker},
    {"!!!!! 3.51.1. Mission Analytics Initialize.", InitMissionAnalytics},
    {"!!!!! 3.52. Check Points Controller Initialize.", InitCheckPointsController},
    {"!!!!! 3.53. UI Effects Initialize.", InitUIEffects},
    {"!!!!! 3.53.1. Cargo Damage Text Initialize.", InitCargoDamageText},
    {"!!!!! 3.53.2. Delivery Sound Initialize.", InitDeliverySound},
    {"!!!!! 3.54. Marker System Initialize.", InitMarkerSystem},
    {"!!!!! 3.55. Districts Initialize.", InitDistricts},
    {"!!!!! 3.55.1. District Goals Initialize.", InitDistrictGoals},
    {"!!!!! 3.56. Daily Tasks Initialize.", InitDailyTasks},
    {"!!!!! 3.57. Mission Tracker Initialize.", InitMissionTracker},
    {"!!!!! 3.57.1. Mini-map Initialize.", InitMiniMap},
    {"!!!!! 3.58. Money Analytics Create.", InitMoneyAnalytics},
    {"!!!!! 3.59.1. Delivery Stop Controller Initialize.", InitDeliveryStop},
    {"!!!!! 3.59.2. Stunt Demo Animation Initialize.", InitStuntDemo},
    {"!!!!! 3.60. Graphic Settings Initialize.", InitGraphics},
    {"!!!!! 3.61. Debug Window Initialize.", TellDebugWindow},
    {"!!!!! 3.62. Event Mission Ask Reward Async.", AskEventRewardsOnRideOut},
    {"!!!!! 3.62.1. Billboards Initialize.", InitBillboards},
    {"!!!!! 3.62.2. Restore Active Missions.", RestoreMissionsOnRideOut},
    {"!!!!! 3.62.3. Restore Mass Delivery.", RestoreMassDelivery},
    {"!!!!! 3.63. environment Initialize.", InitEnvironment},
};
}

std::span<const WorldStep> WorldSteps()
{
    return Table;
}
}

/*
 * Holds the table that decides what is set up in a world and in which order. Each row pairs a
 * label with one function, and InTurn folds several functions into one of the same signature,
 * called from left to right. The order is a contract: CreateWatchers in row 3.19 makes the
 * distance watcher that InitTournaments in row 3.27 observes, so moving either past the other
 * would break the tournaments. SetRoomClock is the only row with a trigger, and runs at each value
 * of RoomJoined instead of once.
 */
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

/// What belongs to one step. After a function that fails, the rest of them are left out.
template <void (*... Functions)(WorldServices&)>
void InTurn(WorldServices& world)
{
    (Functions(world), ...);
}

/// The labels are the names under which times and failures are reported, so they stay as they are; what a step does
/// today is told by its functions.
constexpr WorldStep Table[] = {
    {"!!!!! 3.1. Asset Preloader Prewarm Assets.", InTurn<WatchStart, PrewarmAssets, CheckScene>},
    {"!!!!! 3.2.  Finding ZeltGraph on Scene.", FindCity},
    {"!!!!! 3.3. Finding Environment on Scene.", FindEnvironment},
    {"!!!!! 3.4. Camera Setup.", SetUpCamera},
    {"!!!!! 3.5. TutorialFollowMissionSystem", CreateFollowTutorial},
    {"!!!!! 3.6. NitroModel Setup", CreateMissionGround},
    {"!!!!! 3.7. TimeProvider Setup.", SetRoomClock, RoomJoined},
    {"!!!!! 3.8. Bike Factory Setup.", InitPlayerFactories},
    {"!!!!! 3.9. Character Factory Setup.", CreateStuntClips},
    {"!!!!! 3.10. Bike Skin Factory Setup.", LoadBikePresets},
    {"!!!!! 3.11. Character Skin Factory Setup.", LoadStuntClips},
    {"!!!!! 3.12. Stunt Mission Generator Setup.", CreateStuntMissionGenerator},
    {"!!!!! 3.13. Social System Setup.", InitSocialSystem},
    {"!!!!! 3.14. Local Player Setup.", InitLocalPlayer},
    {"!!!!! 3.15. Traffic State Setup.", SetUpTrafficState},
    {"!!!!! 3.16. Car Spawner Setup.", SetUpCarSpawner},
    {"!!!!! 3.17. Pedestrian Spawner Setup.", SetUpPedestrianSpawner},
    {"!!!!! 3.18. Mission Tracker Setup.", SetUpMissionTracker},
    {"!!!!! 3.19. District Goal Factory Setup.", InTurn<InitNavigator, CreateWatchers>},
    {"!!!!! 3.20. Custom Respawner Initialize.", InitCustomRespawner},
    {"!!!!! 3.21. Network Initialize.", InitNetwork},
    {"!!!!! 3.22. Collectables Initialize.", InitCommonCollectables},
    {"!!!!! 3.23. Jump Checks Initialize.", InitJumpChecks},
    {"!!!!! 3.24. Stunt Checks Initialize.", InitStuntChecks},
    {"!!!!! 3.25. Speed Checks Initialize.", InitSpeedChecks},
    {"!!!!! 3.26. Stunt System Initialize.", InitStuntSystem},
    {"!!!!! 3.27. Missions Initialize.", InTurn<InitTrackRaces, InitMissions, InitFollowMissions, InitMasterySystem,
                                                InitCityRaces, InitMassDeliverySystem, InitTournaments>},
    {"!!!!! 3.28. Stunt Mission System Initialize.", InitStuntMissions},
    {"!!!!! 3.29. Mission Systems Initialize.",
     InTurn<InitCampaign, InitFastTracks, InitBikeDeliveries, InitMissionSystems>},
    {"!!!!! 3.30. Create BikeFastBrakeController.", InitFastBrake},
    {"!!!!! 3.31. Event Mastery Mission System Initialize.", InitEventUi},
    {"!!!!! 3.32. Event Race in a City System Initialize.", InitCityRaceUi},
    {"!!!!! 3.33. Event Race Track System Initialize.", InitTrackRaceUi},
    {"!!!!! 3.34. Event Mass Delivery System Initialize.", InitMassDeliveryUi},
    {"!!!!! 3.35. Nitro System Initialize.", InitNitroSystem},
    {"!!!!! 3.36. Tutorial System Initialize.", InitTutorial},
    {"!!!!! 3.37. Rewards Initialize.", InitRewards},
    {"!!!!! 3.38. Map Initialize.", InitMapFactory},
    {"!!!!! 3.39. Event Mission Systems Initialize.", InitEventMissionSystems},
    {"!!!!! 3.40. Garage System Initialize.", InTurn<InitGaragesSystem, BringPlayerIn, InitSound>},
    {"!!!!! 3.41. Notification System Initialize.", InitLocalNotifications},
    {"!!!!! 3.42. UI Initialize.", InTurn<InitUi, InitStuntUi, InitStuntMissionUi>},
    {"!!!!! 3.43. bikeDeliveryMissionsSceneController.RestartSystem.", ShowBikeDeliveries},
    {"!!!!! 3.44. Cargo System Initialize.", InitCargoSystem},
    {"!!!!! 3.45. Fix Terrain Position.", FixTerrainPosition},
    {"!!!!! 3.46. Camera Initialize.", InitCamera},
    {"!!!!! 3.47. Traffic Initialize.", InitTrafficLights},
    {"!!!!! 3.48. Crash Auto Resetter Initialize.", InitCrashAutoReset},
    {"!!!!! 3.49. Mechanism Controller Initialize.", InitMechanismController},
    {"!!!!! 3.50. Exit Tracker Initialize.", InitExitTracker},
    {"!!!!! 3.51. Bike Mission Analytics Tracker Initialize.",
     InTurn<InitBikeMissionAnalyticsTracker, InitMissionAnalytics>},
    {"!!!!! 3.52. Check Points Controller Initialize.", InitCheckPointsController},
    {"!!!!! 3.53. UI Effects Initialize.", InTurn<InitCargoDamageText, InitUIEffects, InitDeliverySound>},
    {"!!!!! 3.54. Marker System Initialize.", InitMarkerSystem},
    {"!!!!! 3.55. Districts Initialize.", InTurn<InitDistricts, InitDistrictGoals>},
    {"!!!!! 3.56. Daily Tasks Initialize.", InitDailyTasks},
    {"!!!!! 3.57. Mission Tracker Initialize.", InTurn<InitMissionTracker, InitMiniMap>},
    {"!!!!! 3.58. Money Analytics Create.", InitMoneyAnalytics},
    {"!!!!! 3.59. Stunt Demo Animation Initialize.", InTurn<InitDeliveryStop, InitStuntDemo>},
    {"!!!!! 3.60. Graphic Settings Initialize.", InitGraphics},
    {"!!!!! 3.61. Bike Fast Brake Controller Initialize.", InitStopAreas},
    {"!!!!! 3.62. Event Mission Ask Reward Async.",
     InTurn<TellDebugWindow, AskEventRewardsOnRideOut, RestoreMissionsOnRideOut, RestoreMassDelivery, InitBillboards>},
    {"!!!!! 3.63. environment Initialize.", InitEnvironment},
};
}

// Where a function is placed also decides what a failure takes with it. In row 3.27, if
// InitMasterySystem throws, then InitCityRaces, InitMassDeliverySystem and InitTournaments are
// left out, while row 3.28 still gets its turn. So functions that can do without each other are
// better kept in rows of their own, and those that build on the one before belong together in
// InTurn. Before moving a row, check which members of WorldServices its functions dereference and
// which rows fill them.
std::span<const WorldStep> WorldSteps()
{
    // The span only views the table, which has static storage, so it stays valid however long a
    // caller keeps it. Its length comes from the array, so a new row needs no count to be updated.
    // A row that names no trigger gets a null one and runs once.
    return Table;
}
}

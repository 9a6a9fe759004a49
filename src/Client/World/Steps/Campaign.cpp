/*
 * Sets up the campaign and opens its window. `InitCampaign` makes one system for each kind of
 * ride, hands all three to the campaign controller and ties their disposal to the world. The
 * window passes the chosen mission to that same controller. The local player, the observer, the
 * delivery runner, the HUD and the city graph must be there before the setup, as it dereferences
 * them.
 */
#include "Client/World/Steps/Campaign.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Missions/Campaign/CampaignPlaces.h"
#include "Client/Missions/Campaign/Windows/CampaignMainWindow.h"
#include "Client/Missions/Follow/CurrentFollowMissionUi.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Hud/GarageUiProvider.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Steps/StuntMissions.h"
#include "Client/World/WorldServices.h"
#include "Engine/Scene/Catalogue.h"
#include "Shared/User/Parts/UserCampaign.h"
#include "Shared/User/User.h"

namespace Game::Steps
{
void InitCampaign(WorldServices& world)
{
    const ClientServices& client = world.Client;
    MissionServices& missions = world.Missions;
    // Shared by all three systems. `HaveNextMission` is a callback because the controller it asks
    // is initialized only further down; it must not be called before that.
    const CampaignWorld rides{
        .Content = client.Content,
        .Server = &client.User->Campaign(),
        .Player = &*world.Riding.LocalPlayer,
        .Observer = &*missions.Observer,
        .Windows = client.WindowManager,
        .MoneyViews = &world.Scene.Hud->MoneyViews(),
        .HaveNextMission = [&missions](int campaignId) { return missions.Campaign.HaveNextMission(campaignId); },
        .Leaving = world.Ending};
    // Inactive objects are included, so the pursuit's interface is found even while it is hidden.
    const CampaignFollowParams pursuits{
        .Ui = world.Scene.Hud->GetSceneObject().FindBelow<CurrentFollowMissionUi>(Inactive::Include),
        .CarSpawnSettings = world.Scene.CarSpawnSettings,
        .Pool = client.TemplatePool,
        .Parent = world.Scene.CarsRoot};
    missions.CampaignDeliveries.Make(rides, &*missions.Runner);
    missions.CampaignPursuits.Make(rides, pursuits);
    missions.CampaignStunts.Make(rides, RiderOf(world), *world.Params.ServerTimeSystem);

    // Pointers into the members made just above, so this list cannot be built any earlier.
    const std::vector<Ref<CampaignMissionSystem>> systems{&*missions.CampaignDeliveries, &*missions.CampaignPursuits,
                                                          &*missions.CampaignStunts};
    missions.Campaign
        .Init({.Content = client.Content,
               .Server = &client.User->Campaign(),
               .Config = Catalogue::Get<CampaignConfig>("settings/CampaignConfig"),
               .Missions = world.City.Graph->Places<CampaignMissionSceneData>(),
               .Systems = systems,
               .CustomRespawner = &world.Riding.Respawner,
               .ActiveMissionObserver = &*missions.Observer,
               .GaragesSystem = &world.Garage.GaragesSystem,
               .Windows = client.WindowManager,
               .Tutorial = client.Tutorial})
        .AddTo(world.Disposables);
    // Disposing of the controller is registered above; the systems it was given are registered
    // here one by one.
    for (const Ref<CampaignMissionSystem>& system : systems)
        Disposable::Of(system.Get()).AddTo(world.Disposables);
}

// Gives an empty lease when a mission is already running, so callers must be ready for one without
// a window.
WindowLease<> OpenCampaignWindow(WorldServices& world, SettingsShowingPlace place)
{
    // Has no bearing on the check below; it is only passed on to `StartMission`.
    const bool isFromGarage = place == SettingsShowingPlace::FromGarageUI;
    if (world.Missions.Observer->HasActiveMission())
    {
        GetNotificationWindow()->InfoNotifier("quest_hud_error_anotherquestactive");
        return {};
    }
    // The callback closes the settings of both HUDs, whichever the window was opened from, and
    // only then starts the mission. It refers to the world, so the window must not outlive it.
    return world.Client.WindowManager->Show<CampaignMainWindow>(
        {.Campaigns = world.Missions.Campaign.Campaigns(),
         .CompletedMissions = world.Client.User->Campaign().Num(),
         .StartMission = [&world, isFromGarage](const CampaignMission& mission) {
             world.Scene.Hud->SettingsUiProvider().OnCloseSettingsButtonClicked();
             world.Scene.GarageHud->SettingsUiProvider().OnCloseSettingsButtonClicked();
             world.Missions.Campaign.StartMission(mission, isFromGarage);
         }});
}
}

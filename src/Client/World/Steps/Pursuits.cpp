/*
 * Sets up the pursuit missions: the generator that picks them, the spawner of those to be
 * followed, and the system that runs them. The tutorial and the normal game each get a generator
 * of their own, but work on the same FollowMissions of the user. InitFollowMissions makes the
 * spawner and the server before Pursuits, which is given pointers to both. It needs the city
 * graph, the traffic, the player factories, the local player and the mission observer to be there.
 */
#include "Client/World/Steps/Pursuits.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Missions/Follow/CurrentFollowMissionUi.h"
#include "Client/Missions/Follow/FollowMissionPoint.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/TrafficServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Random.h"
#include "Engine/Scene/Catalogue.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game::Steps
{
namespace
{
FollowMissionGenerator GeneratorOf(const WorldServices& world)
{
    // Returned by value, so no caller shares a generator with another. The start points come from
    // the city graph, which must be loaded even for the tutorial's step.
    return {*world.Client.Content->FollowMissonsSettings, world.City.Graph->FollowMissionStartPoints(),
            Random::Shared()};
}
}

void CreateFollowTutorial(WorldServices& world)
{
    world.Missions.FollowTutorial.Make(GeneratorOf(world), world.Client.User->FollowMissions());
}

void InitFollowMissions(WorldServices& world)
{
    const ClientServices& client = world.Client;
    MissionServices& missions = world.Missions;
    const Ref<IPlayer> player = &*world.Riding.LocalPlayer;

    // Targets may be cars or pedestrians, so both traffic spawners are dereferenced here and must
    // have been made.
    missions.FollowTargets.Make(
        FollowTargetSpawner::Params{.Templates = Catalogue::Get<FollowTargetTemplates>("settings/FollowTargets"),
                                    .TrafficCityProvider = &*world.City.Graph,
                                    .CarSpawner = &*world.Traffic.Cars,
                                    .PedestrianSpawner = &*world.Traffic.Pedestrians,
                                    .Factories = &*world.Riding.Factories,
                                    .Pool = client.TemplatePool,
                                    .Parent = world.Scene.CarsRoot});

    // The position is given as a function, so that a new pursuit is generated from where the rider
    // is then, not from where he was during loading.
    missions.FollowServer.Make(GeneratorOf(world), client.User->FollowMissions())
        .GenerateAutomatically(*world.Client.UserDiffHandler, [player] { return player->WorldPosition(); })
        .AddTo(world.Disposables);

    // The panel is looked for with Inactive::Include, as it may be switched off while no pursuit
    // runs. The respawner is passed by address, and InitCustomRespawner fills that same object.
    missions.Pursuits
        .Init({.LocalPlayer = player,
               .CustomRespawner = &world.Riding.Respawner,
               .TargetSpawner = &*missions.FollowTargets,
               .Ui = world.Scene.Hud->GetSceneObject().FindBelow<CurrentFollowMissionUi>(Inactive::Include),
               .Server = &*missions.FollowServer,
               .ActiveMissionObserver = &*missions.Observer,
               .Windows = client.WindowManager,
               .Tutorial = client.Tutorial,
               .MoneyViews = &world.Scene.Hud->MoneyViews(),
               .SoftMoneyCode = std::string(client.Content->UiSettings->SoftMoneyCode),
               .Pool = client.TemplatePool,
               .PointTemplate = Catalogue::Get<FollowMissionPoint>("templates/missions/follow/Point"),
               .City = &world.City.Graph->GetSceneObject(),
               .Leaving = world.Ending})
        .AddTo(world.Disposables);
}
}

#include "Client/World/Steps/Collectables.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Collectables/CollectableNotices.h"
#include "Client/Collectables/CollectableSettings.h"
#include "Client/Collectables/CollectableViews.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Scene/Catalogue.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "Shared/User/User.h"

namespace Game::Steps
{
void InitCommonCollectables(WorldServices& world)
{
    const ClientServices& client = world.Client;
    const std::vector<CollectableData>& all = world.City.Graph->CommonCollectables();
    UserCollectables& taken = client.User->Collectables();
    RepeatableCollectableSystem& repeatables = world.Missions.Repeatables.Make(
        RepeatableCollectableCollection(all, *client.Content), taken.RepeatableCollectables(),
        *world.Params.ServerTimeSystem, *client.Content);
    Disposable::Of(&repeatables).AddTo(world.Disposables);

    const SceneObject& hud = world.Scene.Hud->GetSceneObject();
    hud.FindBelow<RepeatableCollectableNotificationView>(Inactive::Include)
        ->Init({&world.Scene.Hud->MoneyViews()})
        .AddTo(world.Disposables);
    hud.FindBelow<UICollectablesNotificationView>(Inactive::Include)->Init({}).AddTo(world.Disposables);

    CollectableController& controller = world.Missions.Collectables;
    controller
        .Init({.TargetPositionResolver = [&world] { return world.Riding.LocalPlayer->WorldPosition(); },
               .CollectableSettings = Catalogue::Get<CollectableSettings>("settings/CollectableSettings"),
               .CollectableFactory = {&repeatables, &taken, client.Analytics, client.Content},
               .CollectableDatas = all,
               .Pool = client.TemplatePool,
               .ViewTemplate = Catalogue::Get<CollectableRuntimeView>("templates/collectables/Collectable"),
               .City = &world.City.Graph->GetSceneObject()})
        .AddTo(world.Disposables);
    client.Tutorial->UnblockOnStep(TutorialIndex::Nitro)
        .Subscribe([&controller] { controller.RestartSystem(); })
        .AddTo(world.Disposables);
}
}

/*
 * Connects accounts, notifications and analytics to the world that is being ridden. The Init
 * functions build services in world.Session or hand streams to trackers, and tie them to
 * world.Disposables, whose disposal ends them. InitExitTracker fills the AnalyticsWorld with
 * callbacks that look up the player and the top window when asked, and InitMoneyAnalytics passes
 * that same object on. The local player must exist before InitBikeMissionAnalyticsTracker runs.
 */
#include "Client/World/Steps/Session.h"

#include "Analytics/IAnalytics.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Scenes/GameRestarter.h"
#include "Client/Tools/ApplicationPauseObserver.h"
#include "Client/Trackers/AnalyticsController.h"
#include "Client/Trackers/BikeMissionAnalyticsTracker.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/SessionServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Reactive/Streams.h"
#include "MetaNetwork/DeviceIdProvider.h"
#include "MetaNetwork/NakamaClient.h"
#include "Runtime/Build/BuildInfo.h"
#include "Shared/User/User.h"
#include "WebContent/WebContentUpdater.h"

namespace Game::Steps
{
namespace
{
AnalyticsPlayer Describe(const IPlayer& player)
{
    // A player can be without a bike; the position is still reported then, with an empty bike id.
    const Ref<PlayerBike> bike = player.Bike().Value();
    return {player.WorldPosition(), bike ? std::optional(bike->Id()) : std::nullopt};
}
}

Observable<> Leaving(const WorldServices& world)
{
    // Either source fires it, so one ride can give several signals: a pause, a return and then the
    // end of the world give two.
    return world.Ending.Merge(ApplicationPauseObserver::Paused().When(true).AsUnit());
}

void InitSocialSystem(WorldServices& world)
{
    const ClientServices& client = world.Client;
    // The server object is built first because the auth system is constructed from it.
    AuthServerController& server = world.Session.AuthServer.Make(
        client.NakamaClient->Server(), DeviceIdProvider().DeviceId, *client.Content, *client.User);
    AuthSystem& auth = world.Session.AuthSystem.Make(
        server,
        AuthSystemParams{.ContentChanged = world.Params.WebContentUpdater->ChangeConfig(),
                         .StatusWindow = world.Params.AuthStatusWindow,
                         .RestartGame = std::bind_front(&GameRestarter::RestartGame, world.Params.GameRestarter),
                         .IsDebugLogOn = BuildInfo::IsDebugBuild});
    // Registered ahead of the model updates and the silent sign-in, so that the system is already
    // owned when those start.
    Disposable::Of(&auth).AddTo(world.Disposables);
    auth.UpdateModel().AddTo(world.Disposables);
    auth.TrySilentAuth().AddTo(world.Disposables);
}

void InitLocalNotifications(WorldServices& world)
{
    const ClientServices& client = world.Client;
    const auto translate = std::bind_front(&LocalizationSystem::TextOf, client.LocalizationSystem);
    NotificationSystem& notifications = world.Session.NotificationSystem.Make(Device::Notifications(), *client.Content,
                                                                              client.User->Notifications(), translate);
    Disposable::Of(&notifications).AddTo(world.Disposables);

    AnalyticsController::WatchNotifications(*client.Analytics, notifications, world.Disposables);
    AnalyticsController::WatchMap(*client.Analytics, *client.WindowManager, world.Disposables);
}

void InitExitTracker(WorldServices& world)
{
    const ClientServices& client = world.Client;
    AnalyticsWorld& reported = world.Session.AnalyticsWorld;
    // Both callbacks read the state at the moment of the call, so a report names the bike ridden
    // then and not the one present at setup.
    reported.Player = [&world] { return Describe(*world.Riding.LocalPlayer); };
    reported.TopModalWindow = [windows = client.WindowManager] {
        const Ref<Window> top = windows->TopModalWindow().Value();
        return std::string(top ? top->WindowName() : "");
    };
    client.Analytics->Watch(reported).AddTo(world.Disposables);

    const auto leave = [analytics = client.Analytics] {
        if (analytics)
            analytics->SendLevelFinish("leave");
    };
    // First limits the report to one, even if Ending fires again.
    world.Ending.First().Subscribe(leave).AddTo(world.Disposables);
}

void InitBikeMissionAnalyticsTracker(WorldServices& world)
{
    IAnalytics& analytics = *world.Client.Analytics;
    const IPlayer& player = *world.Riding.LocalPlayer;
    BikeMissionAnalyticsTracker::WatchPlayer(analytics, player, world.Disposables);
    BikeMissionAnalyticsTracker::WatchPerformance(analytics, world.Garage.GaragesSystem.IsGarageOpen(),
                                                  world.Disposables);
}

void InitMoneyAnalytics(WorldServices& world)
{
    const ClientServices& client = world.Client;
    MoneyAnalytics& money =
        world.Session.MoneyAnalytics.Make(*client.Analytics, *client.UserDiffHandler, client.User->Money(),
                                          *client.Content, world.Session.AnalyticsWorld);
    Disposable::Of(&money).AddTo(world.Disposables);
}
}

/*
 * Sets up stunt riding: the watchers that judge a jump, the checks placed in the city, and their
 * views. InitStuntSystem builds the watchers, passes them or their streams into the system and
 * feeds the ranks from it; InitStuntUi reads that system and so comes later. InitStuntChecks has
 * to run before InitStuntSystem, whose reporting listens to the checks. The tutorial gate decides
 * when jump, stunt and speed checks are started, and what is set up here is tied to
 * world.Disposables.
 */
#include "Client/World/Steps/Stunts.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Missions/Event/Race/IRaceTravel.h"
#include "Client/Stunts/Checks/CheckPointsRoute.h"
#include "Client/Stunts/Checks/JumpCheckSceneContent.h"
#include "Client/Stunts/Checks/SpeedCheck.h"
#include "Client/Stunts/Checks/StuntCheckSceneContent.h"
#include "Client/Stunts/Checks/StuntCheckSequenceViews.h"
#include "Client/Stunts/Views/StuntControlView.h"
#include "Client/Stunts/Views/StuntWatcherView.h"
#include "Client/Trackers/AnalyticsController.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/Steps/StuntShop.h"
#include "Client/World/WorldServices.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game::Steps
{
namespace
{
// Turns the streams of the model, the checks and the system into the plain events that analytics
// takes. Both StuntChecks and System are dereferenced, so this is called at the end of
// InitStuntSystem, with the checks already made.
void ReportStunts(WorldServices& world)
{
    const StuntServices& stunts = world.Stunts;
    const auto toResult = [](const StuntCheckSystem::Attempt& attempt) {
        return AnalyticsController::StuntCheckResult{attempt.Code, attempt.IsSuccess};
    };
    AnalyticsController::WatchStunts(*world.Client.Analytics,
                                     {.StuntCompleted = stunts.Model.StuntCompleted().AsUnit(),
                                      .StuntCancelled = stunts.Model.StuntCancelled().AsUnit(),
                                      .StuntFailed = stunts.Model.StuntFailed().AsUnit(),
                                      .StuntCheckCompleted = stunts.StuntChecks->StuntCheckCompleted().Map(toResult),
                                      .RespectStuntGained = stunts.System->RespectStuntGained().Map(
                                          [](const StuntsResult& jump) { return jump.Points; })},
                                     world.Disposables);
}
}

void InitJumpChecks(WorldServices& world)
{
    const ClientServices& client = world.Client;
    // IsAllowed asks the gate anew on each call, so the answer follows the tutorial as it goes on.
    world.Stunts.JumpChecks.Make(JumpChecksSystemParams{
        .JumpChecks = world.City.Graph->JumpChecks(),
        .JumpCheckAreas = world.City.Graph->JumpCheckAreas(),
        .Player = &*world.Riding.LocalPlayer,
        .UserChecks = client.User->JumpChecks(),
        .Content = *client.Content,
        .Analytics = *client.Analytics,
        .Camera = world.Riding.Camera,
        .MarkerPointTracker = &world.Missions.Tracker,
        .IsAllowed = [gate = client.Tutorial] { return gate->IsAllowedOnStep(TutorialIndex::Nitro); }});
    JumpChecksSystem& checks = *world.Stunts.JumpChecks;
    Disposable::Of(&checks).AddTo(world.Disposables);
    // The restart waits for the same step that IsAllowed asks about; if one is moved to another
    // step, the other has to follow.
    client.Tutorial->UnblockOnStep(TutorialIndex::Nitro)
        .Subscribe([&checks] { checks.RestartSystem(); })
        .AddTo(world.Disposables);
}

void InitStuntChecks(WorldServices& world)
{
    const ClientServices& client = world.Client;
    StuntServices& stunts = world.Stunts;
    // The check is passed on so that the shop window receives the one the system asked to open it
    // for.
    const auto openShop = [&world](const auto& check) { return OpenStuntShop(world, check); };
    const ActiveMissionObserver& missions = *world.Missions.Observer;
    // A mastery is won on the same ramps.
    const auto isBusy = [&world, &missions] {
        // Mastery is tested before it is used because it can be unset; an active mission alone is
        // then what makes the player busy.
        return missions.HasActiveMission() || (world.Events.Mastery && world.Events.Mastery->Mission());
    };
    stunts.StuntChecks.Make(StuntCheckSystemParams{.StuntChecks = world.City.Graph->StuntCheckPoints(),
                                                   .CheckModel = stunts.CheckModel,
                                                   .UserChecks = client.User->StuntChecks(),
                                                   .Server = *client.UserDiffHandler,
                                                   .StuntsModel = stunts.Model,
                                                   .Player = &*world.Riding.LocalPlayer,
                                                   .WindowManager = client.WindowManager,
                                                   .ResultView = world.Scene.StuntCheckResultView,
                                                   .Camera = world.Riding.Camera,
                                                   .OpenStuntShop = openShop,
                                                   .IsPlayerBusy = isBusy,
                                                   .IsMissionRunning = missions.HasActiveMissionReactive()});
    StuntCheckSystem& checks = *stunts.StuntChecks;
    Disposable::Of(&checks).AddTo(world.Disposables);

    // The ground and air views get the same CheckModel as the system, which is how they follow its
    // state.
    world.Scene.StuntCheckGroundView->Init(&stunts.CheckModel).AddTo(world.Disposables);
    world.Scene.StuntCheckAirView->Init(&stunts.CheckModel).AddTo(world.Disposables);
    world.Scene.StuntCheckResultView->Init({}).AddTo(world.Disposables);
    auto& stopAreas = world.Riding.StopAreas;
    // Entering and leaving are a pair: the exit puts the stop area back to None. stopAreas refers
    // to a part of world, so the lambdas still reach it after this function has ended.
    checks.OnStuntEntered().Subscribe([&] { stopAreas.Execute(StopAreaType::StuntCheck); }).AddTo(world.Disposables);
    checks.OnStuntExited().Subscribe([&] { stopAreas.Execute(StopAreaType::None); }).AddTo(world.Disposables);
    client.Tutorial->UnblockOnStep(TutorialIndex::Nitro)
        .Subscribe([&checks] { checks.RestartSystem(); })
        .AddTo(world.Disposables);
}

void InitSpeedChecks(WorldServices& world)
{
    const auto& gates = world.City.Graph->SpeedChecks();
    // Switches the gates off, whatever their state in the scene, before one can be initialised.
    for (const Ref<SpeedCheck>& gate : gates)
        gate->SetActive(false);

    // Looks a gate up by its code. An unknown code does nothing, and neither does a gate that is
    // already initialised, so a second call with the same code adds no second subscription. The
    // gates are copied into the lambda, which stays in world.Stunts after this function ends.
    world.Stunts.AddSpeedCheck = [&world, gates](std::string_view code) {
        const auto gate = std::ranges::find(gates, code, &SpeedCheck::Code);
        if (gate != gates.end() && !(*gate)->IsInitialized().Value())
            (*gate)->Init({world.Riding.Camera, &*world.Riding.LocalPlayer}).AddTo(world.Disposables);
    };
    // Goes through AddSpeedCheck, so gates that were added singly before the SlotUpgrade step are
    // skipped here.
    const auto addAll = [&world, gates] {
        for (const Ref<SpeedCheck>& gate : gates)
            world.Stunts.AddSpeedCheck(gate->Code());
    };
    world.Client.Tutorial->UnblockOnStep(TutorialIndex::SlotUpgrade).Subscribe(addAll).AddTo(world.Disposables);
}

void InitStuntSystem(WorldServices& world)
{
    const ClientServices& client = world.Client;
    const WebContent::StuntSettings& settings = *client.Content->StuntSettings;
    LocalPlayer& player = *world.Riding.LocalPlayer;
    StuntServices& stunts = world.Stunts;

    // The order follows the dependencies: the landing watcher is built on the flip watcher, and
    // the system takes the rotation watcher and the streams of the landing and condition watchers.
    auto& flips = stunts.FlipWatcher.Make(player, settings.MinLandingRotation);
    auto& landings = stunts.LandingWatcher.Make(flips, player, settings.IdealLandingAngle, settings.GoodLandingAngle);
    auto& rotation = stunts.RotationWatcher.Make(player);
    auto& condition = stunts.ConditionWatcher.Make(client.User->Stunts(), *client.Content, player);
    stunts.System.Make(StuntsSystemParams{.User = *client.User,
                                          .Content = *client.Content,
                                          .StuntsModel = stunts.Model,
                                          .Player = player,
                                          .TimeProvider = world.Riding.TimeProvider,
                                          .RotationWatcher = rotation,
                                          .StuntsAvailable = condition.StuntsAvailable(),
                                          .Landing = landings.Landing(),
                                          .DangerousDriving = world.Missions.DangerousDriving.StartWatching()});
    // Comes after the system, whose two respect streams it listens to.
    auto& ranks = stunts.RankWatcher.Make(client.UserDiffHandler, stunts.System->RespectStuntGained(),
                                          stunts.System->RespectDangerousGained());

    // Handed over in one block once all six parts exist. A watcher added above needs an entry
    // here, or its end isn't tied to the world.
    for (const Disposable& part : {Disposable::Of(&flips), Disposable::Of(&landings), Disposable::Of(&*stunts.System),
                                   Disposable::Of(&rotation), Disposable::Of(&condition), Disposable::Of(&ranks)})
        part.AddTo(world.Disposables);
    ReportStunts(world);
}

void InitStuntUi(WorldServices& world)
{
    // System and NitroSystem are both dereferenced here, so stunts and nitro have to be set up
    // before their controls.
    const Ref<StuntsSystem> stunts = &*world.Stunts.System;
    StuntControlView& controls = *world.Scene.StuntControls;
    controls
        .Init({.Player = &*world.Riding.LocalPlayer,
               .StuntsSystem = stunts,
               .NitroSystem = &*world.Riding.NitroSystem,
               .NitroModel = &world.Riding.Nitro,
               .StuntCheckModel = &world.Stunts.CheckModel,
               .BikeInputUI = &world.Scene.Hud->BikeUiProvider().BikeInputUi()})
        .AddTo(world.Disposables);
    // The nitro transform is taken from the controls, which are therefore initialised first.
    world.Scene.StuntScore->Init({stunts, {controls.NitroTransform(), &world.Scene.Hud->MoneyViews()}})
        .AddTo(world.Disposables);
}

void InitCheckPointsController(WorldServices& world)
{
    const bool isInRace = !world.Client.RaceTravel->RaceId().empty(); // which has gates and a clock of its own
    for (const Ref<CheckPointsRoute>& route : world.City.Graph->CheckPointsRoute())
    {
        // Set for each route in both cases, so a route left on in the scene is switched off during
        // a race. Init is skipped then, and the route is never given the respawner.
        route->GetSceneObject().SetActive(!isInRace);
        if (!isInRace)
            route->Init(&world.Riding.Respawner).AddTo(world.Disposables);
    }
}
}

/*
 * Teaches riding with a delivery made for the tutorial, from the first touch of the throttle to
 * the button of the reward window. On the first run PlayTutorial protects the cargo and starts
 * KeepDeliveryOnOffer, which runs beside the step and puts up a delivery when there is none.
 * Progress 0 leads through AcceptDelivery, later progress through TakeReward. The stored report of
 * the reward tells a restarted game that the ride is behind the player, and _isRiding keeps IsDone
 * false from the start of TakeReward on.
 */
#include "Client/Tutorial/Steps/TutorialHardHandlerMissionDelivery.h"

#include "Client/Missions/Delivery/Cargo/CargoSystem.h"
#include "Client/Missions/Delivery/DeliveryMissionsSystem.h"
#include "Client/Missions/Windows/MissionRewardsWindow.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/Tutorial/TutorialDependencies.h"
#include "Client/Tutorial/TutorialGuide.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/Garage/GarageMainWindow.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
constexpr const char* MissionId = "Tutorial mission";
constexpr const char* RewardSeen = "306_09_enddeliverywnd";
/// The health below which no hit takes the cargo.
constexpr float CargoMinHealth = 33;
/// In km/h. A bike that has just been put down sways.
constexpr float RollingSpeed = 5;
}

/// Any mission teaches what this one does, such as the campaign's first, which the menu offers from the start.
bool TutorialHardHandlerMissionDelivery::IsDone(int /*progress*/) const
{
    // The count of completed missions may rise before the reward window has been dealt with, so it
    // does not count once TakeReward has begun.
    return !_isRiding && Guide().Client().User->Settings().CompletedMissionsAmount().Value() > 0;
}

Task<> TutorialHardHandlerMissionDelivery::PlayTutorial(bool firstRun, int progress)
{
    TutorialGuide& guide = Guide();
    const TutorialSystemParams& world = guide.World();
    if (guide.HasSentAnalyticsTutorialStep(RewardSeen))
    {
        // The game ended between the reward and the report of this step.
        Log::Error("Mission already has been completed: the tutorial's delivery goes on after its reward");
        // The reward has been shown already, so a delivery that is still current is dropped
        // instead of being ridden again.
        world.Deliveries->RejectCurrentMission();
        co_return;
    }
    if (firstRun)
        guide.BindWindowExitButton<GarageMainWindow>().AddTo(Bindings());
    co_await guide.WaitForPlayerReady();
    // Once per handler, as these bindings outlast a single run. A second loop would compete with
    // the first for the same offer.
    if (firstRun)
    {
        const Ref<CargoSystem> cargo = world.Cargo;
        cargo->SetCargoProtectionState(CargoMinHealth);
        Disposable::FromAction([cargo] { cargo->SetCargoProtectionState(0); }).AddTo(Bindings());
        // Started but not awaited. The task is kept so that TakeReward can stop it, and it is
        // bound as well in case the step ends earlier. It also runs when a game restarts with
        // progress above 0, so that TakeReward has a delivery to wait for.
        _offering = KeepDeliveryOnOffer().AddTo(Bindings());
    }
    if (progress == 0)
        co_await AcceptDelivery();
    else
        co_await TakeReward();
}

Task<> TutorialHardHandlerMissionDelivery::AcceptDelivery()
{
    TutorialGuide& guide = Guide();
    DisposableGroup shown;
    guide.ShowHintView("tutorial_306_text_1", {"Up", "Down"}).AddTo(shown);
    co_await AddAccelerationHint();
    guide.SendTutorial("306_05_gasbtn");

    guide.BindStopButtonHint(StopAreaType::Mission).AddTo(shown);
    const Ref<DeliveryMissionsSystem> deliveries = guide.World().Deliveries;
    const std::function<bool()> isTaken = [deliveries] { return deliveries->IsMissionActive().Value(); };
    // The second wait covers a mission that is active without its offer having been seen here.
    // GuidedAccept then returns at once.
    co_await FirstOf(guide.WaitForOffer(MissionType::Delivery), WaitUntil(isTaken));
    guide.SendTutorial("306_06_startdeliverywnd");
    // Clears the hint and the brake pointer before GuidedAccept shows a pointer of its own, since
    // the guide has just one at a time.
    shown.Clear();
    co_await guide.GuidedAccept(MissionType::Delivery, isTaken, "306_07_startdeliverybtn");
}

Task<> TutorialHardHandlerMissionDelivery::TakeReward()
{
    TutorialGuide& guide = Guide();
    const Ref<CargoSystem> cargo = guide.World().Cargo;
    // Set before the wait, so that a mission completed during it does not make IsDone true before
    // the reward is pressed.
    _isRiding = true;
    DisposableGroup shown;
    guide.ShowHintView("tutorial_306_text_2", {"Left", "Right"}).AddTo(shown);

    // What the ride ended with counts. There is no cargo any more when the reward is shown.
    const auto isDamaged = std::make_shared<bool>();
    const auto watchHealth = [cargo, isDamaged] {
        // Frames without cargo leave the last reading as it is. A last reading of 33 percent
        // counts as damaged, one of 34 does not, and a repaired cargo clears the flag again.
        if (cargo->ActiveCargo().Value())
            *isDamaged = cargo->CargoCurrentHealthPercent() <= CargoMinHealth;
    };
    Streams::EveryFrame().Subscribe(watchHealth).AddTo(shown);

    const WindowLease<MissionRewardsWindow> reward = co_await guide.WaitForWindowOpen<MissionRewardsWindow>();
    // The loop must put up no further delivery from here on.
    _offering.Cancel();
    shown.Clear();
    // An undamaged cargo is sent as "1", a damaged one as "0".
    guide.SendTutorial("306_08_deliveryfail", !*isDamaged);
    guide.SendTutorial(RewardSeen);
    // Stored as well as sent: HasSentAnalyticsTutorialStep finds it after a restart, and
    // PlayTutorial then leaves out the ride.
    guide.AddSentAnalyticsTutorialStep(RewardSeen);
    // The sum above the button stays readable.
    if (!reward)
        co_return;
    // The step ends whether the button was pressed or the window went away, as the result is not
    // looked at.
    const auto pressed =
        guide.GuidedPress(reward, reward->NextButtonTutorialTarget(), "306_10_enddeliverybtn", {}, Sides::Left);
    co_await pressed;
}

Task<> TutorialHardHandlerMissionDelivery::AddAccelerationHint()
{
    TutorialGuide& guide = Guide();
    BikeInputUi& controls = guide.World().Hud->BikeUiProvider().BikeInputUi();
    DisposableSlot pointer;
    pointer = guide.PointAtControl(controls.AccelerateTutorialTarget(), true);
    const Ref<IPlayer> player = guide.World().Player;
    // Either sign will do. A bike that rolls forward at 4 km/h is still waiting, one at 6 km/h has
    // moved off, and a pressed throttle counts even at a standstill. The bike is looked up in
    // every check because there may be none for a while.
    const Task<> movingOff = WaitUntil([player, controls = Ref(&controls)] {
        const Ref<PlayerBike> bike = player->Bike().Value();
        const BikeInputButton* throttle = controls->GetControl(BikeControlsTypes::Accelerate);
        return (bike && bike->Physics().IsMovingForward() && bike->Physics().SpeedKilometersPerHour() > RollingSpeed) ||
               (throttle && throttle->IsPressed());
    });
    co_await movingOff;
}

Task<> TutorialHardHandlerMissionDelivery::KeepDeliveryOnOffer()
{
    TutorialGuide& guide = Guide();
    const Ref<DeliveryMissionsSystem> deliveries = guide.World().Deliveries;
    const Ref<TutorialGate> gate = &guide.Gate();
    DisposableSlot enlarged;
    // Held for the life of the coroutine, so cancelling the task makes the mark small again.
    enlarged = guide.EnlargeGPSMark();
    DisposableSlot marked;
    for (;;)
    {
        // A delivery that is already current is taken over as it is and gets no arrow from here.
        std::shared_ptr<DeliveryMission> mission = deliveries->CurrentMission();
        DisposableSlot arrow;
        if (!mission)
        {
            mission = AddTutorialDeliveryMission();
            arrow = guide.ShowGPSArrow(mission->ID(), mission->Position());
        }
        gate->SetDeliveryMission(mission);
        marked = Disposable::FromAction([gate] {
            gate->SetDeliveryMission(nullptr);
            gate->ForceMapRedraw();
        });
        gate->ForceMapRedraw();
        // Waits for the ride to begin and then for it to end. Just the second wait would be over
        // at once while the offer is still untaken, and the loop would turn without pause.
        const Task<> taking = WaitUntil([deliveries] { return deliveries->IsMissionActive().Value(); });
        co_await taking;
        arrow.Clear();
        const Task<> ending = WaitUntil([deliveries] { return !deliveries->IsMissionActive().Value(); });
        co_await ending;
    }
}

std::shared_ptr<DeliveryMission> TutorialHardHandlerMissionDelivery::AddTutorialDeliveryMission()
{
    const TutorialSystemParams& world = Guide().World();
    const TutorialDependencies& places = *world.Places;
    // The start and the finish come from the world's component, the reward from the content's
    // settings. The terms leave the cargo's state out of the reward, so damage changes the report
    // alone.
    const auto mission = std::make_shared<DeliveryMission>(
        DeliveryTerms{.Id = MissionId,
                      .Title = MissionId,
                      .StartPointData = {MissionPointType::Start, places.DeliveryMissionStart()},
                      .EndPointsData = {{MissionPointType::Finish, places.DeliveryMissionEnd()}},
                      .PackageType = DeliveryMissionPackageTypes::Box,
                      .LifeTime = SecondsPerDay,
                      .Reward = Guide().Client().Content->NewTutorialSettings->TutorialDeliveryReward,
                      .IsCargoIntegrityIgnoredForReward = true});
    // The district is the one in which the player is at this moment.
    world.Deliveries->AddCustomMission(mission, world.Deliveries->DistrictIdAt(world.Player->WorldPosition()));
    return mission;
}
}

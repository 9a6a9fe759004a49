#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/DangerousDrivingSource.h"
#include "Client/Missions/Delivery/DeliveryMission.h"
#include "Client/Missions/GpsArrow.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Missions/MissionWindowTest.h"
#include "Client/Missions/MissionsController.h"
#include "Client/Missions/PointInteractingStateMachine.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Missions/Windows/MissionRewardsWindow.h"
#include "Client/ServerTime/ClientTimeProvider.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Shared/User/Parts/UserSettings.h"

using namespace Game;
using namespace testing;
using Testing::Counter;

namespace
{
/// On offer at x = 1 for ten seconds.
std::shared_ptr<DeliveryMission> MakeMission(std::string id, std::vector<float> ends = {100})
{
    DeliveryTerms terms{.Id = std::move(id), .StartPointData = {.Point = {1, 0, 0}}, .LifeTime = 10};
    for (const float x : ends)
        terms.EndPointsData.push_back({MissionPointType::Finish, {x, 0, 0}});
    const auto mission = std::make_shared<DeliveryMission>(terms);
    mission->BeginOffer();
    return mission;
}

struct ScriptedSystem final : Object, IMissionsSystem
{
    explicit ScriptedSystem(MissionType kind) : Kind(kind) {}

    MissionType Type() const override { return Kind; }
    std::shared_ptr<IMission> Mission() const override { return Current.Value(); }
    Observable<MissionChange> Changed() const override { return {}; }
    Observable<MissionType> ChangedCountMissions() const override { return {}; }
    Observable<std::shared_ptr<IMission>> MissionStarted() const override { return Started; }
    Observable<MissionResult> MissionFinished() const override { return Finished; }
    Observable<> ActiveMissionChanged() const override { return Current.AsUnit(); }
    int GetAnalyticsProgress() const override { return static_cast<int>(Kind) + 1; }
    bool DropCurrentMission() override
    {
        Finished.Execute({Mission(), "lose_cancel"});
        Current.SetValue(nullptr);
        return true;
    }

    void Start(const std::shared_ptr<DeliveryMission>& mission)
    {
        mission->Take();
        Current.SetValue(mission);
        Started.Execute(mission);
    }

    MissionType Kind;
    ReactiveProperty<std::shared_ptr<IMission>> Current;
    ReactiveCommand<std::shared_ptr<IMission>> Started;
    ReactiveCommand<MissionResult> Finished;
};

class MissionFrame : public Testing::MissionWindowTest
{
protected:
    MissionFrame()
    {
        // In a world, too, some subscribe before the controller has its systems.
        Tracker.Init().AddTo(Uses);
        Missions.Init({{&City, &Campaign}, &Windows, &Me.Settings()}).AddTo(Uses);
        Arrow.Init({&Tracker}).AddTo(Uses);
    }

    /// Which way along x the arrow points; 0 while it is hidden.
    int ArrowSide() const
    {
        RunFrames();
        const SceneObject& arrow = *Arrow.GetSceneObject().FindChild("Arrow");
        return arrow.IsActive() ? static_cast<int>(Math::Sign(arrow.GetTransform().Forward().X)) : 0;
    }

    ScriptedSystem City{MissionType::Delivery};
    ScriptedSystem Campaign{MissionType::CampaignDelivery};
    MissionsController Missions;
    ActiveMissionObserver Observer{&Windows};
    MarkerPointTracker Tracker{&Missions};
    GpsArrow& Arrow = Make<GpsArrow>("templates/missions/GpsArrow");
    DisposableGroup Uses;
};

TEST_F(MissionFrame, TheFirstSystemWithAMissionHasTheCurrentOneAndADropReachesAll)
{
    const Counter finished(Missions.MissionFinished());
    EXPECT_FALSE(Missions.IsAnyMissionActive());
    EXPECT_EQ(Missions.GetAnalyticsProgress(), 0);

    Campaign.Start(MakeMission("story"));
    EXPECT_EQ(Missions.Mission()->ID(), "story");
    EXPECT_EQ(Missions.GetAnalyticsProgress(), 1) << "the system of the mission's own kind reports";
    City.Start(MakeMission("errand"));
    EXPECT_EQ(Missions.Mission()->ID(), "errand");

    Missions.DropCurrentMission();
    Missions.DropCurrentMission();
    EXPECT_EQ(finished.Count, 2);
}

TEST_F(MissionFrame, EachWindowOfRewardsCountsOneCompletedMission)
{
    for (const int count : {1, 2})
    {
        const auto window = Windows.Show<MissionRewardsWindow>({.Rewards = {{"Base", "soft", 1}}});
        Settle();
        window.Close();
        Settle();
        EXPECT_THAT(Link.Calls, SizeIs(1)) << count;
        EXPECT_THAT(Link.Answer(), HasSubstr("completedMissionsAmount"));
    }
}

TEST_F(MissionFrame, ATokenUnregistersOnlyItsOwnMissionAndAFailureKeepsThePlayerBusy)
{
    std::vector<bool> isFirstGrey;
    Observer.IsBusyWithOtherThan("first").Subscribe([&](bool isSo) { isFirstGrey.push_back(isSo); }).AddTo(Uses);

    Disposable first = Observer.SetActiveMission(MakeMission("first"), nullptr);
    Disposable second;
    second = Observer.SetActiveMission(MakeMission("second"), [&] {
        second.Dispose();
        Windows.Show<MissionFailureWindow>();
    });
    first.Dispose();
    EXPECT_EQ(Observer.CurrentActiveMission()->ID(), "second");

    Observer.DropActiveMission();
    EXPECT_FALSE(Observer.HasActiveMissionReactive().Value());
    EXPECT_TRUE(Observer.HasActiveMission());
    EXPECT_STREQ(Observer.RefusalPhrase(), "hud_err_stop_again") << "nothing is left to finish";
    Windows.CloseAllWindowsImmediately();
    EXPECT_FALSE(Observer.HasActiveMission());
    EXPECT_THAT(isFirstGrey, ElementsAre(false, true, false));
    Uses.Clear();
}

TEST_F(MissionFrame, APickIsTrackedUntilItIsPickedAgainOrExpires)
{
    const auto offer = MakeMission("offer");
    Tracker.TryTrackActivity(*offer);
    EXPECT_EQ(ArrowSide(), 1);
    Tracker.TryTrackActivity(*offer);
    EXPECT_EQ(ArrowSide(), 0);
    EXPECT_FALSE(Windows.IsWindowOpened<NotificationWindow>());

    Tracker.TryTrackActivity(*offer);
    RunSeconds(10.1f);
    EXPECT_TRUE(Windows.IsWindowOpened<NotificationWindow>()) << "the player is told";
    EXPECT_EQ(Tracker.TrackedPointCode().Value(), std::nullopt);
    EXPECT_EQ(ArrowSide(), 0);

    Tracker.TryTrackCode("hint", {50, 0, 0});
    Tracker.TryTrackCode("hint", {-50, 0, 0});
    EXPECT_EQ(ArrowSide(), -1);
    Tracker.TryTrackCode("", {50, 0, 0});
    EXPECT_EQ(ArrowSide(), 0);
}

TEST_F(MissionFrame, TheArrowFollowsAMissionToItsEndWhateverBecomesOfAnEarlierPick)
{
    const auto picked = MakeMission("picked");
    Tracker.TryTrackActivity(*picked);
    const auto ridden = MakeMission("ridden", {100, -200});
    City.Start(ridden);
    RunSeconds(11);
    EXPECT_EQ(Tracker.TrackedPointCode().Value(), "ridden");
    EXPECT_EQ(Tracker.TrackedPosition().Value().X, 100);

    ridden->UpdateClosestEndPoint({-150, 0, 0});
    EXPECT_EQ(ArrowSide(), -1);
    City.DropCurrentMission();
    EXPECT_EQ(ArrowSide(), 0);
    EXPECT_EQ(Tracker.TrackedPosition().Value().X, 0);
}

TEST_F(MissionFrame, ABikeInteractsOnceWhenItStandsAndAgainOnlyAfterAReset)
{
    ReactiveProperty<bool> isMoving{true};
    PointInteractingStateMachine machine(isMoving);
    const Counter interactions(machine.Interact());
    const auto after = [&](std::vector<bool> movements) {
        for (const bool movement : movements)
        {
            isMoving.SetValue(movement);
            RunFrames(2);
        }
        return interactions.Count;
    };

    machine.StartInteracting();
    EXPECT_EQ(after({true}), 0);
    EXPECT_EQ(after({false, true, false}), 1);
    machine.SetPointState(PointStates::AwaitingToMove);
    EXPECT_EQ(after({false}), 1);
    EXPECT_EQ(after({true, false}), 2);
    machine.StopInteracting();
    EXPECT_EQ(after({true, false}), 2);
}

TEST_F(MissionFrame, TheSameCarIsANearMissAgainOnlyAfterTheCooldownAndForEachWatcher)
{
    struct Clock final : ITimeProvider
    {
        double GetCurrentTime() const override { return Now; }
        void SetTime(DateTime) override {}
        float Now = 0;
    } clock;
    ReactiveCommand<int> cars;
    const DangerousDrivingSource source(cars, clock, 5000);
    const Counter early(source.StartWatching());
    cars.Execute(7);
    const Counter late(source.StartWatching());
    for (const auto& [time, car] : {std::pair(4.9f, 7), {4.9f, 8}, {5.f, 7}})
    {
        clock.Now = time;
        cars.Execute(car);
    }
    EXPECT_EQ(early.Count, 3);
    EXPECT_EQ(late.Count, 2);
}

TEST_F(MissionFrame, ADeliveryServesTheEndThatIsNearestNowAndEndsOnce)
{
    const auto mission = MakeMission("two", {100, 300, -100});
    const Counter passed(mission->MissionPointPassed());
    const Counter expired(mission->Expired());
    EXPECT_EQ(mission->GetCenterStartAndEndPoint().Center.X, 150.5f);
    mission->Take();
    mission->UpdateClosestEndPoint({});
    EXPECT_EQ(mission->GpsArrowTargetPosition().X, 100) << "of two at one distance, the earlier";

    mission->PassCheckpoint({299, 0, 0});
    EXPECT_TRUE(mission->Terms().EndPointsData[1].IsDelivered());
    mission->PassCheckpoint({299, 0, 0});
    EXPECT_EQ(mission->GpsArrowTargetPosition().X, -100);
    RunSeconds(11);
    mission->PassCheckpoint({});
    mission->Fail(MissionFailureReasons::CargoDestroyed);
    EXPECT_EQ(mission->State().Value(), MissionStates::Completed);
    EXPECT_EQ(passed.Count, 2);
    EXPECT_EQ(expired.Count, 0);

    const auto nowhere = MakeMission("nowhere", {});
    nowhere->Take();
    EXPECT_EQ(nowhere->State().Value(), MissionStates::Failed);
}
}

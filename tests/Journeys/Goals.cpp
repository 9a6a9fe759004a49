/*
 * Plays rides, missions, events and reward windows from end to end and checks what the daily tasks
 * and district goals make of them. The game data is edited and the player prepared beforehand, so
 * that each kind of goal and each daily task is there to count, with targets too high for ordinary
 * counting to reach. The counting tests compare the stored counts before and after a deed with the
 * full map they expect. The other tests follow the notices on the display, the taking of rewards
 * and the change of day. Options, the clock and the player's preparation are set before the start,
 * while the services are used after it.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/DailyTask/DailyTaskWindow.h"
#include "Client/DistrictGoal/DistrictGoalSystem.h"
#include "Client/Districts/DistrictsConfig.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/Stunts/Checks/SpeedCheck.h"
#include "Client/Traffic/CarAi.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/Services/TrafficServices.h"
#include "Client/World/WorldServices.h"
#include "Journeys/Fixture/EditedGameData.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Events/EventSchedule.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "Shared/User/User.h"
#include "Workshop/Script/RideVerbs.h"

#include <regex>

using namespace Game;
using namespace testing;
using Testing::Says;

namespace
{
/// How often each kind of task and goal was counted, by the names of the game data.
using Counts = std::map<std::string, int>;

constexpr int Oldtown = 1;
/// Of the first of the added goals.
constexpr int FirstGoal = 900;

/// Every kind of goal belongs to the old town, which is all of the Village, and every daily task is among today's. None
/// of them ends.
class Goals : public Testing::Journey
{
protected:
    // The members are already built when this body runs, so the edited folder exists. PrepareMore
    // is looked up when the preparation runs, not here, which lets a test assign it in its own
    // body as long as that happens before the start.
    Goals()
    {
        Options.ContentFolder = Edited.Folder;
        // The order matters: HaveAllTasks assigns the whole daily record, so anything PrepareMore
        // had set in it, such as the 50 daily points, would be lost the other way round.
        AlsoPrepare = [this](LocalRealm::PlayerState& player) {
            HaveAllTasks(player);
            PrepareMore(player);
        };
    }

    // Changes the text of two files in place and leaves the text of others as it is. It is static
    // because it is handed over while the fixture is still being built.
    static void Edit(const std::string& file, std::string& text)
    {
        // The goals go in right behind the first bracket after the key, ahead of the entries
        // already there. That is why the inserted text may end with a comma.
        if (file == "districts.json")
            text.insert(text.find('[', text.find("DistrictGoalsResolve")) + 1, EveryKindOfGoal());
        if (file != "events.json")
            return;
        // The patterns expect exactly one space after the colon and a whole number. Text laid out
        // otherwise would stay unchanged without any error.
        text = std::regex_replace(text, std::regex(R"("Duration": \d+)"), R"("Duration": 60)");
        text = std::regex_replace(text, std::regex(R"("MinScorePermit": \d+)"), R"("MinScorePermit": 20)");
    }

    // Builds one goal per entry of the enum, with an id of FirstGoal plus the value of the kind: a
    // kind of value 3 becomes goal 903. Stock relies on these ids to tell the added goals from the
    // others.
    static std::string EveryKindOfGoal()
    {
        std::string goals;
        // All goals carry the same fields whatever their kind, and only buyBike names a bike,
        // number 2. The target of 999999 keeps a goal open while single deeds are counted. The
        // doubled braces are how Format writes a plain one.
        for (const EnumDesc::Entry& kind : DescOf(DistrictGoalType()).Entries)
            goals +=
                Format(R"({{"Id": {0}, "Kind": "{1}", "X": 999999, "MoneyType": "soft", "StuntCategoryCode": "hands",
                                "MissionTargetCode": "Car", "Bike": {2}, "CollectableInstanceCode": "oldtown_badge_1"}},)",
                       FirstGoal + kind.Value, kind.Text, kind.Text == "buyBike" ? 2 : 0);
        return goals;
    }

    // Replaces the tasks of the day with the full list from the game data, due to be renewed at
    // the start of the player's next day.
    static void HaveAllTasks(LocalRealm::PlayerState& player)
    {
        // The assignment resets the fields it doesn't name. The empty vector has to be set here,
        // as the loop below pushes into the optional without checking that it holds one.
        DailyTasksDiff& daily = player.Edit(&Diff::dailyTasks);
        daily = {.nextGenerationTime = player.NextDayStart(),
                 .dailyProgress = DailyProgressDTO(),
                 .tasksProgress = std::vector<TaskProgressDTO>()};
        for (const WebContent::DailyTasks& task : player.GameData.DailyTasks)
            daily.tasksProgress->push_back({.contentId = task.Id, .targetCount = 999999});
    }

    void StartInTheOldTown()
    {
        // The start comes first, because the districts are reached through the services of the
        // running world.
        Start({.Soft = 20000, .Hard = 50});
        // A square from -900 to 900 on both X and Z takes the place of the districts that were
        // loaded, so the places of a ride lie in the old town.
        Services().Scene.DistrictsConfig->Districts = {
            {"oldtown", {{{-900, 0, -900}, {900, 0, -900}, {900, 0, 900}, {-900, 0, 900}}}}};
    }

    // Reads the stored state rather than what the client shows. Tasks of one type are summed, so a
    // deed that moves two tasks of a type by one each shows as 2. Tasks and goals share the map,
    // so their names must differ. The task list must exist, which HaveAllTasks sees to.
    Counts Stock()
    {
        Counts counts;
        const DailyTasksDiff daily = Stored(&Diff::dailyTasks);
        for (const TaskProgressDTO& task : *daily.tasksProgress)
            counts[std::string(GameData.DailyTasks.At(task.contentId).VariantType)] += task.currentCount;
        // Progress may be absent, which counts as no goals at all. Goals with ids below FirstGoal
        // are left out, so that those of the game data itself, such as 201, don't blur the result.
        const DistrictsDiff districts = Stored(&Diff::districts);
        const auto progress = districts.progress.value_or(std::vector<DistrictsDiff::District>());
        for (const DistrictsDiff::District& district : progress)
            for (const DistrictsDiff::Goal& goal : district.goals)
                if (goal.id >= FirstGoal)
                    counts[std::string(GameData.Goals.At(goal.id).Kind)] += goal.x;
        return counts;
    }

    /// What a deed has added; points, money and metres aside, as most deeds bring some.
    Counts CountedBy(const std::function<void()>& deed)
    {
        // The snapshot has to be taken before the deed, and the pause after it gives the counts
        // time to reach the stored state.
        const Counts before = Stock();
        deed();
        Play("pass 1.5");
        // A kind missing from the snapshot counts as 0, and an unchanged kind is left out. With
        // JumpTask at 2 before, and JumpTask at 3 and jumpCheckRewards at 1 after, the result is
        // JumpTask 1 and jumpCheckRewards 1. An empty map thus means that nothing has counted.
        Counts added;
        for (const auto& [kind, count] : Stock())
            if (const auto old = before.find(kind); count != (old == before.end() ? 0 : old->second))
                added[kind] = count - (old == before.end() ? 0 : old->second);
        for (const char* kind : {"MoneyTask", "earnMoney", "earnScore", "DistanceTask"})
            added.erase(kind);
        return added;
    }

    // Puts the bike at the named approach, lets it settle for half a second and jumps. Without
    // stunt keys it is a plain jump.
    void JumpFrom(const char* approach, std::initializer_list<std::string_view> stuntKeys = {})
    {
        Play(Format("put at {0}; pass 0.5", approach));
        Jump(stuntKeys);
        Play("hold Down 1");
    }

    // Must stay above GameData, which refers into it: members are built in the order they are
    // declared.
    const Testing::EditedGameData Edited{Folder() + "/game data", Edit};
    const Content& GameData = Edited.Content;
    // Does nothing by default, since calling an empty std::function would throw.
    std::function<void(LocalRealm::PlayerState&)> PrepareMore = [](LocalRealm::PlayerState&) {};
    // Gathers what the pursuits hand back, so that it outlives the deed that created it.
    DisposableGroup Placing;
};

// The deeds share one world and one player, so their order is part of the test: the hoop gives
// jumpCheckRewards on the first jump, and the later jumps through it expect JumpTask without it.
TEST_F(Goals, EachDeedOfARideCountsOnce)
{
    // Set before the start, as the near miss needs cars on the road.
    HasTraffic = true;
    StartInTheOldTown();
    // Four trips to the garage and back come before the first deed. If counting were set up anew
    // on each return without ending the old one, the deeds below would add more than the expected
    // 1.
    for (int visit = 0; visit < 4; ++visit)
        Play("tap G; click Return; wait GarageMainWindow; ride out; pass 0.5");

    const auto passTheGate = [&] {
        const Transform& gate = The<SpeedCheck>().GetTransform();
        // A car near the gate could add a near miss to a deed that expects speedCheckRewards
        // alone, so the ride waits until the cars are more than 80 away. With no cars at all the
        // condition holds at once.
        const auto isFar = [&](const auto& car) {
            return Distance(car.template As<CarAi>()->GetTransform().Position(), gate.Position()) > 80;
        };
        WaitUntil(
            "no car can be brushed past",
            [&] { return std::ranges::all_of(Services().Traffic.Cars->SpawnedObjects(), isFar); }, 120);
        // The bike starts 35 behind the gate and faces the way the gate does, so holding Up is
        // enough to ride through it.
        OwnBike().ResetState(gate.Position() - gate.Forward() * 35, gate.Rotation());
        Play("press Up; wait RecordSet; release Up");
    };
    const auto brushPastACar = [&] {
        WaitUntil("there is a car", [] { return !Services().Traffic.Cars->SpawnedObjects().empty(); });
        const Transform& car = Services().Traffic.Cars->SpawnedObjects().front().As<CarAi>()->GetTransform();
        // Places the bike 1.9 to the side of the car in the car's own space, turned the same way,
        // so the distance holds whichever way the car is heading.
        OwnBike().ResetState(car.PointToWorld({1.9f, 0, 0}), car.Rotation());
        // Read after the bike is placed and compared with the stored count until that grows. A
        // missing entry reads as 0.
        const int before = Stock()["DangerousDriveTask"];
        WaitUntil("the near miss counts", [&] { return Stock()["DangerousDriveTask"] > before; });
        // Takes the bike away from the car, which could otherwise count once more during the pause
        // in CountedBy.
        Play("put at Start");
    };
    // Added is the complete result, so an extra kind fails a deed just as a missing one does. The
    // added goal asks for the category "hands", hence two hand stunts give doStunts 2 and the leg
    // stunt gives none. The badge fills its own goal at once, from 0 to the target of 999999,
    // while the coin adds nothing.
    const struct
    {
        const char* Name;
        std::function<void()> Do;
        Counts Added;
    } deeds[] = {
        {"emoticon", [&] { Play("tap Emoticons; click EmoticonsWindow/Wave"); }, {{"EmoticonTask", 1}}},
        {"nitro", [&] { Play("put at Start; pass 1; hold Nitro 1.5; hold Down 2"); }, {{"NitroTask", 1}}},
        {"hoop", [&] { JumpFrom("HoopJump/Approach"); }, {{"JumpTask", 1}, {"jumpCheckRewards", 1}}},
        {"hoop again", [&] { JumpFrom("HoopJump/Approach"); }, {{"JumpTask", 1}}},
        {"two hand stunts",
         [&] { JumpFrom("HoopJump/Approach", {"StuntOne", "StuntThree"}); },
         {{"JumpTask", 1}, {"StuntTask", 2}, {"doStunts", 2}}},
        {"leg stunt", [&] { JumpFrom("HoopJump/Approach", {"StuntTwo"}); }, {{"JumpTask", 1}}},
        {"stunt check",
         [&] {
             // The window of the stunt check is closed first. JumpFrom then puts the bike at the
             // approach again for the jump itself.
             Play("put at StuntJump/Approach; click StuntCheckSequenceWindow/CloseButton");
             JumpFrom("StuntJump/Approach", {"StuntOne"});
         },
         {{"JumpTask", 1}, {"StuntTask", 1}, {"doStunts", 1}, {"stuntCheckRewards", 1}}},
        {"speed check", passTheGate, {{"speedCheckRewards", 1}}},
        {"near miss", brushPastACar, {{"DangerousDriveTask", 1}}},
        {"badge",
         [&] { Play("put at BadgeSpot; pass 0.5; put at Start"); },
         {{"collectibles", 1}, {"specifiedCollectible", 999999}}},
        {"coin", [&] { Play("put at CoinSpot; pass 0.5; put at Start"); }, {}},
    };
    for (const auto& [name, deed, added] : deeds)
        EXPECT_EQ(CountedBy(deed), added) << name;
    Play("shot ride.png");

    // CountedBy drops the distance, so it is checked here on its own: the ride to the point and
    // the return to the garage must add more than 30.
    const int metres = Stock()["DistanceTask"];
    Play("put at Start; ride through 60 0 -5.2; tap G; click Return; wait GarageMainWindow; pass 1.5");
    EXPECT_GT(Stock()["DistanceTask"], metres + 30);
    // Works only from the garage, where the line above has left the player.
    const auto buy = [&] { Play("click 'Bikes'; click 'Wasp'; click Buy; wait PurchasedBikeWindow; click Confirm"); };
    // Buying the bike named by the goal fills it whole, so the count jumps by the target and not
    // by 1.
    EXPECT_EQ(CountedBy(buy), (Counts{{"buyBike", 999999}}));
}

// Won missions must count for their task, their goal or both, and dropped ones for nothing. Each
// deed leaves no mission running, as the next one begins in the same world.
TEST_F(Goals, EachMissionCountsOnceAndOnlyIfItIsWon)
{
    // Assigned before the start, because the stunt mission and the fast track have to be in the
    // player's state when the world is built.
    PrepareMore = [](LocalRealm::PlayerState& player) {
        StuntMissionDTO show{"village_square", "STATE_AVAILABLE", 8, 400, 120, 4, "sport", "legs"};
        show.additionalLikes = {{800, 2}};
        player.Edit(&Diff::stuntMissions) = {player.Now(), std::vector{show}};
        player.Edit(&Diff::fastTrackMissions).missions = {{{"oldtown_alleys"}}};
    };
    StartInTheOldTown();
    MissionServices& missions = Services().Missions;
    // The deliveries and pursuits are laid out from this point, along the world's right.
    const Vector3 start = Services().Scene.Start->Position();

    // Builds a delivery and starts it by force, so there is no offer to accept. The mechanism is
    // also part of the id, which keeps the ids of the three deliveries apart.
    const auto takeDelivery = [&](int mechanism) {
        DeliveryTerms terms{.Id = Format("offer {0}", mechanism),
                            .PackageType = DeliveryMissionPackageTypes::Box,
                            .MechanismId = mechanism,
                            .LifeTime = 600,
                            .Reward = 100};
        terms.StartPointData = {MissionPointType::Start, start + Vector3::Right * 20};
        terms.EndPointsData = {{MissionPointType::Finish, start + Vector3::Right * 70}};
        const auto mission = std::make_shared<DeliveryMission>(terms);
        missions.Deliveries.AddCustomMission(mission, Oldtown);
        missions.Deliveries.ForceMissionStart(mission);
    };
    // The finish lies 70 to the right of Start and the mission's start point 20, so one straight
    // ride passes both. Waiting for the reward window to go keeps it out of the next deed.
    const auto deliver = [&](int mechanism) {
        Play("put at Start");
        takeDelivery(mechanism);
        Play("ride to " + At(start + Vector3::Right * 70) +
             "; click MissionRewardsWindow/Ok; wait no MissionRewardsWindow");
    };
    // Ends with the pursuit accepted and running. The caller decides whether it is won or dropped.
    const auto pursue = [&] {
        missions.FollowTutorial
            ->GenerateNewMission("", {start + Vector3::Right * 20, 3}, 6, 100, FollowMissionTargetType::Car)
            .AddTo(Placing);
        Play("put at Start; pass 1; ride to " + At(start + Vector3::Right * 20) + "; click AcceptMissionWindow/Accept");
    };
    const auto show = [&](bool isWon) {
        Play("wait SquareShow/Offer; put at SquareShow; click AcceptMissionWindow/Accept; wait Activity/StuntMission");
        // The points are given directly instead of being earned by stunts, so neither StuntTask
        // nor doStunts appears among the expected counts. The wait for the activity above makes
        // sure that there is an active mission to give them to.
        if (isWon)
            missions.StuntMissions.ActiveMission().Value()->AddPoints(900);
        Play(isWon ? "click MissionRewardsWindow/Ok within 30" : "pass 1");
        missions.StuntMissions.DropCurrentMission();
        Play("pass 1");
    };
    const auto rideTheTrack = [&] {
        Play("put at BeforeTrack; ride to TrackStart; click AcceptMissionWindow/Accept; wait no AcceptMissionWindow");
        // The tracked position is read afresh for each gate, as it moves on when one is passed.
        // The number of rounds has to match the gates of the track.
        for (int gate = 0; gate < 5; ++gate)
            Play("ride through " + At(missions.Tracker.TrackedPosition().Value()) + " within 60");
        Play("click MissionRewardsWindow/Ok; wait no MissionRewardsWindow");
    };
    const struct
    {
        const char* Name;
        std::function<void()> Do;
        Counts Added;
    } deeds[] = {
        // Of the two tasks, one asks for full speed.
        {"delivery", [&] { deliver(3); }, {{"DeliveryMissionTask", 1}, {"completeMissionDelivery", 1}}},
        {"fast delivery", [&] { deliver(5); }, {{"DeliveryMissionTask", 2}, {"completeMissionDelivery", 1}}},
        {"dropped delivery",
         [&] {
             // Started and dropped without a ride: merely taking a delivery must not count.
             takeDelivery(2);
             missions.Deliveries.DropCurrentMission();
         },
         {}},
        {"pursuit",
         [&] {
             pursue();
             Play("click MissionRewardsWindow/Ok within 30");
         },
         {{"completeMissionFollow", 1}}},
        {"dropped pursuit",
         [&] {
             // The pursuit runs for a second before it is dropped, so it is a running mission that
             // adds nothing.
             pursue();
             Play("pass 1");
             missions.Pursuits.DropCurrentMission();
         },
         {}},
        {"stunt mission", [&] { show(true); }, {{"StuntMissionTask", 1}, {"completeMissionStunts", 1}}},
        {"fast track", rideTheTrack, {{"FastTrackMissionTask", 1}, {"completeMissionTime", 1}}},
    };
    for (const auto& [name, deed, added] : deeds)
        EXPECT_EQ(CountedBy(deed), added) << name;
}

// Each row gets a world of its own, started shortly before its event begins. Taking part counts in
// every row, and the other counts depend on the kind of event.
TEST_F(Goals, EachEventCountsOnce)
{
    Options.HasEvents = true;
    Options.Rooms.Riders = 2;
    const struct
    {
        /// Of the cycle.
        int Row;
        std::function<void()> Do;
        Counts Added;
    } events[] = {
        {1, [&] { Play("wait Activity/Tournament/Card; pass 0.5; shot event.png"); }, {{"eventParticipate", 1}}},
        {3,
         [&] {
             // The event needs a jump, so JumpTask and jumpCheckRewards are expected beside its
             // own counts.
             Play("wait Activity/Mastery/Card");
             JumpFrom("HoopJump/Approach", {"StuntTwo"});
             Play("click MasteryEventCompletePopupView/Ok within 60");
         },
         {{"eventParticipate", 1}, {"EventType", 1}, {"JumpTask", 1}, {"jumpCheckRewards", 1}}},
        {2,
         [&] {
             Play("put at Races/CityRace; wait Race/Ride within 90");
             Play("ride through Gates/Gate1; ride through Gates/Gate2; ride through Gates/Gate3; ride through "
                  "Gates/Line");
             Play("click EventRaceResultPopup/Ok within 60");
         },
         {{"raceParticipate", 1}, {"eventParticipate", 1}, {"racePosition", 1}, {"RaceTask", 1}}},
        {5,
         [&] {
             Play("put at MassDeliveryStart; wait MassDelivery/Card within 90; ride through EventMassDeliveryPoint "
                  "within 60");
             Play("click EventMassDeliveryResultPopup/Ok within 120");
         },
         {{"eventParticipate", 1}, {"EventType", 1}}},
    };
    for (const auto& [row, event, added] : events)
    {
        // The search begins at the current date of the clock, which the previous row has already
        // moved on. Starting ten seconds early lets the world load before the event opens.
        const int64_t start = LocalRealm::NextEventStart(GameData, row, static_cast<int64_t>(TheClock.Date()));
        TheClock.SetDate(static_cast<double>(start - 10));
        StartInTheOldTown();
        EXPECT_EQ(CountedBy(event), added) << "event " << row;
        // Ends this world before the clock is moved for the next row.
        Kill();
    }
}

// Progress made during the tutorial is held back from the display and told once the tutorial is
// over, one notice after another.
TEST_F(Goals, AfterTheTutorialTheDisplayTellsOfTheGoalAndThenOfEachTask)
{
    constexpr int Emoticons = 13;
    constexpr int Distance = 1;
    StartInTheOldTown();
    Client().Tutorial->Begin();
    Client().Tutorial->SetStep(TutorialIndex::BikeCollect);
    Play("put at BadgeSpot; pass 0.5; put at Start; tap Y; wait 'No district reward*'; shot none.png");
    // Skipping finishes both tasks while the tutorial still runs, yet neither the goal nor a task
    // line may show.
    Client().User->DailyTasks().SkipDailyTask(Emoticons);
    Client().User->DailyTasks().SkipDailyTask(Distance);
    Play("pass 1; expect no Tasks/Goal; expect no Row/Line");

    Client().Tutorial->Finish();
    // The order is fixed: the goal first, then the tasks in the order in which they were finished.
    // The goal must be gone by the time a task line is up.
    Play("wait Tasks/Goal; expect no Row/Line; wait Row/Line/'Greet others*'; pass 0.1; expect no Tasks/Goal");
    Play("wait Row/Line/'Metres to ride*'; wait no Row/Line");
}

TEST_F(Goals, RewardsAreTakenAndTheirCoinsFly)
{
    constexpr int Harbour = 2;
    // Gives 50 daily points on top of the prepared tasks, and four finished goals in the second
    // district, so that both windows have rewards to take.
    PrepareMore = [](LocalRealm::PlayerState& player) {
        player.Edit(&Diff::dailyTasks).dailyProgress = DailyProgressDTO{.dailyPoints = 50};
        DistrictsDiff::District harbour{Harbour};
        for (const int goal : {201, 202, 203, 204})
            harbour.goals.push_back({.id = goal, .completed = true});
        player.Edit(&Diff::districts).progress = {{harbour}};
    };
    // Soft money and likes start at 0, so the balances below are exactly the rewards taken.
    Start({.Soft = 0, .Hard = 50, .Likes = 0});
    Play("pass 1; shot ride.png; tap DistrictGoals; wait DistrictProgressWindow; pass 0.5; shot district.png");
    // Drops the call for the first reward. The player is told that it is on its way and no coins
    // fly; the next press gets through and doesn't open the reward window again.
    Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Drop, .CallName = "district_get_goal_reward"});
    Play("click 'Take'; wait ReceivedRewardWindow; pass 0.5; shot money.png; click ReceivedRewardWindow/Take");
    Play("wait 'Your reward is on its way.'; expect no CoinsFlyImageEffectWindow; click 'Take'; pass 0.5");
    Play("expect no ReceivedRewardWindow");
    // The balance stays at 0 while the coins are in the air and changes when they have landed.
    Play("wait CoinsFlyImageEffectWindow; expect DistrictProgressWindow/Balances/'0'; pass 0.4; shot coins.png");
    Play("wait no CoinsFlyImageEffectWindow; wait DistrictProgressWindow/Balances/'1,500'");
    // Exactly one reward's worth, which shows that asking twice has not paid twice.
    EXPECT_EQ(StoredMoney("soft"), 1500);
    Play("click 'Take'; wait ReceivedRewardWindow; pass 0.5; shot flag.png; click ReceivedRewardWindow/Take");
    Play("pass 1; tap Escape; wait no DistrictProgressWindow; pass 0.5; expect no MapWindow; expect no Tasks/Reward");
    EXPECT_THAT(Stored(&Diff::districts).receivedRewards.value(), SizeIs(2));
    // Opened from the map, the window closes back onto it, so a second Escape is needed. Opened by
    // its key during a ride, as further below, it must not leave the map behind.
    Play("tap M; click MapWindow/DistrictPanel; wait DistrictProgressWindow; expect DistrictProgressWindow/'Old Town'");
    Play("tap Escape; wait no DistrictProgressWindow; tap Escape; wait no MapWindow");
    Play("tap DistrictGoals; wait DistrictProgressWindow; expect DistrictProgressWindow/'Old Town'; tap Escape;"
         "wait no DistrictProgressWindow; pass 0.5; expect no MapWindow");

    Play("tap DailyTasks; wait DailyTaskWindow; pass 0.5; shot tasks.png");
    Play("click 'Take'; click ReceivedRewardWindow/Take; wait CoinsFlyImageEffectWindow; pass 0.4; shot daily.png");
    // The 1,500 of the district and 300 from the daily tasks make 1,800.
    Play("wait no CoinsFlyImageEffectWindow; wait DailyTaskWindow/Balances/'1,800'");
    Play("click 'Take'; click ReceivedRewardWindow/Take; wait CoinsFlyImageEffectWindow");
    Play("wait no CoinsFlyImageEffectWindow; pass 1; shot taken.png");
    EXPECT_EQ(StoredMoney("like"), 15);
    EXPECT_THAT(Testing::ReportedEvents("daily_reward"),
                ElementsAre(Says(R"({"reward_id": "soft", "reward_number": 1})"), Says(R"({"reward_id": "like"})")));

    // Watching the advert must leave the points as they are; it is the press on Skip after it that
    // raises them.
    const int finished = Stored(&Diff::dailyTasks).dailyProgress->dailyPoints;
    Play("click DailyTaskWindow/Watch; wait AdvertCardWindow; wait no AdvertCardWindow; pass 1");
    EXPECT_EQ(Stored(&Diff::dailyTasks).dailyProgress->dailyPoints, finished);
    Play("click DailyTaskWindow/Skip; pass 1; shot skipped.png");
    EXPECT_GT(Stored(&Diff::dailyTasks).dailyProgress->dailyPoints, finished);
    const int money = StoredMoney("hard");
    EXPECT_LT(money, 50);
    // Presses again where the pointer already is. The hard money must stay at what the first skip
    // left.
    Play("tap MouseLeft; pass 1");
    EXPECT_EQ(StoredMoney("hard"), money) << "a second press has paid for another task";
    Play("tap Escape; wait Tasks/Row/Line; pass 0.5; shot notice.png");
}

// The two waits must be met in this order: the window first says that there is no video, then
// offers it without being opened again.
TEST_F(Goals, AnAdvertIsOfferedAsSoonAsItHasLoaded)
{
    TheClock.SetLinkDelay(0); // or it would have loaded by the time the garage has
    StartInGarage();
    Play("click Safe/Daily; wait DailyTaskWindow/'No video right now'; wait DailyTaskWindow/Watch");
}

TEST_F(Goals, WhatIsNotForSaleIsWonByFinishingADistrict)
{
    PrepareMore = [](LocalRealm::PlayerState& player) {
        DistrictsDiff& districts = player.Edit(&Diff::districts);
        // Finishes the goals of the game data and passes over the added ones, whose ids begin at
        // FirstGoal. A district gets its entry with its first goal and later goals join it.
        for (const WebContent::Goals& goal : player.GameData.Goals)
            if (goal.Id < FirstGoal)
                LocalRealm::FindOrAdd(districts.progress, &DistrictsDiff::District::id, {goal.DistrictId})
                    .goals.push_back({.id = goal.Id, .completed = true});
        // Marks the rewards as received except bikes and the tabletop stunt, so those are what is
        // left to take.
        for (const WebContent::DistrictGoalRewards& reward : player.GameData.DistrictGoalRewards)
            if (reward.RewardType != "bike" && reward.Stunt != "tabletop")
                LocalRealm::FindOrAdd(districts.receivedRewards, &IdEntry::id, {reward.Id});
    };
    Start();
    Play("pass 1; tap DistrictGoals; wait DistrictProgressWindow/'Harbour'; pass 0.5; shot stunt.png; click 'Take'; "
         "wait ReceivedRewardWindow/'Tabletop'; click ReceivedRewardWindow/Take; "
         "wait no DistrictProgressWindow/'Take'; pass 1; tap Escape; "
         "wait no DistrictProgressWindow");
    // The notice on the display leads to the district whose reward is still waiting.
    Play("click Tasks/Reward; wait DistrictProgressWindow/'Marina'; pass 0.5; shot bike.png; click 'Take'; "
         "wait ReceivedRewardWindow/'Nightjar'; expect PreviewStage; pass 0.5; shot won.png");
    // Reached through the notice, the window closes onto the map, which takes an Escape of its
    // own.
    Play("click ReceivedRewardWindow/Take; pass 1; tap Escape; wait MapWindow; tap Escape; wait no MapWindow");
    Play("tap G; click Return; wait GarageMainWindow; click 'Bikes'; click 'Nightjar'; pass 1; shot garage.png");
    EXPECT_THAT(*Stored(&Diff::bikes).availableBikes, Contains(Field(&IdEntry::id, 6)));
    EXPECT_THAT(*Stored(&Diff::stunts).availableStunts, Contains(Field(&CodeEntry::code, "tabletop")));
}

TEST_F(Goals, MidnightBringsNewTasksWhileTheWindowIsOpen)
{
    PrepareMore = [](LocalRealm::PlayerState& player) {
        player.Edit(&Diff::dailyTasks).dailyProgress = DailyProgressDTO{.dailyPoints = 50};
    };
    // The start of the current day plus one day is the next midnight, and the clock is set a
    // minute before it.
    const int64_t midnight = UtcDayStart(static_cast<int64_t>(TheClock.Date())) + SecondsPerDay;
    TheClock.SetDate(static_cast<double>(midnight - 60));
    Start({.Soft = 0, .Likes = 0});
    Play("wait Tasks/'Take your reward*'; pass 0.5; shot warning.png; tap DailyTasks; wait DailyTaskWindow");
    // Passes all but the last second. If starting and waiting took 12 seconds, the clock stands 48
    // before midnight and 47 are passed.
    Play(Format("pass {0}; shot before.png", midnight - TheClock.Date() - 1));
    EXPECT_EQ(Stored(&Diff::dailyTasks).nextGenerationTime, midnight);

    Play("wait no DailyTaskWindow/'50/*'; pass 1; shot after.png; expect no Tasks/'Take your reward*'");
    const DailyTasksDiff today = Stored(&Diff::dailyTasks);
    // The next renewal is exactly one day after the midnight just passed, and the points begin
    // again at 0.
    EXPECT_EQ(today.nextGenerationTime, midnight + SecondsPerDay);
    EXPECT_EQ(today.dailyProgress->dailyPoints, 0);
    EXPECT_THAT(today.tasksProgress.value(), SizeIs(6));
    // Nobody pressed Take before midnight, yet both rewards are paid: the same 300 and 15 that are
    // taken by hand in the test of the flying coins.
    EXPECT_EQ(StoredMoney("soft"), 300);
    EXPECT_EQ(StoredMoney("like"), 15);
}
}

/*
 * Plays timed events against a realm whose clock the tests move by hand, and checks who may start,
 * how riders are ranked and that prizes are paid once. GoToStartOf comes first: it sets the clock
 * and picks the kind and run that the helpers for starting, riding and claiming then use. Where it
 * matters who is still present, a test hands the rules a fake host of rooms and changes its fields
 * between claims. Two tests need no realm and check the ranking of a heat and the timetable of the
 * shipped events.
 */
#include "LocalRealm/Events/Heat.h"
#include "LocalRealm/Rooms/RoomServer.h"
#include "LocalRealm/Rules/PlayerState.h"
#include "Shared/EventGameData.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/Parts/UserFinishedEvents.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/PlayerRules.h"
#include "Shared/UserTest.h"

using namespace Game;
using namespace Testing;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace
{
class EventRulesTest : public UserTest
{
protected:
    EventRulesTest() : UserTest(EventGameData) {}

    /// Moves the clock to the next start of that row.
    void GoToStartOf(int rowId)
    {
        ServerTime.Now = LocalRealm::NextEventStart(*GameData, rowId, ServerTime.Now);
        const LocalRealm::EventRun run = LocalRealm::FindEventRun(*GameData, rowId, ServerTime.Now).value();
        Kind = &run.Kind;
        Run = {rowId, run.Uuid};
    }

    EventRequests Calls(const Player& player) const { return player.State->Events().Requests(*Kind); }
    EventStartInfoData Start(const Player& player) const { return Await(Calls(player).Start(Run)); }
    // Empty as long as the realm has no result to give, which the tests use to see whether a run
    // is still open.
    std::optional<EventResultData> Claim(const Player& player) const
    {
        return Await(Calls(player).Rewards(Run)).Result;
    }

    // Starts and reports a score once. Calling it again for the same run is allowed, and a lower
    // score then does not replace the better one.
    void Ride(const Player& player, int score) const
    {
        EXPECT_TRUE(Start(player).IsConfirmed());
        EXPECT_TRUE(Await(Calls(player).SendProgress(Run, score)).Succeeded());
    }

    static int Soft(const Player& player) { return player.State->Money().GetAmount("soft"); }

    // Null until GoToStartOf has run, and Calls dereferences it.
    const EventKind* Kind = nullptr;
    EventRunId Run;
};

/// Everybody is in one room, and rides except for who has gone. Somebody else uses all of their ids.
struct OneRoom : LocalRealm::IEventHost
{
    std::vector<LocalRealm::Venue> VenuesOf(const std::string& userId) override
    {
        // Listed first and without an event, so rules that took the first venue without comparing
        // its EventUuid would look into the wrong room.
        const LocalRealm::Venue impostors{.RoomId = "another-room"};
        return {impostors,
                {.RoomId = "the-room", .World = World, .EventUuid = userId == Gone ? "" : EventUuid, .Riders = Riders}};
    }
    void Cast(const LocalRealm::RivalPart&) override { ++CastCount; }
    LocalRealm::TrackRoom OpenTrack(const std::string&, const std::string&, const std::vector<LocalRealm::RivalPart>&,
                                    const std::string&) override
    {
        return {};
    }

    // The user whose venue is reported without the event, as if they had left it; empty when
    // nobody is away.
    std::string Gone;
    std::string EventUuid;
    std::string World;
    std::vector<LocalRealm::RiderIdentity> Riders;
    int CastCount = 0;
};
}

TEST_F(EventRulesTest, ATournamentIsRankedAtItsEndAndPaidOnceAlsoAfterARestart)
{
    // Both restarts use this file, so what the first realm saved is there for the second.
    const LocalRealm::RealmOptions saved{.DatabasePath = Folder() + "/realm.sqlite"};
    Restart(saved);
    GoToStartOf(1);
    const int before = Soft(*ThePlayer);
    Ride(*ThePlayer, 150);
    Ride(*ThePlayer, 0); // as a restarted game does
    Ride(*Join("the-device-of-the-best"), 200);
    Ride(*Join("the-device-of-an-idler"), 99);
    // Queues but never starts, and so must be missing from the leaderboard, which has three rows
    // below.
    Await(Calls(*Join("the-device-of-a-watcher")).Queue(Run));
    // By now the run takes no new riders, but it does not give a result yet either.
    ServerTime.Now += 61 + LocalRealm::EventSlackSeconds;
    EXPECT_EQ(Start(*Join("the-device-of-a-latecomer")).ErrorMessage, "ERR_NOT_ALLOWED");
    EXPECT_FALSE(Claim(*ThePlayer));

    ServerTime.Now += SecondsPerDay;
    Restart(saved);
    EXPECT_TRUE(Me().TournamentEvent().HasNotRewardedUUID(Run.eventUUID));
    // Sent long after the end, so it must change nothing: the score below is still 150, not 999.
    Await(Calls(*ThePlayer).SendProgress(Run, 999));
    // The second claim has to repeat the whole result without paying the 300 again.
    for (int claims = 0; claims < 2; ++claims)
    {
        const EventResultData result = Claim(*ThePlayer).value();
        EXPECT_THAT((std::array{result.Place, result.Score, result.Reward.MoneyAmount}), ElementsAre(2, 150, 300));
        ASSERT_THAT(result.Leaderboard, SizeIs(3));
        EXPECT_EQ(result.Leaderboard[2].Reward.MoneyAmount, 0) << "below the least score";
        EXPECT_EQ(Soft(*ThePlayer), before + 300);
    }
    EXPECT_THAT(Me().TournamentEvent().NotRewardedEvents().Value(), IsEmpty());
    // The best rider did not claim before the restart and still finds the result.
    EXPECT_EQ(Claim(*Join("the-device-of-the-best")).value().Place, 1);
}

TEST_F(EventRulesTest, AMassDeliveryPaysForTheOwnScoreAndForThatOfAll)
{
    GoToStartOf(3);
    Ride(*ThePlayer, 50);
    Ride(*Join("the-device-of-a-mate"), 150);
    ServerTime.Now += 103;
    // The run is closed to starts by now, while its rewards can already be claimed.
    EXPECT_EQ(Start(*ThePlayer).ErrorMessage, "ERR_DELIVERY_EVENT_NOT_STARTED");
    const EventRewardData reward = Claim(*ThePlayer).value().Reward;
    // 300 for the own score of 50 and 180 for the common score of 50 + 150 = 200 make 480.
    EXPECT_THAT((std::array{reward.PlayerAmount, reward.CoopAmount, reward.MoneyAmount}), ElementsAre(300, 180, 480));
}

TEST_F(EventRulesTest, AResultIsRepeatedAlsoAfterThoseOfOtherEvents)
{
    std::vector<std::pair<const EventKind*, EventRunId>> runs;
    // Each row comes twice, so a later run of the same row must not overwrite the result of the
    // earlier one.
    for (const int row : {1, 3, 1, 3})
    {
        GoToStartOf(row);
        // Kept aside because the next GoToStartOf replaces both.
        runs.emplace_back(Kind, Run);
        Ride(*ThePlayer, 150);
        ServerTime.Now += SecondsPerDay;
        EXPECT_TRUE(Claim(*ThePlayer));
    }
    // Taken after all four claims, so any payment for a repeated question shows up as a
    // difference.
    const int paid = Soft(*ThePlayer);
    for (const auto& [kind, run] : runs)
    {
        const EventRewardsReply reply = Await(ThePlayer->State->Events().Requests(*kind).Rewards(run));
        EXPECT_TRUE(reply.Result && reply.Result->Score == 150) << run.eventUUID << reply.ErrorMessage;
    }
    EXPECT_EQ(Soft(*ThePlayer), paid);
}

TEST_F(EventRulesTest, ARaceIsTimedByTheRealmAndItsPrizeFindsOneWhoHasLeft)
{
    GoToStartOf(4);
    const int before = Soft(*ThePlayer);
    const auto winner = Join("the-device-of-the-winner");
    Start(*winner);
    EXPECT_EQ(Start(*ThePlayer).Queue.at(1).Place, 2);
    EXPECT_EQ(Await(Calls(*ThePlayer).Complete(Run)).Error, "ERR_TOO_EARLY");
    ServerTime.Now += 90;
    Await(Calls(*winner).Complete(Run));
    EXPECT_FALSE(Claim(*winner)) << "one still rides";
    Await(Calls(*ThePlayer).Complete(Run));

    const EventResultData result = Claim(*winner).value();
    // 90 seconds have passed since the start, and 4 of them are spent on the grid: 90 - 4 = 86.
    EXPECT_THAT((std::array{result.Place, result.Score, result.Reward.MoneyAmount}), ElementsAre(1, 86, 800))
        << "from the grid on";
    TheRealm->Meta().Update(winner->State->UserId(), [](LocalRealm::PlayerTransaction& player) {
        EXPECT_THAT(player.ReadJson("customization").ToText(), testing::HasSubstr(R"({"id":9})"));
    });
    // The player has not claimed yet. Dropping the connection and signing in again must bring the
    // 400 without a claim, and the claim that follows must not add to it.
    TheRealm->Meta().CutSockets(Me().UserId());
    ASSERT_TRUE(RunUntil([&] { return !ThePlayer->Client->IsReady(); }));
    SignIn(*ThePlayer->Client);
    ASSERT_TRUE(RunUntil([&] { return Soft(*ThePlayer) == before + 400; })) << "at the next sign-in";
    EXPECT_EQ(Claim(*ThePlayer).value().Place, 2) << "a reconnect keeps nobody from the result";
    EXPECT_EQ(Soft(*ThePlayer), before + 400);
    TheRealm->Meta().Update(Me().UserId(), [&](LocalRealm::PlayerTransaction& player) {
        EXPECT_FALSE(LocalRealm::Heat::Load(player.Store(), Run.eventUUID + "/")) << "all are settled";
    });
}

TEST_F(EventRulesTest, ARaceEndsWithTheLastWhoStillRides)
{
    static OneRoom room; // outlives the realm
    TheRealm->Meta().EditRules(
        [&](LocalRealm::CallTable& calls) { LocalRealm::AddGameRules(calls, GameData, false)->EventHost = &room; });
    GoToStartOf(4);
    // Set once the run is known; until then the room does not count as the place of this race.
    room.EventUuid = Run.eventUUID;
    const auto rival = Join("the-device-of-a-rival");
    const auto onlooker = Join("the-device-of-an-onlooker");
    // Only queues, so the race must not wait for them: the result comes although they never
    // complete.
    Await(Calls(*onlooker).Queue(Run));
    Start(*ThePlayer);
    Start(*rival);
    ServerTime.Now += 90;
    Await(Calls(*ThePlayer).Complete(Run));
    EXPECT_FALSE(Claim(*ThePlayer)) << "the rival still rides";
    room.Gone = rival->State->UserId();
    EXPECT_FALSE(Claim(*ThePlayer)) << "the rival may come back";
    // A rider who is away holds the race open for a while only; after these 20 seconds the result
    // is given without them.
    ServerTime.Now += 20;
    EXPECT_EQ(Claim(*ThePlayer).value().Place, 1);
}

TEST_F(EventRulesTest, WhoComesBackToARaceIsRankedUnlessItsResultHasBeenTold)
{
    static OneRoom room; // outlives the realm
    TheRealm->Meta().EditRules(
        [&](LocalRealm::CallTable& calls) { LocalRealm::AddGameRules(calls, GameData, false)->EventHost = &room; });
    for (const bool isTold : {false, true})
    {
        GoToStartOf(4);
        // Before the room knows of it.
        Await(Calls(*ThePlayer).Queue(Run));
        room.EventUuid = Run.eventUUID;
        // Another device for each pass, so the rival of the second race brings nothing along from
        // the first.
        const auto rival = Join(isTold ? "the-device-of-a-rival" : "the-device-of-another");
        Start(*ThePlayer);
        Start(*rival);
        ServerTime.Now += 90;
        Await(Calls(*ThePlayer).Complete(Run));
        room.Gone = rival->State->UserId();
        EXPECT_FALSE(Claim(*ThePlayer));
        ServerTime.Now += 25;
        // Only the told case asks here, and the answer closes the race. In the other case nobody
        // asks while the rival is away for long, so the race stays open.
        EXPECT_TRUE(!isTold || Claim(*ThePlayer));

        room.Gone.clear();
        // Each question comes 25 seconds after the one before, longer than the 20 that end a race
        // for an absent rider. Getting no result both times shows that coming back cancels the
        // absence.
        for (int question = 0; question < 2 && !isTold; ++question)
        {
            EXPECT_FALSE(Claim(*ThePlayer)) << "the rival is back";
            ServerTime.Now += 25;
        }
        Await(Calls(*rival).Complete(Run));
        // Place 0 means unranked: the result had been told before the rival finished. Otherwise
        // the rival is second, behind the player who completed first.
        EXPECT_EQ(Claim(*rival).value().Place, isTold ? 0 : 2);
    }
}

TEST_F(EventRulesTest, NobodyFinishesARaceFasterThanItCanBeRidden)
{
    // The track is a square with sides of 400, long enough that 11 seconds are too few for it.
    WriteAsset("worlds/Yard/Races.jsonc",
               R"([{"Zone": "yard_race", "Finish": 0, "Grid": [[10, 0, 0]], "Gates": [[20, 0, 0]],
        "Line": [[0, 0, 0], [400, 0, 0], [400, 0, 400], [0, 0, 400]]}])");
    static OneRoom room; // outlives the realm
    // Must match the folder of the asset above, which is where the track of this race is written.
    room.World = "Yard";
    TheRealm->Meta().EditRules(
        [&](LocalRealm::CallTable& calls) { LocalRealm::AddGameRules(calls, GameData, false)->EventHost = &room; });
    GoToStartOf(4);
    room.EventUuid = Run.eventUUID;
    Start(*ThePlayer);
    // 4 seconds on the grid and 11 of riding.
    ServerTime.Now += 4 + 11;
    EXPECT_EQ(Await(Calls(*ThePlayer).Complete(Run)).Error, "ERR_TOO_EARLY");
    EXPECT_FALSE(Claim(*ThePlayer));
    ServerTime.Now += 50;
    Await(Calls(*ThePlayer).Complete(Run));
    // The refused attempt neither ends the race nor restarts its time: 4 + 11 + 50 - 4 = 61.
    EXPECT_EQ(Claim(*ThePlayer).value().Score, 61);
}

TEST(Heat, OfTwoWithTheSameSecondsTheFirstOverTheLineIsAhead)
{
    LocalRealm::Heat heat{.IsRace = true};
    heat.Entrants = {{.UserId = "close behind", .IsScripted = true, .HasStarted = true, .Score = 44},
                     {.UserId = "just ahead", .IsScripted = true, .HasStarted = true, .Score = 45},
                     {.UserId = "player", .HasStarted = true},
                     {.UserId = "last", .HasStarted = true}};
    const std::vector<std::string> arrived{"just ahead"};
    // The list names who was over the line before the player. It outweighs the seconds: "just
    // ahead" has 45 against 44 and still ranks first, while "close behind" has the same 44 but is
    // not listed and ranks after.
    heat.Finish(*heat.Find("player"), 44, arrived);
    // Also 44 seconds, but finished after the player, so it must come behind them.
    heat.Finish(*heat.Find("last"), 44, {});
    std::vector<std::string> order;
    for (const LocalRealm::Entrant* entrant : heat.Ranking())
        order.push_back(entrant->UserId);
    EXPECT_THAT(order, ElementsAre("just ahead", "player", "last", "close behind"));
}

TEST_F(EventRulesTest, WhoComesBackFindsTheRivalsInTheirParts)
{
    static OneRoom room; // outlives the realm
    room.Riders = {{"rider-1", "Mara", 1}};
    TheRealm->Meta().EditRules(
        [&](LocalRealm::CallTable& calls) { LocalRealm::AddGameRules(calls, GameData, false)->EventHost = &room; });
    GoToStartOf(1);
    room.EventUuid = Run.eventUUID;
    Start(*ThePlayer);
    // Read after the start, so that only casting caused by the new sign-in is counted. With one
    // rider in the room that is one call.
    const int before = room.CastCount;
    TheRealm->Meta().CutSockets(Me().UserId());
    ASSERT_TRUE(RunUntil([&] { return !ThePlayer->Client->IsReady(); }));
    SignIn(*ThePlayer->Client);
    EXPECT_EQ(room.CastCount, before + 1) << "as after a restart of the realm, whose riders know of nothing";
}

TEST_F(EventRulesTest, TheRacersOfOneHeatGetOneRoomOnTheTrack)
{
    TheRealm->Meta().EditRules([&](LocalRealm::CallTable& calls) {
        // The realm's own rooms in place of the fake host, since this test needs a room that is
        // really opened.
        LocalRealm::AddGameRules(calls, GameData, false)->EventHost = &TheRealm->Rooms();
    });
    GoToStartOf(5);
    const EventStartInfoData first = Start(*ThePlayer);
    const auto rival = Join("the-device-of-a-rival");
    const EventStartInfoData second = Start(*rival);
    EXPECT_NE(first.RoomId, "");
    EXPECT_EQ(second.RoomId, first.RoomId);
    EXPECT_EQ(second.Queue.at(1).Place, 2);
    EXPECT_EQ(second.OrleansServerInfoData.orleansServerPortRealtime, std::to_string(TheRealm->Rooms().RealtimePort()));

    for (const Player* racer : {ThePlayer.get(), rival.get()})
    {
        // The player starts again at 2 seconds and the rival at 4. The race counts from the later
        // one, so 90 seconds on the score is 90 - 4 = 86; from the player's own start it would be
        // 88.
        ServerTime.Now += 2;
        Start(*racer);
    }
    ServerTime.Now += 90;
    for (const Player* racer : {ThePlayer.get(), rival.get()})
        Await(Calls(*racer).Complete(Run));
    EXPECT_EQ(Claim(*ThePlayer).value().Score, 86) << "from when both were there";
}

TEST_F(EventRulesTest, ARunDoesNotStartEarlyOrWithTooFewOrUnderAnotherName)
{
    GoToStartOf(5);
    ServerTime.Now -= 10;
    EXPECT_EQ(Start(*ThePlayer).ErrorMessage, "ERR_RACE_EVENT_NOT_STARTED");
    GoToStartOf(6);
    ServerTime.Now -= 10;
    EXPECT_EQ(Start(*ThePlayer).State, "SCHEDULED");
    // Exactly at the start the lone rider is too few, and the run turns from scheduled to
    // canceled.
    ServerTime.Now += 10;
    EXPECT_EQ(Start(*ThePlayer).State, "CANCELED");
    EXPECT_EQ(Await(Calls(*ThePlayer).GetGeneratedData()).value().at(1).State, "CANCELED");
    // A canceled run must not wait for a reward that will never come.
    EXPECT_THAT(Me().TournamentEvent().NotRewardedEvents().Value(), IsEmpty());
    // Run still names the tournament's row, so asking for it under another kind must find nothing.
    Kind = &EventKind::Mastery;
    EXPECT_EQ(Start(*ThePlayer).ErrorMessage, "ERR_NOT_FOUND");
    EXPECT_EQ(Await(Calls(*ThePlayer).Rewards({2, ""})).ErrorMessage, "ERR_NOT_FOUND");
}

TEST_F(EventRulesTest, WhatIsDrawnForARunStaysUntilTheGapBeforeTheNextCycle)
{
    GoToStartOf(2);
    // Asks the realm anew at each call, so the comparisons below are between separate answers.
    const auto drawn = [&] { return Await(Calls(*ThePlayer).GetGeneratedData()).value().at(0); };
    const GeneratedMissionInfoData first = drawn();
    EXPECT_EQ(first.BikeType, "cross");
    // The two categories must differ, but either may be drawn first.
    EXPECT_THAT((std::array{first.StuntCategory, first.StuntCategory2}),
                testing::UnorderedElementsAre("hands", "legs"));
    Restart();
    EXPECT_TRUE(Records::Equal(drawn(), first));
    // The draw is still shown 1199 seconds after the start; one second later, at 1200, the next
    // run with its own id takes its place.
    ServerTime.Now += 1199;
    EXPECT_EQ(drawn().State, "COMPLETED");
    ++ServerTime.Now;
    EXPECT_EQ(drawn().State, "SCHEDULED");
    EXPECT_NE(drawn().EventUUID, first.EventUUID);
}

TEST(EventCycle, TheShippedOneAlwaysHasSomethingAheadAndNeverTwoAtOnce)
{
    const auto content = ContentWith("{}");
    const int64_t start = LocalRealm::EventCycleStart(*content, 0);
    const int64_t duration = LocalRealm::EventCycleDuration(*content);
    // Start times mapped to end times. The map sorts the runs for the check of neighbours below,
    // and a refused insertion reveals two runs with the same start.
    std::map<int64_t, int64_t> ends;
    for (const WebContent::EventEntries& row : content->EventEntries)
    {
        const auto run = LocalRealm::FindEventRun(*content, row.Id, start);
        ASSERT_EQ(run.has_value(), row.Enabled) << row.Id;
        if (!run)
            continue;
        EXPECT_TRUE(ends.emplace(run->StartTime, run->EndTime()).second) << row.Id;
        EXPECT_GT(row.StartTimeSeconds, row.SecondsToNotifyHUD) << "or its notice is never given";
        // Even with the slack for late reports, a run has to be over before its cycle is.
        EXPECT_LT(run->EndTime() + LocalRealm::EventSlackSeconds, start + duration) << row.Id;
        const bool enlistsEveryone = run->Kind == EventKind::Tournament || run->Kind == EventKind::Mastery;
        // A kind that enlists everyone must leave players free to do other things meanwhile.
        EXPECT_TRUE(row.AllowOtherActivities || !enlistsEveryone) << row.Id;
    }
    // The first run of the next cycle, added so that the gap between cycles is checked like the
    // others. Its end of 0 is never read, because the loop uses only the start of the last entry.
    ends.emplace(ends.begin()->first + duration + PlayerRules::SecondsBetweenEventCycles, 0);
    for (auto one = ends.begin(), next = std::next(one); next != ends.end(); ++one, ++next)
    {
        // Starts lie at most 300 seconds apart, and each run ends before the next begins: of two
        // starting at 0 and 300, the first must be over by 299.
        EXPECT_LE(next->first - one->first, 300);
        EXPECT_LT(one->second, next->first);
    }
}

/*
 * Runs a tournament activity against a server clock that the tests set, and checks the smaller
 * parts around it: score, odometer, ranking and rewards. BeginAt applies the event cycle, answers
 * the requests that follow and begins the activity; MoveTo then jumps along the clock, and the
 * commands fired on the way gather until Fired takes them. Fired empties its list, so an
 * expectation covers just what happened since the call before. The plain tests at the end do
 * without the fixture.
 */
#include "Client/Events/Activities/Activity.h"
#include "Client/Events/Activities/TournamentScore.h"
#include "Client/Events/Board/EventRewardUtils.h"
#include "Client/Events/Views/EventPositionsByScoresView.h"
#include "Client/Events/Views/EventResultList.h"
#include "Client/Events/Watchers/Watchers.h"
#include "Shared/EventGameData.h"
#include "Shared/PartsTest.h"
#include "Shared/User/Parts/UserEvents.h"

using namespace Game;
using namespace Testing;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
using enum ActivityCommands;

/// The row that starts at 4,000 s, lasts 600 s and asks for two players.
class TournamentActivity : public PartsTest
{
protected:
    TournamentActivity() : PartsTest(nullptr, EventGameData) {}

    void BeginAt(int64_t time)
    {
        ServerTime.Now = time;
        Apply(R"("events":{"startCycleTime":0,"cycleDurationSeconds":5000})");
        MoveTo(time);
        Event = Me.Events().GetAvailableTournamentEvents("distanceSpeed").at(0);
        Run.emplace(Event, ActivitySurroundings{.PlayersInRoom = [this] { return Players; },
                                                .HasActiveMission = [this] { return IsBusy.Value(); },
                                                .HasActiveMissionReactive = IsBusy,
                                                .IsAnyWindowOpened = IsWindowOpen});
        std::ignore = Run->CommandFired().Subscribe([this](ActivityCommands command) { _fired.push_back(command); });
        Run->Begin();
    }

    void MoveTo(int64_t time)
    {
        ServerTime.Now = time;
        const EventGeneratedData runs{{6, "run", "STARTED"}};
        // An answer may set off another request, so a frame runs after each one until no call is
        // left.
        for (RunFrames(3); !Link.Calls.empty(); RunFrames())
            Link.Answer(R"({"customData":{"runs":)" + Records::ToText(runs) + "}}");
    }

    std::vector<ActivityCommands> Fired() { return std::exchange(_fired, {}); }

    int Players = 2;
    ReactiveProperty<bool> IsBusy, IsWindowOpen;
    std::shared_ptr<EventModel> Event;
    // Empty until BeginAt, because it needs the event that the applied data brings; a second
    // BeginAt replaces it.
    std::optional<Activity> Run;

private:
    std::vector<ActivityCommands> _fired;
};

TEST_F(TournamentActivity, EntersTwoSecondsAheadAndEndsOnce)
{
    BeginAt(3997);
    const Counter ends(Run->Completed());
    // The entry is due at 3998, one second from here: 0.9 seconds are too few and 1.1 are enough.
    RunSeconds(0.9f);
    EXPECT_THAT(Fired(), IsEmpty());
    RunSeconds(0.2f);
    EXPECT_THAT(Fired(), ElementsAre(AddUserIntoTournament));
    MoveTo(4000);
    EXPECT_THAT(Fired(), ElementsAre(ActivityStartedNotActiveMission, FinishedMissionInActiveEvent));
    MoveTo(4600);
    // The run is over at 4600, so this cancel adds neither a command nor a second completion.
    Run->Cancel();
    EXPECT_THAT(Fired(), ElementsAre(ActivityCompletedWithSuccess));
    EXPECT_EQ(ends.Count, 1);
}

TEST_F(TournamentActivity, IsCancelledByTooFewPlayersOrByTheLossOfItsEvent)
{
    Players = 1;
    BeginAt(3999);
    RunFrames(2);
    EXPECT_THAT(Fired(), ElementsAre(CancelActivity));

    for (const int time : {3700, 4010})
    {
        BeginAt(time);
        // Drops what the beginning fired, so the cancel below can only come from the event's
        // disposal.
        Fired();
        Event->Dispose();
        EXPECT_THAT(Fired(), ElementsAre(CancelActivity)) << time;
    }
}

TEST_F(TournamentActivity, ItsResultWaitsForTheMissionAndItsWindow)
{
    IsBusy.SetValue(true);
    BeginAt(4010);
    Event->UpdateLocalPlayerScore(-1);
    MoveTo(4600);
    // Opening and closing the window counts for nothing while the mission lasts; it has to happen
    // again once the mission is over.
    IsWindowOpen.SetValue(true);
    IsWindowOpen.SetValue(false);
    IsBusy.SetValue(false);
    IsWindowOpen.SetValue(true);
    EXPECT_THAT(Fired(), ElementsAre(ActivityStartedWithActiveMission, StartedMissionInActiveEvent,
                                     ActivityCompletedWithActiveMission));
    IsWindowOpen.SetValue(false);
    EXPECT_THAT(Fired(), ElementsAre(ActivityCompletedWithFailure));
}

TEST(TournamentScore, IsTheLongestRun)
{
    TournamentScore score(0);
    for (const int run : {7, 5})
    {
        for (int point = 0; point < run; ++point)
            score.AddPoint();
        score.ResetCurrentScore();
    }
    EXPECT_EQ(score.MaxScore().Value(), 7);
}

TEST(TournamentOdometer, CountsWholeUprightMetresOneAStep)
{
    Watchers::UprightOdometer odometer(15);
    // Metres pile up, and a step takes out at most one. 2.5 m count one and leave 1.5, the same
    // total again counts nothing, and 0.1 more makes 1.6 and counts. The 47.4 m at a lean of -16
    // are lost; 0.1 then makes 0.7, the total's fall to 0 keeps that, and 0.5 makes 1.2.
    for (const auto& [total, lean, counts] : {std::tuple{2.5f, 0.f, true},
                                              {2.5f, 0.f, false},
                                              {2.6f, 15.f, true},
                                              {50.f, -16.f, false},
                                              {50.1f, 0.f, false},
                                              {0.f, 0.f, false},
                                              {0.5f, 0.f, true}})
        EXPECT_EQ(odometer.Step(total, lean), counts) << total;
}

TEST(TournamentLists, ShowTheTopThreeAndThePlayerBelowThem)
{
    // The second score of Me replaces the 99, and the tie at 30 goes to Zed because capitals sort
    // before small letters.
    PlayersScoresCollection ranking(10);
    for (const auto& [name, score] :
         {std::pair{"Me", 99}, {"ann", 30}, {"Zed", 30}, {"Bo", 50}, {"Cy", 20}, {"Low", 9}, {"Me", 10}})
        ranking.SyncScores(name, score);
    using Row = PlayersScoresCollection::PlayerScore;
    EXPECT_THAT(ranking.GetPlayersForTop("Me"),
                ElementsAre(Row{"Bo", 50, 1}, Row{"Zed", 30, 2}, Row{"ann", 30, 3}, Row{"Me", 10, 5}));
    // Zed is in the top three already. Low has 9 points, under the 10 given to the constructor,
    // and gets no row either, while Me with just 10 does.
    for (const char* name : {"Zed", "Low"})
        EXPECT_EQ(ranking.GetPlayersForTop(name).size(), 3) << name;
}

TEST(TournamentLists, CutLongNamesByLetters)
{
    EXPECT_EQ(EventPlayerPositionByScoreView::GetFormattedNickname("123456789"), "123456789");
    // Ten letters of three UTF-8 bytes each: the cut falls after eight letters, not inside one.
    EXPECT_EQ(EventPlayerPositionByScoreView::GetFormattedNickname("가나다라마바사아자차"), "가나다라마바사아...");
}

TEST(EventRewards, AreListedByKind)
{
    const auto content = ContentWith(R"({
      "customNitro": [{"Id": 4, "Type": "traceShape"}],
      "settingsMasteryEvent": [{"Id": 1, "RewardLikesResolve": [{"Reward": 30}, {"Reward": 18}]}],
      "races": [{"Id": 1, "RaceRewardResolve": [
        {"RewardType": "money", "MoneyCode": "soft", "MoneyAmount": 8, "CustomType": "flag"},
        {"CustomType": "color", "CustomColor": 3}, {"CustomType": "nitro", "CustomNitro": 4},
        {"CustomType": "nitro", "CustomNitro": 5}, {"CustomType": "hat"}]}]})");
    // Five entries give three rewards: nitro 5 is not in customNitro and hat is no known kind, so
    // both are left out.
    const auto race = EventRewardUtils::GetRaceEventRewards(*content, {}, 1, 2);
    ASSERT_EQ(race.size(), 3);
    EXPECT_EQ(std::get<MoneyRewardModel>(race[0]).MoneyAmount, 8);
    EXPECT_EQ(std::get<BikeColorRewardModel>(race[1]).BikeId, 2);
    EXPECT_EQ(std::get<BikeNitroRewardModel>(race[2]).NitroSlotType, CustomizationSlotType::NitroTraceShape);
    EXPECT_EQ(std::get<MoneyRewardModel>(EventRewardUtils::GetMasteryEventRewards(*content, {}, 1).at(0)).MoneyAmount,
              48);
    EXPECT_THAT(EventRewardUtils::GetMasteryEventRewards(*content, {}, 2), IsEmpty());
}
}

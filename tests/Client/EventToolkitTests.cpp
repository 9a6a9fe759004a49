/*
 * Tests the small tools that event missions build on: asking again until an answer fits, ranking
 * participants, and timing and formatting laps. The table is driven by plain calls whose order
 * decides ties, while the repeated question and the lap clock need simulated time to run.
 */
#include "Client/Events/Views/EventRaceMissionUI.h"
#include "Client/Missions/Event/ParticipantTable.h"
#include "Client/Missions/Event/Race/LapClock.h"
#include "Client/Missions/Event/RepeatPolicy.h"
#include "Support/EngineTest.h"

using namespace Game;
using EventToolkit = Testing::EngineTest;

TEST_F(EventToolkit, AQuestionIsRepeatedUntilItsAnswerWillDoOrTheRepeatsAreSpent)
{
    // Answers count up from 1, so a wanted 0 does not come. The last answer is then returned after
    // 101 questions, the first and 100 repeats.
    for (const auto& [wanted, asked] : {std::pair{1, 1}, {3, 3}, {0, 101}})
    {
        int count = 0;
        const Task<int> answer = AskUntil(
            {}, [&] { return Task<int>::FromResult(++count); }, [wanted](int value) { return value == wanted; });
        // Even when a repeat is due it has not come after 0.4 s, so the questions are not fired in
        // a burst.
        RunSeconds(0.4f);
        EXPECT_EQ(count, 1);
        RunSeconds(60);
        EXPECT_EQ(answer.Result(), asked);
    }
}

TEST_F(EventToolkit, EqualScoresKeepTheOrderOfTheirEntry)
{
    ParticipantTable table;
    table.AddParticipant(7);
    table.SyncParticipantPoints(3, 50);
    table.SyncParticipantPoints(9, 80);
    table.SyncParticipantPoints(7, 50);
    // Adding someone who is already listed must not reset the 80 points.
    table.AddParticipant(9);
    // Rider 7 entered before 3 and stays ahead at equal points, although 3 reached 50 first.
    EXPECT_EQ(table.SortedTopScores(), (std::vector<ParticipantTable::Participant>{{9, 80}, {7, 50}, {3, 50}}));
}

TEST_F(EventToolkit, InARaceTheFirstToReachAScoreIsAhead)
{
    ParticipantTable table;
    for (const int64_t rider : {1, 2, 3})
        table.AddParticipant(rider);
    // With no points yet the order of entry counts; an unknown rider below gets place 0.
    EXPECT_EQ(table.GetPlace(3), 3);
    EXPECT_EQ(table.GetPlace(9), 0);
    table.SyncParticipantPoints(3, 1);
    table.SyncParticipantPoints(1, 1);
    // Unlike the sorted scores, places put whoever reached the score first ahead: 3 before 1,
    // against the order of entry.
    EXPECT_EQ(table.GetPlace(3), 1);
    EXPECT_EQ(table.GetPlace(1), 2);
    table.RemoveParticipant(3);
    EXPECT_EQ(table.GetPlace(1), 1);
}

TEST_F(EventToolkit, WhoComesBackFromALostRoomIsStillAheadOfWhoFollowed)
{
    ParticipantTable table;
    table.SyncParticipantPoints(1, 2, "first");
    table.SyncParticipantPoints(2, 2, "second");
    table.RemoveParticipant(1);
    table.RemoveParticipant(2);
    // Both return with new ids and in reverse order. The name passed along ties them to their
    // former entries, so the earlier arrival still counts.
    table.SyncParticipantPoints(12, 2, "second");
    table.SyncParticipantPoints(11, 2, "first");
    EXPECT_EQ(table.GetPlace(11), 1);
    EXPECT_EQ(table.GetPlace(12), 2);
}

TEST_F(EventToolkit, ALapTimeNeverShowsHundredHundredths)
{
    // Hundredths are cut: 59.996 would round to 100 and shows 99 instead. Minutes run on past 99,
    // with no hours.
    for (const auto& [seconds, text] :
         {std::pair{0.f, "00:00:00"}, {75.5f, "01:15:50"}, {59.996f, "00:59:99"}, {6000.f, "100:00:00"}})
        EXPECT_EQ(GetTimeLapFormat(seconds), text);
}

TEST_F(EventToolkit, ASlowerLapLeavesTheBestTime)
{
    LapClock clock;
    // Keeps the running clock alive. Declared after the clock, it is destroyed before it.
    DisposableSlot running;
    running = clock.Start();
    for (const auto& [lap, best] : {std::pair{3.f, 3.f}, {4.f, 3.f}, {2.f, 2.f}})
    {
        RunSeconds(lap);
        // While a lap runs the value may lag by up to 0.2; completing the lap sets it to the time
        // within 0.05.
        EXPECT_NEAR(clock.CurrentLapTime().Value(), lap, 0.2f);
        clock.CompleteLap();
        EXPECT_NEAR(clock.CurrentLapTime().Value(), lap, 0.05f);
        EXPECT_NEAR(clock.BestLapTime().Value(), best, 0.05f);
    }
}

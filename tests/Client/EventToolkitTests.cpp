#include "Client/Missions/Event/ParticipantTable.h"
#include "Client/Missions/Event/RepeatPolicy.h"
#include "Support/EngineTest.h"

using namespace Game;
using EventToolkit = Testing::EngineTest;

TEST_F(EventToolkit, AQuestionIsRepeatedUntilItsAnswerWillDoOrTheRepeatsAreSpent)
{
    for (const auto& [wanted, asked] : {std::pair{1, 1}, {3, 3}, {0, 101}})
    {
        int count = 0;
        const Task<int> answer = AskUntil(
            {}, [&] { return Task<int>::FromResult(++count); }, [wanted](int value) { return value == wanted; });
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
    table.AddParticipant(9);
    EXPECT_EQ(table.SortedTopScores(), (std::vector<ParticipantTable::Participant>{{9, 80}, {7, 50}, {3, 50}}));
}

/*
 * Drives the player's timed events through whole cycles against a scripted server. A test sets the
 * server's clock, starts a cycle by notification and lets `MoveTo` answer the requests that
 * follow; `BuiltAt` does all three and returns the first event available. `ServerStates` is what
 * the server claims about its runs, so changing it between moves cancels or finishes an event. The
 * expected times follow from the rows of `EventGameData`, counted from the start of the cycle.
 */
#include "Shared/EventGameData.h"
#include "Shared/PartsTest.h"
#include "Shared/User/Parts/UserEvents.h"

using namespace Game;
using namespace Testing;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// Has to equal the `startCycleTime` that `BeginCycle` sends, or the seconds into the cycle no
// longer match the rows.
constexpr int64_t CycleStart = 1000;

class EventTest : public PartsTest
{
protected:
    EventTest() : PartsTest(nullptr, EventGameData) {}

    void BeginCycle(int64_t duration = 5000)
    {
        Apply(R"("events":{"startCycleTime":1000,"cycleDurationSeconds":)" + std::to_string(duration) + "}");
    }

    /// Moves the server's clock, and answers all that is asked then with the runs of `ServerStates`.
    void MoveTo(int64_t secondsIntoCycle)
    {
        ServerTime.Now = CycleStart + secondsIntoCycle;
        // Requests go out while frames run, and an answer may lead to another request, so this
        // repeats until a round of frames asks nothing.
        for (RunFrames(); !Link.Calls.empty(); RunFrames())
        {
            EventGeneratedData runs;
            for (const auto& [id, state] : ServerStates)
                runs.push_back({id, "run" + std::to_string(id), state});
            Link.Answer(R"({"customData":{"runs":)" + Records::ToText(runs) + "}}");
        }
    }

    std::shared_ptr<IEvent> BuiltAt(int64_t secondsIntoCycle, const EventKind& kind = EventKind::Tournament)
    {
        // The clock is set before the notification, so that the cycle is already this far along
        // when it is received.
        ServerTime.Now = CycleStart + secondsIntoCycle;
        BeginCycle();
        MoveTo(secondsIntoCycle);
        const auto events = Me.Events().GetAvailableEvents(kind);
        return events.empty() ? nullptr : events.front();
    }

    static std::vector<int> Ids(const UserEvents::Events& events)
    {
        std::vector<int> ids;
        std::ranges::transform(events, std::back_inserter(ids), &IEvent::ContentID);
        return ids;
    }

    // Row 7 has a run here although the content does not enable it, so lists without 7 show that a
    // run alone makes no event.
    std::map<int, std::string> ServerStates{{1, "STARTED"}, {2, "STARTED"}, {6, "STARTED"}, {7, "STARTED"}};
};
}

TEST_F(EventTest, AnEventIsBuiltInTheStateOfItsTime)
{
    using enum EventStates;
    EXPECT_FALSE(BuiltAt(1799));
    // Row 1 starts at 3600 and lasts 600, with notices 1800 and 300 seconds ahead. The time left
    // runs to the next step: 3300 - 1800 = 1500, then 3600 - 3300 = 300, then 4200 - 3700 = 500.
    for (const auto& [seconds, state, left] :
         {std::tuple{1800, Announced, 1500}, {3300, Pending, 300}, {3700, Started, 500}})
    {
        const auto event = BuiltAt(seconds);
        ASSERT_TRUE(event) << seconds;
        EXPECT_EQ(event->State().Value(), state);
        EXPECT_EQ(event->TimeLeft(), left);
        EXPECT_EQ(event->ID(), "run1");
    }
    // The clock stands at 3700. Row 1 is running, row 2 starts in 100 seconds and row 6 in 300.
    EXPECT_THAT(Ids(Me.Events().GetAvailableEvents()), ElementsAre(1, 2, 6)) << "started, then by the time left";
    EXPECT_THAT(Ids(Me.Events().GetAvailableTournamentEvents("distanceSpeed")), ElementsAre(6));
    EXPECT_EQ(BuiltAt(4300)->ContentID(), 6) << "the first is over";
}

TEST_F(EventTest, AGameThatStoodStillGoesThroughAllStatesInTheirOrder)
{
    const auto event = BuiltAt(1800);
    std::vector<int> states;
    std::ignore = event->State().Subscribe([&](EventStates state) { states.push_back(static_cast<int>(state)); });
    const Counter notices(event->TimeToNotifyHUD()), expiries(event->Expired()), ends(event->Disposed());
    // One jump passes the notice at 3300, the start at 3600 and the end at 4200, yet each stream
    // must fire exactly once.
    MoveTo(4200);
    EXPECT_THAT(states, ElementsAre(2, 3, 4, 5));
    EXPECT_THAT((std::array{notices.Count, expiries.Count, ends.Count}), ElementsAre(1, 1, 1));
}

TEST_F(EventTest, AnEventThatIsDroppedOrCalledOffIsNotAvailable)
{
    const auto dropped = BuiltAt(3400);
    const Counter updates(Me.Events().Updated());
    dropped->Dispose();
    EXPECT_FALSE(dropped->IsAvailable());
    EXPECT_EQ(updates.Count, 1);

    const auto calledOff = BuiltAt(3400);
    const Counter starts(calledOff->Started());
    ServerStates[1] = "CANCELED";
    MoveTo(3600);
    EXPECT_EQ(starts.Count, 0);
    EXPECT_FALSE(calledOff->IsAvailable());

    ServerStates[1] = "STARTED";
    const auto running = BuiltAt(3600);
    ServerStates[1] = "CANCELED";
    // Lets enough time pass in the game for the check after the start to come due. The server's
    // clock is separate, and `MoveTo` then moves it and delivers the cancelled state.
    RunSeconds(EventModel::EventSyncAfterStartSeconds + 1);
    MoveTo(3613);
    EXPECT_EQ(running->State().Value(), EventStates::Canceled) << "by the second look";
}

TEST_F(EventTest, AMasteryThatTheServerFinishesIsCancelledOnlyBeforeItsTime)
{
    // Row 2 runs from 3800 to 3900, so the same answer means a cancellation one second before the
    // end and a completion at the end.
    for (const auto& [seconds, state] : {std::pair{3899, EventStates::Canceled}, {3900, EventStates::Completed}})
    {
        ServerStates[2] = "STARTED";
        const auto event = BuiltAt(3850, EventKind::Mastery);
        ServerStates[2] = "COMPLETED";
        // The request waits until `MoveTo`, which moves the clock first, so the answer is judged
        // by the later time.
        event->UpdateGeneratedData();
        MoveTo(seconds);
        EXPECT_EQ(event->State().Value(), state);
    }
}

TEST_F(EventTest, ALostAnswerTakesNoEventAway)
{
    ServerStates[3] = "STARTED";
    const auto delivery = BuiltAt(150, EventKind::MassDelivery);
    ASSERT_TRUE(delivery);
    const Task<> refreshed = delivery->UpdateGeneratedData();
    Link.Answer(std::nullopt);
    EXPECT_TRUE(refreshed.IsDone() && delivery->IsAvailable());
    EXPECT_EQ(delivery->ID(), "run3");

    // Does the work of `BuiltAt` by hand, because that would answer the very request that has to
    // stay open.
    ServerTime.Now = CycleStart + 3400;
    BeginCycle();
    RunFrames();
    // The copy still completes the same request after the original has left the queue.
    const ScriptedLink::Call lost = Link.Calls.front();
    EXPECT_EQ(lost.Text, "tournament_event_get_generated_data {}");
    Link.Calls.pop_front();
    MoveTo(3400);
    EXPECT_THAT(Ids(Me.Events().GetAvailableEvents()), ElementsAre(2)) << "the other kinds do not wait";
    lost.Reply.SetResult(std::nullopt);
    // Gives the failed request time to be made again; the next `MoveTo` answers it and both
    // tournaments appear.
    RunSeconds(4);
    MoveTo(3400);
    EXPECT_THAT(Ids(Me.Events().GetAvailableEvents()), ElementsAre(1, 2, 6));
}

TEST_F(EventTest, CyclesKeepTheirBeatAndOnlyTheLatestBuildCounts)
{
    ServerTime.Now = CycleStart;
    BeginCycle(600);
    // Cycles of 600 seconds start 602 apart: 1000, 1602, 2204, 2806, 3408. At 3500 the start is
    // 3408 and not the moment of the late check, so a long pause does not shift the beat.
    for (const auto& [now, start] : {std::pair{1601, 1000}, {1602, 1602}, {2204, 2204}, {3500, 3408}})
    {
        MoveTo(now - CycleStart);
        EXPECT_EQ(Me.Events().CycleStartTime(), start);
    }

    const auto old = BuiltAt(3400);
    // The second notification drops the old events at once, before the new requests are answered,
    // so the list is empty in between.
    BeginCycle();
    EXPECT_TRUE(old->IsDisposed());
    EXPECT_THAT(Me.Events().GetAvailableEvents(), IsEmpty());
    BuiltAt(3400);
    EXPECT_THAT(Ids(Me.Events().GetAvailableEvents()), ElementsAre(1, 2, 6));
}

namespace
{
struct BadRowTest : PartsTest
{
    BadRowTest()
        : PartsTest(nullptr, R"({"eventEntries": [
            {"Id": 1, "EventTypeCode": "RaceTrack", "Enabled": true}, {"Id": 2, "EventTypeCode": "mastery", "Enabled": true},
            {"Id": 3, "EventTypeCode": "tournament", "Tournament": 1, "Enabled": true}]})")
    {
    }
};
}

TEST_F(BadRowTest, CostsOnlyItself)
{
    ServerTime.Now = 1000;
    Apply(R"("events":{"startCycleTime":1000,"cycleDurationSeconds":600})");
    // One answer is enough, since only the third row gets as far as asking. The first is reported
    // by its type code and the second by its id.
    Link.Answer(R"({"customData":{"runs":[{"eventId":3,"eventUUID":"a"}]}})");
    EXPECT_EQ(Me.Events().GetAvailableEvents().size(), 1u);
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("[RaceTrack]"), testing::HasSubstr("[2]")));
}

TEST_F(EventTest, RepliesOfEveryShapeAreRead)
{
    // Runs are gathered from all the lists, whatever their key. The two in `a` and the one in `c`
    // make three, an empty object counts, and the number under `b` is passed over.
    const auto runs =
        ReadGeneratedData(Json::Parse(R"({"a":[{"eventId":1,"eventUUID":7},{}],"b":5,"c":[{"nitro":true}]})"));
    ASSERT_EQ(runs.size(), 3u);
    EXPECT_EQ(runs[0].EventUUID, "7");
    EXPECT_TRUE(runs[2].Nitro);

    const EventRequests track = Me.Events().Requests(EventKind::RaceTrack);
    const auto start = track.Start({5, "u"});
    EXPECT_EQ(Link.Answer(R"({"customData":{"matching":{"room":{"RoomInfo":{"RoomId":"r"}},
        "server":{"orleansServerPort":80},"players":[{"userId":"me","position":2}]}}})"),
              R"(race_track_event_start {"eventId":5,"eventUUID":"u"})");
    EXPECT_EQ(start.Result().RoomId, "r");
    EXPECT_EQ(start.Result().OrleansServerInfoData.orleansServerPort, "80");
    EXPECT_EQ(start.Result().Queue.at(0).Place, 2);

    const auto refused = track.Start({});
    Link.Answer(R"({"error":"ERR_RACE_EVENT_NOT_STARTED"})");
    EXPECT_EQ(refused.Result().ErrorMessage, "ERR_RACE_EVENT_NOT_STARTED");
    EXPECT_FALSE(refused.Result().IsConfirmed());

    // The rewards merge field by field: 3 comes from the last entry, 2 stays from the first, and
    // the bare 7 is skipped. In the leaderboard a bare number is read as money.
    const EventResultData result = ReadResult(Json::Parse(
        R"({"reward":[{"moneyAmount":1,"coopAmount":2},7,{"moneyAmount":3}],"leaderboard":[{"userNick":"a","reward":9},{}]})"));
    EXPECT_EQ(std::pair(result.Reward.MoneyAmount, result.Reward.CoopAmount), std::pair(3, 2));
    EXPECT_EQ(result.Leaderboard.at(0).Reward.MoneyAmount, 9);
    EXPECT_EQ(result.Leaderboard.at(1).UserNick, "");
}

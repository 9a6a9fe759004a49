/*
 * Drives a CallQueue against a scripted socket, so that each test decides which sending is
 * answered, when and in what order. A call goes through Queue.Add to ScriptedSocket::Rpc, which
 * notes its name and id and leaves a reply open; Answer or Lose then completes it. The answer
 * reaches the caller's task, while a diff that a newer one has overtaken ends up in the Late list.
 */
#include "MetaNetwork/CallQueue.h"

#include "Engine/Base/Records.h"
#include "Shared/Link/CallEnvelope.h"
#include "Support/EngineTest.h"

using namespace Engine;
using namespace Game;
using namespace testing;

namespace
{
/// A server that answers what the test tells it to, and when.
struct ScriptedSocket : IMetaSocket
{
    Task<> Connect(const MetaSession&) override { return {}; }
    bool IsConnected() const override { return true; }
    Observable<std::string> Closed() const override { return {}; }
    Observable<std::string> NotificationReceived() const override { return {}; }
    Task<std::string> Rpc(const std::string& name, const std::string& payload) override
    {
        Sent.push_back(name);
        Ids.push_back(Records::FromText<CallEnvelope>(payload).RpcId);
        return Replies.emplace_back().GetTask();
    }

    // The index counts sendings from 0, while ids start at 1, so Answer(1) is for the call with id
    // 2. A call that is sent again gets an index of its own.
    void Answer(size_t call, const std::string& diff)
    {
        Replies.at(call).SetResult(R"({"diff":")" + diff + R"(","customData":1})");
    }
    void Lose()
    {
        for (const CompletionSource<std::string>& reply : Replies)
            reply.SetError(std::make_exception_ptr(MetaError("lost", MetaError::Kind::ConnectionLost)));
    }

    std::vector<std::string> Sent;
    std::vector<int32_t> Ids;
    std::vector<CompletionSource<std::string>> Replies;
};

struct CallQueueTest : Testing::EngineTest
{
    CallQueueTest()
    {
        std::ignore = Queue.LateReplyReceived().Subscribe([this](const std::string& text) { Late.push_back(text); });
        Queue.Open(Socket);
    }

    Task<std::optional<std::string>> Call(const std::string& name) { return Queue.Add("rider", name, "{}"); }

    ScriptedSocket Socket;
    ScriptedSocket NextSocket;
    std::vector<std::string> Late;
    // Comes last so that it is destroyed before the sockets it was opened with and the list its
    // listener fills.
    CallQueue Queue{{}};
};
}

TEST_F(CallQueueTest, ACallWaitsAMomentForAnotherAndNoLonger)
{
    Call("silent");
    Call("buy");
    Call("paint");
    RunSeconds(0.2f);
    EXPECT_THAT(Socket.Sent, ElementsAre("silent"));
    // Now 0.4 seconds have passed and buy leaves although silent is unanswered; paint still has to
    // wait for buy.
    RunSeconds(0.2f);
    EXPECT_THAT(Socket.Sent, ElementsAre("silent", "buy"));
    Socket.Answer(1, "bought");
    EXPECT_THAT(Socket.Sent, ElementsAre("silent", "buy", "paint")) << "at once when it is answered";
    EXPECT_THAT(Socket.Ids, ElementsAre(1, 2, 3)) << "or the server would take one for a repeat of another";
}

TEST_F(CallQueueTest, AReplyThatANewerOneHasOvertakenChangesOnlyWhatIsLeftToIt)
{
    const std::vector overtaken{Call("first"), Call("second")};
    const auto third = Call("third");
    RunSeconds(0.7f);
    // The newest is answered first, so the two older diffs may no longer reach their callers:
    // these get their customData, and the diffs come out through LateReplyReceived.
    Socket.Answer(2, "new");
    Socket.Answer(0, "old");
    Socket.Answer(1, "old too");
    EXPECT_THAT(third.Result(), Optional(HasSubstr("new")));
    EXPECT_THAT(Late, ElementsAre(HasSubstr("old"), HasSubstr("old too")));
    for (const Task<std::optional<std::string>>& call : overtaken)
        EXPECT_THAT(call.Result(), Optional(AllOf(HasSubstr("customData"), Not(HasSubstr("old")))));
}

TEST_F(CallQueueTest, ALostSocketBringsBackWhatIsAwaitedAndWhatNoLaterAnswerHasSettled)
{
    for (const char* name : {"settled", "answered"})
        Call(name);
    RunSeconds(0.4f);
    Socket.Answer(1, "");
    RunSeconds(1);
    for (const char* name : {"overdue", "awaited"})
    {
        Call(name);
        RunSeconds(0.8f);
    }
    // By now overdue was called 1.6 seconds ago and awaited 0.8. The very first call never got a
    // reply either, but the answer to the second has settled it.
    Socket.Lose();
    Queue.Open(NextSocket);
    RunSeconds(3);
    EXPECT_THAT(NextSocket.Sent, ElementsAre("overdue", "awaited"));
    EXPECT_THAT(NextSocket.Ids, ElementsAre(3, 4)) << "under their ids";
}

TEST_F(CallQueueTest, AnAnswerToTheFirstSendingEndsACallAlsoIfTheSecondIsAnsweredLate)
{
    int errorCount = 0;
    std::ignore = Queue.ErrorOccured().Subscribe([&] { ++errorCount; });
    const auto claim = Call("mission_complete");
    ASSERT_TRUE(RunUntil([&] { return Socket.Sent.size() == 2; }, 0.05f));
    Socket.Answer(0, "paid");
    EXPECT_THAT(claim.Result(), Optional(HasSubstr("paid")));
    // Long enough for the second sending to run out of time too, which must raise no further
    // error.
    RunSeconds(2);
    Socket.Answer(1, "paid");
    EXPECT_THAT(Late, IsEmpty()) << "it would be applied twice";
    EXPECT_EQ(errorCount, 1) << "of the first sending";
}

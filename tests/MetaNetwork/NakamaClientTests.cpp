/*
 * Drives a NakamaClient against a realm in the same process, from signing in through lost sockets
 * and timeouts to disposal. Calls pass from the client through FlakyServer, which notes each
 * payload, to the realm, where planned faults spoil the coming ones. Many checks compare the
 * errors that listeners get with those written to the log, or read the realm's count of calls from
 * a reply, where a repeat that counted twice would show.
 */
#include "Engine/Base/Files.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Paths.h"
#include "Engine/Device/Device.h"
#include "Engine/Tasks/Waits.h"
#include "LocalRealm/RealmTest.h"
#include "MetaNetwork/DeviceIdProvider.h"
#include "Shared/Link/RpcIdProvider.h"
#include "Shared/User/Calls/Profile.h"
#include "Support/BrokenTexts.h"

#include <atomic>

using namespace Engine;
using namespace Game;
using namespace testing;
using LocalRealm::Fault;
using enum ClientErrorType;

namespace
{
using Reply = Task<std::optional<std::string>>;

/// Passes everything on, but can make the socket say that it is not connected.
struct FlakyServer : IMetaServer
{
    struct Socket : IMetaSocket
    {
        Socket(FlakyServer& owner, std::unique_ptr<IMetaSocket> real) : Owner(owner), Real(std::move(real)) {}

        Task<> Connect(const MetaSession& session) override { return Real->Connect(session); }
        bool IsConnected() const override { return Real->IsConnected(); }
        Observable<std::string> Closed() const override { return Real->Closed(); }
        Observable<std::string> NotificationReceived() const override { return Real->NotificationReceived(); }
        // The payload is noted before a failure is thrown, so Sent counts attempts, also those
        // that the realm never sees.
        Task<std::string> Rpc(const std::string& name, const std::string& payload) override
        {
            Owner.Sent.push_back(payload);
            if (std::exchange(Owner.FailsOnce, false))
                throw MetaError("10057", MetaError::Kind::NotConnected);
            co_return co_await Real->Rpc(name, payload);
        }

        FlakyServer& Owner;
        std::unique_ptr<IMetaSocket> Real;
    };

    explicit FlakyServer(LocalRealm::Realm& realm) : Real(realm.AuthUrl(), realm.Meta().ServerKey()) {}

    Task<MetaSession> AuthenticateDevice(std::string id) override { return Real.AuthenticateDevice(id); }
    Task<MetaSession> Authenticate(MetaLogin login) override { return Real.Authenticate(login); }
    Task<MetaAccount> ReadAccount(MetaSession session) override { return Real.ReadAccount(session); }
    std::unique_ptr<IMetaSocket> CreateSocket(int seconds) override
    {
        return std::make_unique<Socket>(*this, Real.CreateSocket(seconds));
    }
    Task<std::vector<StoredObject>> ReadStorage(MetaSession session, std::string collection,
                                                std::vector<std::string> keys) override
    {
        return Real.ReadStorage(session, collection, keys);
    }

    NakamaServer Real;
    std::vector<std::string> Sent;
    bool FailsOnce = false;
};

struct NakamaClientTest : Testing::RealmTest
{
    NakamaClientTest()
    {
        std::ignore =
            Client.ErrorOccured().Subscribe([this](const ClientError& error) { ClientErrors.push_back(error); });
    }

    Reply GetTime() { return Client.RpcText("get_time", "{}"); }
    Reply Set(const std::string& key)
    {
        return Client.Rpc("settings_update", UpdateSettingsRpcParameters{{{key, ""}}});
    }
    // Names no call, so the fault meets the next one to arrive, and several are used up in the
    // order they were added.
    void AddFault(Fault::Kind kind, const std::string& text = "")
    {
        TheRealm->Meta().AddFault({.What = kind, .Text = text});
    }

    /// Lets the time pass that lies between its attempts.
    bool Connects()
    {
        const auto connection = Client.TryAuthenticateAndWaitUntilSocketIsReady();
        EXPECT_TRUE(RunUntil([&] { return connection.IsDone(); }, FrameSeconds));
        return connection.Result().has_value();
    }

    void LoseSocketAndReconnect()
    {
        // A failing ASSERT leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(RunUntil([this] { return !Client.IsReady(); }));
        RunSeconds(1.1f);
        SignIn(Client);
    }

    // Belongs to Client, which takes it over in its own initializer. It must stay declared before
    // Client and is valid only as long as Client keeps its server.
    FlakyServer* Server = new FlakyServer(*TheRealm);
    NakamaClient Client{{}, "the-first-device", std::unique_ptr<IMetaServer>(Server)};
};

// Reads the realm's own count, not the id that was sent: calls sent with ids from 18 on still give
// 3 for the third one. Throws if the call failed.
int64_t CountOf(const std::optional<std::string>& reply)
{
    return Json::Parse(reply.value())["diff"]["context"]["rpcId"].AsInteger();
}
}

TEST_F(NakamaClientTest, CallsMadeOfflineGoOutInOrderOneAtATimeAsTheyWereWritten)
{
    int32_t confirmed = 17;
    Client.InjectRpcIdProvider([&] { return confirmed; });
    UpdateSettingsRpcParameters parameters{{{"a", "\""}}};
    const Reply replies[] = {Client.Rpc("settings_update", parameters), Set("b"), Set("c")};
    // Each call has to keep the values it was made with, so clearing the parameters before
    // anything is sent must not matter.
    parameters.settings.clear();
    RunSeconds(5);

    SignIn(Client);
    for (size_t index = 0; index < 3; ++index)
    {
        ASSERT_TRUE(RunUntil([&] { return Server->Sent.size() > index; }));
        EXPECT_TRUE(index == 0 || replies[index - 1].IsDone());
        ++confirmed;
    }
    EXPECT_EQ(CountOf(Await(replies[2])), 3);
    // The id is the confirmed 17 plus 1. The data is JSON text within JSON, so its quotes are
    // escaped once and the quote in the value twice.
    EXPECT_THAT(Server->Sent,
                ElementsAre(R"({"rpcId":18,"data":"{\"settings\":[{\"key\":\"a\",\"value\":\"\\\"\"}]}"})",
                            HasSubstr(R"(\"b\")"), HasSubstr(R"(\"c\")")));
    EXPECT_THAT(ClientErrors, IsEmpty());
}

TEST_F(NakamaClientTest, ASocketThatIsNotConnectedGetsTheCallAgainAfterASecond)
{
    SignIn(Client);
    Server->FailsOnce = true;
    const Reply reply = GetTime();
    // At 0.96 seconds only the failed attempt is noted, at 1.04 the second as well. The realm
    // counts 1, as the first attempt ended in FlakyServer.
    RunSeconds(0.96f);
    EXPECT_THAT(Server->Sent, SizeIs(1));
    RunSeconds(0.08f);
    EXPECT_EQ(CountOf(Await(reply)), 1);
    EXPECT_THAT(Server->Sent, SizeIs(2));
    EXPECT_THAT(ClientErrors, IsEmpty());
}

TEST_F(NakamaClientTest, ALateReplyFailsItsCallerButIsPassedOn)
{
    SignIn(Client);
    std::vector<std::string> late;
    std::ignore = Client.LateReplyReceived().Subscribe([&](const std::string& text) { late.push_back(text); });
    // The realm acts on the call but keeps its reply back, so the next call already counts 2 while
    // the first caller has timed out after 1000 milliseconds.
    AddFault(Fault::Kind::Hold);
    const Reply slow = Set("a");
    const Reply next = Set("b");
    RunSeconds(1.1f);
    EXPECT_EQ(slow.Result(), std::nullopt);
    EXPECT_EQ(ClientErrors.at(0).DetailedMessage, "The operation has timed out 1000");
    EXPECT_EQ(CountOf(Await(next)), 2);

    TheRealm->Meta().ReleaseHeldReplies();
    ASSERT_TRUE(RunUntil([&] { return !late.empty(); }));
    EXPECT_EQ(CountOf(late.at(0)), 1);
    EXPECT_THAT(TakeClientErrors(), ElementsAre(NakamaRpcTimeoutError));
}

TEST_F(NakamaClientTest, ACallThatIsTooLargeFailsAtOnceAndCostsNoSocket)
{
    SignIn(Client);
    // The key alone is as long as a whole message may be, so the envelope around it must exceed
    // the limit. No socket error may follow, as nothing is sent.
    EXPECT_EQ(Await(Set(std::string(MaxSocketMessageSize, 'x'))), std::nullopt);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("A call may have 4096 bytes")));
    EXPECT_TRUE(Await(GetTime()));
    EXPECT_THAT(TakeClientErrors(), ElementsAre(NakamaRpcError));
}

TEST_F(NakamaClientTest, TheLongFrameInWhichACallLeavesDoesNotUseUpItsTime)
{
    SignIn(Client);
    AddFault(Fault::Kind::Drop);
    const Reply reply = GetTime();
    // One frame of three seconds. Counted against the call, it would end it at once; instead the
    // call's time runs out between 0.9 and 1.1 seconds after this frame.
    Loop::RunFrame(3);
    RunSeconds(0.9f);
    EXPECT_FALSE(reply.IsDone());
    RunSeconds(0.2f);
    EXPECT_THAT(TakeClientErrors(), ElementsAre(NakamaRpcTimeoutError));
}

TEST_F(NakamaClientTest, AFailedCallRaisesItsErrorAndTheQueueGoesOn)
{
    SignIn(Client);
    // The error's text decides its type: the first becomes NoInternet and is not logged, the
    // second is an ordinary call error and is.
    AddFault(Fault::Kind::Fail, "Cannot connect to destination host");
    AddFault(Fault::Kind::Fail, "out of order");
    const Reply replies[] = {GetTime(), GetTime(), GetTime()};
    EXPECT_TRUE(Await(replies[2]));
    EXPECT_FALSE(replies[0].Result() || replies[1].Result());
    EXPECT_THAT(TakeClientErrors(), ElementsAre(NoInternet, NakamaRpcError));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("NakamaClient can't send api:get_time \nout of order")));
}

TEST_F(NakamaClientTest, ACallWhoseSocketIsCutIsSentAgainUnderItsIdButNotForEver)
{
    int32_t id = 0;
    // Each question draws another id, so a resent call that asked again would look new to the
    // realm and count 2 instead of 1.
    Client.InjectRpcIdProvider([&] { return id += 10; });
    SignIn(Client);
    AddFault(Fault::Kind::CutSocket);
    // The first sending is cut, the second fails as busy and the third is answered. The listener
    // hears only of the lost socket.
    AddFault(Fault::Kind::Fail, "busy");
    const Reply once = Set("a");
    LoseSocketAndReconnect();
    ASSERT_TRUE(RunUntil([&] { return once.IsDone(); }, 0.001f));
    EXPECT_EQ(CountOf(once.Result()), 1);
    EXPECT_THAT(TakeClientErrors(), ElementsAre(NakamaSocketError));

    for (int count = 0; count < 3; ++count)
        AddFault(Fault::Kind::CutSocket);
    // Subscribed before the call, since the reply may come during the reconnects below. Three cuts
    // fail the caller, but a further sending still fetches the answer.
    const auto late = FirstValue(Client.LateReplyReceived());
    const Reply cursed = Set("b");
    for (int count = 0; count < 3; ++count)
    {
        RunFrames();
        LoseSocketAndReconnect();
    }
    EXPECT_EQ(cursed.Result(), std::nullopt);
    EXPECT_EQ(CountOf(Await(late)), 2) << "the server had acted on it";
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("after 3 failed attempts")));
}

TEST_F(NakamaClientTest, ACallThatMayHaveCountedIsSentUntilTheServerSays)
{
    SignIn(Client);
    AddFault(Fault::Kind::CutSocket);
    // Four faults against three attempts: the caller is failed after the third, but sending goes
    // on to a fifth, whose answer has to come before the next call's.
    for (int count = 0; count < 3; ++count)
        AddFault(Fault::Kind::Fail, "busy");
    const auto late = FirstValue(Client.LateReplyReceived());
    const Reply reward = Set("a");
    const Reply next = GetTime();
    LoseSocketAndReconnect();
    ASSERT_TRUE(RunUntil([&] { return next.IsDone(); }, 0.002f));
    EXPECT_EQ(reward.Result(), std::nullopt);
    EXPECT_EQ(CountOf(late.Result()), 1) << "before any later call is answered";
    EXPECT_EQ(CountOf(next.Result()), 2);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("after 3 failed attempts")));
}

TEST_F(NakamaClientTest, ARequestIsMadeFourTimesMoreForAPassingFailureAndNotAgainForARefusal)
{
    for (const auto& [status, requests] : {std::pair{503, 5}, {403, 1}})
    {
        // The route keeps its own share, as it stays in place after this round has ended. A 503
        // gives 1 + 4 requests, a 403 just one.
        const auto count = std::make_shared<std::atomic<int>>(0);
        TheRealm->Http().Route("/v2/account/authenticate/device", [=](const HttpExchange& exchange) {
            ++*count;
            exchange.Reply(status, "");
        });
        EXPECT_FALSE(Connects());
        EXPECT_EQ(*count, requests) << status;
    }
    EXPECT_THAT(TakeErrors(), SizeIs(2));
}

TEST_F(NakamaClientTest, TwoWishesToConnectShareOneAttempt)
{
    std::vector<bool> ready;
    std::ignore = Client.ConnectedAndReady().Subscribe([&](bool isReady) { ready.push_back(isReady); });
    // Not awaited: it must be done as soon as the sign-in that joins it is, and ready may hear
    // true only once.
    const auto first = Client.TryAuthenticateAndWaitUntilSocketIsReady();
    SignIn(Client);
    EXPECT_TRUE(first.Result());
    EXPECT_TRUE(Client.IsSocketConnected().Value());

    // A further wish to connect needs a new socket even though one is open, and its failure turns
    // the state to not ready.
    TheRealm->Http().Route("/ws", [](const HttpExchange& exchange) { exchange.Reply(503, ""); });
    EXPECT_FALSE(Await(Client.TryAuthenticateAndWaitUntilSocketIsReady()));
    EXPECT_THAT(ready, ElementsAre(true, false));
    EXPECT_FALSE(Client.IsSocketConnected().Value());
    EXPECT_THAT(TakeClientErrors(), ElementsAre(NakamaSocketError));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("[NakamaClient] Unable to get socket ready.")));
}

TEST_F(NakamaClientTest, ABanIsToldFromOtherRefusalsAndNoSecretIsLogged)
{
    const MetaSession session = SignIn(Client);
    TheRealm->Meta().Ban(session.UserId);
    ASSERT_TRUE(RunUntil([this] { return !Client.IsReady(); }));
    EXPECT_FALSE(Await(Client.TryAuthenticateAndWaitUntilSocketIsReady()));
    EXPECT_FALSE(Await(Client.GetCollectionData("user_models", {"context"})));
    TheRealm.reset();
    EXPECT_FALSE(Connects());

    EXPECT_THAT(TakeClientErrors(),
                ElementsAre(NakamaSocketError, AccountBan, NakamaStorageError, CantAuthToNakamaServer));
    EXPECT_THAT(TakeErrors(), AllOf(SizeIs(2), Each(HasSubstr("Unable to get session ready.\n"))));
    EXPECT_THAT(LoggedLines(), Each(Not(AnyOf(HasSubstr("the-first-device"), HasSubstr(session.Token)))));
}

TEST_F(NakamaClientTest, ASessionThatOutlivesItsTokenGetsANewOne)
{
    const auto now = std::make_shared<std::atomic<int64_t>>(1);
    // The clock is shared because the realm that reads it outlives the test body. Moving it ends
    // the token's life at once, without any waiting.
    TheRealm.emplace(LocalRealm::RealmOptions{.Clock = [now] { return now->load(); }});
    const std::unique_ptr<NakamaClient> client = MakeClient();
    SignIn(*client);
    *now += LocalRealm::SessionTokens::LifeSeconds;
    EXPECT_TRUE(Await(client->RpcText("get_time", "{}")));
    // Unlike the call before it, which uses the open socket, this is a request that carries the
    // session and so needs a valid token.
    EXPECT_THAT(Await(client->GetCollectionData("user_models", {"context"})), Optional(SizeIs(1)));
    EXPECT_THAT(ClientErrors, IsEmpty());
}

TEST_F(NakamaClientTest, DisposingFailsEveryCallAndRaisesNothing)
{
    SignIn(Client);
    AddFault(Fault::Kind::Drop);
    const Reply inFlight = GetTime();
    const Reply queued = GetTime();
    Client.Dispose();
    for (const Reply& reply : {inFlight, queued, GetTime()})
        EXPECT_EQ(reply.Result(), std::nullopt);
    // Longer than a call's one second, so a timer left behind would raise its timeout here.
    RunSeconds(3);
    EXPECT_THAT(ClientErrors, IsEmpty());
}

TEST_F(NakamaClientTest, AListenerMayDestroyTheClient)
{
    for (const Fault::Kind kind : {Fault::Kind::Fail, Fault::Kind::CutSocket})
    {
        std::unique_ptr<NakamaClient> client = MakeClient();
        // The client is destroyed inside its own notification, once over a failed call and once
        // over a lost socket, so it may not touch its members after raising the error. Only the
        // failed call is logged, hence the single error below.
        std::ignore = client->ErrorOccured().Subscribe([&] { client.reset(); });
        SignIn(*client);
        AddFault(kind);
        const Reply replies[] = {client->RpcText("get_time", "{}"), client->RpcText("get_time", "{}")};
        EXPECT_FALSE(Await(replies[0]) || Await(replies[1]));
    }
    EXPECT_THAT(TakeErrors(), SizeIs(1));
}

TEST_F(NakamaClientTest, TenThousandBrokenEnvelopesDoNotHarmTheNextGoodOne)
{
    SignIn(Client);
    TheRealm->Thread().Invoke([this] {
        // Each bad text must cost one logged error and no more: 10,000 made from the good envelope
        // and the three below give 10,003.
        for (const std::string& text : Testing::BrokenTexts(R"({"cid":"1","rpc":{"id":"a","payload":"{}"}})", 10'000))
            TheRealm->Meta().SendRaw(text);
        for (const char* text : {"[]", R"({"notifications":5})", R"({"cid":"77","error":7})"})
            TheRealm->Meta().SendRaw(text);
    });
    EXPECT_EQ(CountOf(Await(GetTime())), 1);
    EXPECT_THAT(TakeErrors(), SizeIs(10'003));
    EXPECT_THAT(ClientErrors, IsEmpty());
}

TEST(RpcIdProvider, AddsTheConfirmedIdToABaseThatARestartDrawsAnew)
{
    RpcIdProvider ids;
    ids.InjectUser([] { return 17; });
    std::set<int32_t> seen;
    // The base is a multiple of 100,000, so the remainder is the confirmed 17. Two restarts may
    // draw the same base, so the test asks only for more than one different id.
    for (int count = 0; count < 20; ++count, ids.RestartSession())
    {
        EXPECT_EQ(ids.GetCurrentRpcId() % 100'000, 17);
        seen.insert(ids.GetCurrentRpcId());
    }
    EXPECT_GT(seen.size(), 1u);
}

using DeviceIdTest = Testing::EngineTest;

TEST_F(DeviceIdTest, TheStoredIdOutlivesACrashAndThePlatformsId)
{
    const std::string id = DeviceIdProvider().DeviceId;
    EXPECT_EQ(id, Device::UniqueId());
    Loop::Reset();
    Files::Remove(Paths::UserData() + "/device-id");
    EXPECT_EQ(DeviceIdProvider().DeviceId, id);

    // /dev/null is no folder, so nothing can be stored below it; a new id must be given all the
    // same.
    Paths::SetUserData("/dev/null/unwritable");
    EXPECT_THAT(DeviceIdProvider::GenerateNewDeviceId(), SizeIs(36));
}
